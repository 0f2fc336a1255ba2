#pragma once

#include "platform/ui/widget.h"
#include "platform/words.h"

// Components that keep something moving, set up in templates.

enum class TransformType : uint8_t { Transform, sinTransform, randomTransform };

/// Moves its object on and on: `<Transformer moveSpeed="0,0,2" life="3"/>`.
class Transformer : public Component {
public:
    float delay = 0, life = 0; // seconds until it shows, and until it ends; 0 for neither
    TransformType transformType = TransformType::Transform;
    // Transform: along its own axes. One that moves neither turns nor grows.
    glm::vec3 moveSpeed { 0 };
    glm::vec3 rotateSpeed { 0 }; // degrees a second
    glm::vec3 scaleSpeed { 0 }; // for each sixtieth of a second
    // sinTransform: to and fro around its parent.
    glm::vec3 sinRange { 0 };
    float sinFrequency = 5;
    // randomTransform: jumps around its parent, so often a second.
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

/// Turns its object's front to another one, or to the eye that sees the scene.
class LookAt : public Component {
public:
    Ref<GameObject> target;
    bool lockY = false; // stays upright

    static constexpr int Order = 1000; // after what it looks at has moved

private:
    void OnAfterFrame() override;
};

/// Lets a widget grow or shrink to a size, fast at first.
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
