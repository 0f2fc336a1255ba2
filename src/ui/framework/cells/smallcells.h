#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

#include <filesystem>

struct Base_openFunc;

// Small pieces that several screens place in their layouts.

/// One star of a row: bronze, silver or gold, half or whole.
class OneStar : public Image {
public:
    enum Type : int32_t { TYPE_NORMAL, TYPE_SILVER, TYPE_Gold };
    void setStarType(int32_t type, int32_t value);
};

/// The colour and letter of a hero's quality. -1 shows none.
class QualityImage : public Label {
public:
    int32_t Quality() const { return quality_; }
    void Quality(int32_t quality);

private:
    int32_t quality_ = -1;
};

/// Chooses heroes of one quality, counted from 0 for the lowest that heroes have, or of all (-1): `<QualityDropDown id="quality"
/// ClickSelect="ClickSortQuality"/>`.
class QualityDropDown : public Box {
public:
    int32_t Quality() const { return quality_; }

    Signal<int32_t> ClickSelect;

private:
    void OnEnable() override;
    void OnClickOpen();
    void OnClickQuality(int32_t quality);
    void Open(bool isOpen);
    void ShowChoice();

    Ref<Button> btnOpen;
    Ref<Widget> objBlod, objList; // a click beside the list closes it
    int32_t quality_ = -1;
};

/// A function that opens, with what it is and when.
class OpenFuncLvUpCell : public Row {
public:
    void setData(const Base_openFunc& rule, bool isShowTitle = false);

private:
    Ref<Widget> titleObj;
    Ref<Image> img;
    Ref<Label> txt_name, txt_info, txt_info2;
};

/// Takes a picture of the screen to share, with the game's mark in its corner. What stands in its way hides for that one
/// frame, and always comes back: `<ShareButton/>`.
class ShotScreen : public Box {
public:
    /// Where the picture goes; it replaces the last one.
    std::filesystem::path File() const;

    Signal<> EventShotStart, EventShotEnd;
    std::string watermark; // the template that is stamped on the picture, or none

private:
    void Click();
    Routine ShotPic();
    void Save() const;

    Ref<Widget> btnShare;
};
