#pragma once

#include "platform/component.h"

namespace M::Battle {

/// Controls a battle with the keyboard. A key presses the corresponding button on the screen, so the same rules hold; the first key for
/// skills uses whatever skill the player has put on the first button. The control stick reads its keys itself.
class BattleKeys : public Component {
private:
    void OnFrame() override;
    void Strike();
    void ChangeHero();

    int32_t hero_ = 0; // the portrait whose key is pressed, from 1 to 3, or 0
};

}
