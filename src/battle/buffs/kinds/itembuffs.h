#pragma once

#include "battle/buffs/basebuff.h"

namespace M::Buff {

// What things on the ground give to whoever picks them up or walks through them. They read `value` and `valueType`.

class AtkBuff : public BaseBuff {
public:
    bool Enter() override;
};

class DefBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Heals at once.
class HPBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Gives energy at once.
class GaugeBuff : public BaseBuff {
public:
    bool Enter() override;
};

/// Heals or burns: at each trigger, or by so much a second.
class HPAdvancedBuff : public BaseBuff {
public:
    bool Enter() override;
};

class GaugeAdvancedBuff : public BaseBuff {
public:
    bool Enter() override;
    bool Update() override;
};

/// Lasts until the thing takes it back.
class SceneMoveSpeedBuff : public BaseBuff {
public:
    bool Enter() override;
};

}
