#pragma once

#include "core/managers.h"

#include <glm/gtc/quaternion.hpp>

namespace M::Effect {

/// How an effect comes into the world.
struct Showing {
    glm::vec3 at { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    float scale = 1;
    Ref<Transform> parent; // it keeps its place in the world when it is hung there
    float lifeTime = -1; // seconds; otherwise as long as the effect says
    std::string key; // who ends it
    int32_t layer = 1;
    bool isForAll = false; // everybody in the room sees it
};

/// The effects of a battle, such as blows, shots and auras: `EffectManager::I()->Create("Quake", { .at = place })`. They are used
/// again, and simple graphics show only so many at once.
class EffectManager : public BaseINetSingleton<EffectManager> {
public:
    /// The object that carries it; an empty one when the effect is unknown or there are too many.
    Ref<GameObject> Create(const std::string& effect, const Showing& how);
    /// Gives it back.
    void DestroyEffect(const Ref<GameObject>& effect);
    /// Only if nobody else still wants it.
    void DestroyEffect(const Ref<GameObject>& effect, std::string_view key);
    bool HasOwner(const Ref<GameObject>& effect, std::string_view key) const;
    void DestroyAllActiveEffects();

private:
    struct Shown {
        Ref<GameObject> object;
        std::string key;
        double until = -1;
    };

    void OnFrame() override;

    std::vector<Shown> shown_;
};

}
