#pragma once

#include "platform/ui/widgets.h"

class ScrollView;

// Plain boxes for the time before there are screens: they stand by themselves, above everything.

struct TipSimpleVo {
    std::string title, content;
    std::function<void()> onCancel;
    bool isHidCancel = false;
};

/// A text and a button that ends it. There is one; it says the latest.
class TipSimple : public Box {
public:
    static void Reset(TipSimpleVo vo);
    static void Reset(const std::string& content, std::function<void()> onCancel = {})
    {
        Reset({ .content = content, .onCancel = std::move(onCancel) });
    }
    /// Closes the dialog as if its button were pressed.
    static void Cancel();
    /// Goes, and nothing happens.
    static void UnActive();

    void OnCancel();

private:
    Ref<ScrollView> scroll;
    Ref<Label> txtContent;
    Ref<Button> btnCancel;
    std::function<void()> onCancel_;
};

/// A text to take note of, with or without a button.
struct TipPanel {
    static void showTip(const std::string& info, std::function<void()> func = {}, bool isShowBtn = true);
};

/// A question; the answer is yes or no.
struct TipConfirmPanel {
    static void showTip(const std::string& info, std::function<void(bool)> confirmFunc);
};
