#include "features/equipment/model/equiphint.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/openfunc.h"

namespace {

/// Returns whether the piece has an empty gem slot ("1") and the player a gem.
bool CanInlay(const User_equip& piece)
{
    return std::ranges::count(piece.GemData(), "1") > 0
        && AnyOf(DataPort::gem->GetAllUserGem(), [](const User_gem& gem) { return gem.num > 0; });
}

/// Returns whether the player can pay for the piece's next gem slot. Locked slots are "0".
bool CanPunch(const User_equip& piece)
{
    const auto open = piece.GemData().size() - std::ranges::count(piece.GemData(), "0");
    const int32_t quality = piece.BaseEquip()->quality;
    const auto row = Rows<Base_gem_punching>().First(
        [&](const Base_gem_punching& each) { return each.quality == quality && each.pos == static_cast<int32_t>(open); });
    return row && DataPort::item->GetUserIsHasNum(row->cost, /*isTip=*/false);
}

/// Returns whether the piece can gain a level, and the player has something for that: a spare piece or a special item.
bool CanStrengthen(const User_equip& piece)
{
    return piece.lv < piece.BaseEquip()->maxlv
        && (AnyOf(
                DataPort::equip->GetAllUserEquip(), [&](const User_equip& each) { return each.position == 0 && each.id != piece.id; })
            || AnyOf(DataPort::item->GetAllEquipBalls(), [](const User_item& ball) { return ball.num > 0; }));
}

}

bool CountsForPlayer(const User_equip& piece)
{
    const Ptr<User> user = DataPort::user->data;
    return user && piece.position != 0 && piece.position == user->roleId;
}

EquipHint HintOf(const Ptr<User_equip>& piece)
{
    if (!piece)
        return EquipHint::NoPiece;
    if (piece->position < 1)
        return EquipHint::NotWorn;
    if (!CountsForPlayer(*piece))
        return EquipHint::Nothing;
    if (OpenFunc::IsOpen(GemFunction)) {
        if (CanInlay(*piece))
            return EquipHint::Inlay;
        if (CanPunch(*piece))
            return EquipHint::Punch;
    }
    if (OpenFunc::IsOpen(StrengthenFunction) && CanStrengthen(*piece))
        return EquipHint::Strengthen;
    if (OpenFunc::IsOpen(EvolutionFunction) && DataPort::equip->IsEquipCanEvo(piece))
        return EquipHint::Evolve;
    return EquipHint::Nothing;
}
