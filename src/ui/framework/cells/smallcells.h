#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/dropdown.h"

#include <filesystem>

struct Base_openFunc;

// Small pieces that several screens place in their layouts.

/// One star of a rating: of brass, silver or gold, and faint or full.
class OneStar : public Image {
public:
    enum Type : int32_t { TYPE_NORMAL, TYPE_SILVER, TYPE_Gold };
    /// Colours the star: silver or gold if `value` is 1 (faint) or 2 (full), otherwise brass.
    void setStarType(int32_t type, int32_t value);
};

/// Shows the colour and the letter of a hero's quality. -1 hides it.
class QualityImage : public Label {
public:
    int32_t Quality() const { return quality_; }
    void Quality(int32_t quality);

private:
    int32_t quality_ = -1;
};

/// A drop-down list that filters heroes by quality, counted from 0 for the lowest, or -1 for all: `<QualityDropDown id="quality"
/// ClickSelect="ClickSortQuality"/>`.
class QualityDropDown : public Box {
public:
    int32_t Quality() const { return quality_; }
    /// Chooses all qualities, without a signal.
    void ShowAll();

    Signal<int32_t> ClickSelect;

private:
    void OnEnable() override;
    void OnChoice(int32_t option);
    void ShowChoice();

    Ref<DropDown> choice;
    int32_t quality_ = -1;
};

/// Shows a feature of the game that will be unlocked, with its description and its condition.
class OpenFuncLvUpCell : public Row {
public:
    void setData(const Base_openFunc& rule, bool isShowTitle = false);

private:
    Ref<Widget> titleObj;
    Ref<Image> img;
    Ref<Label> txt_name, txt_info, txt_info2;
};

/// A button that takes a screenshot for sharing, with the game's logo in its corner: `<ShareButton/>`. Elements that shouldn't
/// be visible are hidden for that one frame.
class ShotScreen : public Box {
public:
    /// Returns the file of the screenshot. Each one replaces the last.
    std::filesystem::path File() const;

    Signal<> EventShotStart, EventShotEnd;
    std::string watermark; // template of the logo; may be empty

private:
    void Click();
    Routine ShotPic();
    void Save() const;

    Ref<Widget> btnShare;
};
