#pragma once

#include "platform/ui/widgets.h"

struct User_equip_grow;

/// One rolled attribute of a piece: name, value and the highest possible value, in the colour of how near it is to that.
class EquipGrowRow : public Row {
public:
    /// The texts of the limit. The first one stands in brackets.
    enum Limit : int32_t { Highest = 2023, UpTo = 3017 };
    /// The limit is that of a number of evolutions.
    void Show(const User_equip_grow& line, int32_t evolv, Limit limitText);
    /// The same line with the limit that another number of evolutions would bring.
    void Show(const User_equip_grow& line, int32_t evolv, int32_t limitOf, Limit limitText);

private:
    Ref<Label> txt_propName, txt_propNum, txt_max;
};
