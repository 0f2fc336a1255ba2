#pragma once

#include "platform/gameobject.h"
#include "platform/signal.h"

/// Which scene is loaded. Loading another takes away everything but what is kept.
class Scenes {
public:
    explicit Scenes(World& world) : world_(world) { }

    /// Replaces the scene by a copy of the template of that name. An unknown one throws and changes nothing.
    Ref<GameObject> Load(const std::string& name);
    /// The name of the scene loaded last, or nothing.
    const std::string& Active() const { return active_; }
    void Keep(GameObject& object) { kept_.push_back(object); }

    /// Tells the new scene's name.
    Signal<std::string> loaded;

private:
    World& world_;
    std::string active_;
    std::vector<Ref<GameObject>> kept_;
};

/// This object, and all below it, survives the loading of other scenes.
void KeepOnLoad(GameObject& object);

/// Registers what is made once before the first scene, such as managers that live for the whole run:
/// `static const bool known = BeforeFirstScene([] { DelayActionManager::CreateDelayActionManager(); });`
bool BeforeFirstScene(std::function<void()> make);
/// Makes them all. Clients and battle servers call it when their world begins to run; a test does if it needs them.
void MakeManagers();
