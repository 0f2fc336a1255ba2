#pragma once

#include "platform/gameobject.h"
#include "platform/signal.h"

/// Which scenes are open. Loading one in the place of the others takes away everything but what is kept.
class Scenes {
public:
    explicit Scenes(World& world);

    /// Replaces all scenes by a copy of the template of that name. An unknown one throws and changes nothing.
    Ref<GameObject> Load(const std::string& name);
    /// Opens one beside the others. What has no parent goes on belonging to the first one.
    Ref<GameObject> Add(const std::string& name);
    /// What becomes of objects without a parent when the first scene goes: they go with it, or belong to the next one.
    enum class Loose : uint8_t { Go, Stay };
    /// Later ones move up. False for the last one, which stays, and for one that is not open.
    bool Unload(const std::string& name, Loose loose = Loose::Go);

    /// The name of the scene loaded last in the place of all others, or of the first one after it went. Or nothing.
    const std::string& Active() const { return active_; }
    std::vector<std::string> Open() const;
    void Keep(GameObject& object);
    bool IsKept(const GameObject& object) const;

    /// Sent with the name of each scene that was loaded.
    Signal<std::string> loaded;

private:
    struct Scene {
        std::string name;
        Ref<GameObject> root;
    };

    Ref<GameObject> Make(const std::string& name);
    void DestroyLoose();

    World& world_;
    std::string active_;
    std::vector<Scene> open_;
    std::vector<Ref<GameObject>> kept_;
};

/// This object, and all below it, survives the loading of other scenes.
void KeepOnLoad(GameObject& object);

/// Registers what is made once before the first scene, such as managers that live for the whole run:
/// `static const bool registered = BeforeFirstScene([] { DelayActionManager::CreateDelayActionManager(); });`
bool BeforeFirstScene(std::function<void()> make);
/// Makes them all. Clients and battle servers call it when their world begins to run; a test does if it needs them.
void MakeManagers();
