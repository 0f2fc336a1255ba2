#include "features/dungeons/screens/challenges/herocontents.h"

#include "battle/flow/fightentry.h"
#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerecords.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dungeons/model/herocontentsport.h"
#include "game/eachday.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/mainscreen/challengehub.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(HeroCustomsPass, img_hero, img_lock, img_select, txt_status)
DESCRIBE(HeroContents, txt_hero_tip, txt_number, txt_strength_number, txtName, txtInfo, costRow, days, awards, heroModel, img_profession,
    btnFight, btnBuy, OnClickDay, OnClickFight, OnClickBtnBuy)

using M::Language;

namespace {

constexpr auto mode = "HeroContents";

/// Returns the row of a challenge, or null if the calendar doesn't show it.
Ptr<Base_copyactivity_famous> RowOf(int32_t cid)
{
    const auto row = Rows<Base_copyactivity_famous>().Find(cid);
    return row && row->isshow ? row : nullptr;
}

Ptr<Base_pet> HeroOf(int32_t cid)
{
    const auto row = RowOf(cid);
    return row ? DBH().GetBaseData<Base_pet>(row->pid) : nullptr;
}

/// Returns the calendar's entry for today, or null if the server hasn't sent the calendar yet.
Ptr<User_copyactivity_famous_show> Today()
{
    const auto& days = DataPort::heroContentsPort->listShow;
    const auto today = std::ranges::find_if(days, [](const auto& day) { return day->days == day->nowday; });
    return today == days.end() ? nullptr : *today;
}

/// Returns how many attempts at a challenge the player has used up.
int32_t FoughtOf(int32_t cid)
{
    const auto record = DataPort::heroContentsPort->queue.Find(cid);
    return record ? record->num : 0;
}

/// Returns whether the player has fought against the hero of a challenge, whoever won.
bool WasMet(int32_t cid)
{
    const auto record = DataPort::heroContentsPort->queue.Find(cid);
    return record && record->met;
}

}

int32_t HeroContents::selectedCid = 0;

/// Shows a day of the calendar: its hero, and whether the player has fought against him.
void HeroCustomsPass::UpdateUI()
{
    const User_copyactivity_famous_show& day = *Data();
    const bool isPast = day.days < day.nowday;
    img_hero->Data(HeroOf(day.cid));
    img_lock->Shown(day.days > day.nowday);
    img_select->Shown(day.cid == HeroContents::selectedCid);
    txt_status->Shown(isPast || day.days == day.nowday);
    txt_status->text = Language::DebugGet(!isPast ? "dungeons/today" : WasMet(day.cid) ? "dungeons/met" : "dungeons/missed");
    grey = isPast;
}

void HeroContents::OnStart()
{
    ChallengeHub::Enter(*this);
    btnBuy->Shown(false); // until the attempts are known
    selectedCid = 0;
    DataPort::heroContentsPort->onValueChanged.Add(*this, &HeroContents::SetData);
    DataPort::heroContentsPort->onValueChangedShow.Add(*this, &HeroContents::SetData);
    SetData();
    const auto ask = [screen = Ref<HeroContents>(*this)] { Request("CopyActivityCombat.init").Send(*screen); };
    ask();
    EachDay::Call(*this, ask);
}

void HeroContents::OnAfterShow() { ShowTopBackground(false); }
void HeroContents::OnBeforeHide() { ShowTopBackground(true); }

/// Shows or hides the background of the title bar. It is hidden here, because this screen's own picture continues behind the bar.
void HeroContents::ShowTopBackground(bool isShown)
{
    if (const auto bar = MainTop::instances())
        bar->TopBgHandle(isShown);
}

/// Shows the calendar, today's hero and the price of the fight.
void HeroContents::SetData()
{
    const auto today = Today();
    btnFight->grey = !today;
    if (!today || !RowOf(today->cid))
        return;
    std::vector<Ptr<User_copyactivity_famous_show>> round = DataPort::heroContentsPort->listShow;
    std::ranges::stable_sort(round, {}, [](const auto& day) { return day->days; });
    std::erase_if(round, [](const auto& day) { return !HeroOf(day->cid); });
    selectedCid = today->cid;
    days->Rows(round);
    const auto hero = HeroOf(today->cid);
    txt_hero_tip->text = Language::DebugGet("dungeons/herotoday", { hero ? hero->name : "" });
    const std::string& cost = RowOf(today->cid)->cost;
    costAction = cost.starts_with("action:") ? values::ParseInt(values::Entry(cost, 1, ':')) : 0;
    costRow->Shown(costAction > 0);
    txt_strength_number->text = std::to_string(costAction);
    ShowAttempts();
    ShowHero(selectedCid);
}

/// Shows the hero of a day. The button for the fight is only visible for today's hero.
void HeroContents::ShowHero(int32_t cid)
{
    const auto row = RowOf(cid);
    const auto hero = HeroOf(cid);
    if (!row || !hero)
        return;
    selectedCid = cid;
    txtName->text = hero->name;
    txtInfo->text = hero->info;
    heroModel->ShowHero(row->pid);
    img_profession->src = "skillcareer/" + row->type;
    awards->setData(row->awardshow);
    const auto today = Today();
    btnFight->Shown(today && today->cid == cid);
    days->Refresh();
}

void HeroContents::OnClickDay(int32_t row)
{
    const auto day = days->Rows().at(size_t(row)).Record<User_copyactivity_famous_show>();
    if (day->days != day->nowday)
        TipPort::ViewSys(Language::DebugGet(day->days > day->nowday ? "dungeons/herolater" : "dungeons/heropast"));
    ShowHero(day->cid);
}

// ---- Attempts ----

int32_t HeroContents::AttemptsLeft() const
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    const auto today = Today();
    return rule && today ? std::max(0, rule->num - FoughtOf(today->cid)) : 0;
}

void HeroContents::ShowAttempts()
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    txt_number->text = Language::DebugGet("dungeons/heroattempts", { AttemptsLeft(), rule ? rule->num : 0 });
    btnBuy->Shown(AttemptsLeft() < 1);
}

void HeroContents::OnClickBtnBuy()
{
    if (AttemptsLeft() < 1)
        Buy();
}

void HeroContents::Buy()
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
    const int32_t count = bought ? bought->buynum : 0;
    if (!rule || count >= rule->buynum)
        return TipPort::ViewSys(Language::DebugGet("dungeons/heronone"));
    DataPort::copyLiLianNum->tipBuy(
        mode, rule,
        [screen = Ref<HeroContents>(*this)] {
            if (screen)
                screen->ShowAttempts();
        },
        count);
}

// ---- The fight ----

void HeroContents::OnClickFight()
{
    FightEntry::Open(FormationType::NORMAL, *this, [screen = Ref<HeroContents>(*this)] { screen->ToFight(); });
}

/// Starts the fight against today's hero. If no attempt is left, offers another one.
void HeroContents::ToFight()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    const auto today = Today();
    if (now - currTime < 1 || !today)
        return;
    currTime = now;
    if (DataPort::user->data->action < costAction)
        return TipPort::ViewSys(Language::DebugGet(388)); // "Not enough stamina."
    if (AttemptsLeft() < 1)
        return Buy();
    Request("CopyActivityCombat.start", { { "cid", today->cid }, { "type", 1 } }) // type 1: famous heroes
        .Send(*this, [cid = today->cid](HeroContents&, const json::object& reply) {
            const auto row = RowOf(cid);
            if (!row)
                return;
            const auto start = New<FightStartFamous>();
            start->ft = FightEntry::Ticket(reply);
            start->cid = row->id;
            start->battleData = row->battleData;
            start->pid = row->pid;
            M::Battle::GameInfo::LoadBattleScene(start);
        });
}
