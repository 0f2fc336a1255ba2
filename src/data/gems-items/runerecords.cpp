#include "data/gems-items/runerecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/gems-items/rows.h"

#include <fmt/format.h>

RECORD(User_rune) { REQUIRED(Int, id, uid, runeId, num); }

Ptr<Base_rune> User_rune::BaseRune() const { return runeId == 0 ? nullptr : Rows<Base_rune>().Find(runeId); }
std::string User_rune::price() const { return BaseRune()->price; }
std::string User_rune::sellValue() const { return fmt::format("f_{}", BaseRune()->id); }
