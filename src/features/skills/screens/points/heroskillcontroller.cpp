#include "features/skills/screens/points/heroskillcontroller.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/heroes/port.h"
#include "data/player/constantsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillcell.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TipBuySkillDialog, txtContent, btnBuy, btnVip, OnClickBuy, OnClickVip)
DESCRIBE(HeroSkillController, skillAdd, UpdateSkillTime, OnClickAddSkillStudyPoint)
DESCRIBE(HeroSkillCell_MainRole, canUpgrade)
DESCRIBE(HeroSkillControllerMainRole, OnClickResetEquipedSkill, OnClickResetSkillPoint, OnClickAddSkillStudyPoint)
DESCRIBE(HeroSkillReNew, UpdateTime)

using M::Language;

// ---- Buying points ----

/// Shows the price of skill points. Players who can't buy any see a button to the VIP screen instead.
void TipBuySkillDialog::UpdateUI()
{
    constexpr int32_t leastVip = 2;
    const auto& user = *DataPort::user->data;
    const auto vip = DataPort::vip->SelectFirstBase(user.vip);
    const int32_t most = vip ? vip->skillTimes : 0, left = most - user.buySkillTime;
    const auto offer = DBH().SelectFirstDB<Base_cost_get>(
        "base_cost_get", "type = ? and num <= ?", "num DESC", { Base_cost_get::SkillPoints, user.buySkillTime + 1 });
    price_ = offer ? offer->cost : 0;
    btnBuy->Shown(user.vip >= leastVip && left > 0 && offer);
    btnVip->Shown(!btnBuy->Shown());
    txtContent->text = user.vip < leastVip
        ? Language::DebugGet(12113) // "Skill points can be bought from VIP 2."
        // "Buy {1} skill points for {0} pearls? Left today: {2}/{3}"
        : Language::DebugGet(
              12114, { int64_t(price_), int64_t(DataPort::BaseInit->maxHeroSkill), int64_t(std::max(0, left)), int64_t(most) });
}

void TipBuySkillDialog::OnClickBuy()
{
    const auto buy = data->OnClickBuySkill;
    OnBackKey();
    if (DataPort::user->data->spar < price_)
        return TipPort::ViewSys(Language::DebugGet(245)); // "Not enough pearls."
    if (buy)
        buy();
}

void TipBuySkillDialog::OnClickVip()
{
    const auto show = data->OnClickVIP;
    OnBackKey();
    if (show)
        show();
}

// ---- Ordinary heroes ----

void HeroSkillController::OnEnable()
{
    SkillPointPage::OnEnable();
    Repeat(1, 1, "UpdateSkillTime");
}

void HeroSkillController::OnDisable()
{
    SkillPointPage::OnDisable();
    CancelLater("UpdateSkillTime");
}

/// Shows the skills, and the button to buy points if there are none left.
void HeroSkillController::UpdateUI()
{
    SkillPointPage::UpdateUI();
    UpdateSkillTime();
}

void HeroSkillController::UpdateSkillTime()
{
    skillAdd->Shown(DataPort::user->data->skillCount == 0);
    UpdateUISkillPoint();
}

/// Returns the number of skill points, in red if there are none, and the time until the next one.
std::string HeroSkillController::FormatSkillPoint() const
{
    const auto& user = *DataPort::user->data;
    const bool isPending = user.skillCount < DataPort::BaseInit->maxHeroSkill && user.skillCountET != 0;
    const int32_t left = std::max(0, user.skillCountET - Singleton::Instance()->curServerTime());
    // "Skill points: "
    return fmt::format("{}<color=#{}>{}</color> ({})", Language::Get(13018), user.skillCount < 1 ? "d70028FF" : "ffe50aFF", user.skillCount,
        isPending ? Func::dateFormat("xx:xx", left) : Language::Get(13019)); // "full"
}

void HeroSkillController::OnClickAddSkillStudyPoint()
{
    const auto vo = New<TipBuySkillDialogVo>();
    vo->OnClickBuySkill = [self = Ref<HeroSkillController>(*this)] {
        if (self)
            self->Buy();
    };
    vo->OnClickVIP = [] { MainController::OpenUI("VIP"); };
    MainController::OpenUI(UIViewName::TIP_BUY_SKILL_DIALOG, { .data = vo });
}

/// Buys skill points, which is only possible when none are left.
void HeroSkillController::Buy()
{
    if (DataPort::user->data->skillCount <= 0)
        Request("Skill.BuyNum").Send(*this, &HeroSkillController::UpdateSkillTime);
}

// ---- The main hero ----

int32_t HeroSkillControllerMainRole::Points() const { return PetPort::GetCurrentSkillNumByPetID(data->pid); }

/// Returns the rule for the skill's next level, or null.
Ptr<Base_skill_lv> HeroSkillCell_MainRole::NextLv() const
{
    const int32_t sort = data->BSkill()->sort, lv = data->lv + 1;
    return DataPort::pet->ListBaseSkillLv.First([=](const Base_skill_lv& row) { return row.lv == lv && row.sort == sort; });
}

/// Returns the level that the main hero must have to learn the skill or to raise it.
int32_t HeroSkillCell_MainRole::NeededLv() const
{
    const auto rule = data->lv == 0 ? Rule() : nullptr; // level 0: the skill hasn't been learnt yet
    const auto next = data->lv > 0 ? NextLv() : nullptr; // null for the normal attack
    return rule ? rule->lv : std::max(next ? next->pet_lv : 0, data->lv + 1); // A skill's level can't exceed the hero's.
}

namespace {

constexpr int32_t highestLevel = 20; // the highest level that a skill can reach by skill points

}

/// Shows the button to learn or raise the skill, and a mark if the hero's level and the skill points allow that now.
void HeroSkillCell_MainRole::ShowLevel()
{
    const auto& hero = Hero();
    btnUpgrade->Shown(data->lv < highestLevel);
    btnUpgrade->text = Language::DebugGet(data->lv == 0 ? "skills/learn" : "31"); // "Upgrade"
    canUpgrade->Shown(btnUpgrade->Shown() && hero.lv >= NeededLv() && PetPort::GetCurrentSkillNumByPetID(hero.pid) >= 1);
    txtCost->text = "";
}

/// Learns or raises the skill, or tells the player why that isn't possible.
void HeroSkillCell_MainRole::OnUpgradeClick()
{
    const auto& hero = Hero();
    if (data->lv >= highestLevel)
        return TipPort::ViewSys(Language::Get(12035)); // "This skill is as good as it gets."
    if (PetPort::GetCurrentSkillNumByPetID(hero.pid) < 1)
        return TipPort::ViewSys(Language::Get(12036)); // "No skill points left."
    if (hero.lv < NeededLv())
        return TipPort::ViewSys(Language::Get(12037, { std::to_string(NeededLv()) })); // "Your character must reach level # first."
    data->lv == 0 ? Page()->OnLearnSkill(*this) : Page()->OnUpgradeSkill(*this);
}

std::vector<Ptr<User_skill>> HeroSkillControllerMainRole::Listed() const
{
    auto list = data->Skills();
    std::erase_if(list, [](const auto& skill) { return skill->Type() == SkillType::Ultimate; });
    return list;
}

std::string HeroSkillControllerMainRole::FormatSkillPoint() const
{
    return Language::DebugGet(1534, { Points() < 1 ? "ffffffff" : "00ff00ff", int64_t(Points()) }); // "Skill points:…"
}

void HeroSkillControllerMainRole::OnUpgradeSkill(const Ref<HeroSkillCell>& cell)
{
    if (Points() < 1)
        return TipPort::ViewSys(Language::Get(12039)); // "No skill points left."
    SkillPointPage::OnUpgradeSkill(cell);
}

/// Stops the list from scrolling for a moment, so that the player sees which skill has been raised.
void HeroSkillControllerMainRole::OnGrown()
{
    misMoveEnable = 2; // seconds
    tbView->movable = false;
    Teach::StepNext(-1); // continues the tutorial, whatever it waits for
    for (const char* mark : { "role/upgradeSkill/study", "role/upgradeSkill", "role" })
        DataPort::redMessage->UpdateMessageByName(mark);
}

void HeroSkillControllerMainRole::OnDisable()
{
    SkillPointPage::OnDisable();
    misMoveEnable = 0;
}

void HeroSkillControllerMainRole::OnFrame()
{
    if (misMoveEnable <= 0)
        return;
    misMoveEnable -= world.clock.Delta();
    tbView->movable = misMoveEnable <= 0;
}

/// If the skill was in another slot before, the skill of this slot moves there.
void HeroSkillControllerMainRole::Replace(json::object& params, const Ref<FollowObjRes>& from, const Ref<FollowObjRes>& to) const
{
    const auto moved = from->object->Find<HeroSkillIcon>()->UserSkill(), there = to->object->Find<HeroSkillIcon>()->UserSkill();
    if (const int32_t before = SlotOf(*moved); before > 0 && there)
        params[std::to_string(before)] = json::object { { "skillid", there->skillid } };
    SkillPointPage::Replace(params, from, to);
}

/// Sends a request without parameters, and then updates the page.
void HeroSkillControllerMainRole::Ask(const char* request)
{
    WeakTip::onClickBtnNext(object, "XXOOa"); // an event that tutorials may wait for
    Request(request).Send(*this, &HeroSkillControllerMainRole::UpdateUI);
}

/// Takes all skills off their buttons. The request does that if it names no button.
void HeroSkillControllerMainRole::OnClickResetEquipedSkill() { Ask("Skill.ChangeSkill"); }

/// Offers to take back all skill points that were spent, for pearls.
void HeroSkillControllerMainRole::OnClickResetSkillPoint()
{
    const int32_t price = DataPort::gameConfig->GetIntValue(GameConfigName::SKILL_RESET, /*index=*/0);
    // "Reset skills", "Take back all skill points for # pearls?"
    TipDialogVo vo { .title = Language::Get(12040), .content = Language::Get(12041, { std::to_string(price) }), .isAnswer = true };
    vo.onEnter = [self = Ref<HeroSkillControllerMainRole>(*this), price] {
        if (DataPort::user->data->spar < price)
            return TipPort::ViewSys(Language::Get(12042)); // "Not enough pearls."
        if (self)
            self->Ask("Skill.ResetSkillNum");
    };
    TipPort::ViewDialog(std::move(vo));
}

/// Offers to sell skill points, if the player has the necessary VIP level and no points left.
void HeroSkillControllerMainRole::OnClickAddSkillStudyPoint()
{
    const int32_t vip = DataPort::gameConfig->GetIntValue(GameConfigName::SKILL_RESET, /*index=*/1);
    TipDialogVo vo { .title = Language::Get(12043), .isAnswer = true }; // "Skill points"
    if (DataPort::vip->VipLv() < vip) {
        vo.enterBtnName = Language::Get(12044); // "See VIP"
        vo.content = Language::Get(12045, { std::to_string(vip) }); // "Skill points can be bought from VIP #."
        vo.onEnter = [] { MainController::OpenUI("VIP"); };
        return TipPort::ViewDialog(std::move(vo));
    }
    if (Points() > 0)
        return TipPort::ViewSys(Language::DebugGet("skills/pointsleft"));
    const auto& prices = GameConfig::SKILL_BUY_COST;
    const size_t bought = DataPort::user->data->buySkillTime;
    vo.enterBtnName = Language::Get(12046); // "Buy"
    vo.content = Language::Get(12047, { std::to_string(prices[std::min(bought, prices.size() - 1)]) }); // "Buy skill points for # pearls?"
    vo.onEnter = [self = Ref<HeroSkillControllerMainRole>(*this)] {
        if (self)
            self->Ask("Skill.BuyNum");
    };
    TipPort::ViewDialog(std::move(vo));
}

// ---- Points that are added with time ----

/// Requests the new number of skill points when the next one is due.
void HeroSkillReNew::UpdateTime()
{
    constexpr int32_t pause = 60; // seconds between two requests; the first one is a second late, as the server's clock may be behind
    static int32_t toJavaTime = 0; // when the last request was sent
    const auto& user = DataPort::user ? DataPort::user->data : nullptr;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!user || !DataPort::BaseInit || user->skillCountET < 1 || user->skillCount >= DataPort::BaseInit->maxHeroSkill
        || DataPort::BaseInit->renewSkillTime() == -1 || now <= user->skillCountET || now - toJavaTime < pause)
        return;
    toJavaTime = now;
    Request("Skill.Restroe").Quietly().Send(*this);
}
