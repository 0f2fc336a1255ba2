#pragma once

#include "platform/ui/widget.h"
#include "platform/words.h"

// Components for continuous movement, set up in templates.

enum class TransformType : uint8_t { Transform, sinTransform, randomTransform };

/// Moves, rotates and scales its object continuously: `<Transformer moveSpeed="0,0,2" life="3"/>`.
class Transformer : public Component {
public:
    float delay = 0, life = 0; // seconds until it is shown, and until it is destroyed; 0 for neither
    TransformType transformType = TransformType::Transform;
    // For the type Transform: movement along its own axes. An object that moves is neither rotated nor scaled.
    glm::vec3 moveSpeed { 0 };
    glm::vec3 rotateSpeed { 0 }; // in degrees per second
    glm::vec3 scaleSpeed { 0 }; // per sixtieth of a second
    // For the type sinTransform: oscillation around its parent.
    glm::vec3 sinRange { 0 };
    float sinFrequency = 5;
    // For the type randomTransform: random jumps around its parent, and their number per second.
    glm::vec3 randomRange { 0 };
    float randomFrequency = 1;

private:
    void OnStart() override;
    void OnFrame() override;
    void Appear() { object->Active(true); }
    void Expire() { object->Destroy(); }
    void Go(float seconds);
    void Jump(float seconds);

    float tempTimer = 0;
};

/// Turns its object towards another one, or towards the camera.
class LookAt : public Component {
public:
    Ref<GameObject> target;
    bool lockY = false; // keeps the object upright

    static constexpr int Order = 1000; // runs after its target has moved

private:
    void OnAfterFrame() override;
};

/// Animates a widget to a new size, fast at first.
class UIAutoResize : public Component {
public:
    glm::vec2 initSize { 0 }, endSize { 0 };
    float speed = 7.5f;

private:
    void OnEnable() override { Resize(initSize); }
    void OnFrame() override;
    void OnDisable() override { Resize(initSize); }
    void Resize(glm::vec2 size);

    glm::vec2 size_ { 0 };
};
