#pragma once

#include "data/things/commoncelldata.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

/// The cell that shows items, pieces, currencies, equipment, mounts, costumes and heroes. A template contains it as `<CommonCell
/// id="item" w="92" h="92"/>`; a list with `cell="CommonCell"` shows award texts, records and table rows. Unless the screen
/// handles clicks, a click opens the tip for its content.
class CommonCell : public Cell {
public:
    /// Creates a cell that fills `parent`.
    static Ref<CommonCell> Create(Component& parent);
    static Ref<CommonCell> Create(Component& parent, Ptr<CommonCellData> data);
    static Ref<CommonCell> Create(Component& parent, Any data);

    const Ptr<CommonCellData>& Data() const { return data; }
    void Data(Ptr<CommonCellData> value);
    /// Shows a record, a table row, an award text or a CommonCellData.
    void Show(const Any& given) override;
    void UpdateUI();
    /// Shows an empty cell.
    void setNormal();

    /// Shows another text in place of the number, until the cell is drawn again.
    void NumText(const std::string& text);
    void SetBorder(float width) { w = h = width; }
    /// Draws the cell without colours. The border keeps its colours unless `isBorderGrey` is set. If the cell is grey already, nothing
    /// changes unless `direct` is set.
    void setGrey(bool isGrey, bool isBorderGrey = false, bool direct = false);
    void SetBoarder(bool isShown); // shows or hides the border
    void setDefaultBg(bool isDefault); // shows or hides the background
    /// Shows the mark for star parts.
    void SetStarItemBg(bool isShown) { mark->Shown(isShown); }
    /// Resets the cell's options and callbacks, but not its content.
    void Clear();
    void OpenTip();

    /// Callbacks that replace opening the tip. If there is one for pressing or releasing, a click does nothing else.
    std::function<void(Ref<CommonCell>)> onPointerClick, onPointerDown, onPointerUp, onPointerExit;

protected:
    void OnCreate() override;
    bool TakesPress() const override { return true; }
    void OnDown(const Touch&) override;
    void OnUp(const Touch&) override;
    void OnClick(const Touch&) override;

private:
    void OnExit();
    void ShowIcon();
    void ShowVip();
    void ShowTexts();
    void ShowMarks();
    void ShowFrame();

    Ptr<CommonCellData> data;
    Ref<Image> icon, heroQuality, markPiece, markSoul, mark, imgVip;
    Ref<Widget> back, border, chosen;
    Ref<Label> txtNum, txtLv, txtPhase;
    bool isGrey_ = false, hasBorder_ = true, hasBack_ = true;
};

/// A container that creates and holds one cell.
class CommonCellContainer : public Box {
public:
    void SetContent(Ptr<CommonCellData> value);
    Ptr<CommonCellData> commonCellData() const { return commonCell_ ? commonCell_->Data() : nullptr; }
    const Ref<CommonCell>& commonCell() const { return commonCell_; }

private:
    Ref<CommonCell> commonCell_;
};

/// A container whose cell can ignore clicks.
class DataCell : public CommonCellContainer {
public:
    /// Shows the content. `isClick`: whether a click opens its tip.
    void SetData(Ptr<CommonCellData> value, bool isClick = true);
};
