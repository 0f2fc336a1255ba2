#pragma once

#include "data/tables/fwd.h"
#include "platform/data.h"

class Random;

/// What new players may be called.
namespace rolenames {

/// One of the filled names of a column; "none" stands for an empty place.
std::string Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::*column, Random& random);

/// If not, the player is told why.
bool IsAllowed(const std::string& name);

}
