#pragma once

#include "platform/ui/layout.h"

#include <functional>
#include <string>

enum class TipDialogVoType : uint8_t { NORMAL, RICH };

/// What a question or notice shows and does. If the name of a button is empty, the button has its usual text.
struct TipDialogVo {
    std::string title, content;
    /// Whether it is a question with the buttons "enter" and "cancel". A notice has only "cancel".
    bool isAnswer = false;
    bool isHidCancel = false;
    std::string enterBtnName, cancelBtnName;
    std::function<void()> onEnter, onCancel;
    /// Called for a tap beside the dialog, in place of `onCancel`.
    std::function<void()> onCancelEmpty;
    /// Whether the back key and a tap beside the dialog close it.
    bool isClickBackClose = true;
    layout::Align align = layout::Align::Center;

    /// With RICH, the enter button shows a price, such as 50 with the icon "spar".
    TipDialogVoType type = TipDialogVoType::NORMAL;
    std::string enterContent, icon, num;

    /// A checkbox, such as "don't ask again today".
    bool isShowToggle = false;
    std::string toggleStr;
    bool toggleIsOn = false;
    std::function<void(bool isOn)> toggleChange;

    /// Only for TipDialogTop: the dialog has no buttons, and the player can't close it.
    bool isAlwaysShow = false;
};
