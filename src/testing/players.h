#pragma once

#include "data/base/fwdrecords.h"
#include "testing/run.h"

namespace tour {

/// Starts the program, up to its start scene.
void OpenStartScene(Client& client);

/// Stores a login on the device, as if the account had logged in here before. Creates the account if it is missing.
void KeepLogin(server::Local& servers, const std::string& name);
/// Logs in to an account at the account service that the client uses, and returns the reply.
json::object LogIn(World& world, const std::string& name);
/// Stores the login from a reply of `LogIn` on the device, as if the account had logged in here before.
void KeepLogin(const json::object& login, const std::string& name);

/// Starts the client as one of these players: "known", "new", "beginner", "level" or "raised". They have an account here, and end up in the
/// town; the last two have the given level. "nobody" stays before the login.
void Enter(Run& run, const std::string& player, int32_t level = 0);
/// Starts the client in the town, as a player with this data from another server.
void Enter(Run& run, const json::object& data);

/// Returns opponents with all that the player's own heroes have, so that a fight against them is even. The first of them is a copy of the
/// hero at the place `first` in the player's line-up.
std::vector<Ptr<User_pet>> Equals(Run& run, size_t count, size_t first = 0);

}
