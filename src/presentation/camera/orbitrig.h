#pragma once

#include "platform/component.h"
#include "presentation/camera/settings.h"

#include <glm/gtc/quaternion.hpp>

namespace stage {
class Eye;
}

namespace M::Common {
class AutoCameraAttributeClone;
}

namespace M::Battle::Cameras {

class ProtectCameraClip;
class TargetFieldOfView;

enum class CameraType : int32_t { User, Cinematic };

/// Moves a camera around its anchor. The camera is on a child object whose parent is free for shakes.
///
/// The rig moves the camera towards the values of a setting, as fast as the setting says. That is either the player's setting, which
/// dragging and overrides change, or the one of a cinematic.
class OrbitRig : public Component {
public:
    // What the camera follows

    /// Makes the camera follow `target`. If the target has a child named "overrideOrbitRigAnchor", this is used instead.
    void SetTarget(const Ref<Transform>& target, int32_t order);
    const Ref<Transform>& Anchor() const { return anchor_; }

    // Overrides of the player's setting, sorted by order. The lowest order wins. A new override replaces one with the same order.

    using Override = Ptr<OverrideCameraSettingProperty>;
    /// Adds an override. With an order below -1, it changes the player's setting permanently instead of being stored.
    void AddOverrideSetting(const Override& setting, const TransitionInfo* transition, int32_t order);
    /// Removes an override, and applies the remaining ones again.
    void RemoveOverrideSetting(const Override& setting, const TransitionInfo* transition = nullptr);
    void RemoveOverrideSetting(int32_t order, const TransitionInfo* transition = nullptr);

    // Updates

    void RigLateUpdate(float seconds);
    /// With true, the next update moves the camera to its goal at once.
    void FrameForceToCameraAnchor(bool value);
    /// Shows the first picture of a cinematic at once.
    void CinematicFadeInUpdate(const CameraSettingProperty& setting);
    /// Begins a cinematic in which the player's target lies at the left of the picture, seen from the same side as before if walls leave
    /// room there, or else at once from another one. Returns false if no side has room.
    bool LookPastTarget();
    /// Returns whether walls let the camera see the target from at least this part of the wanted distance.
    bool HasRoom(const CameraSettingProperty& setting, float least) const;
    /// Makes the camera forget how fast it has moved, turned and zoomed, so that its next movement begins slowly.
    void ResetRefVelocity();
    /// Returns the angles of the player's setting, but with the current yaw of the camera.
    glm::vec3 OverrideUserSettingEulerAngles() const;

    // Positions on the screen, as fractions of its size

    /// Returns true for a point behind the camera, or in the margins on the left and right of the screen.
    bool IsOutOfScreenX(const glm::vec3& point, float margin);
    bool IsOutOfScreenX(const glm::vec3& point) { return IsOutOfScreenX(point, -trackX); }
    /// Returns whether a point is outside of the screen. All borders are moved outwards by these shares of its size; those at the left
    /// and at the top are then 0.1 further in.
    bool IsOutOfScreen(const glm::vec3& point, float horizontal, float vertical) const;

    const Ref<stage::Eye>& Camera() const { return eye_; }
    glm::vec3 Forward() const { return rotation_ * glm::vec3(0, 0, 1); }

    /// Makes the camera return to the yaw of the player's setting before it follows the anchor's direction again.
    void ReturnToYaw() { isYawOverridden_ = true; }

    Signal<float> mOnPostLateUpdate; // sent after each update, with its length in seconds
    // whether it follows the object tagged "Player" from the start, for scenes in which no code sets the target
    bool m_AutoTargetPlayer = false;
    bool IsFixedUpdateEnabled = false; // whether it also moves in physics steps, for recordings that advance step by step

    CameraType cameraType = CameraType::User;
    std::string settings = "Fight"; // name of the RigSettings with which it begins
    int32_t mode = 1; // with 1, the camera turns to stay behind a moving anchor; with other values it doesn't
    float rotationSpeed = 120; // speed of turning by dragging, in degrees per second at 60 frames per second
    bool invertPitch = true;
    float ViewX = 0, ViewY = 0; // how far the player has dragged in this frame
    bool lockPlayerTarget = false; // keeps the player's target visible
    bool UseAttackLock = false, attackLock = false; // turn the camera only until the target is visible
    float lockPlayerViewSmoothTime = 0.15f, attackLockSmoothTime = 0.15f;
    float refLockViewStartVelocity = 1;
    float trackX = 0.2f;
    bool cameraResetImmediate = false; // turns the camera behind the anchor in the next update
    bool forceToFollowAnchor = false; // keeps the camera behind the anchor
    bool fixedUserType = false; // whether the player's camera doesn't move
    bool freeCameraEulearY = true; // whether the yaw stays as it is when an override ends

    CameraSettingProperty originalSetting, userSetting, forceToFollowAnchorSetting, cinematicSetting, currentSetting, targetSetting;
    OrbiRigEasetween easetweenSetting;
    TransitionInfo transitionInfo;
    CinematicScenodeProperty cinematicScenode; // controls the camera as long as it contains an object

private:
    void OnCreate() override;
    void OnStart() override;
    void OnStep() override;
    void FindAndTargetPlayer();
    void OnAfterFrame() override;

    // Steps of an update, in this order
    void ChooseTarget(float seconds);
    void PrepareEasing(float seconds);
    void TurnByPlayer();
    void FollowAnchor(const glm::vec3& point, float seconds);
    bool TurnToLockTarget(float seconds);
    bool TurnBehind(const glm::vec3& point);
    void TurnAngles(float seconds, bool isImmediate);
    void WrapAngles();
    glm::vec3 Move(float seconds);
    glm::quat LookFrom(const glm::vec3& place);
    void Zoom(float seconds);
    float FittingAngle();
    void Apply(const glm::vec3& place, const glm::quat& rotation);
    void Stand(); // moves the camera to where no wall hides the anchor
    void ImitateScenode(float seconds);

    bool IsUser() const { return cameraType == CameraType::User; }
    void SetYaw(float yaw);
    float BehindYaw() const;
    glm::vec3 CalculateCameraPosition() const;
    float Aspect() const;
    float Angle() const;
    glm::vec3 InView(const glm::vec3& point) const;
    glm::quat GetQuaternion(const glm::vec3& way, float seconds) const;

    void Use(const OverrideCameraSettingProperty& setting, const TransitionInfo* transition = nullptr);
    void Release(const OverrideCameraSettingProperty& setting);
    void UseAll(size_t last = 0);

    // what the camera follows, and what it followed in the last update; the latter is null after a cinematic
    Ref<Transform> anchor_, lastAnchor_;
    Ref<stage::Eye> eye_;
    Ref<ProtectCameraClip> clip_;
    Ref<TargetFieldOfView> targetFieldOfView_;
    Ref<M::Common::AutoCameraAttributeClone> clone_;
    std::vector<Override> overrides_;
    glm::vec3 place_ { 0 }; // position and rotation of the last update
    glm::quat rotation_ { 1, 0, 0, 0 };
    glm::vec3 anchorPosition_ { 0 }, lastActorPosition_ { 0 };
    glm::vec3 turnVelocity_ { 0 }, moveVelocity_ { 0 }, anchorVelocity_ { 0 };
    float fieldOfViewVelocity_ = 0, lockVelocity_ = 0;
    float outOfScreenX_ = 0;
    int32_t forcedFrames_ = 0;
    bool isInTransition_ = false;
    bool isYawOverridden_ = false; // whether the camera hasn't reached the player's yaw yet, so it doesn't follow the anchor's direction
};

}
