#pragma once

#include "platform/component.h"

namespace stage {
class Body;
}

namespace M::Effect {

/// Makes a fighter see-through: one that appears, one that is far from the camera, and during skills one that stands right before it.
class CharacterTransparentEffect : public Component {
public:
    /// While a skill is cast, fighters near the camera are in its way.
    static inline bool useNearDistance = false;

    /// The fighter appears slowly.
    void InitShow();
    void SetTransparent(float alpha) { Show(alpha); }
    void SetOriginal() { Show(1); }
    float CurrentAlphaValue() const;

    float nearDistance = 2.2f, nearValue = 0.35f;
    float distance = 34, offset = 2; // where it is gone, and how much nearer it begins to go
    float duration = 1; // seconds of appearing
    bool isRun = true; // otherwise nothing happens by itself

private:
    void OnAfterFrame() override;
    void Show(float alpha);
    /// How much of it is seen at its distance.
    float AlphaRatio(float far) const;

    Ref<stage::Body> body_;
    float showTime_ = 1; // of appearing, from 0 to 1
};

}
