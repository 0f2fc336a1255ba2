#pragma once

#include "data/tables/fights.h"
#include "data/ports/port.h"

#include <functional>
#include <string>

struct FightEnemy;

// What the ports of the dungeons share.
namespace stages {

using Answer = std::function<void(const json::object& reply)>;
using Fight = std::function<void(const json::object& reply, int32_t cid)>;

/// What a refusal does besides: `isTip` tells the player why, `offersAction` opens the purchase of action points.
struct Manner {
    bool isTip = false, offersAction = false;
};

/// Refuses a stage of which the player has no record. Returns false always.
bool IsUnknown(int32_t cid, bool isInTable, bool isTip);
bool HasLevel(int32_t openLv, bool isTip);
bool HasAction(int32_t needAction, Manner manner);
/// As HasAction, but the purchase is offered only while the player may buy more today.
bool HasActionOrMayBuy(int32_t needAction, Manner manner);

/// Each enemy of the first fight once, bosses last.
std::vector<Ptr<FightEnemy>> Enemies(const Ptr<Base_fight>& fight);

/// Whether a chapter is passed: it has as many records as stages, all passed, or more.
template <class Records, class Passed>
bool IsPassed(const Records& records, size_t stages, Passed passed)
{
    return records.size() > stages || (records.size() == stages && std::ranges::all_of(records, passed));
}

/// The request that starts a fight.
void Ask(std::string_view request, json::object parameters, Answer answer, Fight fight = {}, int32_t cid = 0);

}
