/*
 * Keeps the player's heroes and answers questions about them. Rows from a reply go through
 * AddUserPet(), which stores each hero and notes a keyword for it. When the reply has been read,
 * the collected keywords go to UpdateRolePet(), which recalculates the heroes, signals the changes
 * and then updates the power of the line-ups. The rest looks up heroes, the main role and the
 * experience for levels, mostly from the cached tables.
 */
#include "data/heroes/port.h"

#include "core/gameconfig.h"
#include "core/theworld.h"
#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/masterport.h"
#include "data/equipment/records.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/playernews.h"

#include <fmt/format.h>

/// The last of these callbacks is called at the end of each reply. It gets the keywords for what has changed, and updates the heroes.
static const bool registered = DataPort::pet.Register() && Loads("user_pet", DataPort::pet, &PetPort::Load)
    && Loads("runeUserpet", DataPort::pet, &PetPort::Load) && OnReplyKey("(hero keywords)", [](const json::value& words, auto&) {
           PetPort& port = *DataPort::pet;
           for (const json::value& word : words.as_array())
               port.AddKeyWord(values::Text(word));
           // The set is emptied before the update runs, so keywords that handlers add meanwhile
           // are kept for the next reply and not lost.
           const PetPort::Keywords changed = std::exchange(port.UpdateKeyWord, {});
           if (!changed.empty())
               port.UpdateRolePet(changed);
       });

PetPort::PetPort()
    : queue(&User_pet::pid)
{
}

void PetPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserPet(row); });
    onValueChangedPetOne();
}

/// Adds or updates a hero from a reply, and signals when the player has got a new one.
void PetPort::AddUserPet(const json::object& row)
{
    const int32_t pid = queue.IdOf(row);
    // Heroes that the table doesn't know are never stored. Searches such as
    // GetUserPetsWithQuality() rely on this when they read a hero's row without checking it.
    if (!SelectFirstBase(pid))
        return;
    const auto before = queue.Find(pid);
    // The old level is copied before queue.Load(), so that the comparison at the end doesn't
    // depend on what loading does to the old record.
    const int32_t lv = before ? before->lv : 0;
    // Keeps the main role's attributes from before a level-up, which can't be calculated any more
    // once the new row is loaded.
    if (before && before->IsRole() && lv < values::Int(row.at("lv")))
        oldMainRoleProperty_ = before->Property();
    // Runs before the new row is loaded, so the callback can compare the old hero with the new
    // data.
    if (before && CheckForUserPetAction)
        CheckForUserPetAction(before, row);
    const auto hero = queue.Load(row).record;
    AddKeyWord(fmt::format("pet{}", pid)); // the hero's attributes are calculated again when the reply is loaded
    // A change from level 0 to 1 counts as a new hero, and one from 1 to 2 doesn't. A first row
    // counts even at level 0.
    if (!before || (lv == 0 && hero->lv > 0)) // at level 0 the player only has cards of the hero
        onPetNewChanged();
}

void PetPort::CleanQueue() { queue.Clear(); }

void PetPort::ReleaseTableCache()
{
    ListBase.Clear();
    ListBaseSkillLv.Clear();
    ListBaseGrow.Clear();
    ListBaseExp.Clear();
    ListBaseSkillOpen.Clear();
    ListBaseSkillTacticsOpen.Clear();
}

void PetPort::UpdateRolePet(const Keywords& changed)
{
    User_dress::UpdatePerminentProperty(); // these attributes depend on the main role and on its costumes, which may have changed
    // Drops only the stored sum; EquipProperty() calculates it again when it is next asked.
    if (changed.contains("equip"))
        equipProperty_.reset();
    const int32_t roleId = DataPort::user->data ? DataPort::user->data->roleId : 0;
    // Iterates over a copy, because handlers of the signals may add heroes. New heroes needn't be updated.
    for (const Heroes all = queue.All(); const auto& hero : all) {
        hero->UpdateData(changed);
        onValueChanged(hero);
        if (hero->pid == roleId)
            OnMainRoleValueChanged(hero);
    }
    // Comes last, because the power has to be calculated from the updated heroes.
    UpdatePower();
}

// Recalculates without keywords and, unlike UpdateRolePet(), sends no signal for each hero.
void PetPort::UpdateFightlv()
{
    for (const auto& hero : GetAllUserPet()) // all heroes, since there are several line-ups
        hero->UpdateData();
    UpdatePower();
    TheWorld().Get<PlayerNews>().changed();
}

/// Calculates the power of the line-ups again.
void PetPort::UpdatePower()
{
    User_pet::UpdateUserFightPower();
    User_pet::UpdateLadderFightPower();
    User_pet::UpdateTowerFightPower();
    onUpdateUserFightPower();
}

// ---- Searching heroes ----

bool PetPort::IsPetUserHave(const User_pet& up) { return up.lv > 0; }

// Of the main roles only the one being played can be in the list, and only with `withRole`. Heroes
// at level 0, of which the player has just cards, are left out.
PetPort::Heroes PetPort::GetAllUserPetCalled(bool withRole) const
{
    const auto& user = DataPort::user->data;
    const int32_t played = withRole && user ? user->roleId : 0;
    return Where(queue, [&](const User_pet& hero) { return hero.lv > 0 && (hero.pid == played || !hero.IsRole()); });
}

PetPort::Heroes PetPort::GetUserPetStone() const
{
    return Where(queue, [](const User_pet& hero) { return hero.card > 0; });
}

PetPort::Heroes PetPort::GetUserPetsWithQuality(int32_t quality) const
{
    return Where(queue, [&](const User_pet& hero) { return hero.BasePet()->quality == quality; });
}

Ptr<User_pet> PetPort::GetUserPetName(std::string_view name) const
{
    return First(queue, [&](const User_pet& hero) { return hero.BasePet()->name == name; });
}

int32_t PetPort::GetAllHeroPetFight() const
{
    int32_t sum = 0;
    for (const auto& hero : GetAllUserPetCalled(/*withRole=*/false))
        sum += hero->FightPowerAtFightLv();
    return sum;
}

void PetPort::setUserName(const std::string& name)
{
    for (const auto& hero : queue)
        hero->setUserName(name);
}

Ptr<User_pet> PetPort::GetUserPetPID(int32_t pid) const { return queue.Find(pid); }

Ptr<Base_pet> PetPort::SelectFirstBase(int32_t id) { return ListBase.Find(id); }

Ptr<Base_pet> PetPort::SelectFirstBase(std::string_view urlSwf)
{
    return ListBase.First([&](const Base_pet& row) { return row.urlSwf == urlSwf; });
}

// A range such as 5, 9 includes both ends. If no range contains the level, the last row is used,
// so levels beyond the table keep the final one. Null is returned only for an empty table.
Ptr<Base_proficiency> PetPort::GetBaseProficiency(int32_t lv)
{
    const auto& rows = ListBaseProficiency.All();
    const auto found = ListBaseProficiency.First([&](const Base_proficiency& row) {
        const std::vector<int32_t> range = values::Numbers(row.lv);
        return range.size() == 2 && range[0] <= lv && lv <= range[1];
    });
    return found || rows.empty() ? found : rows.back();
}

// Calculated on the first call and then kept. Each maximum is found separately, so the four may
// come from different heroes.
const InitPropertyMax& PetPort::InitPropertyMax()
{
    if (!initPropertyMax_) {
        initPropertyMax_.emplace();
        for (const auto& row : ListBase.All()) {
            initPropertyMax_->initHpMax = std::max(initPropertyMax_->initHpMax, row->hp);
            initPropertyMax_->initAttackMax = std::max(initPropertyMax_->initAttackMax, row->pAtk);
            initPropertyMax_->initPDefMax = std::max(initPropertyMax_->initPDefMax, row->pDef);
            initPropertyMax_->initEnergyMax = std::max(initPropertyMax_->initEnergyMax, row->energy);
        }
    }
    return *initPropertyMax_;
}

// ---- The main role ----

Ptr<User_pet> PetPort::GetRoleMain() const { return GetMainRoleByList(queue.All(), /*isUser=*/true); }

// With `isUser`, the hero must be the role that the player is using, and the result is null before
// the user is loaded. Without it, the first main role in the list is returned, which suits the
// lists of other players.
Ptr<User_pet> PetPort::GetMainRoleByList(const Heroes& listpet, bool isUser)
{
    const auto& user = DataPort::user->data;
    return First(listpet, [&](const User_pet& hero) { return (!isUser || (user && hero.pid == user->roleId)) && hero.IsRole(); });
}

std::string PetPort::getMainRoleHeadIconName() const
{
    const auto role = GetRoleMain();
    if (!role)
        return "";
    // A worn costume for the body replaces the role's portrait with its own.
    for (const auto& dress : role->UserDresses()) {
        if (const auto row = dress->BaseDress(); dress->isequip && row && row->IsForBody())
            return row->head;
    }
    return role->BasePet()->urlPic;
}

std::string PetPort::GetDressIconByDressID(const Ptr<Base_pet>& bp, int32_t dressid)
{
    if (!bp)
        return "";
    // The costume is looked up only for rows with `lead` set; other heroes keep their own picture
    // whatever `dressid` is.
    const auto dress = bp->lead != 0 ? DataPort::dress->ListBaseDress.Find(dressid) : nullptr;
    return dress && !dress->head.empty() ? dress->head : bp->urlPic;
}

std::string PetPort::GetDressIconByDressID(int32_t pid, int32_t dressid)
{
    return GetDressIconByDressID(DataPort::pet->SelectFirstBase(pid), dressid);
}

// Returns an index counted from 0: in the list 3, 1, 2, role 1 has position 1. The result is -1 if
// the role isn't owned.
int32_t PetPort::GetMainRolePosition(int32_t petID)
{
    const auto& user = DataPort::user->data;
    const std::vector<int32_t> owned = user ? values::Numbers(user->haverole) : std::vector<int32_t>();
    const auto found = std::ranges::find(owned, petID);
    return found == owned.end() ? -1 : static_cast<int32_t>(found - owned.begin());
}

int32_t PetPort::GetCurrentRolePosition() { return DataPort::user->data ? GetMainRolePosition(DataPort::user->data->roleId) : -1; }

int32_t PetPort::GetCurrentSkillNumByIndex(int32_t position)
{
    const auto& user = DataPort::user->data;
    const std::vector<int32_t> counts = user ? values::Numbers(user->skillNum2) : std::vector<int32_t>();
    // Positions outside the list give 0, including the -1 that GetCurrentRolePosition() may
    // return.
    return position >= 0 && position < std::ssize(counts) ? counts[position] : 0;
}

int32_t PetPort::GetCurrentPhase(const User_pet& up)
{
    if (!up.IsRole())
        return up.upgrade < 4 ? 1 : up.upgrade < 8 ? 2 : 3; // HeroPetEvolution tells players these tiers
    // For main roles the phase depends on the equipment. The table has rows for whole steps of
    // strengthening, so the level is multiplied by the size of a step first; without a matching
    // row the phase is 1.
    const int32_t lv = up.equiplv * GameConfig::EQUIP_MASTER_STRENGTHEN_RANGE;
    const auto row = DataPort::equipMaster->ListBaseEquipMaster.First(
        [lv](const Base_equip_master& each) { return each.level == lv && each.type == 0; }); // type 0: for strengthening
    return row ? row->phase : 1;
}

// The sum is stored until UpdateRolePet() gets the keyword "equip". Don't keep the reference
// beyond that, because the reset destroys the object. An empty sum is stored too if there is no
// role yet.
const Property& PetPort::EquipProperty()
{
    if (!equipProperty_) {
        const auto role = DataPort::user->Role();
        equipProperty_ = role ? *role->EquipProperty() : Property();
    }
    return *equipProperty_;
}

// ---- Experience ----

namespace {

/// The columns of Base_exp that contain the experience for each level. Main roles and heroes have different columns.
struct Needs {
    int32_t Base_exp::* step; // the experience that this level needs, counted from the level below
    int32_t Base_exp::* total;
};
constexpr Needs ofRole { &Base_exp::exp, &Base_exp::exp2 }, ofHero { &Base_exp::pexp, &Base_exp::pexp2 };

Ptr<Base_exp> LevelRow(int32_t lv)
{
    return DataPort::pet->ListBaseExp.First([&](const Base_exp& row) { return row.lv == lv; });
}

}

// `cur` is the total experience since the start. If level 2 is reached at 100 and level 3 at 250,
// with a step of 150, then 180 gives level 2 with 80 of 150.
ExpInfo PetPort::GetExpInfo(int32_t cur, bool role)
{
    const Needs& needs = role ? ofRole : ofHero;
    const int32_t cap = GameConfig::PET_LV_MAX;
    Ptr<Base_exp> next; // the lowest level that isn't reached yet
    for (const auto& row : DataPort::pet->ListBaseExp.All()) {
        if ((*row).*needs.total > cur && (!next || row->lv < next->lv))
            next = row;
    }
    // The row above the cap is still allowed, because a hero at the cap goes on filling its last
    // bar.
    if (next && next->lv <= cap + 1) {
        const auto reached = LevelRow(next->lv - 1);
        return { next->lv - 1, (*next).*needs.step, cur - (reached ? (*reached).*needs.total : 0) };
    }
    // Past that row the bar is shown full, so `max` and `exp` are the same. Both are 0 if the
    // table has no such row.
    const auto last = LevelRow(cap + 1);
    const int32_t full = last ? (*last).*needs.step : 0;
    return { cap, full, full };
}

ExpInfo PetPort::GetFormatPetExp(const User_pet& pet, int32_t limitLv)
{
    // A limit of -1 means none. A hero at level 30 normally needs the row of level 31; with a
    // limit of 20 it is row 21, and a limit of 40 changes nothing yet.
    const int32_t wanted = limitLv != -1 && limitLv <= pet.lv ? limitLv + 1 : pet.lv + 1;
    // The row is never above the maximum level, so a hero at the maximum gets the step of that
    // level itself.
    const auto row = LevelRow(std::min(wanted, GameConfig::PET_LV_MAX));
    return { pet.lv, !row ? 0 : (*row).*(pet.IsRole() ? ofRole : ofHero).step, pet.exp };
}

// Returns the total from the start and not the step from the level below. Levels without a row
// give 0.
int32_t PetPort::GetAchieveLvExp(int32_t lv, bool isRole)
{
    const auto row = LevelRow(lv);
    return row ? (*row).*(isRole ? ofRole : ofHero).total : 0;
}
