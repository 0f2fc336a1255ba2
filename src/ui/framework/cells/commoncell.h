#pragma once

#include "ui/framework/cells/commoncelldata.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

/// The one cell for items, pieces, currencies, equipment, mounts, costumes and heroes. In a template it is
/// `<CommonCell id="item" w="92" h="92"/>`, and a list shows award texts, records and rows with `cell="CommonCell"`. Without
/// a handler of the screen, a click opens the tip of what it shows.
class CommonCell : public Cell {
public:
    /// Under a part of a screen, which it fills.
    static Ref<CommonCell> Create(Component& parent);
    static Ref<CommonCell> Create(Component& parent, Ptr<CommonCellData> data);
    static Ref<CommonCell> Create(Component& parent, Any data) { return Create(parent, New<CommonCellData>(std::move(data))); }

    const Ptr<CommonCellData>& Data() const { return data; }
    void Data(Ptr<CommonCellData> value);
    /// A record, row or award text, or the data itself.
    void Show(const Any& given) override;
    void UpdateUI();
    void setNormal();

    void SetBorder(float width) { w = h = width; }
    /// Greys it. The border keeps its colours unless it is to grey, too. One that is grey already stays as it is, unless
    /// `direct` says otherwise.
    void setGrey(bool isGrey, bool isBorderGrey = false, bool direct = false);
    void SetBoarder(bool isShown);
    void setDefaultBg(bool isDefault);
    /// Of a hero's star part.
    void SetStarItemBg(bool isShown) { mark->Shown(isShown); }
    /// As new, for other data; what it shows stays.
    void Clear();
    void OpenTip();

    /// Replaces the tip. With one for pressing or letting go, a click does nothing by itself.
    std::function<void(Ref<CommonCell>)> onPointerClick, onPointerDown, onPointerUp, onPointerExit;

protected:
    void OnCreate() override { out.Add(*this, &CommonCell::OnExit); }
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
    Ref<Widget> back, chosen;
    Ref<Label> txtNum, txtLv, txtPhase;
    bool isGrey_ = false, hasBorder_ = true, hasBack_ = true;
};

/// A place in a screen that holds one cell.
class CommonCellContainer : public Box {
public:
    void SetContent(Ptr<CommonCellData> value);
    Ptr<CommonCellData> commonCellData() const { return commonCell_ ? commonCell_->Data() : nullptr; }
    const Ref<CommonCell>& commonCell() const { return commonCell_; }

private:
    Ref<CommonCell> commonCell_;
};

/// The same, whose cell may be deaf to clicks.
class DataCell : public CommonCellContainer {
public:
    void SetData(Ptr<CommonCellData> value, bool isClick = true);
};
