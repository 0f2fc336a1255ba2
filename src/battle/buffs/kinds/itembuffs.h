#pragma once

#include "battle/buffs/basebuff.h"

namespace M::Buff {

// Buffs of items that heroes pick up, and of areas that they walk through. They use `value` and `valueType`.

/// Raises the physical attack by an amount. Percentages have no effect.
class AtkBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Raises the physical defence by an amount. Percentages have no effect.
class DefBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Restores life once.
class HPBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Restores energy once.
class GaugeBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Changes the life at each trigger or, without spacing, continuously by `value` per second. A negative value hurts.
class HPAdvancedBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Changes the energy in the same way as HPAdvancedBuff changes the life.
class GaugeAdvancedBuff : public BaseBuff {
public:
    bool Enter() override;
    bool Update() override;
};

/// Changes the speed until the area that gave the buff ends it.
class SceneMoveSpeedBuff : public BaseBuff {
public:
    bool Enter() override;
};

}
