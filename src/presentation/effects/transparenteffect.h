#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
class Body;
class Prop;
}

namespace M::Effect {

/// Makes a fighter see-through: one that appears, one that is far from the camera, during skills one that stands right before it, and one
/// that hides the hero whom the camera follows.
class CharacterTransparentEffect : public Component {
public:
    /// While a skill is cast, fighters near the camera are in its way.
    static inline bool useNearDistance = false;

    /// The fighter appears slowly.
    void InitShow();
    /// Until that move has begun, the fighter is seen whole, wherever it waits.
    void WaitForIntro(std::string move);
    void SetTransparent(float alpha) { Show(alpha); }
    void SetOriginal() { Show(1); }
    float CurrentAlphaValue() const;

    float nearDistance = 2.2f, nearValue = 0.35f;
    float distance = 34, offset = 2; // where it is gone, and how much nearer it begins to go
    float duration = 1; // seconds of appearing
    bool isRun = true; // otherwise nothing happens by itself

private:
    void OnStart() override;
    void OnAfterFrame() override;
    void Show(float alpha);
    bool HasEntered();
    /// How much of it is seen at its distance.
    float AlphaRatio(float far) const;
    bool HidesHero(const glm::vec3& eye) const;

    Ref<stage::Body> body_;
    float showTime_ = 1; // of appearing, from 0 to 1
    std::string curBossIntro_;
    bool checkBoss_ = false; // the entrance has begun
};

/// Makes a thing of the scene see-through while it stands between the camera and what that looks at (see ProtectCameraClip).
class EnvironmentTransparentEffect : public Component {
public:
    void SetTransparent() { Fade(alpha); }
    void SetOriginal() { Fade(1); }

    float alpha = 0.3f;

private:
    void Fade(float to);

    float shown_ = 1;
};

}
