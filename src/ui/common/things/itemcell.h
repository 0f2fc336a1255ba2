#pragma once

#include "data/gems-items/itemdata.h"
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
    /// Draws the cell again with its present data.
    void UpdateView();
    /// Reads the shown record again, such as after a new level. For an award, the count and the mark for a fragment stay as they are.
    void UpdateData();
    void Clear();

    void SetBorder(float width) { w = h = width; }
    void SetButtonEnabled(bool isOn) { touch = isOn ? Touchable::On : Touchable::Off; }
    /// Shows the icon in grey. With `isBlack`, it is nearly black.
    void SetGrey(bool isGrey, bool isBlack = false);
    bool IsGrey() const { return isGrey_; }

    bool isClip() const { return data && data->clip; }
    /// Returns whether the cell shows the mark for worn equipment.
    bool EquipSign() const { return EquipF->Shown(); }
    /// Selects whether worn equipment has a mark.
    void isNeedEquipSign(bool isShown);
    /// Hides the count until the cell is drawn again.
    void HiddenTxtAmount();
    /// Shows the count even if it is 1. This takes effect when the cell is drawn again.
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

/// Screens have members of this type for the place of a cell. In the templates, that is the cell itself.
using ItemLayer = ItemCell;
