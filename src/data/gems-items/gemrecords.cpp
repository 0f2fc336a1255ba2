#include "data/gems-items/gemrecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/gems-items/rows.h"

RECORD(User_gem) { REQUIRED(Int, id, uid, gid, num); }

Ptr<Base_gem> User_gem::BaseGem() const { return Rows<Base_gem>().Find(gid); }
Ptr<User_gem> User_gem::Copy() const { return New<User_gem>(*this); }
std::string User_gem::price() const { return BaseGem()->price; }
std::string User_gem::sellValue() const { throw std::logic_error("gems can't be sold"); }
