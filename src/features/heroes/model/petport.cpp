/*
 * Keeps the player's heroes by pid and tells who stands in which line-up, who is the main role and
 * which picture to show. Rows from replies arrive through Load, while keywords in replies lead to
 * UpdateRolePet, which recomputes the heroes. Both end with UpdatePower, so the fight powers
 * follow either change. Line-ups are texts with pids in the user's data, and without that data
 * they count as empty.
 */
#include "features/heroes/model/petport.h"

#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/dresses.h"
#include "features/dress/model/dressport.h"

// Runs during static initialization. Each && goes on only if the step before it returned true, so
// the port is registered before its loaders.
static const bool known = DataPort::pet.Register() && Loads("user_pet", DataPort::pet, &PetPort::Load)
    && Loads("runeUserpet", DataPort::pet, &PetPort::Load) && OnReplyKey("(hero keywords)", [](const json::value& words, auto&) {
           PetPort& port = *DataPort::pet;
           for (const json::value& word : words.as_array())
               port.AddKeyWord(values::Text(word));
           // The sources are copied because UpdateKeyWord is cleared before the heroes are
           // updated.
           std::vector<std::string> sources;
           for (const auto& [source, data] : port.UpdateKeyWord)
               sources.push_back(source);
           port.KeyWordClear();
           if (!sources.empty())
               port.UpdateRolePet(sources);
       });

PetPort::PetPort()
    : queue(&User_pet::pid)
{
}

void PetPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        // Rows of heroes without a base row are skipped.
        if (SelectFirstBase(queue.IdOf(row)))
            onValueChanged(queue.Load(row).record);
    });
    // Once after all rows, as a line-up's power depends on several heroes.
    UpdatePower();
}

void PetPort::UpdatePower()
{
    User_pet::UpdateUserFightPower();
    User_pet::UpdateLadderFightPower();
    User_pet::UpdateTowerFightPower();
    onUpdateUserFightPower();
}

void PetPort::UpdateRolePet(const std::vector<std::string>& sources)
{
    User_dress::UpdatePerminentProperty(); // it depends on the main role and on what was put on
    for (const auto& hero : queue)
        hero->UpdateData(sources);
    onValueChangedRole();
    UpdatePower();
}

Ptr<User_pet> PetPort::GetRoleMain() const
{
    const auto& user = DataPort::user->data; // who can own several main roles
    return First(queue, [&](const User_pet& hero) { return user && hero.pid == user->roleId && hero.IsRole(); });
}

std::string PetPort::GetFormationValue(FormationType type) const
{
    const auto& user = DataPort::user->data;
    if (!user)
        return "";
    switch (type) {
    case FormationType::TEAM_BOSS: return user->nanManFormation;
    case FormationType::GUILDFIGHT: return user->teamWarFormation;
    case FormationType::LADDER: return user->challengeFormation;
    case FormationType::RANKING: return user->rankingFormation;
    case FormationType::REWARD: return user->rewardFormation;
    case FormationType::TIAN_TI: return user->tiantiFormation;
    case FormationType::TOWER: return user->towerFormation;
    // NORMAL and other types without a case of their own share this line-up.
    default: return user->adventureFormation;
    }
}

PetPort::Heroes PetPort::GetUserPetsInPosition(FormationType type) const
{
    Heroes placed;
    // Pids without a hero are left out, so an index in the result isn't a place in the line-up.
    for (const int32_t pid : values::Numbers(GetFormationValue(type))) {
        if (const auto hero = GetUserPetPID(pid))
            placed.push_back(hero);
    }
    return placed;
}

PetPort::Heroes PetPort::GetUserPetsForFight() const
{
    std::vector<int32_t> places = values::Numbers(GetFormationValue(currFormation));
    // The last place is the lieutenant's, who isn't among these fighters: "5,7,0,9" leaves the
    // heroes 5 and 7.
    if (!places.empty())
        places.pop_back();
    Heroes fighters;
    for (const int32_t pid : places)
        if (const auto hero = GetUserPetPID(pid))
            fighters.push_back(hero);
    // An empty line-up sends the main role alone, so the result is empty only if there is no main
    // role either.
    if (const auto role = GetRoleMain(); fighters.empty() && role)
        fighters.push_back(role);
    return fighters;
}

PetPort::Heroes PetPort::GetFormationFuJiang(FormationType type) const
{
    if (type == FormationType::REWARD || type == FormationType::TIAN_TI || type == FormationType::TOWER)
        return {};
    const std::vector<int32_t> places = values::Numbers(GetFormationValue(type));
    // Only a fourth place makes a lieutenant: "5,7,0,9" gives hero 9, "5,7,0" gives nobody.
    const auto lieutenant = places.size() > 3 ? GetUserPetPID(places.back()) : nullptr;
    return lieutenant ? Heroes { lieutenant } : Heroes();
}

/// The coat decides it.
std::string PetPort::getMainRoleHeadIconName() const
{
    const auto role = GetRoleMain();
    if (!role)
        return "";
    for (const auto& dress : role->UserDresses()) {
        if (const auto row = dress->BaseDress(); dress->isequip && row && row->part == 2)
            return row->head;
    }
    return role->BasePet()->urlPic;
}

std::string PetPort::GetDressIconByDressID(const Ptr<Base_pet>& pet, int32_t dressid)
{
    if (!pet)
        return "";
    // Only heroes with `lead` set look up the dress. An unknown dress or one without a head
    // picture falls back to the hero's own.
    const auto dress = pet->lead != 0 ? DataPort::dress->ListBaseDress.Find(dressid) : nullptr;
    return dress && !dress->head.empty() ? dress->head : pet->urlPic;
}
