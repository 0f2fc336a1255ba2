#pragma once

#include "platform/any.h"

#include <string>

class CommonCellData;
struct Base_pet;

/// What a tip says about a thing, whatever it is: a record, a table row or an award text.
struct ThingFacts {
    std::string name, num, kind, info; // `kind`: its category, or whether the player has it
    bool canCompose = false; // or use
    Ptr<Base_pet> hero; // it is a hero, not a piece of one

    static ThingFacts Of(const Any& data, const CommonCellData& cell);
};

/// The key that tells where the thing can be got: "i_1001"; pieces and souls of heroes by the hero.
std::string SourceKey(const CommonCellData& cell);
