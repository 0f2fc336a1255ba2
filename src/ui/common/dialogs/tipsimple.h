#pragma once

#include "platform/ui/widgets.h"

class ScrollView;

// Plain dialogs for the time before any screen is loaded. They don't depend on other views, and are in front of everything.

struct TipSimpleVo {
    std::string title, content;
    std::function<void()> onCancel;
    bool isHidCancel = false;
};

/// A dialog with a text and a button that closes it. There is only one, which shows the latest text.
class TipSimple : public Box {
public:
    /// Shows a text in the dialog, which is opened if necessary.
    static void Reset(TipSimpleVo vo);
    static void Reset(const std::string& content, std::function<void()> onCancel = {})
    {
        Reset({ .content = content, .onCancel = std::move(onCancel) });
    }
    /// Closes the dialog as if its button were pressed.
    static void Cancel();
    /// Closes the dialog without calling its callback.
    static void UnActive();

    void OnCancel();

private:
    Ref<ScrollView> scroll;
    Ref<Label> txtContent;
    Ref<Button> btnCancel;
    std::function<void()> onCancel_;
};

/// A dialog with a notice, with or without a button.
struct TipPanel {
    /// Shows a notice in a dialog. `func` is called when the player closes it.
    static void showTip(const std::string& info, std::function<void()> func = {}, bool isShowBtn = true);
};

/// A dialog with a question that is answered with yes or no.
struct TipConfirmPanel {
    static void showTip(const std::string& info, std::function<void(bool)> confirmFunc);
};
