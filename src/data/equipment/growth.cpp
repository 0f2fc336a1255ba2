/*
 * Works out what equipment gains from strengthening and whether the player can afford to
 * strengthen, refine or evolve it. Growth previews turn a piece's level and experience into one
 * running total, add the gain and look the sum up in the experience table. The cost checks compare
 * texts parsed by ReadAwards with the gold, items and unworn pieces at hand. Nothing here changes
 * the player's records.
 */
#include "data/equipment/port.h"

#include "core/awards.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/equipment/records.h"
#include "data/fights/growth.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"

int32_t EquipPort::GetStrengthenExpByUserEquip(const User_equip& piece, const IEquipStrengthenable& material) const
{
    // Such a material gives its base experience as it is; the bonus for a matching type applies
    // only to the others.
    if (material.EquipStrengthenType() == IEquipStrengthenable::Piece)
        return material.EquipStrengthenBaseExp();
    const float factor = piece.IsEquipStrengthenTypeSame(material) ? material.EquipStrengthenPartExpEx() : 1;
    return values::ToWhole(factor * static_cast<float>(material.EquipStrengthenExp()));
}

namespace {

/// The experience table for one kind of equipment. Each row contains the experience for its level, and the total for all levels up to it.
class Levels {
public:
    Levels(const std::vector<Ptr<Base_equip_exp>>& all, const Base_equip& equip)
        : rows_(Where(all, [&](const Base_equip_exp& row) { return row.star == equip.star && row.strength == equip.strength; }))
    {
    }

    Ptr<Base_equip_exp> Of(int32_t lv) const
    {
        return First(rows_, [&](const Base_equip_exp& row) { return row.lv == lv; });
    }
    /// Returns the row of the first level that needs more than this total experience.
    Ptr<Base_equip_exp> Beyond(int64_t total) const
    {
        // The comparison is strict: a total equal to a row's exp2 has completed that level, so the
        // following row is returned. This relies on the rows being in rising order of level.
        return First(rows_, [&](const Base_equip_exp& row) { return row.exp2 > total; });
    }
    Ptr<Base_equip_exp> Top() const
    {
        return Greatest(rows_, [](const Base_equip_exp& row) { return row.lv; });
    }

private:
    std::vector<Ptr<Base_equip_exp>> rows_;
};

}

// The piece ends up one level below the first row whose exp2 exceeds the new total. Say rows 1 to
// 3 have exp 0, 100, 150 and exp2 0, 100, 250, and a piece at level 1 holds 30. Gaining 100 makes
// 130, which finds row 3: level 2, with 130 - 250 + 150 = 30 of 150. The piece must have a base
// row, as it is dereferenced unchecked.
EquipPort::Growth EquipPort::GetInfoAddExp(const User_equip& piece, int32_t exp)
{
    const auto equip = piece.BaseEquip();
    const Levels levels(ListBaseEquipExp.All(), *equip);
    const auto current = levels.Of(piece.lv);
    const int64_t base = (current ? current->exp2 : 0) + int64_t(piece.exp);
    const auto gold = [this](int64_t experience) { return values::ToWhole(GetEquipCost() * static_cast<float>(experience)); };
    // Negative experience at the first level is shown as 0.
    const auto shown = [&](int64_t experience) { return current && current->lv == 1 ? std::max<int64_t>(experience, 0) : experience; };

    const auto next = levels.Beyond(base + exp);
    if (!next) {
        const auto top = levels.Top();
        return { true, equip->maxlv, 0, 0, top ? gold(top->exp2 - base) : 0 };
    }
    // The gain passes the highest level, so gold is charged only up to that level's exp2. If maxlv
    // is 3 in the example above, that is 250 - 30 = 220 points, however large the gain.
    if (next->lv > equip->maxlv) {
        const auto last = levels.Of(equip->maxlv);
        return last ? Growth { true, equip->maxlv, last->exp, last->exp, gold(last->exp2 - base) } : Growth { true, equip->maxlv, 0, 0, 0 };
    }
    if (next->lv == equip->maxlv && exp < 1) {
        const bool isMax = piece.lv >= equip->maxlv;
        return { isMax, equip->maxlv, isMax ? 0 : static_cast<int32_t>(shown(piece.exp)), next->exp, 0 };
    }
    const int64_t into = next->lv == piece.lv ? int64_t(piece.exp) + exp : base + exp - next->exp2 + next->exp;
    return { false, next->lv - 1, static_cast<int32_t>(shown(into)), next->exp, gold(exp) };
}

// Until BaseInit is present the price is 0, so previews show no gold cost.
float EquipPort::GetEquipCost() const { return DataPort::BaseInit ? DataPort::BaseInit->gold_equip_coe : 0; }

int32_t EquipPort::GetEquipExp(const User_equip& piece)
{
    int32_t sum = piece.exp;
    for (const auto& row : ListBaseEquipExp.All())
        sum += row->lv < piece.lv ? row->exp : 0;
    return sum;
}

int32_t EquipPort::CompareToEquipExp(const User_equip& left, const User_equip& right)
{
    const int32_t a = left.TotalExp(), b = right.TotalExp();
    return a > b ? -1 : a == b ? 0 : 1;
}

bool EquipPort::IsEquipStrengthenMatEnough() const
{
    const int32_t lv = DataPort::user->Lv();
    // Each limit belongs to the lower step: level 20 needs 6 balls, level 21 needs 12, and level
    // 41 needs 24.
    const int32_t need = lv <= 20 ? 6 : lv <= 30 ? 12 : lv <= 40 ? 18 : 24;
    int64_t held = 0;
    for (const auto& ball : DataPort::item->GetAllEquipBalls())
        held += std::max(ball->num, 0);
    return held >= need;
}

Property EquipPort::BaseProperty(const Base_equip& row, int32_t lv) { return Formula::Formula_equipProperty(Property(row), lv); }

std::string EquipPort::BasePropertyStr(const Base_equip& row, int32_t lv)
{
    return values::Join(BaseProperty(row, lv).ToStringArray(), "\n");
}

std::string EquipPort::GetGrowPropColor(int32_t percent)
{
    if (percent < 0 || percent > 100)
        return "ffffffff";
    return percent < 40 ? "b5ff1cff" : percent < 70 ? "00deffff" : percent < 100 ? "ed71ffff" : "ffe50aff";
}

// Needs rows for both the current and the next rank at the piece's quality. The energy is compared
// with the current rank's row; at the last rank there is no next row, so the answer is false
// whatever the energy.
bool EquipPort::IsCanBreakThroughEquip(const Ptr<User_equip>& piece)
{
    const auto equip = piece ? piece->BaseEquip() : nullptr;
    if (!equip)
        return false;
    const auto rank = [&](int32_t rank) {
        return ListBaseEquipRefine.First([&](const Base_equip_refine& row) { return row.quality == equip->quality && row.rank == rank; });
    };
    const auto current = rank(piece->rank);
    return current && rank(piece->rank + 1) && piece->energy >= current->exp;
}

bool EquipPort::IsEquipMatrialEnough(std::string_view cost) const
{
    return std::ranges::all_of(ReadAwards(cost, "a cost of equipment"), [](const Award& each) {
        const auto held = each.code == "i" ? DataPort::item->GetUserBag(each.id) : nullptr;
        return held && held->num >= each.count;
    });
}

int32_t EquipPort::EvoMatEnough(std::string_view costs, const User_equip* evolving) const
{
    // Entries are checked in the order of the text and the first shortage decides: with both gold
    // and items short, an item entry listed first gives 1, not 0.
    for (const Award& each : ReadAwards(costs, "base_equip.cost")) {
        if (each.code == "gold" && DataPort::user->data->gold < each.count)
            return 0;
        if (each.code == "i" && DataPort::item->GetUserHasNum(each.Head()) < each.count)
            return 1;
        if (each.code == "e" && SparePieces(evolving, each.id) < each.count)
            return 2;
    }
    return -1;
}

bool EquipPort::IsEquipCanEvo(const Ptr<User_equip>& piece) const
{
    const auto equip = piece ? piece->BaseEquip() : nullptr;
    // An evo_id of 0 rules out evolution. Passing the piece itself keeps it from being counted as
    // its own material.
    return equip && equip->evo_id != 0 && piece->lv >= equip->maxlv
        && EvoMatEnough(equip->cost, piece.get()) == -1; // -1: nothing is missing
}

int32_t EquipPort::HasEquipMatNum(const User_equip& piece, int32_t eid) const { return SparePieces(&piece, eid); }

/// Returns how many unworn pieces of a kind the player has, not counting `besides`.
int32_t EquipPort::SparePieces(const User_equip* besides, int32_t eid) const
{
    return static_cast<int32_t>(std::ranges::count_if(
        queue, [&](const auto& equip) { return !(besides && equip->id == besides->id) && equip->position == 0 && equip->eid == eid; }));
}
