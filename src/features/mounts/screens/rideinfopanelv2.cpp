#include "features/mounts/screens/rideinfopanelv2.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/gems-items/port.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "features/mounts/screens/ridedressupv2.h"
#include "features/mounts/screens/ridelist.h"
#include "features/mounts/screens/ridetips.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/countdown.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(RideInfoPanelV2, txtName, txtInfo, txtPower, txtLv, txtExp, txtAward, txtGetWay, txtToggle, txtPieces, oneKeyRow, powerRow, slide,
    slideObj, panelLock, panelOpen, costObj, rare, qualityImg, btnLvUp, btnPut, btnDown, btnGetWay, btnBuy, btnForm, btnCompose, stars,
    txtHatch, hatchTime, cellAward, oneKeyToggle, txtPros, onClickLvUpRide, onPutOrDown, OnClickGetWay, OnClickBuy, OnClickForm,
    OnClickCompose)

using M::Language;

void RideInfoPanelV2::OnCreate()
{
    Column::OnCreate();
    hatchTime->pattern = Language::DebugGet("mounts/hatches", { "{0}" });
    DataPort::item->OnItemValueChange.Add(*this, &RideInfoPanelV2::OnChangItem);
    DataPort::ride->onValueChangedChip.Add(*this, &RideInfoPanelV2::UpdateUI);
    DataPort::user->OnValueChanged.Add(*this, &RideInfoPanelV2::UpdateUI); // the player may get gold in a window in front of this screen
}

void RideInfoPanelV2::SetData(Ptr<RideListCell_VO> vo)
{
    if (!vo_ || vo_->dataBase->id != vo->dataBase->id)
        oneKeyToggle->On(false);
    vo_ = std::move(vo);
    UpdateUI();
}

/// Returns the player's mount, or null if he doesn't have it or it is still an egg.
Ptr<User_ride> RideInfoPanelV2::Hatched() const { return vo_->IsOpen() ? vo_->dataUser : nullptr; }

void RideInfoPanelV2::UpdateUI()
{
    if (!vo_)
        return;
    const Base_ride& row = *vo_->dataBase;
    const Ptr<User_ride> ride = Hatched();
    const bool isEgg = vo_->dataUser && !ride, isMissing = !vo_->dataUser;
    txtName->text = Func::ColorQuality(row.name, row.quality);
    txtInfo->text = row.info;
    rare->Shown(row.rare == 1);
    qualityImg->tint = theme::Color::Read(fmt::format("q{}", row.quality));
    panelLock->Shown(!ride);
    panelOpen->Shown(bool(ride));
    powerRow->Shown(bool(ride));
    btnGetWay->Shown(isMissing && !row.jump.empty());
    btnBuy->Shown(isMissing && !row.cost.empty() && RidePort::IsCanBuyRide(row));
    txtGetWay->Shown(isMissing);
    txtGetWay->text = row.getway;
    const int32_t pieces = DataPort::ride->GetChipNum(row.id);
    txtPieces->Shown(isMissing && row.exId == 0); // later forms aren't made from pieces
    txtPieces->text = Language::DebugGet("mounts/pieces", { pieces, row.synnum });
    btnCompose->Shown(isMissing && row.exId == 0 && pieces >= row.synnum);
    txtHatch->Shown(isEgg);
    isEgg ? hatchTime->Until(vo_->dataUser->hatchTime) : hatchTime->Stop();
    bexp_ = nullptr;
    if (ride) {
        txtPower->text = std::to_string(values::ToWhole(ride->Property().FightPower()));
        // whether the mount must grow into its next form before it can get more levels
        const bool isFull = ride->lv >= row.lvMax && row.nextId != 0;
        if (!isFull)
            bexp_ = Rows<Base_ride_exp>().First([&](const Base_ride_exp& step) { return step.grow == ride->grow + 1; });
        costObj->Shown(bool(bexp_));
        slideObj->Shown(bool(bexp_));
        btnLvUp->Shown(bool(bexp_));
        oneKeyRow->Shown(bool(bexp_));
        bexp_ ? ShowCost() : ShowTop();
        btnDown->Shown(vo_->isRide);
        btnPut->Shown(!vo_->isRide);
        btnForm->Shown(isFull && !DataPort::ride->IsContainRideId(row.nextId));
    }
    SetProperty();
}

/// Shows what the next level or star costs, in green if the player has enough.
void RideInfoPanelV2::ShowCost()
{
    const User_ride& ride = *vo_->dataUser;
    // `bexp_` is the row of the next step, so its level is one above the mount's
    txtName->text += fmt::format("  <size=20>{}</size>", Language::DebugGet(204, { fmt::format(".{}", bexp_->lv - 1) })); // "Lv{0}"
    const std::vector<std::string> costs = values::Split(bexp_->cost);
    const auto color = [](int64_t held, int64_t need) { return held < need ? "red" : "green"; };
    const auto data = New<CommonCellData>(costs.at(0));
    const int64_t held = DataPort::item->GetUserHasNum(costs[0]);
    txtAward->text
        = fmt::format("{}\n<color={}>{}/{}</color>", data->name, color(held, data->num), Func::NumAddUint(double(held)), data->num);
    for (size_t i = 1; i < costs.size(); ++i) {
        const CommonCellData other(costs[i]);
        txtAward->text
            += fmt::format("\n<color={}>{} {}</color>", color(DataPort::item->GetUserHasNum(costs[i]), other.num), other.name, other.num);
    }
    data->hideNum = true;
    cellAward->Data(data);
    ride.lv % 10 == 0 ? setGrade() : setLvUp(); // after every ten levels, a star comes next
}

/// Shows that the mount can't grow any further in this form.
void RideInfoPanelV2::ShowTop()
{
    txtName->text += "  " + Language::DebugGet(364); // "Fully grown"
}

/// Shows that the next step is a level.
void RideInfoPanelV2::setLvUp()
{
    txtLv->text = Language::DebugGet(204, { fmt::format(".{}", vo_->dataUser->lv) }); // "Lv{0}"
    stars->Shown(false);
    txtToggle->text = Language::DebugGet(1007); // "Until the next level"
    btnLvUp->text = Language::DebugGet(344); // "Raise"
    ShowExp();
}

/// Shows that the next step is a star.
void RideInfoPanelV2::setGrade()
{
    const int32_t star = vo_->dataUser->star;
    txtLv->text = Language::DebugGet(3006, { std::to_string(star), fmt::format("<color=yellow>{}</color>", star + 1) }); // "Stars: {0} →…"
    stars->Shown(true);
    stars->setNum(star);
    txtToggle->text = Language::DebugGet(3007); // "Until the next star"
    btnLvUp->text = Language::DebugGet(3008); // "Next star"
    ShowExp();
}

void RideInfoPanelV2::ShowExp()
{
    txtExp->text = fmt::format("{}/{}", vo_->dataUser->exp, bexp_->exp);
    slide->value = bexp_->exp > 0 ? static_cast<float>(vo_->dataUser->exp) / static_cast<float>(bexp_->exp) : 1;
}

/// Shows the mount's attributes, and those after the next step.
void RideInfoPanelV2::SetProperty()
{
    const Ptr<User_ride> ride = Hatched();
    if (!ride)
        return txtPros->Show(vo_->dataBase->PropertyBase());
    txtPros->Show(ride->Property(), bexp_ ? &ride->PropertyNextLV() : nullptr);
}

/// Feeds the mount once or, if `oneKeyToggle` is on, until it has grown.
void RideInfoPanelV2::onClickLvUpRide()
{
    if (!vo_ || !vo_->dataUser)
        return;
    if (!bexp_)
        return TipPort::ViewSys(Language::DebugGet(3009)); // "It can't grow any further."
    if (DataPort::user->Lv() < bexp_->rolelv)
        return TipPort::ViewSys(Language::DebugGet(3010, { std::to_string(bexp_->rolelv) })); // "You must be level {0} for that."
    if (!DataPort::item->GetUserIsHasNum(bexp_->cost, /*isTip=*/true))
        return;
    Request request(oneKeyToggle->On() ? "Ride.cLvUp" : "Ride.LvUp", { { "rid", vo_->dataBase->id } });
    if (!oneKeyToggle->On())
        request.Repeatedly();
    request.Send(*this, &RideInfoPanelV2::OnRaised);
}

/// Plays the effect for a new level, at most once a second.
void RideInfoPanelV2::OnRaised()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now <= effTime_)
        return;
    effTime_ = now;
    if (RideDressUpV2::Instance)
        RideDressUpV2::Instance->playLvUpEff();
    WeakTip::onClickBtnNext(btnLvUp->object, "RideLvUp");
}

/// Lets the main role ride this mount, or walk if it rides the mount already.
void RideInfoPanelV2::onPutOrDown()
{
    const bool isPut = !vo_->isRide;
    Request("Ride.EquipRide", { { "rid", isPut ? json::value(vo_->dataBase->id) : json::value("") } })
        .Send(*this, [isPut](RideInfoPanelV2& panel) {
            if (isPut && RideDressUpV2::Instance)
                RideDressUpV2::Instance->playPutEff();
            WeakTip::onClickBtnNext((isPut ? panel.btnPut : panel.btnDown)->object, "RideUpOrDown");
        });
}

/// Opens the screen where the player can get the mount. `jump` names it; some names are followed by a comma and a number, such as a VIP
/// level.
void RideInfoPanelV2::OnClickGetWay()
{
    if (!vo_ || vo_->dataBase->jump.empty())
        return;
    const std::string& jump = vo_->dataBase->jump;
    const std::string view(values::Entry(jump, 0, ','));
    const std::string_view number = values::Entry(jump, 1, ',');
    Any data;
    if (!number.empty() && view == "VIP")
        data = New<VipSelectType>(VipSelectType { values::ParseInt(number) });
    else if (!number.empty() && view == "ActivityYY")
        data = values::ParseInt(number);
    MainController::OpenUI(view, { .data = data });
}

void RideInfoPanelV2::OnClickBuy()
{
    MainController::OpenUI("TipRideBuy", { .data = New<BuyRideVo>(BuyRideVo { .ride = vo_->dataBase }) });
}

/// Makes the mount, or its egg, from its pieces.
void RideInfoPanelV2::OnClickCompose()
{
    DataPort::ride->ToHeCheng(*this, vo_->dataBase->id, [row = vo_->dataBase](const json::object& reply) {
        TipPort::ShowAwards(reply);
        if (row->isHatch == 0) // eggs are presented by TipRideEgg
            MainController::OpenUI("TipGetRide", { .data = row });
    });
}

/// Opens the window in which the mount grows into its next form.
void RideInfoPanelV2::OnClickForm() { MainController::OpenUI("RideInfoPanel", { .data = vo_ }); }
