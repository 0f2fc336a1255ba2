#pragma once

#include "platform/ui/widgets.h"

class CircleImage;

namespace M {

struct MoveInfo;

namespace Battle {

/// A button for an attack, a skill or the roll, which also shows the cooldown. While it is pressed, it holds down a key of the player's
/// hero. InGameCharacterControlManager stores which finger or key holds the button. `<AttackButton name="Skill1" slot="1" moveName="Skill1"
/// attackStr="skill1"/>`
class AttackButton : public Box {
public:
    // The button's move and key. If `slot` is above 0, the skill in that slot determines them; otherwise they stay as in the template.
    int32_t slot = -1;
    std::string moveName = "Attack1";
    std::string attackStr = "attack1";
    bool useCd = true; // true: shows the cooldown
    bool useMoveIcon = true;
    bool checkCanUse = false; // true: can only be pressed when the move can start
    std::string defaultTexture = "skill/sword";
    float scaleValue = 0.9f; // size while it is pressed
    theme::FrameName ring = "skillring";
    float picture = 50; // size of the picture

    bool IsDown = false;
    std::string tipInfo; // a notice that each press shows
    bool isEnabled = true; // false: hidden; tutorials enable one button after another
    Ptr<MoveInfo> move; // the move of the present hero, or null

    /// Shows this picture, or the button's usual one if the name is empty.
    void SetTexture(const std::string& picture);
    /// Shows the button in grey, with `tip` as a text on it, if its skill can't be used in this battle.
    void SetUseless(bool isUseless, const std::string& tip);
    /// Shows one picture behind the button's own and one before it. Empty names hide them.
    void SetOverlays(const std::string& back, const std::string& front);
    void SetRoot(bool isShown) { Shown(isShown); }
    /// Sets the opacity. Buttons that can't be used now are nearly transparent.
    void Set_Alpha(float value) { face->alpha = value; }
    /// Shows the remaining share of the cooldown, from 0 to 1, and a text.
    void ShowCd(float share, const std::string& text);
    void HideCd();
    /// Called when the move is ready again. Hides the cooldown, with a flash if it was visible.
    void EndCd();
    /// Shows how many times the move can still be used.
    void ShowCharges(int32_t charges);
    void ShowLackOfGauge(bool isShown) { mpBg->Shown(isShown); }
    /// Shows an effect for a moment, to draw the player's attention to the button.
    void ShowEffects();

    /// Called when a finger or key presses the button. Shows the button's notice if it has one, and holds down the hero's key for the
    /// move.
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
