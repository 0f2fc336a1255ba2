/*
 * Fills equipment records from server rows and computes everything else about a piece on demand.
 * Getters pass a lambda to a member of derived_, which keeps the result until Update() or Copy()
 * resets it. The results build on each other: GemData() feeds Gems(), Gems() feeds GemProperty(),
 * and Property() adds that to the other attribute sets for IsBetterThan(). Code that changes a
 * field directly, such as lv or gem, therefore leaves old results behind once they have been
 * computed. Definitions are looked up in the tables by eid, and most further lookups start from
 * the row found there.
 */
#include "data/equipment/records.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/equipment/port.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/player/constantsport.h"

#include <fmt/format.h>

RECORD(User_equip)
{
    REQUIRED(Int, id, uid);
    REQUIRED(ParsedInt, eid);
    REQUIRED(Int, lv, energy, rank, position);
    REQUIRED(Text, gem);
    REQUIRED(Int, exp);
    KEYS(Int, riselv);
    KEYS(ParsedInt, skillLv);
    KEYS(Int, evolv);
    KEYS(Text, growth, growthnew);
}

RECORD(User_equip_chip)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(Int, eid, num);
}

RECORD(User_equip_book)
{
    KEYS(Int, id, uid, eid);
    KEYS(Flag, isOne);
}

Ptr<Base_equip> User_equip_chip::BaseEquip() const { return Rows<Base_equip>().Find(eid); }

void User_equip::Update(const json::object& row)
{
    Fill(row);
    // Any field may have changed, so all results go at once. A new lv, for example, alters
    // StrengthenProperty() and with it the sum in Property().
    derived_ = {};
}

// Copying the record copies its kept results too. They have to be dropped, or a preview would
// still show the rolled lines that were just cleared, and a caller that changes lv on the copy
// would see the old attributes.
Ptr<User_equip> User_equip::Copy() const
{
    const Ptr<User_equip> copy = New<User_equip>(*this);
    copy->growth.clear();
    copy->growthnew.clear();
    copy->isNew = 0;
    copy->derived_ = {};
    return copy;
}

Ptr<Base_equip> User_equip::BaseEquip() const { return Rows<Base_equip>().Find(eid); }

// Null if the piece has no definition or its quality has no row; callers have to check.
Ptr<Base_equip_lv> User_equip::BaseEquipLv() const
{
    const Ptr<Base_equip> row = BaseEquip();
    return row ? Rows<Base_equip_lv>().First([&](const auto& each) { return each.quality == row->quality; }) : nullptr;
}

// Gems.

const User_equip::Gemslots& User_equip::GemData() const
{
    // The result has three entries even if the text is shorter, because a missing or empty entry
    // counts as closed: "40101,1" gives "40101", "1" and "0".
    return derived_.slots([this] {
        Gemslots slots;
        for (size_t i = 0; i < slots.size(); ++i) {
            const std::string_view entry = values::Entry(gem, i);
            slots[i] = entry.empty() ? "0" : entry;
        }
        return slots;
    });
}

// Counts in the text itself, not in the padded GemData(): "40101,1,0" has three entries, one of
// them "0", which makes two open slots.
int32_t User_equip::GemOpenNum() const
{
    const std::vector<std::string> slots = values::Split(gem);
    return static_cast<int32_t>(slots.size() - std::ranges::count(slots, "0"));
}

bool User_equip::HasEmptySlot() const
{
    const Ptr<Base_equip_lv> level = BaseEquipLv();
    // A quality with no slots gives false even if the gem text contains a "1".
    return level && level->slot > 0 && std::ranges::count(GemData(), "1") > 0;
}

// The map has gaps: closed and empty slots and unknown gems get no key. "40101,1,0" gives a single
// entry with key 0, so GetGemNum() is 1. Use the key, not the position in the map, as the slot.
const std::map<int32_t, Ptr<User_gem>>& User_equip::Gems() const
{
    return derived_.gems([this] {
        std::map<int32_t, Ptr<User_gem>> gems;
        for (int32_t slot = 0; slot < static_cast<int32_t>(GemData().size()); ++slot) {
            const std::string& entry = GemData()[slot];
            // "0": the slot is closed; "1": it is empty
            const auto gem = entry == "0" || entry == "1" ? nullptr : Port_gem::GetNewUserGem(values::ParseInt(entry), 1, uid);
            if (gem && gem->BaseGem()) // a newer server may send gems that this client doesn't have
                gems[slot] = gem;
        }
        return gems;
    });
}

// Attributes.

const ::Property& User_equip::BaseProperty() const
{
    // The definition is dereferenced without a check, so eid must have a row. The same holds for
    // StrengthenProperty(), RankCoefficient(), SortOrder() and the strengthening methods.
    return derived_.base([this] { return ::Property(*BaseEquip()); });
}

const ::Property& User_equip::StrengthenProperty() const
{
    return derived_.strengthen([this] {
        ::Property perLevel;
        perLevel.InitValueFromJson(BaseEquip()->propertyUp, "", /*isUpRate=*/true, /*keepJson=*/true);
        // The first level adds nothing; a piece of level 5 gets four times the gain per level.
        // EquipTexts::LevelBonus() repeats this calculation for display, so change both together.
        return perLevel * static_cast<float>(lv - 1);
    });
}

const ::Property& User_equip::GrowProperty() const
{
    return derived_.grow([] { return ::Property(); }); // empty, because randomly rolled attributes are shown but don't count here
}

const ::Property& User_equip::GemProperty() const
{
    return derived_.gem([this] {
        ::Property sum;
        for (const auto& [slot, gem] : Gems()) {
            ::Property one;
            if (const Ptr<Base_gem> row = gem->BaseGem())
                one.InitValueFromJson(row->property);
            sum += one;
        }
        return sum;
    });
}

const ::Property& User_equip::Property() const
{
    // Anything added to one of the four parts also changes the fight power that IsBetterThan()
    // compares.
    return derived_.all([this] { return BaseProperty() + StrengthenProperty() + GrowProperty() + GemProperty(); });
}

float User_equip::SkillPower() const
{
    return DataPort::gameConfig->GetFloatValue("propertyCoefficient3", /*index=*/9) * static_cast<float>(skillLv);
}

bool User_equip::IsBetterThan(const User_equip& worn) const
{
    const Ptr<Base_equip> row = BaseEquip(), other = worn.BaseEquip();
    const auto worth = [](const User_equip& piece, const Base_equip& its) {
        // Pairs compare their first members first, so quality decides only between equal powers:
        // (1200, 3) beats (1200, 2), but loses to (1201, 1). Two equal pieces are not better than
        // each other.
        return std::pair(piece.Property().FightPower() + piece.SkillPower(), its.quality);
    };
    return row && other && row->type == other->type && row->career == other->career && worth(*this, *row) > worth(worn, *other);
}

float User_equip::RankCoefficient() const
{
    return derived_.coefficient([this]() -> float {
        const int32_t quality = BaseEquip()->quality;
        const Ptr<Base_equip_refine> refine
            = Rows<Base_equip_refine>().First([&](const auto& row) { return row.quality == quality && row.rank == rank; });
        // A piece without any refinement gets 0 here, whatever the first entry of the row's list
        // says.
        if (!refine || (rank == 0 && energy == 0))
            return 0;
        // The share of the way to the next rank. A row whose exp is below 1 would otherwise cause
        // a division by zero.
        const float done = refine->exp >= 1 ? static_cast<float>(energy) / static_cast<float>(refine->exp) : 0;
        const auto& steps = GameConfig::EQUIP_REFINE_EXP_TOTAL;
        // Finds the first limit above the share; a share equal to a limit has passed it. With
        // limits of 0.25 and 0.5, for example, 30 energy of 100 gives 0.3, hence step 1 and the
        // second entry of coe. Past the last limit, step is the number of limits.
        const size_t step = std::ranges::find_if(steps, [&](float limit) { return done < limit; }) - steps.begin();
        const std::string_view coefficient = values::Entry(refine->coe, step, '|');
        return coefficient.empty() ? 0 : values::ParseFloat(coefficient);
    });
}

// Experience.

int32_t User_equip::TotalExp() const
{
    return derived_.exp([this] { return DataPort::equip->GetEquipExp(*this); });
}

int32_t User_equip::SortOrder() const
{
    const Ptr<Base_equip> row = BaseEquip();
    // Quality 4, grade 2, rank 3 and level 50 give 84650. The order of importance holds while
    // grade and rank stay below 10 and level below 200, since the lower parts then add up to 19999
    // at most.
    return row->quality * 20000 + row->grade * 2000 + rank * 200 + lv;
}

int32_t User_equip::EquipStrengthenPartType() const { return BaseEquip()->type; }

/// Returns the experience that this piece gives when it is used up to strengthen another one.
int32_t User_equip::EquipStrengthenBaseExp() const
{
    const Ptr<Base_equip> own = BaseEquip();
    // star and strength are compared as texts, so "1/6" must be written identically in both
    // tables. Without a matching row the piece gives 0.
    const Ptr<Base_equip_exp> level = Rows<Base_equip_exp>().First(
        [&](const auto& row) { return row.star == own->star && row.strength == own->strength && row.lv == lv; });
    return level ? level->addexp : 0;
}

/// Returns whether the material is for the same type of equipment. Items of type 0 are for all types.
bool User_equip::IsEquipStrengthenTypeSame(const IEquipStrengthenable& other) const
{
    const int32_t part = other.EquipStrengthenPartType();
    // Type 0 fits everything only for items; another piece must have exactly the same type.
    return part == EquipStrengthenPartType() || (other.EquipStrengthenType() == Item && part == 0);
}

std::string User_equip::price() const { return BaseEquip()->price; }
std::string User_equip::sellValue() const { return fmt::format("e_{}", BaseEquip()->id); }

// Randomly rolled attributes.

int32_t User_equip::GetCurGrowPropertyNum() const
{
    const Ptr<Base_equip_lv> level = BaseEquipLv();
    return level ? level->grow : 0;
}

/// Reads rolled attributes such as "2,150,0|5,30,1". There are only as many as the piece's quality allows.
std::vector<Ptr<User_equip_grow>> User_equip::GrowthLines(std::string_view text) const
{
    std::vector<Ptr<User_equip_grow>> lines;
    for (const std::string& line : values::Split(text, '|')) {
        lines.push_back(New<User_equip_grow>());
        lines.back()->SetData(line);
    }
    // Only ever shortens the list, as longer would mean null entries that the next line
    // dereferences. Cutting comes before the removal of empty lines, so these use up places: if
    // two are allowed and the second is empty, one is left, even if a third follows.
    lines.resize(std::min<size_t>(lines.size(), GetCurGrowPropertyNum()));
    std::erase_if(lines, [](const auto& line) { return line->type == -1; }); // empty lines
    return lines;
}

const std::vector<Ptr<User_equip_grow>>& User_equip::DicUserEquipGrow() const
{
    return derived_.lines([this] { return GrowthLines(growth); });
}

const std::vector<Ptr<User_equip_grow>>& User_equip::DicUserEquipGrowNew() const
{
    return derived_.newLines([this] { return GrowthLines(growthnew); });
}

void User_equip_grow::SetData(std::string_view line)
{
    const std::vector<int32_t> numbers = values::Numbers(line);
    // Type 0 is a real attribute, so a line without numbers is marked with -1, which GrowthLines()
    // looks for. "2,150" has no lock and counts as unlocked.
    type = numbers.size() > 0 ? numbers[0] : -1;
    num = numbers.size() > 1 ? numbers[1] : 0;
    isLock = numbers.size() > 2 ? numbers[2] : 0;
}

Property User_equip_grow::GetProperty() const
{
    // The position in this list is the type in the server's text: "2,150,0" sets pAtk to 150.
    // Reordering the list would give existing pieces other attributes. A type outside 0 to 9
    // yields an empty set.
    static constexpr float Property::* attributes[] = { &Property::hp, &Property::energy, &Property::pAtk, &Property::pDef, &Property::mAtk,
        &Property::mDef, &Property::pArP, &Property::mArP, &Property::crit, &Property::tenacity };
    Property one;
    if (type >= 0 && type < static_cast<int32_t>(std::size(attributes)))
        one.*attributes[type] = static_cast<float>(num);
    return one;
}
