#pragma once

#include "platform/ui/widgets.h"

/// A figure that flies along a loading bar: `<Box><LoadingMoveFairy/><Bar .../><Image id="fairyObj" at="center" .../></Box>`.
class LoadingMoveFairy : public Component {
public:
    /// Moves the figure. `value` is that of the bar, from 0 to 1.
    void updateMove(float value);

private:
    void OnEnable() override;
    void OnFrame() override;

    Ref<Widget> fairyObj;
    Ref<Bar> bar_;
};

/// Covers all screens while another one is loading, if that takes a moment. The new screen hides it when it is ready.
class LoaderUI {
public:
    static void SetLoaderUIShowHide(bool isShown);
};

/// Shows a loading view below the given parent until Hide is called. If Hide comes before the view was loaded, it is never shown.
class LoaderController {
public:
    static void Show(Ref<GameObject> parent, std::function<void()> loadAfter = {});
    static void Hide();
};
