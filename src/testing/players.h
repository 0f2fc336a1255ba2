#pragma once

#include "data/records/fwd.h"
#include "testing/run.h"

namespace tour {

/// The program has started and stands at its start scene.
void OpenStartScene(Client& client);

/// An account that has logged in here before, as the device keeps it.
void KeepLogin(server::Local& servers, const std::string& name);
/// Asks the account service that the client knows.
json::object LogIn(World& world, const std::string& name);
/// The same with the servers' answer to the login.
void KeepLogin(const json::object& login, const std::string& name);

/// "known", "new", "beginner", "level" and "raised" (with the level) have an account here and stand in the town in the end; "nobody"
/// stands before the login.
void Enter(Run& run, const std::string& player, int32_t level = 0);
/// Somebody who has all that this data of another server says stands in the town.
void Enter(Run& run, const json::object& data);

/// Somebody's heroes with all that the player's own have, so that a fight against them is even. The first of them stands at that place of
/// the player's line-up.
std::vector<Ptr<User_pet>> Equals(Run& run, size_t count, size_t first = 0);

}
