#pragma once

#include "platform/ref.h"

#include <glm/vec3.hpp>

#include <string>
#include <vector>

class GameObject;

namespace M::Battle {

/// Interface of the component that runs the behaviour trees of a fighter who isn't controlled by a player. A fighter without a tree stands
/// still.
class FighterMind {
public:
    virtual ~FighterMind() = default;
    /// Returns the component of a fighter. The first call adds it.
    static Ref<FighterMind> Of(GameObject& fighter);

    /// Called before the fighter gets a tree. Sets the messages that it sends to the story, the path on which it patrols, and the template
    /// of an effect that the tree can show. Any of them may be empty.
    virtual void Prepare(std::string message, std::vector<glm::vec3> guidePositions, const std::string& effect) = 0;
    /// Sets the only tree of an enemy or friend, without starting it. An empty name removes the tree.
    virtual void Init(const std::string& tree) = 0;
    /// Sets the tree of a hero without starting it. Heroes keep their earlier trees, too.
    virtual void InitPlayer(const std::string& tree) = 0;
    /// Changes to another tree of a hero and starts it. Does nothing if that tree is already the current one.
    virtual void ChangeAI(const std::string& tree) = 0;
    /// Restarts the current tree from its root.
    virtual void ResetAI() = 0;
    virtual void StopAI() = 0;
    /// Called when the fighter dies or leaves. Removes its tree.
    virtual void DespawnAI() = 0;
    /// Replaces the target `before` with `now`, for example when a player changes heroes.
    virtual void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now) = 0;
    /// Enables or disables the fighter's navigation.
    virtual void Drive(bool isOn) = 0;
};

}
