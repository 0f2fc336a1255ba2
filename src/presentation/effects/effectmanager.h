#pragma once

#include "core/managers.h"

#include "platform/room/view.h"

#include <glm/gtc/quaternion.hpp>

namespace M::Effect {

class EffectController;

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
    bool isShot = false; // it shows something that strikes, and is seen for as long as that is there
};

/// The effects of a battle, such as blows, shots and auras: `EffectManager::I()->Create("Quake", { .at = place })`. Simple graphics
/// show only so many at once.
///
/// Each effect gets an object of its own, which dies with it. Reusing them would save next to nothing here, and whoever still holds an
/// effect that has ended could end somebody else's.
class EffectManager : public BaseINetSingleton<EffectManager> {
public:
    /// The object that carries it; an empty one when the effect is unknown or there are too many.
    Ref<GameObject> Create(const std::string& effect, const Showing& how);
    /// Makes it for those players of the room, under the same number everywhere. Returns the one here, if any.
    Ref<GameObject> NetCreate(const room::To& targets, const std::string& effect, const Showing& how);
    /// Place and rotation are those below `parent`, if that is the number of a view.
    void RumqRPC_NetCreate(int32_t viewId, const std::string& key, const std::string& effect, int32_t parent, const glm::vec3& place,
        const glm::quat& rotation, float scale, float duration, int32_t layer);
    void RumqRPC_DestroyEffect(int32_t viewId);
    /// On the master: a player who was away gets the effects that last, and loses those that have ended since.
    void ShowTo(const Ptr<room::Player>& player);
    void RumqRPC_KeepEffects(const std::vector<int32_t>& viewIds);
    /// Ends it, for everybody who sees it. It is seen until the end of the frame.
    void DestroyEffect(const Ref<GameObject>& effect);
    /// The same for one that goes on until somebody ends it: it shows its end first, if it has one.
    void EndEffect(const Ref<GameObject>& effect);
    /// Destroys the effect only if it still belongs to that key.
    void DestroyEffect(const Ref<GameObject>& effect, std::string_view key);
    bool HasOwner(const Ref<GameObject>& effect, std::string_view key) const;
    void DestroyAllActiveEffects();
    /// Simple graphics show 25 effects at once, and 5 of a kind. Shots and what lasts don't count, and never give way.
    void ApplyGraphicConfig(bool isSimple);
    bool IsActiveEffect(const EffectController& effect) const;

    static constexpr int32_t ViewId = 992; // on every client

private:
    void OnCreate() override;
    Ref<GameObject> Make(const std::string& effect, const Showing& how);
    void OnDestroy() override;
    void MakeRoom(std::string_view effect);

    std::vector<Ref<EffectController>> active_; // the oldest first
    Ref<GameObject> made_; // the effect that RumqRPC_NetCreate made last, for NetCreate to return
    size_t limitTotal_ = 9999, limitEach_ = 9999;
};

}
