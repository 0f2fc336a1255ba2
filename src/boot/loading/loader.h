#pragma once

#include "platform/component.h"

class Widget;

/// Lies over everything while the player waits for a server: nothing can be pressed twice. The turning wheel comes
/// only after a while, so quick answers show nothing.
class Loader : public Component {
public:
    /// The first call makes it; without an interface nothing happens.
    static void Show();
    static void Hide();
    /// Hides it even if something is still awaited, since the connection is made anew.
    static void reset() { Hide(); }
    static bool isloading();

private:
    void OnCreate() override;
    void setAfterTimeShow();
    Routine setShowLoader();

    Ref<Widget> loaderObj, wheel, loaderTextObj;
    RoutineHandle waits_;
};

/// Covers all screens while another one is loading, if that takes a moment. The new screen hides it when it is ready.
class LoaderUI {
public:
    static void SetLoaderUIShowHide(bool isShown);
};

/// A loading view under a parent of the caller's choice, until Hide. One that is hidden before it is there never shows.
class LoaderController {
public:
    static void Show(Ref<GameObject> parent, std::function<void()> loadAfter = {});
    static void Hide();
};
