#pragma once

#include "platform/hold.h"
#include "platform/ui/widgets.h"

#include <functional>

// Helpers for creating scenes and panels by code.

/// Creates objects from built-in templates, by path or name. Returns null if there is no such template.
namespace GameRes {

Ref<GameObject> Instance(std::string_view path);
Ref<GameObject> Instance(std::string_view path, const glm::vec3& position, const glm::quat& rotation);

}

/// A group of panels of which only one is visible.
class SystemOpen {
public:
    /// Shows a panel instead of the current one.
    static Ref<GameObject> SelectType(std::string_view path, Ref<GameObject> parent);
    /// Creates a panel in addition to the current one.
    static Ref<GameObject> createObj(std::string_view path, Ref<GameObject> parent);

private:
    static inline Ref<GameObject> currOpen;
};

/// Calls an action repeatedly. Its owner must call Update once in each frame.
class UpdateTimer {
public:
    UpdateTimer() = default;
    UpdateTimer(float seconds, std::function<void()> action) { Init(seconds, std::move(action)); }

    void Init(float seconds, std::function<void()> action);
    /// Sets the interval and restarts it.
    void SetTime(float seconds);
    void Update();

private:
    float curTime = 0, time = 0;
    std::function<void()> action_;
};

/// Destroys its object some time after its creation.
class Destroy : public Component {
public:
    float lifetime = 2;

private:
    void OnCreate() override { Later(lifetime, "Remove"); }
    void Remove() { object->Destroy(); }
};

/// For testing effects: restarts its scene every few seconds and with the space key: `<Replay AutoReplay="false"/>`.
class Replay : public Component {
public:
    void ReloadScene();

    bool AutoReplay = true;
    float replayTimer = 1.5f, playSpeed = 1;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnKey(Key key);

    std::string myScene;
    UpdateTimer myTime;
    Hold speed_;
};
