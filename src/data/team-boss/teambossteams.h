#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

/// What client and server both know of the teams that fight a boss.
namespace TeamBosses {

/// How many players can fight together. Each has a place in TeamBoss.xml, TeamBossTeach.xml, LoadScreens.xml, InGameUI_Net.xml and
/// ModeResults.xml, and base_teamboss has a prize for each size of a team.
constexpr uint8_t Places = 4;

/// Joins a room's name and the type of its boss into one text for an invitation in the chat. ReadInvitation splits such a text again.
std::string Invitation(std::string_view room, std::string_view type);
std::pair<std::string, std::string> ReadInvitation(std::string_view text);

}
