#include "features/mounts/screens/ridedressupv2.h"

#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/mounts/screens/rideinfopanelv2.h"
#include "features/mounts/screens/ridelist.h"
#include "features/mounts/screens/ridesouls.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/awards/tipgetnewitem.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/ridemodel.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(RideDressUpV2, modelRole, modelRide, listView, panelInfo, panelEquip, EffPosition, roleRideContainer, txtCtrl, OnTab,
    OnClickCollection, OnClickHelp)

void RideDressUpV2::OnCreate()
{
    UIViewController::OnCreate();
    Instance = *this;
    SetRideSaveData();
    TipGetNewItem::ClearData();
    DataPort::ride->onValueChanged.Add(*this, &RideDressUpV2::updateUI);
}

/// If the player comes back to this screen, the argument is the mount that was selected before.
void RideDressUpV2::OnStart()
{
    const Any left = GetPinelineData();
    updateUI();
    if (const auto* ride = left.Value<int32_t>())
        Choose(*ride);
}

void RideDressUpV2::updateUI()
{
    listView->setData([this](const Ptr<RideListCell_VO>& vo) { SelectRide(vo); });
}

void RideDressUpV2::SelectRide(const Ptr<RideListCell_VO>& vo)
{
    const bool isOther = !currSelectVo_ || currSelectVo_->dataBase->id != vo->dataBase->id;
    currSelectVo_ = vo;
    panelInfo->SetData(vo);
    if (panelEquip->Shown() && isOther) {
        if (vo->dataUser) {
            panelEquip->setData(vo->dataUser);
        } else {
            txtCtrl->OnSwitchTab(0);
        }
    }
    ShowModel();
}

void RideDressUpV2::Choose(int32_t ride) { listView->Choose(ride); }

/// Shows the selected mount, with its rider if it has one. The model is only loaded again if one of the two has changed.
void RideDressUpV2::ShowModel()
{
    const Ptr<Base_ride>& row = currSelectVo_->dataBase;
    if (shownRide_ == row->id && isRidden_ == currSelectVo_->isRide)
        return;
    shownRide_ = row->id;
    isRidden_ = currSelectVo_->isRide;
    PlaceFigure(*row);
    modelRole->Shown(isRidden_);
    modelRide->Shown(!isRidden_);
    if (!isRidden_)
        return modelRide->Data(row);
    modelRole->Data(DataPort::user->Role());
    modelRole->SetRideByBaseRide(row);
}

/// Scales and shifts the figure as if a camera had moved. Some mounts have a position for it in the table, which must be in front of the
/// figure (z below 0). If it is nearer than the usual one, the figure is larger.
void RideDressUpV2::PlaceFigure(const Base_ride& row)
{
    constexpr glm::vec3 usual(1902, -79, -2588);
    const std::vector<int32_t> own = values::Numbers(row.cam_pos);
    const glm::vec3 at = own.size() < 3 || own[2] >= 0 ? usual : glm::vec3(own[0], own[1], own[2]);
    const float nearer = usual.z / at.z;
    roleRideContainer->scale = glm::vec2(nearer);
    roleRideContainer->shift = glm::vec2(usual.x - at.x, at.y - usual.y) * nearer;
}

/// Plays an effect, which replaces the previous one, and a sound.
void RideDressUpV2::addEff(const std::string& name, const std::string& sound)
{
    if (effect_)
        effect_->Destroy(When::Now);
    effect_ = templates.Make(name, *EffPosition);
    world.Get<audio::Mixer>().Play(sound);
}

/// Removes the red dot for new mounts, because the player has seen them.
void RideDressUpV2::SetRideSaveData()
{
    if (RedMessage::RedMessageDataManager::GetFromLocal("rideGet") != "1")
        return;
    RedMessage::RedMessageDataManager::Save2Local("rideGet", "0");
    DataPort::redV2->UpdateAllNode("root/ride");
}

/// Opens a tab. The one for souls is only available for mounts that the player has.
void RideDressUpV2::OnTab(int32_t index)
{
    const bool isSouls = index == 1;
    if (isSouls && (!currSelectVo_ || !currSelectVo_->dataUser)) {
        txtCtrl->OnSwitchTab(0);
        return TipPort::ViewSys(M::Language::DebugGet(3005)); // "You don't have this mount yet."
    }
    panelInfo->Shown(!isSouls);
    panelEquip->Shown(isSouls);
    if (isSouls)
        panelEquip->setData(currSelectVo_->dataUser);
}

void RideDressUpV2::OnClickCollection() { MainController::OpenUI("CollectionAttribute", { .data = 1 }); }
void RideDressUpV2::OnClickHelp() { TipPort::ViewExplain(25); } // 25 is the explanation of mounts
