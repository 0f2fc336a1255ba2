#include "features/dungeons/screens/worldboss/worldboss.h"

#include "battle/flow/fightentry.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/fights/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dungeons/model/rankingplaces.h"
#include "features/dungeons/screens/worldboss/worldbossfight.h"
#include "game/eachday.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/mainscreen/challengehub.h"

#include <ranges>
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(WorldBossCell, rank, helpers, txtName, txtHurt, txtHurtAll)
DESCRIBE(WorldBossPrizeCell, txtName, awards)
DESCRIBE(WorldBossController, txtBossName, txtHelp, txtFight, txt_summary, txt_btn_fight, txtInfo, txt_boss_name, figure, awards,
    worldBossCell, list, prizes, obj_rank_award, btnFight, btnHelp, btnPrize, OnClickFight, OnClickHelp, OnClickPrize, OnClickExplain,
    OnClickClosePrize, OnClickBoss)

using M::Language;

namespace {

constexpr auto mode = "WorldBoss";

const Ptr<Base_worldboss>& Boss() { return DataPort::worldBoss->baseWorldbossToday; }
const Ptr<WorldBossRank>& Own() { return DataPort::worldBoss->userWorldBossRank; }

std::string Of(int32_t left, int32_t all) { return fmt::format("{}/{}", std::max(0, left), all); }

}

/// Shows a player's place in the ranking, with the damage of the player and of each helper.
void WorldBossCell::UpdateUI()
{
    const WorldBossRank& row = *Data();
    constexpr int32_t behindAll = 666; // the rank that Port_WorldBoss assumes for a player who hasn't fought yet
    rank->Shown(row.rankNum >= 0);
    rank->Show(row.rankNum == behindAll ? 0 : row.rankNum);
    for (size_t i = 0; i < txtName.size(); ++i) {
        const bool isThere = i < row.name.size() && !row.name[i].empty();
        const int32_t hurt = i < row.hurt.size() ? row.hurt[i] : 0;
        txtName[i]->text = isThere ? Escaped(row.name[i]) : "---";
        txtHurt[i]->text = !isThere || (i == 0 && hurt < 1) ? "---" : std::to_string(hurt);
    }
    const bool isHelped = std::ranges::count_if(row.name, [](const std::string& name) { return !name.empty(); }) > 1;
    helpers->Shown(isHelped);
    txtHurt.front()->Shown(isHelped); // hidden without helpers, because it would be equal to the total
    txtHurtAll->text = row.total < 1 ? "---" : Func::NumAddUint(row.total);
}

/// Shows the prizes for a range of places, in a column for each boss.
void WorldBossPrizeCell::UpdateUI()
{
    const Base_worldboss_award& band = *Data();
    // "Rank {0}"
    txtName->text
        = Language::DebugGet(17034, { band.start == band.end ? std::to_string(band.start) : fmt::format("{}-{}", band.start, band.end) });
    for (const auto& other : DataPort::worldBoss->ListBaseWorldbossAward()) {
        if (other->start == band.start && other->type >= 1 && size_t(other->type) <= awards.size())
            awards[size_t(other->type) - 1]->setData(other->award);
    }
}

void WorldBossController::OnCreate()
{
    UIViewController::OnCreate();
    for (const Ref<Label>& label : { txtBossName, txtHelp, txtFight, txt_summary })
        label->text = "";
    obj_rank_award->Shown(false);
    for (const Ref<Button>& button : { btnFight, btnHelp, btnPrize })
        button->grey = true; // disabled until the boss is received from the server
    DataPort::worldBoss->onValueChanged.Add(*this, &WorldBossController::Redraw);
}

void WorldBossController::OnStart()
{
    ChallengeHub::Enter(*this);
    Ask();
    EachDay::Call(*this, [screen = Ref<WorldBossController>(*this)] { screen->Ask(); });
}

void WorldBossController::Ask() { Request("WorldBoss.init").Send(*this, &WorldBossController::Redraw); }

/// Shows today's boss, the player's own result, and the ranking. Places that nobody has reached are shown as free.
void WorldBossController::Redraw()
{
    if (!Boss() || !Own())
        return;
    for (const Ref<Button>& button : { btnFight, btnHelp, btnPrize })
        button->grey = false;
    constexpr std::array figures { 2201, 2202 }; // the enemies' ids for the two bosses
    worldBossCell->Data(Own());
    txtBossName->text = Language::DebugGet(Boss()->name);
    txt_summary->text = Language::DebugGet(Boss()->info);
    figure->Data(Rows<Base_enemy>().Find(figures.at(size_t(Boss()->type - 1) % figures.size())));
    txtHelp->text = Language::DebugGet(17014, { Of(Boss()->invite - Own()->invite, Boss()->invite) }); // "{0}"
    std::vector<std::string> shown;
    for (const auto& boss : DataPort::worldBoss->ListBaseWorldboss()) {
        if (boss->type == Boss()->type)
            std::ranges::move(values::Split(boss->awardShow), std::back_inserter(shown));
    }
    awards->setData(shown, /*isShowNum=*/false);
    auto rows = DataPort::worldBoss->queueNotSort;
    FillPlaces(rows, PlacesInRankings, [](int32_t) { return New<WorldBossRank>(json::object(), /*place=*/-1); });
    list->Rows(rows);
    ShowAttempts();
}

// ---- Attempts ----

int32_t WorldBossController::AttemptsLeft() const
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    return rule && Own() ? rule->num - Own()->times : 0;
}

void WorldBossController::ShowAttempts()
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
    const bool canBuy = rule && (!bought || bought->buynum < rule->buynum);
    txtFight->text = Language::DebugGet(17014, { Of(AttemptsLeft(), rule ? rule->num : 0) }); // "{0}"
    txt_btn_fight->text = Language::DebugGet(AttemptsLeft() > 0 || !canBuy ? 17016 : 17015); // "Fight", "Buy a fight"
}

void WorldBossController::OnClickFight()
{
    if (!Boss() || !Own())
        return;
    if (AttemptsLeft() > 0)
        return FightEntry::Open(FormationType::NORMAL, *this, [screen = Ref<WorldBossController>(*this)] { screen->GoFight(); });
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
    const int32_t count = bought ? bought->buynum : 0;
    if (!rule || count >= rule->buynum)
        return TipPort::ViewSys(Language::DebugGet(17017)); // "Nothing left for today."
    DataPort::copyLiLianNum->tipBuy(
        mode, rule,
        [screen = Ref<WorldBossController>(*this)] {
            if (screen)
                screen->Ask(); // requests the boss again, whose data contains the number of attempts
        },
        count);
}

/// Has the server count the attempt, then starts the battle against the player's own boss.
void WorldBossController::GoFight()
{
    Request("WorldBoss.accept_self").Send(*this, [](WorldBossController&) { StartWorldBoss(DataPort::user->Uid()); });
}

// ---- Buttons to other windows ----

void WorldBossController::OnClickHelp()
{
    if (Boss() && Own())
        MainController::OpenUI("WorldBossHelp");
}

void WorldBossController::OnClickPrize()
{
    if (!Boss() || !Own())
        return;
    obj_rank_award->Shown(true);
    ShowPrizes();
}

/// Lists the prizes for the places in the ranking, and the player's own place.
void WorldBossController::ShowPrizes()
{
    std::vector<Ptr<Base_worldboss_award>> bands = DataPort::worldBoss->ListBaseWorldbossAward();
    std::erase_if(bands, [](const auto& band) { return band->type != Boss()->type; });
    prizes->Rows(bands);
    // "Your rank: ", "Unranked"
    txtInfo->text
        = Language::DebugGet(42) + (Own()->rankNum < 1 || Own()->total < 1 ? Language::DebugGet(40) : std::to_string(Own()->rankNum));
    for (const auto& boss : DataPort::worldBoss->ListBaseWorldboss()) // there are two, with the ids 1 and 2
        txt_boss_name.at(boss->id == 1 ? 0 : 1)->text = Language::DebugGet(boss->name);
}

void WorldBossController::OnClickClosePrize() { obj_rank_award->Shown(false); }
void WorldBossController::OnBackKey() { obj_rank_award->object->Active() ? OnClickClosePrize() : UIViewController::OnBackKey(); }
void WorldBossController::OnClickExplain() { TipPort::ViewExplain(21); } // the rules of the world boss

void WorldBossController::OnClickBoss() { MainController::OpenUI("WorldBossReadyFight"); }
