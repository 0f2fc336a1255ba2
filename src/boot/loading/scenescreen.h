#pragma once

#include "platform/component.h"

/// Shows a screen for as long as its scene is there: `<SceneScreen screen="CoverScreen"/>`.
class SceneScreen : public Component {
public:
    std::string screen;
    bool isFront = false; // over all others

private:
    void OnCreate() override;
    void OnDestroy() override;

    Ref<GameObject> made_;
};
