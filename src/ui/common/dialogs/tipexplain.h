#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class Dialog;
class ScrollView;

/// What a screen's help button shows: a text of the explanations, by its number.
class TipExplain : public UIViewController<int32_t> {
public:
    /// Puts the numbers of the point exchange into the explanation that is about it.
    static std::string FormatData(std::string text, int32_t eid);

private:
    void UpdateUI() override;
    void OnClickClose();

    Ref<Dialog> window;
    Ref<Label> txtContent;
    Ref<ScrollView> scroll;
};

/// What the rules of composing are about.
enum class DisplayType : int32_t { None, SoulStone, Bible, Equip };

/// A sheet with rules inside a screen; a click on it closes it.
class Rule : public Column {
public:
    void setContent(const std::string& info);
    void setContent(DisplayType type);
    /// What comes out of the furnace, and how often.
    static std::string createInfo(DisplayType type);
    void close() { Shown(false); }

private:
    void OnStart() override;

    Ref<Label> title, content;
};
