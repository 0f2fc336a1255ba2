#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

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

    Signal<> EventShotStart, EventShotEnd; // called only if the template binds a handler
    std::string watermark; // template of the logo; may be empty

private:
    void Click();
    Routine ShotPic();
    void Save() const;

    Ref<Widget> btnShare;
};
