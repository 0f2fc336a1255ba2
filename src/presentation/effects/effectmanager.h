#pragma once

#include "core/managers.h"

#include "platform/room/view.h"

#include <glm/gtc/quaternion.hpp>

namespace M::Effect {

class EffectController;

/// Where and how an effect is shown.
struct Showing {
    glm::vec3 at { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    float scale = 1;
    Ref<Transform> parent; // the effect becomes a child of this object, but keeps its position in the world
    float lifeTime = -1; // in seconds; below 0, the effect's definition decides
    std::string key; // identifies the owner, who may end the effect
    int32_t layer = 1;
    bool isForAll = false; // whether all players in the room see it
    bool isShot = false; // whether it shows a projectile, and lasts as long as that exists
};

/// Creates and ends the effects of a battle, such as hits, projectiles and auras: `EffectManager::I()->Create("Quake", { .at = place })`.
/// With simple graphics, the number of effects is limited.
///
/// Each effect has its own object, which is destroyed with it. Objects aren't reused, because that would save hardly any time, and an old
/// pointer to a finished effect could then end another one.
class EffectManager : public BaseINetSingleton<EffectManager> {
public:
    /// Creates an effect on this client, or on all clients if `isForAll` is set on a room's master. Returns its object. If there are
    /// too many effects, the oldest ones end.
    Ref<GameObject> Create(const std::string& effect, const Showing& how);
    /// Creates the effect on the clients of these players, with the same network id everywhere. Returns the one on this client, if there is
    /// one.
    Ref<GameObject> NetCreate(const room::To& targets, const std::string& effect, const Showing& how);
    /// Remote call: creates the effect on this client. If `parent` is the id of a network view, place and rotation are relative to that
    /// object.
    void RumqRPC_NetCreate(int32_t viewId, const std::string& key, const std::string& effect, int32_t parent, const glm::vec3& place,
        const glm::quat& rotation, float scale, float duration, int32_t layer);
    /// Remote call: ends the effect with this network id.
    void RumqRPC_DestroyEffect(int32_t viewId);
    /// Called on the room's master for a player who was disconnected: sends the lasting effects, and removes those that have ended since.
    void ShowTo(const Ptr<room::Player>& player);
    /// Remote call: ends all shared effects whose ids aren't in the list.
    void RumqRPC_KeepEffects(const std::vector<int32_t>& viewIds);
    /// Ends an effect for all players who see it. It stays visible until the end of the frame.
    void DestroyEffect(const Ref<GameObject>& effect);
    /// Ends an effect that lasts until it is ended by code. It shows its state "Exit" first, if it has one.
    void EndEffect(const Ref<GameObject>& effect);
    /// Destroys the effect only if `key` identifies its owner.
    void DestroyEffect(const Ref<GameObject>& effect, std::string_view key);
    bool HasOwner(const Ref<GameObject>& effect, std::string_view key) const;
    void DestroyAllActiveEffects();
    /// Ends the effects of all shots, also of those that stand on the ground for a while.
    void DestroyShots();
    /// With simple graphics, at most 25 effects are shown at once, and 5 of each kind. Projectiles and lasting effects don't count, and are
    /// always shown.
    void ApplyGraphicConfig(bool isSimple);
    bool IsActiveEffect(const EffectController& effect) const;

    static constexpr int32_t ViewId = 992; // id of the manager's network view, the same on every client

private:
    void OnCreate() override;
    Ref<GameObject> Make(const std::string& effect, const Showing& how);
    void OnDestroy() override;
    void MakeRoom(std::string_view effect);

    std::vector<Ref<EffectController>> active_; // the oldest first
    Ref<GameObject> made_; // the effect that RumqRPC_NetCreate has just created; NetCreate returns it
    size_t limitTotal_ = 9999, limitEach_ = 9999;
};

}
