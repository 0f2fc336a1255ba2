#pragma once

#include "platform/ui/widgets.h"

/// Covers everything while a scene gets its first screens ready; whoever is ready takes it away.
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

/// A figure that runs along a loading bar.
class LoadingMoveFairy : public Component {
public:
    /// The bar's value, 0 to 1.
    void updateMove(float value);

private:
    Ref<Widget> fairyObj;
    float initX = -240, moveS = 460;
};
