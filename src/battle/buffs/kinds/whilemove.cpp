#include "battle/buffs/kinds/kind.h"

#include "battle/fighter/moves/moveinfo.h"
#include "data/skills/records.h"

// A buff that gives its fighter another buff while a certain move plays, such as more defence during a guard.

namespace M::Buff {

namespace {

/// Whether this is the move that the buff's parameters name.
bool Plays(const NumberedBuff& buff, const MoveInfo* move)
{
    return move
        && ((buff.Has("existsMove") && buff.GetValue<std::string>("existsMove") == move->moveName)
            || (buff.Has("existsMoveId") && buff.GetValue<std::string>("existsMoveId") == move->CurrentDataID1()));
}

/// Removes the other buff. `count` stores its id, or 0 if there is none.
void TakeBack(NumberedBuff& buff)
{
    const int32_t given = std::exchange(buff.count, 0);
    if (given != 0 && buff.owner())
        buff.buffValue->RemoveBuff(buff.buffValue->FindBuff([given](const BaseBuff& each) { return each.id == given; }));
}

/// Gives the fighter another buff while the move plays, and removes it afterwards. The parameter "buffSkillId" names the buff's row in
/// base_skill_buff; "buffId" names a class of buffs instead, which then gets the parameters of this buff.
void GiveWhileItPlays(NumberedBuff& buff)
{
    if (!Plays(buff, buff.owner()->currentMove().get()))
        return TakeBack(buff);
    const bool isRow = buff.Has("buffSkillId");
    const User_skill_buff row(buff.lv, buff.GetValue<int32_t>("buffSkillId"));
    const int32_t id = isRow ? row.Type() : buff.GetValue<int32_t>("buffId");
    if (id == 0 || buff.count != 0 || buff.buffValue->ExistsBuff(id))
        return;
    if (isRow)
        buff.buffValue->AddBuff(buff.sourceType | SourceType::Passive, row);
    else
        buff.Give(*buff.owner(), id, -1); // -1: until `TakeBack` removes it
    buff.count = id;
}

const bool registered = Describe({ { .id = 92008, .tick = GiveWhileItPlays, .closed = TakeBack } });

}

}
