#pragma once

#include "platform/component.h"
#include "platform/data.h"

struct Base_mission;
struct User_mission;

namespace missions {

/// Shows the awards in a reply, and the new level if they have raised it.
void ShowAwards(const json::object& reply);

/// Requests the award of a finished mission. `request` is "Mission.GetMissionAward" or a similar name. `info` is the mission's text, which
/// is written to the log.
void Claim(Component& owner, std::string request, int32_t mid, const std::string& info);

/// Leads the player to the place where an unfinished mission can be done.
void Go(const Ptr<User_mission>& mission);

/// Leads the player to the NPC to whom a finished mission of the story is handed in. If the current guide explains a feature that isn't
/// open yet, a notice says so.
void HandIn(const Ptr<User_mission>& mission);

/// Returns whether the player can claim a mission's award in the list: the goal is reached, and the mission isn't only a talk.
bool IsClaimable(const User_mission& mission);

}
