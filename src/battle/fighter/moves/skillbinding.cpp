#include "battle/fighter/moves/skillbinding.h"

#include "battle/flow/fightrolevo.h"

namespace M {

void BindSkills(const std::vector<Ptr<MoveInfo>>& moves, const FightRoleVo* fighter)
{
    if (!fighter)
        return;
    for (const auto& [id, skill] : fighter->skills) {
        for (const Ptr<MoveInfo>& move : moves) {
            if (move->dataId.empty() && skill->us && !skill->state.empty() && skill->state == move->moveName)
                move->dataId = id;
        }
    }
    const auto before = [&moves](const MoveInfo& move) -> const MoveInfo* {
        const auto found = std::ranges::find_if(moves,
            [&move](const Ptr<MoveInfo>& each) { return !move.previousMoves.empty() && each->moveName == move.previousMoves.front(); });
        return found == moves.end() ? nullptr : found->get();
    };
    for (const Ptr<MoveInfo>& move : moves) {
        const MoveInfo* first = move.get();
        for (size_t steps = 0; first && first->dataId.empty() && steps < moves.size(); ++steps)
            first = before(*first);
        if (first && move->dataId.empty())
            move->dataId = first->dataId;
    }
}

}
