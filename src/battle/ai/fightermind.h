#pragma once

#include "platform/ref.h"

#include <glm/vec3.hpp>

#include <string>
#include <vector>

class GameObject;

namespace M::Battle {

/// What decides for a fighter that fights by itself: the component that runs its behaviour trees. A fighter without a tree stands still.
class FighterMind {
public:
    virtual ~FighterMind() = default;
    /// Returns the fighter's mind, which the first call adds.
    static Ref<FighterMind> Of(GameObject& fighter);

    /// What the fighter's wave gives it, before it has a tree: messages to tell, the way on which it patrols, and the template of an
    /// effect that the tree may show. Any of them may be empty.
    virtual void Prepare(std::string message, std::vector<glm::vec3> guidePositions, const std::string& effect) = 0;
    /// Gives the fighter its only tree. It doesn't run yet. An empty name gives none.
    virtual void Init(const std::string& tree) = 0;
    /// The same for a hero, who keeps several trees.
    virtual void InitPlayer(const std::string& tree) = 0;
    /// Switches a hero to another of its trees. The name of the running tree changes nothing.
    virtual void ChangeAI(const std::string& tree) = 0;
    /// Starts the present tree from its root.
    virtual void ResetAI() = 0;
    virtual void StopAI() = 0;
    /// The fighter is dead or leaves: it loses its tree.
    virtual void DespawnAI() = 0;
    /// Somebody has taken another one's place: whoever is after that one is after this one from now on.
    virtual void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now) = 0;
    /// Switches on or off that the fighter walks by itself.
    virtual void Drive(bool isOn) = 0;
};

}
