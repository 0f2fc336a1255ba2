#include "platform/component.h"

/// The pictures that a flat figure is put together from. Templates fill it in; nothing draws such figures yet.
class EquieSuite : public Component {
private:
    std::string head, body, leg_left, leg_right, arm_left, arm_right, hand_left, hand_right, weapon, shield, weapon2;
    std::string back, back_d1, back_d2, back_u1, back_u2; // behind it, then further down and up
};

DESCRIBE(EquieSuite, head, body, leg_left, leg_right, arm_left, arm_right, hand_left, hand_right, weapon, shield, weapon2, back, back_d1,
    back_d2, back_u1, back_u2)
