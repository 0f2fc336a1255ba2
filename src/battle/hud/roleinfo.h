#pragma once

#include "platform/ui/widgets.h"

class CircleImage;

namespace M::Battle {

class Character;

/// Returns the name of the picture with a fighter's face.
std::string Portrait(const Character& fighter);
/// Returns the name of the picture that is shown beside a fighter's name, or an empty string.
std::string NamePicture(const Character& fighter);

/// A panel with a fighter's face, life and energy: either the large one of the player's present hero, or a small one. A tap on a small
/// panel changes to that hero.
class RoleInfo : public Component {
public:
    bool IsFree() const { return roleIndex < 0; }
    /// Updates life and energy. If a maximum is 0, the bar is empty.
    void ShowValues(const Character& fighter);
    /// Updates name, face and camp. Called when the panel gets another fighter.
    void ShowFighter(const Character& fighter);
    /// Shows a picture instead of a fighter, such as a lock or a plus sign.
    void ShowEmpty(const std::string& picture);
    /// Covers a share of the panel that decreases until the player may change heroes again. 0 removes the cover and shows a flash.
    void ShowCover(float share);
    /// Shows the face in grey if the fighter is dead, also with a mark if `isMarked`.
    void ShowDead(bool isDead, bool isMarked = true);
    void SetRageEffects(bool isShown);
    void Show(bool isShown);

    int32_t selfIndex = -1; // the number at the end of the object's name
    int32_t roleIndex = -1; // index of the hero in InGameManager::players, or -1
    int32_t preRoleIndex = -1; // the hero whose face is shown at the moment

private:
    void OnCreate() override;

    Ref<Image> iconImage, campImage;
    Ref<CircleImage> cdImage;
    Ref<Widget> diedImage, face;
    Ref<Bar> HP, MP;
    Ref<Label> hpText, nameText;
    Ref<Widget> rageReady_, rageFire_, cdOver_; // null in panels without these effects
};

}
