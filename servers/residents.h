#pragma once

#include <cstdint>
#include <span>

namespace server {

/// Ordinary players whom the server plays: the first has the uid 200001, and so on. Every fourth is away.
struct Resident {
    const char* name;
    int32_t lv;
};
std::span<const Resident> Residents();

constexpr int32_t firstResident = 200'001;
bool IsResident(int64_t uid);

/// The factors of a hero whom nobody plays in a team against a boss: it holds out, and leaves the boss to the players.
constexpr auto teamMateFactors = "0.35,0.35,1,1,1";

}
