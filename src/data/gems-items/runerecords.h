#pragma once

#include "data/base/record.h"
#include "data/gems-items/goods.h"

struct Base_rune;

/// A stack of runes.
struct User_rune : Record<User_rune>, ISell {
    Ptr<Base_rune> BaseRune() const;
    std::string price() const override;
    std::string sellValue() const override;

    int32_t id = 0, uid = 0, runeId = 0, num = 0;
};
