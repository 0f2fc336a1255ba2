#pragma once

#include "platform/any.h"

#include <string>

class CommonCellData;
struct Base_pet;

/// The texts that a tip shows about any thing: a record, a table row or an award text.
struct ThingFacts {
    std::string name, num, kind, info; // `kind` contains the category, or whether the player has the thing
    bool canCompose = false; // whether the tip has a button to compose or use it
    Ptr<Base_pet> hero; // set if the thing is a hero, not a fragment of one

    static ThingFacts Of(const Any& data, const CommonCellData& cell);
};

/// Returns the key for finding out where a thing can be got, such as "i_1001". Fragments and souls of heroes have the key of the hero.
std::string SourceKey(const CommonCellData& cell);
