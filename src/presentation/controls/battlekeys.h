#pragma once

#include "platform/component.h"

namespace M::Battle {

/// Lets a keyboard do what the battle's buttons do. A key presses the button on the screen, so that the same rules hold, and the first key
/// for skills casts whatever the player has put on the first button. The stick takes its keys itself.
class BattleKeys : public Component {
private:
    void OnFrame() override;
    void Strike();
    void ChangeHero();

    int32_t hero_ = 0; // whose key is down: the place of that portrait
};

}
