#pragma once

#include "platform/ui/widgets.h"

/// Covers everything while a scene gets its first screens ready; whoever is ready takes it away.
class LoaderUI {
public:
    static void SetLoaderUIShowHide(bool isShown);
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
