#include "presentation/camera/orbitrig.h"

#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "core/scene/scenecomponents.h"
#include "core/timemanager.h"
#include "platform/motion/animator.h"
#include "platform/stage/set.h"
#include "platform/text/records.h"
#include "platform/world.h"
#include "presentation/camera/angles.h"
#include "presentation/camera/protectcameraclip.h"
#include "presentation/camera/targetfieldofview.h"

DESCRIBE(M::Battle::Cameras::OrbitRig, settings, mode, rotationSpeed, invertPitch, lockPlayerTarget, UseAttackLock, trackX,
    cinematicScenode, m_AutoTargetPlayer, IsFixedUpdateEnabled)

namespace M::Battle::Cameras {

namespace {

text::Records<RigSettings> rigSettings("camera");

constexpr float equalSquared = 0.002f; // angles are equal if the square of their difference in degrees is below this

/// Returns the angle between two rotations in degrees.
float Between(const glm::quat& one, const glm::quat& other)
{
    return glm::degrees(2 * std::acos(glm::min(1.f, std::abs(glm::dot(one, other)))));
}

/// Returns the angle between two directions in degrees. Its sign says in which direction about the axis `from` must be turned to `to`.
float AngleAbout(const glm::vec3& axis, const glm::vec3& from, const glm::vec3& to)
{
    const glm::vec3 cross = glm::cross(vectors::Direction(from), vectors::Direction(to));
    const float angle = glm::degrees(std::atan2(glm::length(cross), glm::dot(vectors::Direction(from), vectors::Direction(to))));
    return std::copysign(angle, glm::dot(axis, cross));
}

glm::quat RotationOf(const Transform& place) { return TransformExtensions::Rotation(*place.object); }

}

void OrbitRig::OnCreate()
{
    const Ptr<const RigSettings> found = rigSettings.Get(settings);
    originalSetting = userSetting = currentSetting = targetSetting = found->originalSetting;
    forceToFollowAnchorSetting = found->forceToFollowAnchorSetting;
    place_ = transform->WorldPosition();
    rotation_ = transform->rotation;
}

void OrbitRig::OnStart()
{
    eye_ = object->FindAll<stage::Eye>().at(0);
    clip_ = object->Find<ProtectCameraClip>();
    place_ = transform->WorldPosition();
    if (m_AutoTargetPlayer && !userSetting.target)
        FindAndTargetPlayer();
}

void OrbitRig::FindAndTargetPlayer()
{
    constexpr int32_t order = 10000; // the largest number, so any other target has priority
    if (const auto players = world.FindTagged(ConstUtility::TagPlayer); !players.empty())
        SetTarget(players.front()->transform, order);
}

void OrbitRig::OnStep()
{
    using M::Common::TimeManager;
    if (IsFixedUpdateEnabled && !TimeManager::GamePause() && !TimeManager::IsFixedMirror)
        RigLateUpdate(float(world.clock.StepLength()));
}

/// Updates the camera. It also moves during a hit stop or slow motion, because camera movements often accompany them.
void OrbitRig::OnAfterFrame()
{
    using M::Common::TimeManager;
    if (!TimeManager::GamePause())
        RigLateUpdate(TimeManager::IsFixedMirror ? TimeManager::unscaledDeltaTime() : float(world.clock.Delta()));
}

void OrbitRig::RigLateUpdate(float seconds)
{
    if (IsUser() && fixedUserType)
        return Stand();
    ChooseTarget(seconds);
    anchor_ = targetSetting.target;
    if (targetSetting.IsEased())
        PrepareEasing(seconds);
    if (!anchor_)
        return;
    const CameraSettingProperty reached = std::exchange(currentSetting, targetSetting);
    currentSetting.cameraEulerAngles = reached.cameraEulerAngles;
    currentSetting.fieldOfView = reached.fieldOfView;

    const glm::vec3 point = anchor_->WorldPosition() + RotationOf(*anchor_) * currentSetting.offset;
    if (IsUser())
        TurnByPlayer();
    FollowAnchor(point, seconds);
    const bool isLocked = IsUser() && TurnToLockTarget(seconds);
    TurnAngles(seconds, !isLocked && TurnBehind(point));
    WrapAngles();
    const glm::vec3 place = Move(seconds);
    const glm::quat rotation = LookFrom(place);
    Zoom(seconds);
    Apply(place, rotation);
    ImitateScenode(seconds);
    lastActorPosition_ = point;
    lastAnchor_ = IsUser() ? anchor_ : nullptr; // null after a cinematic, so that the player's anchor counts as new
    ViewX = ViewY = 0;
    forcedFrames_ = std::max(0, forcedFrames_ - 1);
    mOnPostLateUpdate(seconds);
}

/// Sets the values that the camera should reach: those of a cinematic, or the player's.
void OrbitRig::ChooseTarget(float seconds)
{
    isInTransition_ = false;
    if (!IsUser()) {
        targetSetting = cinematicSetting;
        return;
    }
    targetSetting = userSetting;
    if (forceToFollowAnchor) { // keeps the player's view, but takes speeds and smoothing from the other setting
        const CameraSettingProperty wanted = std::exchange(targetSetting, forceToFollowAnchorSetting);
        targetSetting.target = wanted.target;
        targetSetting.offset = wanted.offset;
        targetSetting.radius = wanted.radius;
        targetSetting.cameraEulerAngles = wanted.cameraEulerAngles;
        targetSetting.fieldOfView = wanted.fieldOfView;
        targetSetting.useEasetweenAnchorPosition = wanted.useEasetweenAnchorPosition;
        targetSetting.includeEffectsInSize = wanted.includeEffectsInSize;
        targetSetting.zoomAmountMultiplier = wanted.zoomAmountMultiplier;
        targetSetting.lookAtTarget = wanted.lookAtTarget;
        targetSetting.lockPosition = wanted.lockPosition;
    }
    isInTransition_ = transitionInfo.Blend(targetSetting, currentSetting, seconds);
}

/// Sets the first and last values of eased movements, and advances their time.
void OrbitRig::PrepareEasing(float seconds)
{
    OrbiRigEasetween& ease = easetweenSetting;
    ease.toSetting = targetSetting;
    if (isInTransition_) {
        ease.fromeSetting = currentSetting;
        if (!ease.fromeSetting.target)
            ease.fromeSetting.target = anchor_;
        if (anchor_ && targetSetting.useEasetweenAnchorPosition)
            ease.CalculateanchorFollowPosition(anchor_->WorldPosition());
        if (anchor_ && targetSetting.useEasetweenPosition)
            ease.CalculateCameraPosition(anchor_->WorldPosition());
    }
    ease.runningTime += seconds;
}

void OrbitRig::SetYaw(float yaw) { targetSetting.cameraEulerAngles.y = userSetting.cameraEulerAngles.y = yaw; }

/// Returns the yaw with which the camera is behind the anchor.
float OrbitRig::BehindYaw() const
{
    const glm::quat anchor = RotationOf(*anchor_);
    const float angle = AngleAbout(anchor * vectors::up, Forward(), anchor * vectors::forward);
    return vectors::Yaw(rotation_ * vectors::Turned(angle));
}

/// Turns the camera by as much as the player has dragged.
void OrbitRig::TurnByPlayer()
{
    glm::vec3& angles = userSetting.cameraEulerAngles;
    if (forceToFollowAnchor)
        angles.y = BehindYaw();
    if (ViewX == 0 && ViewY == 0)
        return;
    angles.y += ViewX * rotationSpeed / 60;
    // applied without smoothing, so that the camera follows the finger at once
    currentSetting.cameraEulerAngles.y += ViewX * rotationSpeed / 60;
    const float step = invertPitch ? -ViewY : ViewY;
    const float fromUp = glm::degrees(std::acos(glm::clamp(vectors::Direction(angles).y, -1.f, 1.f)));
    // The vector of the three angles stays 10 degrees away from the vertical axis, so the limits of the pitch depend on the yaw.
    if (!(step > 0 && fromUp < 10) && !(step < 0 && fromUp > 170))
        angles.x += step;
}

/// Moves the point around which the camera turns towards the anchor.
void OrbitRig::FollowAnchor(const glm::vec3& point, float seconds)
{
    const CameraSettingProperty& now = currentSetting;
    OrbiRigEasetween& ease = easetweenSetting;
    if (forcedFrames_ > 0)
        anchorPosition_ = point;
    else if (now.useAnchorFollowEasetween && now.useEasetweenAnchorPosition)
        anchorPosition_ = ease.ApplyAnchorFollowPosition(ease.anchorFollowFromPosition, ease.anchorFollowToPosition);
    else if (now.useAnchorFollowEasetween)
        anchorPosition_ = ease.ApplyAnchorFollowPosition(anchorPosition_, point);
    else if (now.anchorFollowSmoothTime != 0)
        anchorPosition_ = SmoothDamp(anchorPosition_, point, anchorVelocity_, now.anchorFollowSmoothTime, now.anchorFollowSpeed, seconds);
    else
        anchorPosition_ = MoveTowards(anchorPosition_, point, now.anchorFollowSpeed * seconds);
}

/// Turns the camera so that it stays behind a walking anchor. Returns true while the player turns the camera by dragging, because it then
/// follows the finger without smoothing. Does nothing for a new anchor, for example after a cinematic, since its different position doesn't
/// mean that it has walked.
bool OrbitRig::TurnBehind(const glm::vec3& point)
{
    if (mode != 1 || !IsUser() || forcedFrames_ > 0 || isInTransition_ || isYawOverridden_ || anchor_ != lastAnchor_
        || glm::distance(lastActorPosition_, point) <= 0.0001f)
        return false;
    const bool isDragged = ViewX != 0;
    SetYaw(isDragged ? targetSetting.cameraEulerAngles.y + ViewX * rotationSpeed / 60 : vectors::Yaw(point - place_));
    return isDragged;
}

/// Turns the camera towards the wanted angles. With `isImmediate`, it turns without smoothing.
void OrbitRig::TurnAngles(float seconds, bool isImmediate)
{
    glm::vec3& angles = currentSetting.cameraEulerAngles;
    const glm::vec3& goal = targetSetting.cameraEulerAngles;
    const float speed = currentSetting.turnSmoothSpeed, time = currentSetting.turnSmoothTime;
    if (forcedFrames_ > 0) {
        angles = goal;
    } else if (currentSetting.useTurnEasetween) {
        OrbiRigEasetween& ease = easetweenSetting;
        angles = currentSetting.useEasetweenEulerAngles
            ? ease.ApplyEulerAngles(ease.fromeSetting.cameraEulerAngles, ease.toSetting.cameraEulerAngles)
            : ease.ApplyEulerAngles(angles, goal);
    } else {
        for (int i = 0; i < 3; ++i) {
            angles[i] = time == 0 || isImmediate ? vectors::Towards(angles[i], goal[i], speed * seconds)
                                                 : SmoothDampAngle(angles[i], goal[i], turnVelocity_[i], time, speed, seconds);
        }
    }
    if (IsUser() && std::exchange(cameraResetImmediate, false) && !lockPlayerTarget) {
        SetYaw(vectors::Yaw(RotationOf(*anchor_)));
        angles = goal;
    }
}

/// Brings the angles back below 360 degrees when the camera has reached its goal.
void OrbitRig::WrapAngles()
{
    const float left = Between(Rotation(currentSetting.cameraEulerAngles), Rotation(targetSetting.cameraEulerAngles));
    if (left * left <= equalSquared) {
        for (int i = 0; i < 3; ++i) {
            for (CameraSettingProperty* setting : { &currentSetting, &targetSetting, &userSetting }) {
                if (setting != &userSetting || IsUser())
                    setting->cameraEulerAngles[i] = std::fmod(setting->cameraEulerAngles[i], 360.f);
            }
        }
    }
    const float yaw = vectors::Difference(currentSetting.cameraEulerAngles.y, targetSetting.cameraEulerAngles.y);
    isYawOverridden_ = isYawOverridden_ && yaw * yaw > equalSquared;
}

/// Returns the position at the wanted distance and angles from the anchor.
glm::vec3 OrbitRig::CalculateCameraPosition() const
{
    return anchorPosition_ - Rotation(currentSetting.cameraEulerAngles) * vectors::forward * currentSetting.radius;
}

/// Returns the camera's next position on the way to its goal.
glm::vec3 OrbitRig::Move(float seconds)
{
    CameraSettingProperty& now = currentSetting;
    OrbiRigEasetween& ease = easetweenSetting;
    const glm::vec3 here = place_; // the position without the correction that keeps the camera in front of walls
    const glm::vec3 aim = now.useEasetweenPosition ? place_ : CalculateCameraPosition();
    if (now.lockPosition)
        return here;
    if (forcedFrames_ > 0) {
        now.useMoveEasetween = false;
        return aim;
    }
    if (now.useEasetweenPosition)
        return now.useMoveEasetween ? ease.ApplyMovePosition(ease.fromPosition, ease.toPosition) : aim;
    if (now.useMoveEasetween)
        return ease.ApplyMovePosition(here, aim);
    return now.moveSmoothTime == 0 ? MoveTowards(here, aim, now.moveSpeed * seconds)
                                   : SmoothDamp(here, aim, moveVelocity_, now.moveSmoothTime, now.moveSpeed, seconds);
}

/// Returns the rotation of the camera at this position.
glm::quat OrbitRig::LookFrom(const glm::vec3& place)
{
    CameraSettingProperty& now = currentSetting;
    const glm::quat look = vectors::Look(anchorPosition_ - place);
    if (now.useCameraEulerAngles || (now.useEasetweenEulerAngles && now.useTurnEasetween && !now.lookAtTarget))
        return Rotation(now.cameraEulerAngles);
    if (now.useEasetweenEulerAngles && !now.lookAtTarget)
        return rotation_;
    if (now.lookAtTarget || now.lockPosition)
        now.cameraEulerAngles = Angles(look);
    return look;
}

/// Returns the field of view in which the whole target is visible.
float OrbitRig::FittingAngle()
{
    if (!targetFieldOfView_)
        targetFieldOfView_ = object->Add<TargetFieldOfView>();
    targetFieldOfView_->m_ZoomAmountMultiplier = currentSetting.zoomAmountMultiplier;
    targetFieldOfView_->SetTarget(currentSetting.target);
    targetFieldOfView_->FollowTarget();
    return targetFieldOfView_->fieldOfView;
}

/// Changes the field of view towards the wanted one.
void OrbitRig::Zoom(float seconds)
{
    float& angle = currentSetting.fieldOfView;
    CameraSettingProperty& goal = targetSetting;
    if (currentSetting.useTargetFieldOfView) {
        goal.fieldOfView = easetweenSetting.toSetting.fieldOfView = FittingAngle();
        easetweenSetting.fromeSetting.fieldOfView = angle;
    }
    if (currentSetting.useFieldOfViewEasetween)
        angle = easetweenSetting.ApplyFieldOfView(easetweenSetting.fromeSetting.fieldOfView, easetweenSetting.toSetting.fieldOfView);
    else if (forcedFrames_ > 0)
        angle = goal.fieldOfView;
    else if (goal.fieldOfViewSmoothTime == 0)
        angle = MoveTowards(angle, goal.fieldOfView, goal.fieldOfViewSmoothSpeed * seconds);
    else
        angle = SmoothDamp(angle, goal.fieldOfView, fieldOfViewVelocity_, goal.fieldOfViewSmoothTime, goal.fieldOfViewSmoothSpeed, seconds);
}

/// Moves the camera to where no wall hides the anchor.
void OrbitRig::Stand()
{
    if (clip_)
        clip_->doProtectCameraClip = !cinematicScenode.scenode;
    transform->WorldPosition(clip_ ? clip_->DoUpdate(anchorPosition_, place_, world.clock.Delta()) : place_);
}

/// Applies the new position, rotation and field of view to the camera.
void OrbitRig::Apply(const glm::vec3& place, const glm::quat& rotation)
{
    place_ = place;
    rotation_ = rotation;
    Stand();
    transform->rotation = rotation;
    if (!eye_)
        return;
    if (clone_)
        eye_->transform->position = glm::vec3(0); // ImitateScenode can have moved it in the last frame
    eye_->angle = currentSetting.fieldOfView;
    eye_->target = eye_->transform->WorldPosition() + Forward() * std::max(1.f, currentSetting.radius);
}

/// Changes gradually to the camera of the object in `cinematicScenode`, and back when that is null.
void OrbitRig::ImitateScenode(float seconds)
{
    CinematicScenodeProperty& scene = cinematicScenode;
    const bool isOn = bool(scene.scenode);
    if (!eye_ || (!isOn && scene.fadeOutTime <= 0 && !clone_))
        return;
    if (!clone_) {
        clone_ = object->Add<M::Common::AutoCameraAttributeClone>();
        clone_->M_Camera = eye_;
        clone_->autoDoLateUpdate = false;
    }
    clone_->F_Camera = nullptr;
    clone_->fadeDeltaTime = 0; // the progress is computed here, because each direction has its own length
    float& length = isOn ? scene.fadeInTime : scene.fadeOutTime;
    if (isOn) {
        if (scene.scenode->FindAll<motion::Animator>(Look::Everywhere).empty())
            length = 0; // a camera that is never animated is used at once
        scene.currentFadeInTime = length > 0 ? scene.currentFadeInTime + seconds : 0;
        const auto eyes = scene.scenode->FindAll<stage::Eye>(Look::Everywhere);
        clone_->F_Camera = eyes.empty() ? nullptr : eyes.front();
    } else if (length > 0) {
        scene.currentFadeOutTime = (scene.currentFadeOutTime > 0 ? scene.currentFadeOutTime : length) - seconds;
    }
    clone_->fadeInTime = length;
    clone_->currentFadeInTime = isOn ? scene.currentFadeInTime : scene.currentFadeOutTime;
    if (isOn ? scene.currentFadeInTime >= length : scene.currentFadeOutTime <= 0)
        length = clone_->fadeInTime = 0; // no further change until somebody sets a time again
    clone_->DoLateUpdate();
}

void OrbitRig::FrameForceToCameraAnchor(bool value) { forcedFrames_ = value ? std::max(1, forcedFrames_) : 0; }

void OrbitRig::CinematicFadeInUpdate(const CameraSettingProperty& setting)
{
    cinematicSetting = setting;
    cameraType = CameraType::Cinematic;
    FrameForceToCameraAnchor(/*value=*/true);
    RigLateUpdate(/*seconds=*/0.02f);
}

bool OrbitRig::HasRoom(const CameraSettingProperty& setting, float least) const
{
    const glm::vec3 target = setting.target->WorldPosition(), anchor = target + RotationOf(*setting.target) * setting.offset;
    const glm::vec3 closest = anchor - Rotation(setting.cameraEulerAngles) * vectors::forward * setting.radius * least;
    return !clip_ || (!clip_->IsWallBetween(anchor, closest) && !clip_->IsWallBetween(closest, target + vectors::up * setting.offset.y));
}

bool OrbitRig::LookPastTarget()
{
    constexpr float nearest = 6, high = 0.75f; // distance from the camera, and height at which it looks, in metres
    constexpr float aside = 0.55f; // place of the target between the middle of the picture (0) and its edge (1)
    constexpr float outermost = 0.75f; // the last such place where most of a fallen hero is in the picture
    const float radius = std::min(userSetting.radius, nearest);
    const float halfWidth = radius * std::tan(glm::radians(userSetting.fieldOfView) / 2) * Aspect();
    for (const float turn : { 0, 45, -45, 90, -90, 135, -135, 180 }) {
        CameraSettingProperty setting = userSetting;
        setting.cameraEulerAngles.y += turn;
        const glm::vec3 offset = Rotation(setting.cameraEulerAngles) * glm::vec3(-1, 0, 0) * aside * halfWidth + vectors::up * high;
        setting.radius = radius;
        setting.anchorFollowSmoothTime = setting.moveSmoothTime = 0.3f;
        setting.offset = glm::inverse(RotationOf(*userSetting.target)) * offset;
        if (!HasRoom(setting, aside / outermost)) // from there, the target is at the outermost place
            continue;
        cinematicSetting = setting;
        cameraType = CameraType::Cinematic;
        if (turn != 0) { // a gradual turn could lead through walls
            FrameForceToCameraAnchor(/*value=*/true);
            ResetRefVelocity();
        }
        return true;
    }
    return false;
}

void OrbitRig::ResetRefVelocity()
{
    anchorVelocity_ = moveVelocity_ = turnVelocity_ = glm::vec3(0);
    fieldOfViewVelocity_ = 0;
}

glm::vec3 OrbitRig::OverrideUserSettingEulerAngles() const
{
    return { userSetting.cameraEulerAngles.x, currentSetting.cameraEulerAngles.y, userSetting.cameraEulerAngles.z };
}

}
