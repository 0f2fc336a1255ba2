#include "features/dungeons/screens/masks/wuling.h"

#include "battle/flow/fightentry.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "core/above/weaktip.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/masksport.h"
#include "data/fights/rows.h"
#include "data/gems-items/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(WuLingMapCell, iconTypeBig, iconTypeSmall, iconHead, txtName)
DESCRIBE(WuLingShopCell, cell, txtName, txtMoney, sell, selectObj)
DESCRIBE(WuLing, mapCont, readyFight, shop, txtResetNum, txtName, txtPowerMy, txtPowerFight, txtTip, txtAction, txtAsk, txtMoney, icon,
    itemView, goods, btnUpdata, btnReset, btnBuy, OnClickFight, OnClickReset, OnClickRefresh, OnClickHelp, OnClickGood, OnClickBuy,
    OnClickClose)
DESCRIBE(WuLingTipBuy, icon, txtName, txtProperty, txtMoney, btnBuy, OnClickBuy, OnClickClose)

using M::Language;

namespace {

constexpr int32_t merchant = 0; // the type of mask that stands for a merchant

const M::Battle::FightEndRequest wulin(FightStartTypeEnum::Wulin, [](M::Battle::FightEnd& end) {
    const FightStartWulin& start = *end.mode->fightStartWulin();
    end.request = "Flourish.endFight";
    end.parameters = { { "FT", start.ft }, { "idx", start.enterIndex }, { "isWin", end.isWin ? 1 : 0 } };
});

std::string MaskPicture(const Base_flourish_mask& mask) { return fmt::format("icon/mask/mask{}", mask.type); }

int32_t ResetsLeft()
{
    const auto& map = DataPort::wulin->MyFlourish();
    const auto limits = DataPort::vip->GetCurrLvBase();
    return map && limits ? std::max(0, limits->compete_num - map->reset) : 0;
}

/// Returns the price for the next reset or refresh, or an empty text if the table has none.
std::string NextPrice()
{
    const auto& map = DataPort::wulin->MyFlourish();
    const auto step = Base_cost_get::GetBase(Base_cost_get::Masks, map ? map->reset : 0);
    return step ? fmt::format("spar:{}", step->cost) : "";
}

}

// ---- The map ----

void WuLingMapCell::SetData(Ptr<WuLingMapCell_VO> place)
{
    vo = std::move(place);
    const bool isFight = vo->status == WuLingMapCell_VO::Fight;
    object->name = isFight && vo->baseMask->type != merchant ? "openMask" : "WuLingMapCell"; // tutorials find it by its name
    Shown(vo->status != WuLingMapCell_VO::Spent);
    const auto enemy = vo->baseData->enemy();
    iconHead->Shown(isFight);
    iconHead->src = enemy ? "icon/head/" + enemy->urlPic : "";
    iconTypeSmall->Shown(isFight);
    iconTypeBig->Shown(!isFight);
    iconTypeSmall->src = iconTypeBig->src = MaskPicture(*vo->baseMask);
    txtName->text = vo->baseMask->name;
}

void WuLingShopCell::UpdateUI()
{
    const auto shown = New<CommonCellData>(Data()->award);
    cell->Data(shown);
    txtName->text = shown->name;
    // "Sold"
    txtMoney->text = Data()->isSold ? Language::DebugGet(5030) : Func::MoneyItemToIcon(Data()->cost, 24, " ", /*isChangeNum=*/true);
    sell->Shown(Data()->isSold);
    selectObj->Shown(isChosen);
}

void WuLing::OnCreate()
{
    UIViewController::OnCreate();
    txtResetNum->text = "";
    shop->Shown(false);
    readyFight->Shown(false);
    btnUpdata->Shown(DataPort::BaseInit && !DataPort::BaseInit->flour_refresh.empty());
    DataPort::wulin->onValueChangedFlourish.Add(*this, &WuLing::InitCB);
    DataPort::wulin->onValueChangedShop.Add(*this, &WuLing::ShowShop);
    DataPort::user->onValueChanged.Add(*this, &WuLing::OnUser);
}

void WuLing::OnStart()
{
    ChallengeHub::Enter(*this);
    InitCB(); // shows the data that the client has already
    Request("Flourish.init").Send(*this, &WuLing::InitCB);
}

/// Updates the map and the number of resets. Called after each reply of the server.
void WuLing::InitCB()
{
    BuildMap();
    ShowResets();
}

/// Updates the number of resets and the preparation of the fight, because the line-up may have changed.
void WuLing::OnUser(Ptr<User>)
{
    ShowResets();
    if (readyFight->Shown())
        ShowReady();
}

/// Creates the places on the map. The fields of the player's record are lists with an entry for each place.
void WuLing::BuildMap()
{
    for (const Ref<WuLingMapCell>& cell : listCell)
        cell->object->Destroy(When::Now);
    listCell.clear();
    const auto& map = DataPort::wulin->MyFlourish();
    if (!map)
        return;
    const auto masks = values::Numbers(map->mask), powers = values::Numbers(map->recommend), states = values::Numbers(map->status),
               indexes = values::Numbers(map->poindex), fights = values::Numbers(map->fight);
    const auto places = values::Split(map->pos, '|');
    for (size_t i = 0; i < std::min({ masks.size(), powers.size(), states.size(), indexes.size(), fights.size() }); ++i) {
        const auto place = New<WuLingMapCell_VO>();
        place->index = int32_t(i);
        place->status = states[i];
        place->fight = powers[i];
        place->baseData = Rows<Base_flourish>().Find(fights[i]);
        place->baseMask = Rows<Base_flourish_mask>().Find(masks[i]);
        if (!place->baseData || !place->baseMask || indexes[i] < 0 || size_t(indexes[i]) >= places.size())
            continue;
        const auto at = values::Numbers(places[size_t(indexes[i])]);
        const Ref<WuLingMapCell> cell = templates.Make("WuLingMapCell", world, mapCont->object)->Find<WuLingMapCell>();
        cell->x = float(at.at(0));
        cell->y = float(at.at(1));
        cell->SetData(place);
        if (cell->object->name == "openMask") { // only the last one keeps the name by which the tutorial finds it
            for (const Ref<WuLingMapCell>& other : listCell)
                other->object->name = "WuLingMapCell";
        }
        cell->picked.Add(*this, &WuLing::OnClickMap);
        listCell.push_back(cell);
    }
}

void WuLing::ShowResets()
{
    txtResetNum->text = Language::DebugGet(14506, { ResetsLeft() }); // "New maps left today: {0}"
    btnReset->grey = ResetsLeft() < 1;
}

/// Opens what is at this place: a fight, the shop of a merchant, or a mask for sale.
void WuLing::OnClickMap(Ptr<WuLingMapCell_VO> place)
{
    if (place->status == WuLingMapCell_VO::Spent)
        return;
    world.Get<audio::Mixer>().Play("Click2");
    chosen_ = place;
    if (place->status == WuLingMapCell_VO::Fight) {
        ShowReady();
        return WeakTip::onClickBtnNext(object, "WuLingOpenFight"); // an event that tutorials may wait for
    }
    WeakTip::onClickBtnNext(object, "WuLingOpenShop");
    if (place->baseMask->type == merchant)
        return InitShop();
    MainController::OpenUI("WuLingTipBuy", { .data = place });
}

void WuLing::OnClickHelp() { TipPort::ViewExplain(39); } // the rules of the contest

void WuLing::OnClickClose()
{
    readyFight->Shown(false);
    shop->Shown(false);
}

/// Closes the panel in front of the map, or the screen if there is none.
void WuLing::OnBackKey() { readyFight->object->Active() || shop->object->Active() ? OnClickClose() : UIViewController::OnBackKey(); }

// ---- A new map ----

/// Asks the player to confirm the price, then sends the request. Without a price there is no question.
void WuLing::Pay(const Ref<Button>& button, const char* request, const std::string& price)
{
    const auto send = [screen = Ref<WuLing>(*this), request, price] {
        if (screen && (price.empty() || DataPort::item->GetUserIsHasNum(price, /*isTip=*/true)))
            Request(request).Send(*screen, &WuLing::InitCB);
    };
    // "{1}: pay {0} pearls?"
    price.empty() ? send()
                  : TipPort::ViewAnswer(Language::DebugGet(14514, { std::string(values::Entry(price, 1, ':')), button->text }), send);
}

void WuLing::OnClickReset()
{
    if (ResetsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(14507)); // "No more today."
    const std::string price = NextPrice();
    Pay(btnReset, "Flourish.reset", price == "spar:0" ? "" : price);
}

void WuLing::OnClickRefresh()
{
    const auto& map = DataPort::wulin->MyFlourish();
    const auto states = map ? values::Numbers(map->status) : std::vector<int32_t>();
    // a refresh changes the masks of enemies that aren't beaten, so there must be one
    if (std::ranges::find(states, int32_t(WuLingMapCell_VO::Fight)) == states.end())
        return TipPort::ViewSys(Language::DebugGet(14515)); // "Nobody is left to beat on this map."
    const std::string price = NextPrice();
    Pay(btnUpdata, "Flourish.refreshData", price.empty() ? std::string(values::Entry(DataPort::BaseInit->flour_refresh, 0, ',')) : price);
}

// ---- The fight ----

/// Shows the preparation of the fight at the chosen place.
void WuLing::ShowReady()
{
    const auto enemy = chosen_->baseData->enemy();
    const int32_t power = DataPort::pet->GetFightNumFormation(FormationType::NORMAL);
    txtTip->text = Language::DebugGet(chosen_->baseMask->type != merchant ? 14502 : 14508); // "Win, and you can buy the…", "Win, and the…"
    txtName->text = enemy ? enemy->name : "";
    txtAction->text = chosen_->baseData->needAction > 0 ? std::to_string(chosen_->baseData->needAction) : "";
    itemView->setData(chosen_->baseData->awards, /*isShowNum=*/false);
    if (enemy) {
        const auto shown = New<CommonCellData>(Any(enemy));
        shown->hideLv = true;
        icon->Data(shown);
    }
    // "Recommended power "
    txtPowerFight->text
        = fmt::format("{}<color={}>{}</color>", Language::DebugGet(387), power < chosen_->fight ? "red" : "green", chosen_->fight);
    txtPowerMy->text = Language::DebugGet("dungeons/yourteam") + " " + Language::DebugGet(63) + std::to_string(power); // "Power "
    shop->Shown(false);
    readyFight->Shown(true);
}

void WuLing::OnClickFight()
{
    const int32_t cost = chosen_ ? chosen_->baseData->needAction : 0;
    if (!chosen_)
        return;
    if (DataPort::user->data->action < cost)
        return TipPort::ViewSys(Language::DebugGet(388)); // "Not enough stamina."
    FightEntry::Open(FormationType::NORMAL, *this, [screen = Ref<WuLing>(*this)] { screen->ToFight(); }, fmt::format("action:{}", cost));
}

/// Asks the server for the fight at the chosen place, then starts it.
void WuLing::ToFight()
{
    const auto level = Rows<Base_flourish_fight>().First([](const Base_flourish_fight& row) { return row.lv == DataPort::user->Lv(); });
    if (!chosen_ || !level)
        return;
    Request("Flourish.startFight", { { "fid", chosen_->baseData->id } })
        .Send(*this, [place = chosen_, level](WuLing&, const json::object& reply) {
            const Base_flourish& row = *place->baseData;
            const auto start = New<FightStartWulin>();
            start->ft = FightEntry::Ticket(reply);
            start->name = row.name;
            start->conditionInfo = row.conditionInfo;
            start->time = row.passTime;
            start->battleData = row.battleData;
            start->jsonData = row.enemyData;
            start->enterIndex = place->index;
            start->enemyFight = place->fight;
            start->battleLv = level->battleLv;
            start->battleDataSetting = level->battleDataSetting;
            M::Battle::GameInfo::LoadBattleScene(start);
        });
}

// ---- The merchant ----

/// Requests the goods of the merchant at the chosen place, then shows them.
void WuLing::InitShop()
{
    Request("Flourish.initShop", { { "idx", chosen_->index } }).Send(*this, [](WuLing& screen) {
        screen.readyFight->Shown(false);
        screen.shop->Shown(true);
        screen.ShowShop();
    });
}

/// Lists the goods of the merchant.
void WuLing::ShowShop()
{
    const auto record = DataPort::wulin->MyShop();
    if (!record)
        return;
    const auto awards = values::Split(record->goods), costs = values::Split(record->cost), states = values::Split(record->status);
    std::vector<Ptr<WuLingShopCell_VO>> rows;
    for (size_t i = 0; i < std::min({ awards.size(), costs.size(), states.size() }); ++i)
        rows.push_back(New<WuLingShopCell_VO>(WuLingShopCell_VO { awards[i], costs[i], states[i] != "0" }));
    goods->Rows(rows);
    if (!rows.empty())
        goods->Chosen(std::min(good_, int32_t(rows.size()) - 1));
    ShowGood();
}

void WuLing::OnClickGood(int32_t row)
{
    good_ = row;
    ShowGood();
}

/// Shows the chosen article with its price. If it was bought already, the button is grey.
void WuLing::ShowGood()
{
    const auto& rows = goods->Rows();
    btnBuy->grey = size_t(good_) >= rows.size();
    if (btnBuy->grey)
        return;
    const auto good = rows[size_t(good_)].Record<WuLingShopCell_VO>();
    const CommonCellData shown(good->award);
    // "Buy {0}"
    txtAsk->text = Language::DebugGet(5006, { fmt::format("{} {}", Func::ColorQuality(shown.name, shown.quality), shown.num) });
    txtMoney->text = good->isSold ? "" : Func::MoneyItemToIcon(good->cost, 28, " ", /*isChangeNum=*/true);
    btnBuy->grey = good->isSold;
}

void WuLing::OnClickBuy()
{
    const auto good = goods->Rows().at(size_t(good_)).Record<WuLingShopCell_VO>();
    if (good->isSold)
        return TipPort::ViewSys(Language::DebugGet(5015)); // "You have bought this already."
    if (!DataPort::item->GetUserIsHasNum(good->cost, /*isTip=*/true))
        return;
    Request("Flourish.buyShop", { { "gid", good_ } }).Send(*this, [](WuLing&, const json::object& reply) { TipPort::ShowAwards(reply); });
}

// ---- The window to buy a mask ----

void WuLingTipBuy::UpdateUI()
{
    const Base_flourish_mask& mask = *Data()->baseMask;
    txtName->text = mask.name;
    icon->src = MaskPicture(mask);
    txtMoney->text = Language::DebugGet(14509, { Func::MoneyItemToIcon(mask.cost, 28, " ", /*isChangeNum=*/true) }); // "It costs {0}"
    txtProperty->text = values::Join(mask.GetProp().ToStringArray(" +"), "  ");
}

void WuLingTipBuy::OnClickBuy()
{
    if (Data()->status != WuLingMapCell_VO::Mask)
        return;
    const std::string kind(values::Entry(Data()->baseMask->cost, 0, ':'));
    if ((kind == "gold" || kind == "spar") && DataPort::user->Has(kind) < Data()->baseMask->money())
        return TipPort::ViewSys(Language::DebugGet(kind == "gold" ? 62 : 345)); // "Not enough gold.", "Not enough pearls."
    Request("Flourish.buyMask", { { "idx", Data()->index } }).Send(*this, [](WuLingTipBuy& screen) {
        if (const auto role = DataPort::pet->GetRoleMain()) // the new mask has changed the attributes of the main role
            role->UpdateData();
        DataPort::pet->UpdateFightlv();
        TipPort::ViewSys(Language::DebugGet(5016)); // "Bought."
        screen.OnClickClose();
    });
}

void WuLingTipBuy::OnClickClose() { MainController::CloseUI("WuLingTipBuy"); }
