#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
class Body;
class Prop;
}

namespace M::Battle {
class Character;
}

namespace M::Effect {

/// Makes a fighter transparent in these cases: it has just appeared, it is far from the camera, it is right in front of the camera during a
/// skill, or it hides the hero whom the camera follows.
class CharacterTransparentEffect : public Component {
public:
    /// Whether fighters near the camera become transparent, which is so while a skill is used.
    static inline bool useNearDistance = false;

    /// Lets the fighter appear gradually.
    void InitShow();
    /// Keeps the fighter fully visible until this move, a boss's entrance, has begun.
    void WaitForIntro(std::string move);
    void SetTransparent(float alpha) { Show(alpha); }
    void SetOriginal() { Show(1); }
    float CurrentAlphaValue() const;

    float nearDistance = 2.2f, nearValue = 0.55f;
    float distance = 34, offset = 2; // distance at which the fighter is invisible, and how much closer it begins to fade
    float duration = 1; // seconds that the appearance takes
    bool isRun = true; // whether this component changes the fighter's transparency

private:
    void OnStart() override;
    void OnAfterFrame() override;
    void Show(float alpha);
    bool HasEntered();
    /// Returns how visible the fighter is at this distance, from 0 to 1.
    float AlphaRatio(float far) const;
    bool HidesHero(const glm::vec3& eye) const;

    Ref<stage::Body> body_;
    Ref<Battle::Character> fighter_;
    float showTime_ = 1; // progress of the appearance, from 0 to 1
    std::string curBossIntro_;
    bool checkBoss_ = false; // whether the boss's entrance has begun
};

/// Makes an object of the scene transparent while it is between the camera and the camera's target (see ProtectCameraClip).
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
