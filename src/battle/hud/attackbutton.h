#pragma once

#include "platform/ui/widgets.h"

class CircleImage;

namespace M {

struct MoveInfo;

namespace Battle {

/// A button for an attack, a skill or the roll, with its cooldown. It holds down a key of the fighter that the player steers, as long as
/// InGameCharacterControlManager knows of a finger or a key that holds the button:
/// `<AttackButton name="Skill1" slot="1" moveName="Skill1" attackStr="skill1"/>`.
class AttackButton : public Box {
public:
    // What it stands for. A slot above 0 is that of a skill, which decides about the other two; -1 keeps what the template says.
    int32_t slot = -1;
    std::string moveName = "Attack1";
    std::string attackStr = "attack1";
    bool useCd = true; // shows the cooldown
    bool useMoveIcon = true;
    bool checkCanUse = false; // a press counts only when the move may start
    std::string defaultTexture = "skill/sword";
    float scaleValue = 0.9f; // while it is pressed
    theme::FrameName ring = "skillring";
    float picture = 50; // how large it is

    bool IsDown = false;
    std::string tipInfo; // told with each press
    bool isEnabled = true; // tutorials reveal one button after the other
    Ptr<MoveInfo> move; // of the present fighter, or null

    void SetTexture(const std::string& picture);
    /// A skill that can't be used in this battle is grey and says why.
    void SetUseless(bool isUseless, const std::string& tip);
    void SetOverlays(const std::string& back, const std::string& front);
    void SetRoot(bool isShown) { Shown(isShown); }
    /// Sets the opacity: a button that can't be used now is faint.
    void Set_Alpha(float value) { face->alpha = value; }
    /// How much of the cooldown is left, from 0 to 1, and what the button says.
    void ShowCd(float share, const std::string& text);
    void HideCd();
    void EndCd();
    void ShowCharges(int32_t charges);
    void ShowLackOfGauge(bool isShown) { mpBg->Shown(isShown); }
    /// Shows an effect for a moment that draws the player's attention to the button.
    void ShowEffects();

    void AttackDown();
    void AttackUp();

protected:
    bool TakesPress() const override { return true; }
    bool Covers(glm::vec2 point) const override;
    void OnDown(const Touch& touch) override;
    void OnUp(const Touch& touch) override;
    bool TakesDrag(glm::vec2) const override { return true; }
    void OnDrag(const Touch& touch) override;

private:
    void ButtonUpdate();
    void HideEffects();

    void OnCreate() override;
    Ref<Widget> face, ringBox, mpBg, cd_over, effects;
    Ref<Image> icon, bg2, bg3;
    Ref<CircleImage> cd;
    Ref<Label> cdTime, tip, charges;
};

}

}
