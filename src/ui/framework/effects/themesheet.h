#pragma once

#include "ui/framework/views/uiviewcontroller.h"

/// Everything the theme has, by name, for those who make screens: `./play --screen ThemeSheet --shot theme.png`.
class ThemeSheet : public UIViewController<> {
private:
    void OnStart() override;

    Ref<Widget> colors, fonts, frames, shapes;
};
