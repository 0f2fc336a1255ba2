#include "platform/component.h"

/// The names of the pictures from which a flat figure is composed. Templates set them, but nothing draws such figures yet.
class EquieSuite : public Component {
private:
    std::string head, body, leg_left, leg_right, arm_left, arm_right, hand_left, hand_right, weapon, shield, weapon2;
    // parts behind the body; d1 and d2 are the lower ones, u1 and u2 the upper ones
    std::string back, back_d1, back_d2, back_u1, back_u2;
};

DESCRIBE(EquieSuite, head, body, leg_left, leg_right, arm_left, arm_right, hand_left, hand_right, weapon, shield, weapon2, back, back_d1,
    back_d2, back_u1, back_u2)
