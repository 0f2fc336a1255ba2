#pragma once

#include "core/managers.h"
#include "battle/hud/results/fightendvo.h"
#include "platform/data.h"

namespace M::Battle {

class FightResultCommon;

/// The end of one battle, as it was when the last blow fell. It outlives the battle's scene, so that the server learns the result
/// whatever the player does meanwhile.
struct FightEnd {
    std::string request; // none: this mode reports nothing
    json::object parameters;
    bool isWin = false;
    Ref<FightResultCommon> frame; // waits for the final record
    /// Makes that from the server's answer.
    std::function<Ptr<FightEndVo>(const json::object& reply)> record;
};

/// Ends a battle: shows the result, and tells the server of it.
class FightEndManager : public BaseISingleton<FightEndManager> {
public:
    /// A battle ends once. Later calls do nothing.
    void FightEnd(bool win);
    /// The player gives up. That is no defeat that earns hints.
    void FightEndOut();

private:
    void AppearResult(bool win);
    Ref<FightResultCommon> ViewResult(const Ptr<const FightEndVo>& first);

    bool hasEnded_ = false, outOption_ = false;
};

/// "exp:20,pexp:30,gold:120,i_1001:1" of a reply, sorted by what a result shows apart.
struct FightAwards {
    FightAwards() = default;
    explicit FightAwards(const json::object& reply);

    int32_t expRole = 0, expPet = 0, gold = 0;
    std::string others, all;
    bool isEmpty = true;
};

}
