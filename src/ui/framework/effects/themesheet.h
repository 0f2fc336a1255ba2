#pragma once

#include "ui/framework/views/uiviewcontroller.h"

/// Shows all definitions of the theme with their names, for authors of screens: `./play --screen ThemeSheet --shot theme.png`.
class ThemeSheet : public UIViewController<> {
private:
    void OnStart() override;

    Ref<Widget> colors, fonts, frames, shapes;
};
