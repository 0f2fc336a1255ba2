#pragma once

#include "data/base/port.h"
#include "data/fights/rows.h"

#include <functional>
#include <string>

struct FightEnemy;

// Functions that the ports of several dungeons use.
namespace stages {

using Answer = std::function<void(const json::object& reply)>;
using Fight = std::function<void(const json::object& reply, int32_t cid)>;

/// What happens when the player may not fight: `isTip` shows the reason, and `offersAction` offers to buy action points.
struct Manner {
    bool isTip = false, offersAction = false;
};

/// Called for a stage without a record of the player: shows why it can't be fought, if `isTip`. Always returns false.
bool IsUnknown(int32_t cid, bool isInTable, bool isTip);
/// Return whether the player has the level, or the stamina, that a stage needs.
bool HasLevel(int32_t openLv, bool isTip);
/// Without enough stamina, `manner` decides whether a message tells the player so, and whether some is offered.
bool HasAction(int32_t needAction, Manner manner);
/// Like HasAction, but offers the purchase only if the player may buy more today.
bool HasActionOrMayBuy(int32_t needAction, Manner manner);

/// Returns each kind of enemy in the first fight once, bosses last.
std::vector<Ptr<FightEnemy>> Enemies(const Ptr<Base_fight>& fight);

/// Returns whether all stages of a chapter are passed. A chapter with more records than stages also counts as passed.
template <class Records, class Passed>
bool IsPassed(const Records& records, size_t stages, Passed passed)
{
    return records.size() > stages || (records.size() == stages && std::ranges::all_of(records, passed));
}

/// Sends a request about a stage. `fight` starts the fight that the server has agreed to; null for other requests.
void Ask(std::string_view request, json::object parameters, Answer answer, Fight fight = {}, int32_t cid = 0);

}
