#pragma once

#include "data/base/port.h"

struct User_copyActivity_dig;

/// The gem-digging dungeon.
class Port_copyActivity_dig : public Port {
public:
    void Load(const json::value& value);
    void Destroy() override;

    Signal<Ptr<User_copyActivity_dig>> onValueChanged;
    Ptr<User_copyActivity_dig> userVo;
};
