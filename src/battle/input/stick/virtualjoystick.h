#pragma once

#include "battle/input/stick/virtualstick.h"
#include "core/managers.h"

namespace M::Battle {

class SkillLauncher;

/// The control stick of a battle. Its SkillLauncher recognizes what the finger does: drags, taps, swipes or charges.
class VirtualJoyStick : public SingletonComponent<VirtualJoyStick, Marrow::Squidge::VirtualStick> {
public:
    const Ref<Battle::SkillLauncher>& SkillLauncher() const { return m_SkillLauncher; }
    bool isActiveJoystick() const { return isPressing; }
    float GetStickDistance() const override { return glm::length(stickDirection); }

    void OnTouchUpArrowAction() override;

    // Marks for four skills, which move out of the stick. Numbers other than 0 to 3 are ignored.

    /// Puts the marks of the skills into the stick, from where they move to their places.
    void StartSquidgeAnime();
    /// Shows or hides a mark. It is grey if the skill isn't ready.
    void SetSquidge(int32_t slotNo, bool isReady, bool active);
    /// Shows or hides the second mark of a skill, which turns once when it appears.
    void SetSquidgeSweep(int32_t slotNo, bool active);
    void SetSquidgeSpriteColor(int32_t slotNo, const theme::Color& color);

protected:
    void OnTouchDown(const Touch& gesture) override;
    void OnTouch(const Touch& gesture) override;
    void OnTouchUp(const Touch& gesture) override;
    void RemoveDuplicate() override { object->Destroy(); }
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void UpdateSquidgeChargeSprite();

    Ref<Battle::SkillLauncher> m_SkillLauncher;
    std::vector<Ref<Widget>> squidgeChargeSprites, squidgeSweeps; // one for each skill
    glm::vec2 squidgeChargeStartPosition { 0 };
    float squidgeChargeT = 0; // progress of the marks' movement, from 0 to 1
    bool isDoTouch = false; // whether the launcher has received a movement of this touch
};

}
