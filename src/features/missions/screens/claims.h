#pragma once

#include "platform/component.h"
#include "platform/data.h"

struct Base_mission;
struct User_mission;

namespace missions {

/// Shows what a reply has brought, and the news of a new level.
void ShowAwards(const json::object& reply);

/// Asks for the award of a finished mission. The request is "Mission.GetMissionAward" or its like; the log names the
/// mission by its text.
void Claim(Component& owner, std::string request, int32_t mid, const std::string& info);

/// Takes the player to where an unfinished mission is done.
void Go(const Ptr<User_mission>& mission);

/// Leads on from a mission of the story that is done: to the one who takes it back.
void HandIn(const Ptr<User_mission>& mission);

/// Returns whether a mission's award can be collected: its goal is reached, and it is more than a talk.
bool IsClaimable(const User_mission& mission);

}
