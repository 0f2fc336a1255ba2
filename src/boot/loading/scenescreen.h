#pragma once

#include "platform/component.h"

/// Brings a screen with its scene, and takes it away with it: `<SceneScreen screen="CoverScreen"/>`.
class SceneScreen : public Component {
public:
    std::string screen;
    bool isFront = false; // over all others

private:
    void OnCreate() override;
    void OnDestroy() override;

    Ref<GameObject> made_;
};
