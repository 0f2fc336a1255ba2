#pragma once

#include "platform/component.h"

#include <functional>

/// Takes its object away a little later: for short effects. `object->Add<SpriteEff>()->setData(0.8f)`
class SpriteEff : public Component {
public:
    /// Sets the seconds until the object goes, and what is called then. To be called before it starts.
    void setData(float delay, std::function<void()> callback = {});

    float delayTime = 1.6f; // seconds
    bool IsDestroy = true; // otherwise it only hides it, and does so again after the next showing

private:
    void OnStart() override { Restart(); }
    void OnEnable() override;
    void OnDisable() override { delay(); }
    void OnDestroy() override;
    void Restart();
    void delay();

    std::function<void()> destroyCB;
};
