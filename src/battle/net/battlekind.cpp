/*
 * Looks up rows of one constant table by type, by text or by the beginning of a lobby's name. The
 * first two lookups fall back to the first row, the duel, for example for NetBattleType::None,
 * while the lobby lookup returns null. Results refer to the table itself, so they stay valid as
 * long as the program runs.
 */
#include "battle/net/battlekind.h"

#include "core/constutility.h"

#include <algorithm>
#include <iterator>

namespace M::Battle {

namespace {

using Type = NetBattleType;

/// The values are in the order of the members of RoomBattleKind.
constexpr RoomBattleKind kinds[] {
    { Type::PVP1, ConstUtility::NETROOMWAYTYPE_1V1, "Matching", "LoadScene1V1", 1, 0, 1, 102, false },
    { Type::PVP1_3P, ConstUtility::NETROOMWAYTYPE_1V1_3P, "LadderMatching", "LoadScenePVPV2", 3, 1, 3, 101, false },
    { Type::PVP3, ConstUtility::NETROOMWAYTYPE_3V3, "GuildMatching", "LoadSceneGuildFight", 1, 0, 10, 0, true },
    { Type::PVP5, ConstUtility::NETROOMWAYTYPE_5V5, nullptr, "LoadSceneGuildFight", 1, 0, 10, 0, true },
    { Type::PVE, ConstUtility::NETROOMWAYTYPE_PVE, "TeamBoss", "LoadScenePVE", 1, 2, 99'999, 111, true },
};

}

const RoomBattleKind& RoomBattleKind::Of(NetBattleType type)
{
    const auto* found = std::ranges::find(kinds, type, &RoomBattleKind::type);
    return found == std::end(kinds) ? kinds[0] : *found;
}

const RoomBattleKind& RoomBattleKind::Of(std::string_view text)
{
    const auto* found = std::ranges::find(kinds, text, &RoomBattleKind::text);
    return found == std::end(kinds) ? kinds[0] : *found;
}

const RoomBattleKind* RoomBattleKind::OfLobby(std::string_view lobby)
{
    // Rows without a lobby are skipped first, as starts_with can't take a null pointer.
    // "LadderMatching" doesn't start with "Matching", so these two rows can't be confused.
    const auto* found = std::ranges::find_if(kinds, [lobby](const auto& kind) { return kind.lobby && lobby.starts_with(kind.lobby); });
    return found == std::end(kinds) ? nullptr : found;
}

}
