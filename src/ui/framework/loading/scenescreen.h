#pragma once

#include "platform/component.h"

/// Shows a screen as long as its scene is open: `<SceneScreen screen="CoverScreen"/>`.
class SceneScreen : public Component {
public:
    std::string screen;
    bool isFront = false; // whether it is in front of all other screens

private:
    void OnCreate() override;
    void OnDestroy() override;

    Ref<GameObject> made_;
};
