#include "features/gems-items/screens/gemsockets.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"

DESCRIBE(EquipStoneSlotCell, ring, txtOpen, txtPro, imgStone, imgAdd, selectObj, lockObj, obj_beset)

Ptr<User_gem> EquipStoneSlotCell::GetEquipSlotGem() const
{
    if (!data || !data->equip)
        return nullptr;
    const auto& gems = data->equip->Gems();
    const auto found = gems.find(data->position);
    return found == gems.end() ? nullptr : found->second;
}

/// Shows a socket. Its status is "0" if it is closed, "1" if it is empty, or the id of its gem.
void EquipStoneSlotCell::UpdateUI()
{
    const auto gem = GetEquipSlotGem();
    const bool isEmpty = data->equip && !gem && data->status == "1", isClosed = data->equip && data->status == "0";
    SetRedMessage(false);
    selectObj->Shown(data->equip && data->isSelect);
    lockObj->Shown(!data->equip);
    imgStone->Shown(bool(gem));
    imgAdd->Shown(isEmpty);
    obj_beset->Shown(isEmpty);
    txtOpen->Shown(isClosed);
    txtPro->text = gem ? gem->BaseGem()->info : "";
    if (gem)
        AssetBundleTrack::GetSetImageSprite(imgStone, "icon/gem", gem->BaseGem()->urlPic);
    if (isClosed)
        ShowClosed();
}

/// Tells whether the player has what it costs to open the socket.
void EquipStoneSlotCell::ShowClosed()
{
    enum Text : int32_t { CanBeOpened = 2038, Closed };
    if (const auto row = DataPort::gem->GetPunching(*data->equip))
        txtOpen->text = M::Language::DebugGet(DataPort::item->GetUserIsHasNum(row->cost, /*isTip=*/false) ? CanBeOpened : Closed);
}

void EquipStoneSlotCell::OnClick(const Touch&)
{
    if (!data || !data->equip)
        return;
    if (OnPointerClickCell)
        OnPointerClickCell(*this);
    WeakTip::onClickBtnNext(object, "SelectStonePos"); // an event that tutorials may wait for
}
