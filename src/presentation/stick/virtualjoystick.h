#pragma once

#include "core/managers.h"
#include "presentation/stick/virtualstick.h"

namespace M::Battle {

class SkillLauncher;

/// The stick of a battle. Its launcher tells what the finger does: it drags, taps, swipes or charges.
class VirtualJoyStick : public SingletonComponent<VirtualJoyStick, Marrow::Squidge::VirtualStick> {
public:
    const Ref<Battle::SkillLauncher>& SkillLauncher() const { return m_SkillLauncher; }
    bool isActiveJoystick() const { return isPressing; }
    float GetStickDistance() const override { return glm::length(stickDirection); }

    void OnTouchUpArrowAction() override;

    // Marks for four skills, which fly out of the stick. Other numbers than 0 to 3 do nothing.

    void StartSquidgeAnime();
    /// Shows or hides a mark. One that isn't ready is grey.
    void SetSquidge(int32_t slotNo, bool isReady, bool active);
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
    float squidgeChargeT = 0; // how far the marks have flown, as a share of their way
    bool isDoTouch = false; // the launcher has heard of this touch's movement
};

}
