#pragma once

#include "features/gems-items/model/itemdata.h"
#include "platform/ui/widgets.h"

class CommonCell;
class StarRow;

/// The icon of an item, a piece of equipment, a hero or a skill, with its level and stars: `<ItemCell id="cell" w="92" h="92"/>`, then
/// `cell->Data(ItemData::CreateItemData(hero))`.
class ItemCell : public Box {
public:
    using OnClickItemCell = std::function<void(Ref<ItemCell>)>;

    const Ptr<ItemData>& Data() const { return data; }
    void Data(Ptr<ItemData> value);
    void UpdateView();
    /// Reads its record again, such as after a new level.
    void UpdateData();
    void Clear();

    void SetBorder(float width) { w = h = width; }
    void SetButtonEnabled(bool isOn) { touch = isOn ? Touchable::On : Touchable::Off; }
    /// With `isBlack` hardly more than its shadow is left.
    void SetGrey(bool isGrey, bool isBlack = false);
    bool IsGrey() const { return isGrey_; }

    bool isClip() const { return data && data->clip; }
    /// Returns whether it shows the mark for worn equipment.
    bool EquipSign() const { return EquipF->Shown(); }
    void isNeedEquipSign(bool isShown);
    void HiddenTxtAmount();
    /// Shows the number also when it is 1. It takes effect when the cell is drawn again.
    void IsShowTxtAmount(bool isShown) { isShowTxtAmount = isShown; }

    OnClickItemCell delegateOnClick;

private:
    void OnCreate() override;
    std::string Amount() const;

    Ptr<ItemData> data;
    Ref<CommonCell> cell;
    Ref<Label> txtUp, grown;
    Ref<StarRow> transStar;
    Ref<Widget> EquipF;
    bool isGrey_ = false, isShowTxtAmount = false, isESign = true;
};

/// The place of an item cell on a screen. Templates put the cell there directly.
using ItemLayer = ItemCell;
