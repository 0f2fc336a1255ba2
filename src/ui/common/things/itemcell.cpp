#include "ui/common/things/itemcell.h"

#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(ItemCell, cell, txtUp, transStar, EquipF, grown)

void ItemCell::OnCreate()
{
    cell->onPointerClick = [self = Ref<ItemCell>(*this)](auto) {
        if (self->delegateOnClick)
            self->delegateOnClick(self);
    };
    Clear();
}

void ItemCell::Data(Ptr<ItemData> value)
{
    data = std::move(value);
    UpdateView();
}

void ItemCell::UpdateView()
{
    if (!data)
        return Clear();
    const auto shown = New<CommonCellData>(data->originData);
    shown->quality = std::max(1, data->color);
    shown->phase = data->phase;
    shown->fragment = data->clip;
    shown->hideNum = shown->hideLv = true;
    cell->Data(shown);
    if (const std::string amount = Amount(); !amount.empty())
        cell->NumText(amount);
    txtUp->text = isClip() ? "" : data->upTxt;
    transStar->Shown(!isClip() && data->star > 0);
    transStar->Star(data->star);
    grown->Shown(data->grown != 0);
    grown->text = std::to_string(data->grown);
    isNeedEquipSign(isESign);
}

/// Returns the text for the count, or the one that the data have in its place. A count of 1 is usually hidden.
std::string ItemCell::Amount() const
{
    if (data->amount == -1)
        return data->info;
    return data->amount != 1 || isShowTxtAmount ? std::to_string(data->amount) : "";
}

void ItemCell::UpdateData()
{
    if (!data)
        return;
    const auto fresh = ItemData::CreateItemData(data->originData);
    if (!fresh->originData.Is<User_item>())
        fresh->amount = data->amount;
    fresh->clip = data->clip;
    Data(fresh);
}

void ItemCell::Clear()
{
    data = nullptr;
    cell->Data(nullptr);
    txtUp->text = "";
    transStar->Shown(false);
    EquipF->Shown(false);
    grown->Shown(false);
}

void ItemCell::SetGrey(bool isGrey, bool isBlack)
{
    isGrey_ = isGrey;
    cell->setGrey(isGrey, /*isBorderGrey=*/true);
    cell->alpha = isGrey && isBlack ? .3f : 1;
}

void ItemCell::isNeedEquipSign(bool isShown)
{
    isESign = isShown;
    const auto piece = data ? data->originData.Record<User_equip>() : nullptr;
    EquipF->Shown(isESign && piece && !isClip() && piece->position != 0);
}

void ItemCell::HiddenTxtAmount() { cell->NumText(""); }
