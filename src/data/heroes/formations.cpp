/*
 * Reads the line-ups from the User record, where each is a text with a list of hero ids, and sends
 * changed ones to the server. The place of an id in the list is its place in the line-up, and 0
 * stands for nobody. The methods parse the text again on each call, so they follow the record
 * without a cache of their own. The second half compares two line-ups and works out which heroes
 * restrain others, for pictures and for bonuses in a fight.
 */
#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

// The part of PetPort that stores the line-ups.

namespace {

// Keeps the server's name for a line-up next to the member that stores it, so that reading and
// saving a mode use the same entry.
struct Formation {
    std::string_view key;
    std::string User::* value;
};

/// Returns the name and the member of the User record that store a mode's line-up. Modes without one of their own use the line-up of the
/// adventure.
Formation FormationOf(FormationType type)
{
    switch (type) {
    case FormationType::TEAM_BOSS: return { "nanManFormation", &User::nanManFormation };
    case FormationType::GUILDFIGHT: return { "teamWarFormation", &User::teamWarFormation };
    case FormationType::LADDER: return { "challengeFormation", &User::challengeFormation };
    case FormationType::RANKING: return { "rankingFormation", &User::rankingFormation };
    case FormationType::REWARD: return { "rewardFormation", &User::rewardFormation };
    case FormationType::TIAN_TI: return { "tiantiFormation", &User::tiantiFormation };
    case FormationType::TOWER: return { "towerFormation", &User::towerFormation };
    default: return { "adventureFormation", &User::adventureFormation };
    }
}

}

std::string PetPort::GetFormationValue(FormationType type) const
{
    const auto& user = DataPort::user->data;
    return user ? (*user).*FormationOf(type).value : "";
}

std::string_view PetPort::FormationType2String(FormationType type) { return FormationOf(type).key; }

// Only sends the request. The User record isn't written here, so GetFormationValue() returns the
// old line-up until that record changes. `refused` may be empty and learns nothing about the
// error.
void PetPort::FormationSaveToApi(FormationType type, const std::string& posStr, Answer CB, std::function<void()> refused)
{
    SocketController::api("Formation.SetFormation", { { "keystr", FormationType2String(type) }, { "posstr", posStr } }, std::move(CB),
        [refused = std::move(refused)](const json::object&, const std::string&) {
            if (refused)
                refused();
        });
}

// Ids for which the player has no hero are skipped, so an index in the result isn't a place in the
// line-up. If 7 and 9 are found in the list 7, 0, 9, then hero 9 has index 1 here but stands in
// the third place.
PetPort::Heroes PetPort::GetUserPetsInPosition(FormationType type) const
{
    Heroes placed;
    for (const int32_t pid : values::Numbers(GetFormationValue(type))) {
        if (const auto hero = GetUserPetPID(pid))
            placed.push_back(hero);
    }
    return placed;
}

PetPort::Heroes PetPort::GetUserPetsForFight() const
{
    std::vector<int32_t> places = values::Numbers(GetFormationValue(currFormation));
    // The last entry doesn't fight in this list; GetFormationFuJiang() reads the lieutenant from
    // there. The check is needed because pop_back() on an empty vector is undefined.
    if (!places.empty())
        places.pop_back();
    Heroes fighters;
    for (const int32_t pid : places) {
        if (const auto hero = GetUserPetPID(pid))
            fighters.push_back(hero);
    }
    // A line-up from which no hero is found still gives a fight somebody to start with, namely the
    // main role.
    if (const auto role = GetRoleMain(); fighters.empty() && role)
        fighters.push_back(role);
    return fighters;
}

// Works on its own copy of the list. With `position0`, heroes whose position is 0 or lower are
// dropped first. The sort is stable, so heroes with equal positions keep the order in which they
// were passed.
PetPort::Heroes PetPort::GetUserPetsForFight(Heroes pets, bool position0)
{
    if (position0)
        std::erase_if(pets, [](const auto& hero) { return hero->position <= 0; });
    std::ranges::stable_sort(pets, {}, [](const auto& hero) { return hero->position; });
    return pets;
}

PetPort::Heroes PetPort::GetFormationFuJiang(FormationType type) const
{
    if (type == FormationType::REWARD || type == FormationType::TIAN_TI || type == FormationType::TOWER) // without a lieutenant
        return {};
    const std::vector<int32_t> places = values::Numbers(GetFormationValue(type));
    // A list of up to three entries has no lieutenant. In 4, 0, 6, 9 it is hero 9; if the last
    // entry is 0 or unknown, the result is empty.
    const auto lieutenant = places.size() > 3 ? GetUserPetPID(places.back()) : nullptr;
    return lieutenant ? Heroes { lieutenant } : Heroes();
}

// Includes the lieutenant, because GetUserPetsInPosition() keeps the last entry.
int32_t PetPort::GetFightNumFormation(FormationType type) const
{
    int32_t sum = 0;
    for (const auto& hero : GetUserPetsInPosition(type))
        sum += hero->FightPower();
    return sum;
}

bool PetPort::InFormationBuyPID(int32_t pid, FormationType type) const
{
    return std::ranges::count(values::Numbers(GetFormationValue(type)), pid) > 0;
}

// Counts the ids in the text and doesn't look up the heroes. The list 5, 0, 8 satisfies a `num` of
// 2 but not of 3.
bool PetPort::HasPetInFormation(FormationType type, int32_t num) const
{
    return std::ranges::count_if(values::Numbers(GetFormationValue(type)), [](int32_t pid) { return pid != 0; }) >= num;
}

int32_t PetPort::FormationPosOpenLv(int32_t index)
{
    constexpr int32_t first = 4; // the first place that must be unlocked
    const std::vector<int32_t> levels = DataPort::BaseInit ? values::Numbers(DataPort::BaseInit->teamPosAdd) : std::vector<int32_t>();
    // The table's list starts with the first locked place, so index 5 reads its second entry.
    // Indexes outside the list give 0.
    return index >= first && index - first < std::ssize(levels) ? levels[index - first] : 0;
}

int32_t PetPort::PlaceOpenLv(int32_t position)
{
    const auto row = Rows<Base_formation_open>().First([position](const Base_formation_open& each) { return each.position == position; });
    return row ? row->openlv : 0;
}

// Returns true if the question was shown; then the fight must wait for one of the callbacks. On
// false neither is called, and the caller goes on by itself.
bool PetPort::StartFightCheckFormation(FormationType type, std::function<void()> enter, std::function<void()> cancel) const
{
    const size_t placed = GetUserPetsInPosition(type).size();
    // Nobody is asked if three heroes are placed, or if the player has no more to place. With two
    // placed and two called the fight goes on, but with two placed and five called the question
    // appears.
    if (placed > 2 || placed >= GetAllUserPetCalled(/*withRole=*/true).size())
        return false;
    using M::Language;
    above::notices->Show({ .content = Language::DebugGet(19018), // "Fewer than three heroes stand in your line-up. Choose more?"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(6), // "Choose heroes"
        .cancelBtnName = Language::DebugGet(19019), // "Fight"
        .onEnter = std::move(enter),
        .onCancel = std::move(cancel) });
    return true;
}

std::string PetPort::GetPidStr(const Heroes& heroes)
{
    std::vector<std::string> pids;
    for (const auto& hero : heroes)
        pids.push_back(std::to_string(hero->pid));
    return values::Join(pids);
}

// ---- Heroes that weaken others ----

namespace {

/// Returns the rule that tells which enemies a hero weakens ("restrains"), or null.
Ptr<Base_fetters_restraint> RestraintOf(const User_pet& hero)
{
    const Ptr<Base_pet> row = hero.BasePet();
    return row && !row->restraintid.empty() ? DataPort::fetter->ListFettersRestraint.Find(values::ParseInt(row->restraintid)) : nullptr;
}

bool IsAmong(const PetPort::Heroes& heroes, int32_t pid)
{
    return AnyOf(heroes, [&](const User_pet& hero) { return hero.pid == pid; });
}

/// Returns the pictures of each hero that restrains some of `others`, followed by those of the restrained heroes.
std::vector<std::string> Restraints(const PetPort::Heroes& heroes, const PetPort::Heroes& others)
{
    std::vector<std::string> pictures;
    for (const auto& hero : heroes) {
        const auto rule = RestraintOf(*hero);
        std::vector<std::string> names { hero->BasePet()->urlPic };
        for (const int32_t pid : rule ? values::Numbers(rule->pid) : std::vector<int32_t>()) {
            if (const auto restrained = IsAmong(others, pid) ? DataPort::pet->SelectFirstBase(pid) : nullptr)
                names.push_back(restrained->urlPic);
        }
        // The first name is the hero's own picture, so only a second one shows that it restrains
        // somebody.
        if (names.size() > 1)
            pictures.push_back(values::Join(names));
    }
    return pictures;
}

}

std::map<std::string, std::vector<std::string>> PetPort::GetRestraint(const Heroes& listMe, const Heroes& listEnemy)
{
    return { { "L", Restraints(listMe, listEnemy) }, { "R", Restraints(listEnemy, listMe) } };
}

// Each side is checked against the other, and both passes add to the same map. Hero 12 of `listMe`
// has the key "L12", and the same hero among the enemies has "R12", so the two don't mix.
std::map<std::string, Property> PetPort::GetLadderPosAddProperty(const Heroes& listMe, const Heroes& listEnemy)
{
    std::map<std::string, Property> bonuses;
    AddRestraints(bonuses, listMe, listEnemy, "L", "R");
    AddRestraints(bonuses, listEnemy, listMe, "R", "L");
    return bonuses;
}

/// Adds the bonuses that apply when a hero of `side` restrains one of `others`. Their keys consist of a side's mark and a hero's id.
void PetPort::AddRestraints(
    std::map<std::string, Property>& bonuses, const Heroes& side, const Heroes& others, std::string_view mark, std::string_view otherMark)
{
    const auto add = [&](std::string_view where, int32_t pid, const Property& bonus) {
        // The first access creates an empty entry, and later rules for the same hero add to it.
        // The mark as a rate is therefore set after each addition.
        Property& sum = bonuses[fmt::format("{}{}", where, pid)];
        sum += bonus;
        sum.isUpRate = true;
    };
    for (const auto& hero : side) {
        const auto rule = RestraintOf(*hero);
        const std::vector<int32_t> restrained = rule ? values::Numbers(rule->pid) : std::vector<int32_t>();
        // A rule applies once for each hero that has it, however many enemies it matches. The
        // order of the rule's list decides: if it is 3, 8, 11 and the enemies include 11 and 8,
        // then `met` is 8.
        const auto met = std::ranges::find_if(restrained, [&](int32_t pid) { return IsAmong(others, pid); });
        if (met == restrained.end())
            continue;
        Property bonus;
        bonus.InitValueFromJson(rule->prop, "%", /*isUpRate=*/true);
        // `type` tells whether one hero or a whole side gets the rule's attributes, and `type2` on which side.
        if (rule->type == 0) {
            // With `type2` 0 the restraining hero itself gains the attributes; otherwise they go
            // to the one enemy that was found above.
            rule->type2 == 0 ? add(mark, hero->pid, bonus) : add(otherMark, *met, bonus);
            continue;
        }
        // Only the pair 1 and 0 selects the hero's own side. Other values that get here give the
        // attributes to each hero of the opposite side.
        const bool isOwnSide = rule->type == 1 && rule->type2 == 0;
        for (const auto& each : isOwnSide ? side : others)
            add(isOwnSide ? mark : otherMark, each->pid, bonus);
    }
}
