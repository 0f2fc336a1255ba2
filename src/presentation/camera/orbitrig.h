#pragma once

#include "platform/component.h"
#include "presentation/camera/settings.h"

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

/// Moves a camera around its anchor. The camera stands on an object below; its parent is free for shakes.
///
/// What it aims for is a setting: the player's, which drags and overrides change, or that of a cinematic. After each frame it comes closer
/// to that, as fast as the setting says.
class OrbitRig : public Component {
public:
    // What it follows

    /// The target's own anchor ("overrideOrbitRigAnchor") comes first, if there is one below it.
    void SetTarget(const Ref<Transform>& target, int32_t order);
    const Ref<Transform>& Anchor() const { return anchor_; }

    // Overrides of the player's setting, sorted by order. The lowest order wins, and an equal one takes the place of the other.

    using Override = Ptr<OverrideCameraSettingProperty>;
    /// An order below -1 changes the setting at once and is not kept.
    void AddOverrideSetting(const Override& setting, const TransitionInfo* transition, int32_t order);
    void RemoveOverrideSetting(const Override& setting, const TransitionInfo* transition = nullptr);
    void RemoveOverrideSetting(int32_t order, const TransitionInfo* transition = nullptr);

    // Frames

    void RigLateUpdate(float seconds);
    /// From true on, the next update jumps to its aim.
    void FrameForceToCameraAnchor(bool value);
    /// Shows a cinematic's first picture at once.
    void CinematicFadeInUpdate(const CameraSettingProperty& setting);
    void ResetRefVelocity();
    /// The player's angles with the yaw that the camera has now.
    glm::vec3 OverrideUserSettingEulerAngles() const;

    // Tests of the screen, in shares of its size

    /// True for a point that is behind the camera, or outside the band that leaves so much free on the left and right.
    bool IsOutOfScreenX(const glm::vec3& point, float margin);
    bool IsOutOfScreenX(const glm::vec3& point) { return IsOutOfScreenX(point, -trackX); }
    bool IsOutOfScreen(const glm::vec3& point, float horizontal, float vertical) const;

    const Ref<stage::Eye>& Camera() const { return eye_; }
    glm::vec3 Forward() const { return rotation_ * glm::vec3(0, 0, 1); }

    /// The camera comes back to its player's yaw first, before it turns behind its anchor again.
    void ReturnToYaw() { isYawOverridden_ = true; }

    Signal<float> mOnPostLateUpdate; // after each update, with its seconds
    bool m_AutoTargetPlayer = false; // follows the object tagged "Player" from the start, in scenes where nobody tells it whom
    bool IsFixedUpdateEnabled = false; // also moves in each physics step, for what is filmed step by step

    CameraType cameraType = CameraType::User;
    std::string settings = "Fight"; // by name, in the texts
    int32_t mode = 1; // 1 turns the camera behind a moving anchor
    float rotationSpeed = 120; // of a drag, in degrees a second at 60 frames a second
    bool invertPitch = true;
    float ViewX = 0, ViewY = 0; // the drag of this frame
    bool lockPlayerTarget = false; // keeps the player's target in the picture
    bool UseAttackLock = false, attackLock = false; // the same, until the target is in the picture
    float lockPlayerViewSmoothTime = 0.15f, attackLockSmoothTime = 0.15f;
    float refLockViewStartVelocity = 1;
    float trackX = 0.2f;
    bool cameraResetImmediate = false; // turns behind the anchor in the next update
    bool forceToFollowAnchor = false; // stays behind the anchor
    bool fixedUserType = false; // the player's camera stands still
    bool freeCameraEulearY = true; // the end of an override leaves the yaw alone

    CameraSettingProperty originalSetting, userSetting, forceToFollowAnchorSetting, cinematicSetting, currentSetting, targetSetting;
    OrbiRigEasetween easetweenSetting;
    TransitionInfo transitionInfo;
    CinematicScenodeProperty cinematicScenode; // has the camera while it names an object

private:
    void OnCreate() override;
    void OnStart() override;
    void OnStep() override;
    void FindAndTargetPlayer();
    void OnAfterFrame() override;

    // The parts of an update, in this order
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
    void Stand(); // where no wall hides the anchor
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

    Ref<Transform> anchor_, lastAnchor_; // now, and in the last update
    Ref<stage::Eye> eye_;
    Ref<ProtectCameraClip> clip_;
    Ref<TargetFieldOfView> targetFieldOfView_;
    Ref<M::Common::AutoCameraAttributeClone> clone_;
    std::vector<Override> overrides_;
    glm::vec3 place_ { 0 }; // of the last update
    glm::quat rotation_ { 1, 0, 0, 0 };
    glm::vec3 anchorPosition_ { 0 }, lastActorPosition_ { 0 };
    glm::vec3 turnVelocity_ { 0 }, moveVelocity_ { 0 }, anchorVelocity_ { 0 };
    float fieldOfViewVelocity_ = 0, lockVelocity_ = 0;
    float outOfScreenX_ = 0;
    int32_t forcedFrames_ = 0;
    bool isInTransition_ = false;
    bool isYawOverridden_ = false; // the camera doesn't turn behind its anchor until it has reached the yaw that was set
};

}
