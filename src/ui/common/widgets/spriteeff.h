#pragma once

#include "platform/component.h"

#include <functional>

/// Destroys or hides its object after a moment, for short effects: `object->Add<SpriteEff>()->setData(0.8f)`
class SpriteEff : public Component {
public:
    /// Sets the number of seconds until then, and a callback for that moment. To be called before the component starts.
    void setData(float delay, std::function<void()> callback = {});

    float delayTime = 1.6f; // seconds
    bool IsDestroy = true; // if false, the object is only hidden, each time after it was shown

private:
    void OnStart() override { Restart(); }
    void OnEnable() override;
    void OnDisable() override { delay(); }
    void OnDestroy() override;
    void Restart();
    void delay();

    std::function<void()> destroyCB;
};
