#pragma once

#include "platform/hold.h"
#include "platform/ui/widgets.h"

#include <functional>

// Small helpers for whoever makes scenes and panels by code.

/// Copies of the templates that come with the program, by path or name. An unknown one gives none.
namespace GameRes {

Ref<GameObject> Instance(std::string_view path);
Ref<GameObject> Instance(std::string_view path, const glm::vec3& position, const glm::quat& rotation);

}

/// Panels of which one shows at a time.
class SystemOpen {
public:
    /// Takes the place of the one that shows now.
    static Ref<GameObject> SelectType(std::string_view path, Ref<GameObject> parent);
    /// One besides.
    static Ref<GameObject> createObj(std::string_view path, Ref<GameObject> parent);

private:
    static inline Ref<GameObject> currOpen;
};

/// Runs an action again and again. Its owner calls Update once in each frame.
class UpdateTimer {
public:
    UpdateTimer(float seconds, std::function<void()> action) { Init(seconds, std::move(action)); }

    void Init(float seconds, std::function<void()> action);
    /// Counts from the beginning.
    void SetTime(float seconds);
    void Update();

private:
    float curTime = 0, time = 0;
    std::function<void()> action_;
};

/// Ends its object a while after it was made.
class Destroy : public Component {
public:
    float lifetime = 2;

private:
    void OnCreate() override { Later(lifetime, "Remove"); }
    void Remove() { object->Destroy(); }
};

/// For trying out effects: begins its scene anew every few seconds, and with the space key.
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
    float myTime = 0;
    Hold speed_;
};
