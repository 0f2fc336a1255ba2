#pragma once

#include "platform/component.h"

class Widget;

/// Covers the whole screen while the player waits for a server, so that nothing can be pressed twice. The rotating wheel becomes visible
/// only after a while, so it isn't shown for quick replies.
class Loader : public Component {
public:
    /// Shows the loader, which is created at the first call. Does nothing without a user interface.
    static void Show();
    static void Hide();
    /// Hides the loader even if a reply is still missing. Called when the connection is established again.
    static void reset() { Hide(); }
    static bool isloading();

private:
    void OnCreate() override;
    void setAfterTimeShow();
    Routine setShowLoader();

    Ref<Widget> loaderObj, wheel, loaderTextObj;
    RoutineHandle waits_;
};
