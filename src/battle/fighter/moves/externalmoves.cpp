/*
 * Puts new moves into a fighter's move sets of one stance, together with the moves that they refer
 * to. The overload that takes a skill looks up one move by name and hands it to the overload that
 * takes a list. That one rebuilds the attack moves: old ones first, replaced where a new move has
 * the same name, then the remaining new ones and their references from `moveInfos`.
 */
#include "battle/fighter/moves/externalmoves.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/characterinfo.h"

#include <set>

namespace M::Battle::BattleUtility {

namespace {

using Names = std::vector<std::string>;

// The names of other moves that a move refers to

Names Linked(const MoveInfo& move)
{
    Names names;
    for (const FrameLink& link : move.frameLinks)
        names.insert(names.end(), link.linkableMoves.begin(), link.linkableMoves.end());
    return names;
}

Names Previous(const MoveInfo& move) { return move.previousMoves; }

Names Required(const MoveInfo& move)
{
    Names names;
    for (const auto& each : move.selfConditions.requiredMoveInfo)
        names.push_back(each.moveInfo);
    return names;
}

/// Collects the moves of a stance without duplicates.
struct Collection {
    /// Adds the moves whose names `named` returns for this move and, recursively, those that it returns for them.
    void AddNamed(const MoveInfo& move, Names (*named)(const MoveInfo&))
    {
        for (const std::string& name : named(move)) {
            // The move itself, names already collected and names without an entry in `moveInfos`
            // are passed over.
            const auto found = name == move.moveName || known.contains(name) ? nullptr : moveInfos.Find(name);
            if (!found)
                continue;
            // Must come before the recursion: if A links to B and B to A, the known names end it.
            known.insert(name);
            moves.push_back(*found);
            // Passes the table's entry, not `moves.back()`, since a reference into the vector
            // could dangle when it grows.
            AddNamed(*found, named);
        }
    }

    std::vector<MoveInfo> moves;
    std::set<std::string> known;
};

}

void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::string& skillId, const std::string& skillName)
{
    const auto found = skillId.empty() || skillName.empty() ? nullptr : moveInfos.Find(skillName);
    if (!found)
        return;
    // A copy, so that filling in `dataId` doesn't alter the shared entry.
    MoveInfo move = *found;
    if (move.dataId.empty())
        move.dataId = skillId;
    ChangeExternalMoves(info, stance, { move });
}

void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::vector<MoveInfo>& newMoves)
{
    Collection all;
    for (MoveSetData& set : info.moves) {
        if (set.combatStance != stance)
            continue;
        all.known.clear();
        for (const MoveInfo& old : set.AttackMoves()) {
            const auto replacing = std::ranges::find(newMoves, old.moveName, &MoveInfo::moveName);
            // A replacement takes the old move's position. Of old moves with equal names, only the
            // first stays.
            if (all.known.insert(old.moveName).second)
                all.moves.push_back(replacing == newMoves.end() ? old : *replacing);
        }
        for (const MoveInfo& move : newMoves) {
            if (all.known.insert(move.moveName).second)
                all.moves.push_back(move);
            // Each pass follows one kind of reference all the way down, so the previous moves of a
            // linked move aren't added.
            for (const auto named : { Linked, Previous, Required })
                all.AddNamed(move, named);
        }
        set.AttackMoves() = all.moves;
    }
}

}
