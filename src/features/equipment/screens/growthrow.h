#pragma once

#include "platform/ui/widgets.h"

struct User_equip_grow;

/// A row with an additional attribute of a piece: its name, its random value, and the highest possible value. The colour shows how near the
/// value is to that.
class EquipGrowRow : public Row {
public:
    /// Numbers of the texts for the highest possible value. The first text has brackets.
    enum Limit : int32_t { Highest = 2023, UpTo = 3017 };
    /// Shows an attribute. `evolv` is the number of the piece's evolutions, on which the highest value depends.
    void Show(const User_equip_grow& line, int32_t evolv, Limit limitText);
    /// The same, but with the highest value after `limitOf` evolutions.
    void Show(const User_equip_grow& line, int32_t evolv, int32_t limitOf, Limit limitText);

private:
    Ref<Label> txt_propName, txt_propNum, txt_max;
};
