#pragma once

#include "platform/ui/widgets.h"

class CircleImage;

namespace M::Battle {

class Character;

/// The picture of a fighter's face.
std::string Portrait(const Character& fighter);
/// The picture that goes with a fighter's name; empty for those who have none.
std::string NamePicture(const Character& fighter);

/// A panel with one fighter's face, life and energy: the large one of the hero that the player steers, or a small one that brings
/// another hero in.
class RoleInfo : public Component {
public:
    bool IsFree() const { return roleIndex < 0; }
    /// Shows the fighter's present life and energy. A maximum of 0 shows an empty bar.
    void ShowValues(const Character& fighter);
    /// Called once for each fighter that comes into the panel.
    void ShowFighter(const Character& fighter);
    /// Shows no fighter, only a picture that says why.
    void ShowEmpty(const std::string& picture);
    /// Covers the panel until the player may change heroes again. `share` is how much of that time is left; 0 ends the cover with a flash.
    void ShowCover(float share);
    /// The panel of a dead fighter is grey.
    void ShowDead(bool isDead, bool isMarked = true);
    void SetRageEffects(bool isShown);
    void Show(bool isShown);

    int32_t selfIndex = -1; // the number at the end of its name
    int32_t roleIndex = -1; // the fighter in it, by its place among the player's heroes; -1 is none
    int32_t preRoleIndex = -1; // the one whose face it shows

private:
    void OnCreate() override;

    Ref<Image> iconImage, campImage;
    Ref<CircleImage> cdImage;
    Ref<Widget> diedImage, face;
    Ref<Bar> HP, MP;
    Ref<Label> hpText, nameText;
    Ref<Widget> rageReady_, rageFire_, cdOver_; // only some panels have them
};

}
