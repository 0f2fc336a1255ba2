#include "features/dungeons/screens/challenges/rewardorder.h"

#include "battle/flow/fightentry.h"
#include "battle/flow/gameinfo.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerecords.h"
#include "data/fights/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/dungeons/model/rewardorder.h"
#include "game/eachday.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(RewardOrder_type_cell, icon, img_job, txt_hero_number, txt_icon_number, obj_status, obj_select)
DESCRIBE(RewardOrder_frame, filled, empty, ri_hero, img_property, txtName, txt_frame_number, txt_frame_icon_number, txt_frame_fight)
DESCRIBE(RewardOrder, mainPage, selectPage, obj_tip, frames, rewardOrder_Types, txt_reset_num, txt_multiple_number, img_multiple,
    txt_recommend_fight, txt_fight, txtChosen, icon_hero, btnFight, btnReset, OnClickFrame, OnClickConfirm, ReturnMain, OnClickFight,
    OnClickChangeHero, OnClickReset, OnClickHelp, OnClickFirst, OnClickSecond, OnClickThird)

using M::Language;

namespace {

/// The number of orders that the player can choose. The page has a frame for each (RewardOrder.xml), and four texts say it, too: 15521,
/// 20524, 717004 and dungeons/choosebounty.
constexpr size_t most = 3;

Ptr<Base_enemy> EnemyOf(const Base_rewardorder_enemy& order) { return DBH().GetBaseData<Base_enemy>(std::string_view(order.eid)); }

/// The pictures for the kinds of orders. The bar at the bottom shows each kind that the player has chosen.
constexpr std::array kinds { "ui/sword", "ui/bow", "ui/flame", "ui/shield" };

theme::Color QualityColor(const Base_rewardorder_enemy& order)
{
    return theme::Color::Read(fmt::format("q{}", std::clamp(order.quality, 0, 6)));
}

/// Returns the row for a fight of this quality at the player's level, or null.
Ptr<Base_rewardorder_fight> FightOf(const RewardOrder_type_cellVo& order)
{
    return DataPort::port_RewardOrder->BaseRewardorderFights.First(
        [&](const Base_rewardorder_fight& row) { return row.lv == DataPort::user->Lv() && row.quality == order.base_->quality; });
}

constexpr int32_t done = 2; // the status of an order that has been fulfilled

std::string Setting(std::string_view type)
{
    const auto row = DataPort::port_RewardOrder->BaseRewardorder.First([&](const Base_rewardorder& each) { return each.type == type; });
    return row ? row->val : "";
}

}

// ---- An order in the lists ----

/// Shows a bounty order with its enemy, its award and its state.
void RewardOrder_type_cell::UpdateUI()
{
    const RewardOrder_type_cellVo& order = *Data();
    const auto shown = New<CommonCellData>(Any(EnemyOf(*order.base_)));
    shown->hideLv = true;
    icon->Data(shown);
    img_job->tint = QualityColor(*order.base_);
    txt_hero_number->text = fmt::format("X{}", order.base_->num);
    txt_icon_number->text = std::to_string(order.award);
    // `obj_status` contains the marks for a chosen order, for one that can be chosen, and for a fulfilled one.
    for (size_t i = 0; i < obj_status.size(); ++i)
        obj_status[i]->Shown(order.bSelect && order.status != done ? i == 0 : int32_t(i) == order.status);
    obj_select->Shown(order.bSelect);
}

void RewardOrder_frame::SetData(const Ptr<RewardOrder_type_cellVo>& order)
{
    filled->Shown(bool(order));
    img_property->Shown(bool(order));
    empty->Shown(!order);
    frame = order ? "slotranked" : "panel";
    tint = order ? QualityColor(*order->base_) : theme::Color();
    if (!order)
        return;
    const auto enemy = EnemyOf(*order->base_);
    img_property->src = kinds.at(size_t(std::clamp<int32_t>(order->base_->type, 1, kinds.size())) - 1);
    ri_hero->src = enemy ? "icon/head/" + enemy->urlPic : "";
    txtName->text = enemy ? enemy->name : "";
    txt_frame_number->text = Language::DebugGet(15011, { order->base_->num }); // "Enemies: {0}"
    txt_frame_icon_number->text = std::to_string(order->award);
    txt_frame_fight->text = std::to_string(order->fight);
}

// ---- The screen ----

void RewardOrder::OnStart()
{
    ChallengeHub::Enter(*this);
    DataPort::user->onValueChanged.Add(*this, &RewardOrder::OnUser);
    selectPage->Shown(false);
    ShowChoice();
    // At the start of each day there are new orders.
    EachDay::Call(*this, [screen = Ref<RewardOrder>(*this)] { Request("RewardOrder.init").Send(*screen, &RewardOrder::RenewOffer); });
}

void RewardOrder::OnAfterShow() { Request("RewardOrder.init").Send(*this, &RewardOrder::Entered); }

/// Called when the server has sent the player's record.
void RewardOrder::Entered()
{
    ResetNumberHandle();
    ChangeHeroHandle();
}

/// Reads the offered orders from the player's record, whose fields have a column for each list, separated by '|'.
void RewardOrder::InitView()
{
    const auto& record = DataPort::port_RewardOrder->user_Rewardorder;
    for (Orders& list : offer_)
        list.clear();
    if (!record)
        return;
    const auto columns = [](const std::string& text) {
        std::vector<std::vector<std::string>> all;
        for (const std::string& column : values::Split(text, '|'))
            all.push_back(values::Split(column));
        all.resize(std::tuple_size_v<decltype(offer_)>);
        return all;
    };
    const auto fights = columns(record->fightData), powers = columns(record->comdatData), awards = columns(record->awardData),
               states = columns(record->statusData);
    for (size_t list = 0; list < offer_.size(); ++list) {
        const size_t count = std::min({ fights[list].size(), powers[list].size(), awards[list].size(), states[list].size() });
        for (size_t i = 0; i < count; ++i) {
            const auto row = DataPort::port_RewardOrder->BaseRewardorderEnemies.Find(values::ParseInt(fights[list][i]));
            if (!row)
                continue;
            constexpr size_t orders = 5; // number of orders in each list
            const int32_t status = values::ParseInt(states[list][i]), award = values::ParseInt(values::Entry(awards[list][i], 1, ':'));
            offer_[list].push_back(
                New<RewardOrder_type_cellVo>(RewardOrder_type_cellVo { row, status, /*bSelect=*/false, int32_t(list * orders + i),
                    values::ParseInt(powers[list][i]), status == done ? 0 : award })); // a fulfilled order has no award any more
        }
    }
}

void RewardOrder::ShowLists()
{
    for (size_t list = 0; list < offer_.size(); ++list) {
        for (const auto& order : offer_[list])
            order->bSelect = std::ranges::find(temporary_, order) != temporary_.end();
        rewardOrder_Types.at(list)->Rows(offer_[list]);
    }
    txtChosen->text = fmt::format("{}/{}", temporary_.size(), most);
}

void RewardOrder::OnClickFrame()
{
    if (std::exchange(isFirst, false))
        InitView();
    temporary_ = chosen_;
    mainPage->Shown(false);
    selectPage->Shown(true);
    ShowLists();
    WeakTip::onClickBtnNext(object, "RewardSelect"); // an event that tutorials may wait for
}

void RewardOrder::OnClickList(int32_t list, int32_t row)
{
    const auto order = offer_.at(size_t(list)).at(size_t(row));
    if (std::erase(temporary_, order) == 0) {
        if (temporary_.size() >= most)
            return TipPort::ViewSys(Language::DebugGet(15521)); // "You can take three at most."
        temporary_.push_back(order);
    }
    order->bSelect = !order->bSelect;
    rewardOrder_Types.at(size_t(list))->Refresh();
    txtChosen->text = fmt::format("{}/{}", temporary_.size(), most);
}

void RewardOrder::OnClickConfirm()
{
    if (temporary_.size() >= most)
        return ToEnter();
    TipPort::ViewAnswer(Language::DebugGet(15522), [screen = Ref<RewardOrder>(*this)] { // "You could take three. Continue with…"
        if (screen)
            screen->ToEnter();
    });
}

/// Accepts the choice, and goes back to the main page.
void RewardOrder::ToEnter()
{
    chosen_ = temporary_;
    ShowChoice();
    ReturnMain();
}

void RewardOrder::ReturnMain()
{
    temporary_ = chosen_;
    mainPage->Shown(true);
    selectPage->Shown(false);
}

/// Shows the chosen orders, the sum of their awards, and the power that they need together.
void RewardOrder::ShowChoice()
{
    i_recommend_fight = 0;
    int32_t award = 0;
    std::set<int32_t> types;
    for (size_t i = 0; i < frames.size(); ++i) {
        const auto order = i < chosen_.size() ? chosen_[i] : nullptr;
        frames[i]->SetData(order);
        i_recommend_fight += order ? order->fight : 0;
        award += order ? order->award : 0;
        if (order)
            types.insert(order->base_->type);
    }
    for (size_t i = 0; i < img_multiple.size(); ++i) // the number of different kinds among the chosen orders
        img_multiple[i]->grey = i >= std::max<size_t>(1, types.size());
    obj_tip->Shown(chosen_.empty());
    btnFight->grey = chosen_.empty();
    txt_recommend_fight->Shown(!chosen_.empty());
    txt_recommend_fight->text = Language::DebugGet(387) + std::to_string(i_recommend_fight); // "Recommended power "
    txt_multiple_number->text = std::to_string(award);
    ChangeHeroHandle();
}

// ---- The hero who fights ----

/// Shows the hero of the line-up, and whether its power suffices for the chosen orders.
void RewardOrder::ChangeHeroHandle()
{
    const auto heroes = DataPort::pet->GetUserPetsInPosition(FormationType::REWARD);
    if (heroes.empty())
        return;
    icon_hero->Data(New<CommonCellData>(Any(heroes.front())));
    icon_hero->onPointerClick = [screen = Ref<RewardOrder>(*this)](const Ref<CommonCell>&) {
        if (screen)
            screen->OnClickChangeHero();
    };
    const int32_t power = heroes.front()->FightPower();
    // "Your hero's power "
    txt_fight->text
        = fmt::format("{}<color={}>{}</color>", Language::DebugGet(15010), power >= i_recommend_fight ? "#07FF00" : "#FF000A", power);
}

void RewardOrder::OnClickChangeHero()
{
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::REWARD;
    lineUp->btnType = 1; // the button saves the line-up
    lineUp->fujiangShow = false; // without a place for a lieutenant
    lineUp->API_CB = [screen = Ref<RewardOrder>(*this)] {
        if (screen)
            screen->ChangeHeroHandle();
    };
    MainController::OpenUI("FormationV2", { .data = lineUp });
}

// ---- New orders ----

/// Updates the button that replaces the offered orders, and its price.
void RewardOrder::ResetNumberHandle()
{
    const auto& record = DataPort::port_RewardOrder->user_Rewardorder;
    if (!record)
        return;
    const auto limits = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    const int32_t free = values::ParseInt(Setting("FreeTimes"));
    b_reset = limits && record->resetNum < limits->wanted_num;
    btnReset->grey = !b_reset;
    const auto step = Base_cost_get::GetBase(Base_cost_get::Bounties, record->resetNum - free);
    const std::string cost = step ? fmt::format("spar:{}", step->cost) : Setting("NotFreeCost");
    txt_reset_num->text = !b_reset ? Language::DebugGet(14507) // "No more today."
        : record->resetNum < free  ? Language::DebugGet(15009) // "New bounties: free"
                                   : Language::DebugGet(352) + Func::MoneyItemToIcon(cost, 26, " ", /*isChangeNum=*/true); // "New…"
}

void RewardOrder::OnClickReset()
{
    if (!b_reset)
        return TipPort::ViewSys(Language::DebugGet(14507)); // "No more today."
    Request("RewardOrder.resetData").Send(*this, &RewardOrder::RenewOffer);
}

/// Shows new orders, of which none is chosen yet.
void RewardOrder::RenewOffer()
{
    chosen_.clear();
    temporary_.clear();
    InitView();
    isFirst = false;
    ShowChoice();
    ShowLists();
    ResetNumberHandle();
}

void RewardOrder::OnClickHelp() { TipPort::ViewExplain(40); } // the rules of the bounty orders

// ---- The fight ----

void RewardOrder::OnClickFight()
{
    if (chosen_.empty())
        return TipPort::ViewSys(Language::DebugGet(15008)); // "Choose a bounty first."
    if (M::Battle::GameInfo::isLoadFight())
        return;
    const auto reward = New<User_copyactivity_reward>();
    for (const auto& order : chosen_) {
        const auto fight = FightOf(*order);
        if (!fight) // the table has no fight for this level
            return TipPort::ViewSys(Language::DebugGet("dungeons/nobounty"));
        reward->baseFightList.push_back(fight);
        reward->baseEnemyList.push_back(order->base_);
        reward->indexList.push_back(order->Index);
    }
    reward->enemyFight = i_recommend_fight;
    Request("RewardOrder.startFight").Send(*this, [reward](RewardOrder&, const json::object& reply) {
        M::Battle::GameInfo::LoadBattleScene(reward, FightEntry::Ticket(reply));
    });
}
