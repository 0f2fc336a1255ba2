#include "features/mounts/screens/rideinfopanel.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/mounts/model/ridecosts.h"
#include "features/mounts/screens/ridedressupv2.h"
#include "features/mounts/screens/ridelist.h"
#include "net/request.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/costrow.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(RidePropPanel)
DESCRIBE(RideComCell)
DESCRIBE(RideInfo, rideComCell, txtRideName, txtRideInfo)
DESCRIBE(RideInfoPanel, txtName, txtLv, txtType, txtInfo, txtTitle, txtNoBuyInfo, btnBuy, btnPut, btnDown, cellList, starM, propertyCell,
    onClickBuyRide, onPutOrDown)

using M::Language;

void RidePropPanel::setData(const Ptr<User_ride>& ride)
{
    // Mounts have only these ten attributes.
    constexpr std::pair<PropertyField, float Property::*> listed[] { { PropertyField::Hp, &Property::hp },
        { PropertyField::Energy, &Property::energy }, { PropertyField::PAtk, &Property::pAtk }, { PropertyField::PDef, &Property::pDef },
        { PropertyField::MAtk, &Property::mAtk }, { PropertyField::MDef, &Property::mDef }, { PropertyField::PArP, &Property::pArP },
        { PropertyField::MArP, &Property::mArP }, { PropertyField::Crit, &Property::crit },
        { PropertyField::Tenacity, &Property::tenacity } };
    const Property& present = ride->Property();
    const Property& next = ride->lv < ride->BaseRide()->lvMax ? ride->PropertyNextLV() : present;
    Property::Texts now, later;
    for (const auto& [field, value] : listed) {
        if (present.*value <= 0)
            continue;
        now.emplace_back(Property::GetFieldName(field), values::Fixed(present.*value, 0));
        later.emplace_back(Property::GetFieldName(field), values::Fixed(next.*value, 0));
    }
    Show(now, later);
}

void RideComCell::UpdateUI()
{
    DressUpComCell::UpdateUI();
    SetGrey(!DataPort::ride->IsContainRideId(data->id));
}

void RideComCell::OnClickCommonCell(Ref<CommonCell> clicked)
{
    DressUpComCell::OnClickCommonCell(clicked);
    if (onClick)
        onClick(*this);
}

void RideInfo::UpdateUI()
{
    const auto ride = DataPort::ride->GetUserRideId(data->id);
    rideComCell->Data(data);
    txtRideInfo->text = data->info;
    const std::string level = !ride ? fmt::format("0/{}", data->lvMax)
        : ride->lv < data->lvMax    ? fmt::format("{}/{}", ride->lv, data->lvMax)
                                    : "Max";
    txtRideName->text = Language::DebugGet(19082, { data->name, level }); // "{0}  Lv. {1}"
}

void RideInfoPanel::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::ride->onValueChanged.Add(*this, &RideInfoPanel::OnRidesChanged);
}

/// Updates the window. If the mount has grown into its next form, that one is shown.
void RideInfoPanel::OnRidesChanged()
{
    const auto next
        = DataPort::ride->IsContainRideId(data->dataBase->id) ? nullptr : DataPort::ride->SelectFirstBase(data->dataBase->nextId);
    Data(New<RideListCell_VO>(next && DataPort::ride->IsContainRideId(next->id) ? next : data->dataBase));
}

/// Shows a mount and what the player can do next: buy it, raise its level, or let it grow into its next form.
void RideInfoPanel::UpdateUI()
{
    const Base_ride& row = *data->dataBase;
    const Ptr<User_ride>& ride = data->dataUser;
    txtNoBuyInfo->text = "";
    txtName->text = row.name;
    txtType->text = row.typeinfo;
    starM->setNum(row.rare);
    txtInfo->text = row.info;
    txtInfo->Shown(!ride);
    propertyCell->Shown(bool(ride));
    btnDown->Shown(ride && data->isRide);
    btnPut->Shown(ride && !data->isRide && ride->lv > 0);
    btnBuy->grey = false;
    txtTitle->text = Language::DebugGet(ride ? 3022 : 3023); // "Stats", "About"
    txtLv->text = ride ? Language::DebugGet(340, { std::to_string(ride->lv) }) : ""; // "Lv. {0}"
    if (!ride) {
        if (row.cost.empty())
            txtNoBuyInfo->text = row.nobuyinfo;
        return ShowMain(row.cost.empty() ? "4" : "3", row.cost); // "Get more", "Buy"
    }
    propertyCell->setData(ride);
    if (ride->lv < row.lvMax) {
        needCoin_ = RidePort::GetRideNextCostCoin(row, ride->lv + 1);
        needFood_ = RidePort::GetRideNextCostFood(row, ride->lv + 1);
        return ShowMain("31", fmt::format("food:{},gold:{}", needFood_, needCoin_)); // "Upgrade"
    }
    const auto next = DataPort::ride->SelectFirstBase(row.nextId);
    btnBuy->grey = !next;
    ShowMain(next ? "mounts/form" : "364", next ? row.upcost : ""); // "New form", "Fully grown"
    txtNoBuyInfo->text = next ? Language::DebugGet("mounts/becomes", { next->name }) : "";
}

/// Sets the text of the main button, and the price next to it.
void RideInfoPanel::ShowMain(std::string_view text, const std::string& costs)
{
    btnBuy->text = Language::DebugGet(text);
    cellList->Shown(!costs.empty());
    cellList->Show(costs);
}

/// Buys the mount or, if the player has it, raises its level or lets it grow into its next form.
void RideInfoPanel::onClickBuyRide()
{
    const Base_ride& row = *data->dataBase;
    if (data->dataUser)
        return data->dataUser->lv >= row.lvMax && row.nextId != 0 ? ApiUpGradeApi() : ApiUpLvRide();
    if (!row.cost.empty())
        return ApiBuyRide();
    if (!row.jump.empty())
        MainController::OpenUI(row.jump);
}

/// Raises the mount's level, or shows why that isn't possible.
void RideInfoPanel::ApiUpLvRide()
{
    const Ptr<User>& user = DataPort::user->GetUser();
    // The number of the text that says why the level can't be raised (it is the highest one, or gold or food is missing), or 0.
    const int32_t refusal = data->dataUser->lv >= data->dataBase->lvMax ? 3024
        : user->gold < needCoin_                                        ? 62
        : user->food < needFood_                                        ? 3025
                                                                        : 0;
    refusal != 0 ? TipPort::ViewSys(Language::DebugGet(refusal)) : Send("Ride.LvUp", /*isLevel=*/true);
}

/// Lets the mount grow into its next form, or shows why that isn't possible.
void RideInfoPanel::ApiUpGradeApi()
{
    const Base_ride& row = *data->dataBase;
    // The number of the text that says why the mount can't take its next form (it isn't fully grown, or has no other form), or 0.
    const int32_t refusal = data->dataUser->lv < row.lvMax ? 3027 : row.nextId == 0 ? 3028 : RideCosts::Lacking(row.upcost);
    refusal != 0 ? TipPort::ViewSys(Language::DebugGet(refusal)) : Send("Ride.RankUp", /*isLevel=*/true);
}

/// Buys the mount, or shows why that isn't possible.
void RideInfoPanel::ApiBuyRide()
{
    // The number of the text that says why the mount can't be bought (it is the player's already, or something is missing), or 0.
    const int32_t refusal = data->dataUser ? 3026 : RideCosts::Lacking(data->dataBase->cost);
    refusal != 0 ? TipPort::ViewSys(Language::DebugGet(refusal)) : Send("Ride.Buy", /*isLevel=*/false);
}

/// Sends a request about the mount, then plays an effect: with `isLevel` the one for a new level, otherwise the one for a new mount.
void RideInfoPanel::Send(const std::string& name, bool isLevel)
{
    const Ptr<Base_ride> row = data->dataBase;
    Request request(name, { { "rid", row->id } });
    if (name == "Ride.LvUp")
        request.Repeatedly();
    request.Send(*this, [=](RideInfoPanel&, const json::object& reply) {
        TipPort::ShowAwards(reply);
        const bool hasNewForm = name == "Ride.RankUp";
        if (const auto screen = RideDressUpV2::Instance) {
            isLevel ? screen->playLvUpEff() : screen->playPutEff();
            if (hasNewForm)
                screen->Choose(row->nextId);
        }
        if (hasNewForm)
            MainController::CloseUI("RideInfoPanel");
    });
}

/// Lets the main role ride this mount, or walk if it rides the mount already.
void RideInfoPanel::onPutOrDown()
{
    const bool isPut = !data->isRide;
    Request("Ride.EquipRide", { { "rid", isPut ? json::value(data->dataBase->id) : json::value("") } })
        .Send(*this, [isPut](RideInfoPanel&) {
            if (isPut && RideDressUpV2::Instance)
                RideDressUpV2::Instance->playPutEff();
        });
}
