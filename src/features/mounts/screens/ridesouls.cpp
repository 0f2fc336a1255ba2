#include "features/mounts/screens/ridesouls.h"

#include "data/base/dataport.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(RideSoulPointCell, txtLv, lockObj, iconParent)
DESCRIBE(RideEquipPanel, starCellTagers, itemCont, pages, txtNone, DrawPage)

void RideSoulPointCell::setData(int32_t grade, bool isOpen, const Ptr<User_ride_beast>& soul)
{
    lockObj->Shown(!isOpen);
    txtLv->Shown(!isOpen);
    txtLv->text = M::Language::DebugGet("mounts/star", { grade - 1 }); // a mount of grade 1 has no star yet
    iconParent->Shown(isOpen && soul);
    if (isOpen && soul)
        iconParent->Data(New<CommonCellData>(soul));
}

void RideEquipPanel::OnCreate()
{
    Column::OnCreate();
    DataPort::ride->onValueChangedSoul.Add(*this, &RideEquipPanel::OnSoulsChanged);
}

void RideEquipPanel::setData(const Ptr<User_ride>& data)
{
    userRide_ = data;
    OnSoulsChanged();
}

void RideEquipPanel::OnSoulsChanged()
{
    if (!userRide_)
        return;
    initEquipStar();
    const std::vector<Ptr<User_ride_beast>> souls = DataPort::ride->GetUserByBagEquip();
    txtNone->Shown(souls.empty());
    itemCont->least = souls.empty() ? 0 : 1; // no empty slots behind that text
    pages->setData(souls, /*isResetPage=*/false);
}

void RideEquipPanel::DrawPage() { itemCont->Rows(pages->Page<Ptr<User_ride_beast>>()); }

/// Shows the places for the mount's souls. Each opens at a certain grade of the mount.
void RideEquipPanel::initEquipStar()
{
    const std::vector<int32_t> grades = values::Numbers(userRide_->BaseRide()->beast);
    for (size_t i = 0; i < starCellTagers.size(); ++i) {
        starCellTagers[i]->Shown(i < grades.size());
        if (i < grades.size())
            starCellTagers[i]->setData(
                grades[i], userRide_->grade >= grades[i], DataPort::ride->GetUserByPosEquip(int32_t(i) + 1, userRide_->rid));
    }
}
