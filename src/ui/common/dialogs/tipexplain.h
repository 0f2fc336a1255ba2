#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class Dialog;
class ScrollView;

/// The window that a screen's help button opens. Its argument is the number of a text in the table of explanations.
class TipExplain : public UIViewController<int32_t> {
public:
    /// Inserts the numbers of the point exchange into its explanation. Other texts stay as they are.
    static std::string FormatData(std::string text, int32_t eid);

private:
    void UpdateUI() override;
    void OnClickClose();

    Ref<Dialog> window;
    Ref<Label> txtContent;
    Ref<ScrollView> scroll;
};

/// The kinds of composing for which there are rules to show.
enum class DisplayType : int32_t { None, SoulStone, Bible, Equip };

/// A panel with rules inside a screen. A click on it closes it.
class Rule : public Column {
public:
    void setContent(const std::string& info);
    void setContent(DisplayType type);
    /// Returns a text that lists the possible results of composing hero cards or tomes, and their probabilities.
    static std::string createInfo(DisplayType type);
    void close() { Shown(false); }

private:
    void OnStart() override;

    Ref<Label> title, content;
};
