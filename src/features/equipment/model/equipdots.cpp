#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/dots/rednode.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "features/equipment/model/commonapi.h"
#include "features/equipment/model/equiphint.h"

// The conditions under which the red dots of equipment are shown.

using namespace RedMessage;

namespace {

const std::vector<Ptr<User_equip>>& Pieces() { return DataPort::equip->GetAllUserEquip(); }

/// Returns the piece of equipment of a node, or null if the player's main role doesn't wear it.
Ptr<User_equip> Worn(const Node_Red& node)
{
    const auto piece = DataPort::equip->GeUserEquipByID(node.Id());
    return piece && CountsForPlayer(*piece) ? piece : nullptr;
}

/// Returns whether a spare piece is better than one that the main role wears.
bool HasBetterPiece(const Node_Red&)
{
    const int32_t role = DataPort::user->data->roleId;
    return std::ranges::any_of(Pieces(), [&](const auto& worn) {
        return worn->position == role
            && std::ranges::any_of(Pieces(), [&](const auto& piece) { return piece->position == 0 && piece->IsBetterThan(*worn); });
    });
}

/// Returns whether the main role wears no equipment of the node's type although the player has a spare piece.
bool CanWear(const Node_Red& node)
{
    const auto role = DataPort::user->Role();
    const auto isOfType = [type = node.Id()](const auto& piece) {
        const auto row = piece->BaseEquip();
        return row && row->type == type;
    };
    return role && std::ranges::none_of(role->Equips(), isOfType)
        && std::ranges::any_of(Pieces(), [&](const auto& piece) { return piece->position == 0 && isOfType(piece); });
}

bool CanEvolve(const Node_Red& node)
{
    constexpr int32_t enough = -1; // the result if no material is missing
    const auto piece = Worn(node);
    return piece && DataPort::equip->IsEquipCanEvo(piece) && DataPort::equip->EvoMatEnough(piece->BaseEquip()->cost) == enough;
}

/// Returns whether the player can pay for the piece's next gem slot.
bool CanOpenSlot(const Node_Red& node)
{
    const auto piece = Worn(node);
    if (!piece)
        return false;
    const int32_t quality = piece->BaseEquip()->quality, opened = piece->GemOpenNum();
    const auto next
        = Rows<Base_gem_punching>().First([&](const Base_gem_punching& row) { return row.quality == quality && row.pos == opened; });
    return next && DataPort::item->GetUserIsHasNum(next->cost, /*isTip=*/false);
}

/// Returns whether a worn piece can gain a level, and the player has an item and the gold for that.
bool CanStrengthen(const Node_Red& node)
{
    const auto piece = Worn(node);
    if (!piece || piece->lv >= piece->BaseEquip()->maxlv)
        return false;
    return std::ranges::any_of(DataPort::item->GetAllEquipBalls(), [&](const auto& ball) {
        EquipPort& equip = *DataPort::equip;
        return ball->num > 0
            && DataPort::user->data->gold >= equip.GetInfoAddExp(*piece, equip.GetStrengthenExpByUserEquip(*piece, *ball)).gold;
    });
}

/// Returns whether an entry of the handbook is new. Entries that differ only in their quality share a red dot.
bool IsEntryNew(const Node_Red& node)
{
    return std::ranges::any_of(DataPort::equip->user_Equip_Books, [&](const auto& entry) {
        const auto row = entry->isOne ? DataPort::equip->ListBaseEquip.Find(entry->eid) : nullptr;
        return row && row->same_eid == node.Id();
    });
}

const bool nodes = CheckNode("Node_Equip", { z主角装备 }) && CheckNode("Node_EquipCanChangeV2", { z主角装备, HasBetterPiece })
    && CheckNode("Node_EquipCanDress", { z主角装备, CanWear }) && CheckNode("Node_EquipEvo", { z装备进化, CanEvolve })
    && CheckNode("Node_EquipStoneSlotOpen", { b宝石, CanOpenSlot }) && CheckNode("Node_EquipStrengthen", { z装备强化, CanStrengthen })
    && CheckNode("Node_BookGetNew", { t图鉴武器图鉴, IsEntryNew });

std::vector<Ptr<User_equip>> WornByRole() { return DataPort::equip->GetUserEquipList(DataPort::user->data->roleId); }

bool CanStrengthenAny()
{
    constexpr int32_t finished = 30; // no red dot if all pieces have this level
    return std::ranges::any_of(WornByRole(), [](const auto& piece) { return piece->lv < finished; })
        && DataPort::equip->IsEquipStrengthenMatEnough();
}

bool HasDust()
{
    return std::ranges::any_of(BaseIDSet::ITEM_EQUIP_REFINE_DUST, [](int32_t iid) { return DataPort::item->CountInBag(iid) > 0; });
}

/// Returns whether any worn piece can be refined. Every ten levels of the player unlock another rank.
bool CanRefineAny()
{
    const int32_t open = DataPort::user->Lv() / 10;
    return HasDust() && std::ranges::any_of(WornByRole(), [&](const auto& piece) {
        const int32_t rank = piece->rank, quality = piece->BaseEquip()->quality;
        return open >= rank && DataPort::equip->ListBaseEquipRefine.First([&](const Base_equip_refine& row) {
            return row.rank == rank + 1 && row.quality == quality;
        });
    });
}

/// Returns whether the player has a gem that fits into a piece. Each piece can have only one gem of each type.
bool CanSetGem(const User_equip& piece)
{
    if (!DataPort::equip->IsEquipHasSlotEmpty(piece))
        return false;
    const auto& set = piece.Gems();
    return set.empty() || std::ranges::any_of(DataPort::gem->GetAllUserGem(), [&](const auto& gem) {
        return gem->num >= 1
            && std::ranges::none_of(set, [&](const auto& each) { return each.second->BaseGem()->type == gem->BaseGem()->type; });
    });
}

/// Returns whether the player can set a gem into a worn piece, or improve one that is set.
bool HasGemNews()
{
    return !DataPort::gem->GetAllUserGem().empty() && std::ranges::any_of(WornByRole(), [](const auto& piece) {
        return CanSetGem(*piece) || std::ranges::any_of(piece->Gems(), [&](const auto& each) {
            return DataPort::equip->IsEquipSlotCanUpgrade(piece, each.second);
        });
    });
}

/// Returns whether the player has a better piece than the hero wears in any of the six places.
bool CanWearBetter(const User_pet& hero)
{
    for (int32_t type = 1; type <= 6; ++type) { // a hero wears one piece of each type
        const auto best = DataPort::equip->GetMostPowerfulEquip(hero.BasePet()->career, type, /*includeEquiped=*/false);
        const auto worn = std::ranges::find_if(hero.Equips(), [&](const auto& piece) { return piece->BaseEquip()->type == type; });
        if (best && (worn == hero.Equips().end() || best->SortOrder() > (*worn)->SortOrder()))
            return true;
    }
    return false;
}

bool WearsUnfinished(const User_pet& hero)
{
    return std::ranges::any_of(hero.Equips(), [](const auto& piece) { return piece->lv < piece->BaseEquip()->maxlv; });
}

/// Returns whether there is better equipment for the hero that the player could get somewhere.
bool HasRecommendation(const User_pet& hero)
{
    const int32_t career = hero.BasePet()->career;
    for (int32_t type = 1; type <= 6; ++type) { // a hero wears one piece of each type
        const auto pieces = DataPort::equip->GetUserEqlipListOrderByFightPower(career, type, /*includeEquiped=*/true);
        if (CommonAPI::GetRecommonBaseEquip(pieces, career, type, hero.pid))
            return true;
    }
    return false;
}

/// Returns whether `IsNews` is true for any hero in the adventure's line-up.
template <bool (*IsNews)(const User_pet&)>
bool ForLineUp()
{
    return std::ranges::any_of(DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL), [](const auto& hero) { return IsNews(*hero); });
}

/// Two of these names are misleading: "role/oneStrengthen" means that there is better equipment to wear, and "role/oneEquip" that worn
/// equipment can be strengthened.
const bool keys = CheckKey("role/equip", { .function = z主角装备, .isKept = false }, [] { return IsRedBelow("role/equip/"); })
    && CheckKey("role/equip/strengthen", {}, CanStrengthenAny) && CheckKey("role/equip/refine", {}, CanRefineAny)
    && CheckKey("role/equip/stone", {}, HasGemNews) && CheckKey("role/oneStrengthen", {}, ForLineUp<CanWearBetter>)
    && CheckKey("role/oneEquip", {}, ForLineUp<WearsUnfinished>) && CheckKey("role/recommonEquip", {}, ForLineUp<HasRecommendation>);

}
