#pragma once

#include "platform/gameobject.h"
#include "platform/signal.h"

/// The open scenes. Load replaces them all, and destroys everything but objects for which Keep was called.
class Scenes {
public:
    explicit Scenes(World& world);

    /// Replaces all scenes by a copy of the template with that name. Throws and changes nothing if there is no such template.
    Ref<GameObject> Load(const std::string& name);
    /// Opens a scene in addition to the others. Objects without a parent still belong to the first one.
    Ref<GameObject> Add(const std::string& name);
    /// Whether objects without a parent are destroyed with the first scene, or then belong to the next one.
    enum class Loose : uint8_t { Go, Stay };
    /// Closes a scene. Returns false, and does nothing, if it is the only one or isn't open.
    bool Unload(const std::string& name, Loose loose = Loose::Go);

    /// Returns the name of the scene that was opened with Load, or after it was closed that of the first open one. Empty if no scene is
    /// open.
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

/// Keeps this object and all its children when other scenes are loaded.
void KeepOnLoad(GameObject& object);

/// Registers a function that is called once before the first scene, for example to create managers that exist for the whole run: `static
/// const bool registered = BeforeFirstScene([] { DelayActionManager::CreateDelayActionManager(); });`
bool BeforeFirstScene(std::function<void()> make);
/// Calls all these functions. Clients and battle servers do this when their world begins to run; tests only if they need the managers.
void MakeManagers();
