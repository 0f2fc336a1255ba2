#pragma once

#include "battle/hud/results/fightendvo.h"
#include "data/fights/fightstart.h"
#include "platform/data.h"

#include <functional>

namespace M::Battle {

class FightResultCommon;

/// The rewards in a reply such as "exp:20,pexp:30,gold:120,i_1001:1". Experience and gold are stored separately, as the result panel shows
/// them in their own places.
struct FightAwards {
    FightAwards() = default;
    /// If the reply contains no rewards, everything stays 0 or empty.
    explicit FightAwards(const json::object& reply);

    /// The amount in the last entry that contains this word, or 0: for "gold" and the reply above, it is 120.
    int32_t Last(std::string_view word) const;
    /// The sum of the amounts in all entries that contain this word.
    int32_t Sum(std::string_view word) const;
    /// All entries that contain none of these words.
    std::string Without(std::initializer_list<std::string_view> words) const;

    std::vector<std::string> entries;
    int32_t expRole = 0, expPet = 0, gold = 0;
    std::string others;
};

/// The result of a battle, recorded at its end. It exists longer than the battle's scene, so the server gets the result even if the player
/// leaves early.
struct FightEnd {
    bool isWin = false, isOut = false; // whether the battle was won, and whether the player has given up
    bool stands = true; // see InGameManager::HasHeldOut
    int32_t star = 0;
    std::vector<std::string> starStr;
    Ptr<FightStartType> mode;
    std::vector<Ptr<FightRoleVo>> roles;
    // Values for battles against bosses, on the ladder or in the tower.
    int32_t damage = 0, deltaScore = 0, rankBefore = 0;
    std::string iconUrl;
    std::vector<std::string> heroIcons;
    std::vector<float> heroLives;

    Ptr<FightEndVo_Boss> team; // for battles in rooms: the data that is known before the server answers

    std::string request; // name of the request; empty if this mode sends none
    json::object parameters;
    Ref<FightResultCommon> frame; // the result panel, which waits for the server's answer
};

/// Defines the request that a mode sends to the server at the end of a battle. Modes register it in their own files: `static const
/// FightEndRequest known(FightStartTypeEnum::Arena, [](FightEnd& end) { end.request = "Ladder.fightEnd"; ... });`
struct FightEndRequest {
    using Fill = std::function<void(FightEnd& end)>;

    FightEndRequest(FightStartTypeEnum mode, Fill fill);
    /// Returns the function that fills in the request of this mode, or null if it sends none.
    static const Fill* Of(FightStartTypeEnum mode);
};

/// Defines how one kind of result is shown.
struct FightEndKind {
    static const FightEndKind& Of(FightResultWinType kind);

    const char *uiWin, *uiLose; // templates of the panels; if uiLose is empty, a defeat shows uiWin
    /// Creates the panel's data from the server's answer. A panel stays empty if it gets data of another class. For a defeat without
    /// further data, this may be a plain FightEndVo.
    std::function<Ptr<FightEndVo>(const FightEnd& end, const json::object& reply)> record;
};

}
