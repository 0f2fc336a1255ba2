/*
 * Collects and sorts the records that each page of the bag shows. RecordsOf chooses the sources by
 * page, filters them and puts them into one list of mixed records. The sort functions build a
 * tuple or pair for each record, in which false comes before true and a negated number puts large
 * values first. They change only the list they are given, not the player's records.
 */
#include "data/gems-items/bagpages.h"

#include "data/base/baseidset.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/gems-items/runeport.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/values/convert.h"

namespace {

/// Sorts a list by a key that is calculated only once for each record.
template <class T, class Key>
void SortBy(std::vector<Ptr<T>>& list, Key key)
{
    // The keys stand beside the pointers, so comparisons never calculate them again. The list is
    // overwritten only after sorting, and records with equal keys keep their order.
    std::vector<std::pair<std::invoke_result_t<Key, const T&>, Ptr<T>>> keyed;
    keyed.reserve(list.size());
    for (const auto& each : list)
        keyed.emplace_back(key(*each), each);
    std::ranges::stable_sort(keyed, {}, &decltype(keyed)::value_type::first);
    std::ranges::transform(keyed, list.begin(), &decltype(keyed)::value_type::second);
}

/// Returns whether a field of an item's properties has this value.
bool Has(const json::object& property, std::string_view key, std::string_view value)
{
    const json::value* found = property.if_contains(key);
    return found && values::TextForm(*found) == value;
}

template <class T>
void Append(std::vector<Any>& all, const std::vector<Ptr<T>>& more)
{
    all.insert(all.end(), more.begin(), more.end());
}

/// Returns the materials, the runes and the spare equipment.
std::vector<Any> MaterialsAndEquipment()
{
    std::vector<Any> all;
    // The three groups are appended one after another and not sorted together: materials come
    // first, then runes, then equipment.
    auto materials = DataPort::item->GetAllUserByType({ 2, 3, 4, 5, 6 }); // the types of materials
    bagpages::SortMaterial(materials);
    Append(all, materials);
    Append(all, DataPort::rune->GetAll());
    auto pieces = DataPort::equip->GetAllUserEquip();
    bagpages::softEquip(pieces);
    Append(all, pieces);
    return all;
}

}

std::vector<Any> bagpages::RecordsOf(int32_t page)
{
    std::vector<Any> all;
    if (page == Materials)
        return MaterialsAndEquipment();
    if (page == Cards) {
        auto heroes = DataPort::pet->GetUserPetStone();
        SortStone(heroes);
        Append(all, heroes);
        return all;
    }
    auto items = DataPort::item->GetAllUserByType({ 0, 1 }); // the types of things that are used
    // The Openable page keeps only what can be opened, and the other pages that get here keep only
    // the rest. The two card tickets are removed from Props alone.
    std::erase_if(items, [page](const Ptr<User_item>& item) {
        const bool isTicket = item->iid == BaseIDSet::ITEM_CardTicketA || item->iid == BaseIDSet::ITEM_CardTicketB;
        return IsOpenable(*item->BaseItem()) != (page == Openable) || (isTicket && page == Props);
    });
    // Only this page is sorted; the others keep the order in which the port returns the items.
    if (page == Openable)
        SortBy(items, [](const User_item& item) { return item.iid; });
    Append(all, items);
    return all;
}

void bagpages::SortStone(PetPort::Heroes& heroes)
{
    SortBy(heroes, [](const User_pet& hero) {
        const auto row = hero.BasePet();
        // Heroes at level 0 with enough cards come first: with a need of 30, having 30 cards
        // suffices. After that follow higher quality, more cards and the lower `pid`.
        return std::tuple(hero.card < row->need || hero.lv != 0, -row->quality, -hero.card, hero.pid);
    });
}

void bagpages::SortMaterial(std::vector<Ptr<User_item>>& items)
{
    SortBy(items, [](const User_item& item) {
        // Type 4 comes before type 3, while the others keep their numerical order. A type outside
        // 0 to 6 makes `at` throw, so a new type needs an entry here.
        static constexpr std::array rankOfType { 0, 1, 2, 4, 3, 5, 6 }; // by Base_item::type
        const auto row = item.BaseItem();
        // Pieces that are ready to combine precede everything else, whatever their type or
        // quality.
        return std::tuple(!CanCombine(item), rankOfType.at(size_t(row->type)), -row->quality, -item.num, item.iid);
    });
}

void bagpages::softEquip(std::vector<Ptr<User_equip>>& pieces)
{
    // Pieces with a position above 0 leave the list altogether, so callers get fewer entries back
    // than they passed.
    std::erase_if(pieces, [](const Ptr<User_equip>& piece) { return piece->position > 0; });
    SortBy(pieces, [](const User_equip& piece) {
        // Quality 3, level 20, rank 2 and grade 1 give 30,300,000 + 20,000 + 18 + 1 + 9 =
        // 30,320,028. The 64-bit type keeps the product from overflowing at high qualities.
        const auto row = piece.BaseEquip();
        // The quality is the most significant part of the key, then follow the level, the rank and the grade.
        const int64_t value = int64_t(row->quality) * 10'100'000 + piece.lv * 1'000 + piece.rank * 9 + row->grade + 9;
        // Between pieces of equal value the higher `eid` comes first.
        return std::pair(-value, -piece.eid);
    });
}

bool bagpages::IsOpenable(const Base_item& row)
{
    const json::object& property = row.propertyData();
    // Both fields must match; an item that lacks either one counts as not openable.
    return Has(property, "open", "g") && Has(property, "itype", "0");
}

bool bagpages::CanCombine(const User_item& pieces)
{
    const auto row = pieces.BaseItem();
    // `need` stays null for a missing row, for another type and for a row without "num", and the
    // answer is then false.
    const json::value* need = row && row->type == Base_item::Type_EquipClip ? row->propertyData().if_contains("num") : nullptr;
    return need && pieces.num >= values::ParsedInt(*need);
}
