#pragma once

#include "battle/flow/fightstart.h"
#include "battle/hud/results/fightendvo.h"
#include "platform/data.h"

#include <functional>

namespace M::Battle {

class FightResultCommon;

/// "exp:20,pexp:30,gold:120,i_1001:1" of a reply, sorted by what a result shows apart.
struct FightAwards {
    FightAwards() = default;
    explicit FightAwards(const json::object& reply);

    /// The number of the last entry that holds this word; 0 without one.
    int32_t Last(std::string_view word) const;
    /// The numbers of all entries that hold it.
    int32_t Sum(std::string_view word) const;
    /// What is left without entries that hold one of these words.
    std::string Without(std::initializer_list<std::string_view> words) const;

    std::vector<std::string> entries;
    int32_t expRole = 0, expPet = 0, gold = 0;
    std::string others;
};

/// The end of one battle, as it was when the last blow fell. It outlives the battle's scene, so that the server learns the result
/// whatever the player does meanwhile.
struct FightEnd {
    bool isWin = false, isOut = false; // won; left by the player's own wish
    bool stands = true; // see InGameManager::HasHeldOut
    int32_t star = 0;
    std::vector<std::string> starStr;
    Ptr<FightStartType> mode;
    std::vector<Ptr<FightRoleVo>> roles;
    // What modes with a boss, a ladder or a tower count.
    int32_t damage = 0, deltaScore = 0, rankBefore = 0;
    std::string iconUrl;
    std::vector<std::string> heroIcons;
    std::vector<float> heroLives;

    Ptr<FightEndVo_Boss> team; // of a battle in a room: what is known before the server answers

    std::string request; // none: this mode reports nothing
    json::object parameters;
    Ref<FightResultCommon> frame; // waits for the final record
};

/// What a mode tells the server when a battle ends: fills the request and its parameters. Modes register beside their code:
/// `static const FightEndRequest known(FightStartTypeEnum::Arena, [](FightEnd& end) { end.request = "Ladder.fightEnd"; ... });`
struct FightEndRequest {
    using Fill = std::function<void(FightEnd& end)>;

    FightEndRequest(FightStartTypeEnum mode, Fill fill);
    /// Null for a mode that reports nothing.
    static const Fill* Of(FightStartTypeEnum mode);
};

/// How one kind of result is shown.
struct FightEndKind {
    static const FightEndKind& Of(FightResultWinType kind);

    const char *uiWin, *uiLose; // its panels; without the second one a defeat shows the first
    /// Makes the panel's record from the server's answer. A record of the wrong class leaves a panel empty, so a defeat gives a plain one
    /// where it has no more to tell.
    std::function<Ptr<FightEndVo>(const FightEnd& end, const json::object& reply)> record;
};

}
