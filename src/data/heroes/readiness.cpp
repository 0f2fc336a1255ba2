#include "core/above/notices.h"
#include "core/awards.h"
#include "core/gameconfig.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runeport.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/vipport.h"
#include "data/skills/records.h"
#include "data/texts/language.h"
#include "data/things/getwayport.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

// The part of PetPort that tells what the player can do with heroes next. Screens use it for lists and buttons, and the red dots for their
// conditions.

using M::Language;

namespace {

/// Returns the first number in a text, or 0 if it is empty.
int32_t NumberOf(std::string_view text)
{
    const std::vector<int32_t> numbers = values::Numbers(text);
    return numbers.empty() ? 0 : numbers[0];
}

}

// ---- The list of cards ----

namespace {

/// Creates a hero's card, with the numbers by which lists of heroes are sorted: summoned heroes first, then those who can be summoned, then
/// all others.
Ptr<HeroPetCardSort> CardOf(const Ptr<Base_pet>& row, const Ptr<User_pet>& hero, bool isPlaced)
{
    const auto card = New<HeroPetCardSort>();
    card->basePet = row;
    card->userPet = hero;
    card->sortBaseId = row->id;
    if (hero && hero->lv > 0) {
        card->sortFormation = isPlaced;
        card->sortId = 1;
        card->sortCall = 2; // summoned
        card->sortStar = hero->grow;
        card->sortQuality = row->quality;
        card->sortLV = hero->lv;
        return card;
    }
    card->sortCall = hero && hero->card >= row->need; // 1 if the player has enough cards to summon the hero, otherwise 0
    card->sortId = card->sortCall ? 2 : row->sortId + 4;
    card->sortQuality = 6 - row->quality;
    card->sortLV = -1000;
    return card;
}

}

PetPort::Cards PetPort::GetPetSortList(int32_t career, int32_t heroType, bool lvUp, const std::vector<std::string>& formation)
{
    Cards summoned, others;
    for (const auto& row : ListBase.All()) {
        if (row->lead != 0 || (career != 0 && row->career != career) || (heroType != 0 && row->heroType != heroType))
            continue;
        const auto card = CardOf(row, GetUserPetPID(row->id), std::ranges::count(formation, std::to_string(row->id)) > 0);
        (card->sortCall == 2 ? summoned : others).push_back(card);
    }
    std::ranges::stable_sort(summoned, {}, [lvUp](const auto& card) {
        return std::tuple(-card->sortFormation, lvUp ? card->sortLV : -card->sortLV, -card->basePet->quality, -card->sortStar);
    });
    std::ranges::stable_sort(others, {}, [](const auto& card) { return std::tuple(-card->sortCall, card->basePet->quality); });
    summoned.insert(summoned.end(), others.begin(), others.end());
    return summoned;
}

PetPort::Cards PetPort::GetPetSort(int32_t career, int32_t heroType, bool lvUp, FormationType type)
{
    return GetPetSortList(
        career, heroType, lvUp, type == FormationType::Null ? std::vector<std::string>() : values::Split(GetFormationValue(type)));
}

// ---- Summoning ----

bool PetPort::IsPetCanCallUp(const User_pet& up) { return up.lv == 0 && !up.IsRole() && up.card >= up.BasePet()->need; }

bool PetPort::IsUserPetCanCallUp(int32_t pid, const Heroes* listPets) const
{
    const auto hero = listPets ? First(*listPets, [&](const User_pet& each) { return each.pid == pid; }) : GetUserPetPID(pid);
    return hero && IsPetCanCallUp(*hero);
}

bool PetPort::IsHasCanCallHero() const { return AnyOf(queue, IsPetCanCallUp); }

bool PetPort::CallPetToAPI(int32_t pid, Answer CB)
{
    if (!IsUserPetCanCallUp(pid))
        return false;
    SocketController::api("Composite.SynthesisPet", { { "pid", pid } }, std::move(CB));
    return true;
}

void PetPort::BuyPet(const Ptr<Base_pet>& pet, std::function<void()> cb)
{
    if (!pet || pet->price.empty())
        return;
    const Award price = ReadAwards(pet->price, "base_pet.price").at(0);
    const bool isGold = price.code == BaseIDSet::CHAR_GOLD, isSpar = price.code == BaseIDSet::CHAR_SPAR;
    above::notices->Ask(isGold ? Language::DebugGet(19016) // "Buy this hero for gold?"
            : isSpar           ? Language::DebugGet(19017) // "Buy this hero for pearls?"
                               : "",
        [=] {
            const int64_t has = DataPort::user->Has(price.code);
            if ((isGold || isSpar) && has < price.count)
                return above::notices->Say(Language::DebugGet(isGold ? 62 : 345)); // "Not enough gold.", "Not enough pearls."
            SocketController::api("Pet.buyPet", { { "pid", pet->id } }, [cb](const json::object& reply) {
                above::notices->ShowAwardsIn(reply);
                if (cb)
                    cb();
            });
        });
}

// ---- Levels and skills ----

bool PetPort::IsPetCanUpgrade(const User_pet& pet) { return !pet.IsRole() && pet.lv >= 1 && pet.lv < DataPort::user->Lv(); }

bool PetPort::IsPetCanUpgradeSkills(const User_pet& up, int64_t gold)
{
    if (!up.IsRole()) {
        return AnyOf(up.Skills(), [&](const User_skill& skill) {
            const auto row = skill.BSkill();
            const auto rule = row
                // type 1: the rules for other heroes; type 0 is for main roles
                ? ListBaseSkillOpen.First([&](const Base_skill_open& each) { return each.sort == row->sort && each.type == 1; })
                : nullptr;
            return rule && skill.lv > 0 && skill.lv < GameConfig::SKILL_HERO_LV_MAX && up.grow >= rule->lv
                && (gold == -1 || gold >= row->GoldGet(skill.lv));
        });
    }
    return GetMainRolePosition(up.pid) >= 1 && AnyOf(up.Skills(), [&](const User_skill& skill) {
        return skill.lv > 0 && skill.lv < GameConfig::SKILL_LV_MAX && CanLearn(up, skill, skill.lv + 1);
    });
}

bool PetPort::IsPetCanStudySkill(const User_pet& pet)
{
    return pet.IsRole() && GetMainRolePosition(pet.pid) >= 1
        && AnyOf(pet.Skills(), [&](const User_skill& skill) { return skill.lv == 0 && CanLearn(pet, skill, /*lv=*/1); });
}

/// Returns whether a main role has the level that a skill of level `lv` needs.
bool PetPort::CanLearn(const User_pet& role, const User_skill& skill, int32_t lv)
{
    const auto row = skill.BSkill();
    const auto level
        = row ? ListBaseSkillLv.First([&](const Base_skill_lv& each) { return each.sort == row->sort && each.lv == lv; }) : nullptr;
    return level && role.lv >= level->pet_lv;
}

bool PetPort::IsRoleMainSkillFull()
{
    const auto& user = DataPort::user->data;
    const auto row = DataPort::vip->SelectFirstBase(user->vip);
    return row && user->skillCount >= row->skillMaxTime;
}

bool PetPort::IsPetInit(const User_pet& pet)
{
    const std::vector<int32_t> levels = values::Numbers(pet.skill);
    // a new hero has learnt only the first skill, at level 1
    return pet.exp == 0 && pet.lv == 1 && pet.grow == 0 && (levels.empty() || levels[0] <= 1)
        && std::ranges::all_of(levels | std::views::drop(1), [](int32_t lv) { return lv <= 0; });
}

// ---- Growth steps ----

PetPort::RiseCost PetPort::CostOfRise(const User_pet& hero)
{
    const auto row = hero.BGrow();
    const size_t quality = hero.BasePet()->quality;
    const auto next = DataPort::pet->ListBaseGrow.First([&](const Base_grow& each) { return each.grow == hero.grow + 1; });
    RiseCost cost;
    if (!row || quality < 1 || quality > row->Material().size())
        return cost;
    cost.isLast = !next;
    cost.lv = row->pet_lv;
    cost.exp = NumberOf(values::Entry(row->addExp, quality - 1, '|'));
    for (const Award& each : ReadAwards(row->Material()[quality - 1], "base_grow.material")) {
        if (each.code == BaseIDSet::CHAR_GOLD)
            cost.gold += each.count;
        else if (each.code == "pf")
            cost.cards += each.count;
        else if (each.code == "i" && each.id == BaseIDSet::ITEM_HERO_STONE)
            cost.stones += each.count;
    }
    return cost;
}

bool PetPort::IsPetCanRiseUp2(const User_pet& up)
{
    const RiseCost cost = CostOfRise(up);
    return !cost.isLast && up.lv >= cost.lv && DataPort::user->data->gold >= cost.gold && up.card >= cost.cards
        && DataPort::item->CountInBag(BaseIDSet::ITEM_HERO_STONE) >= cost.stones;
}

std::string PetPort::GetStarInfo(std::string_view grow)
{
    const int32_t step = NumberOf(grow);
    const auto row = ListBaseGrow.First([&](const Base_grow& each) { return each.grow == step; });
    return row ? row->rank : "";
}

// ---- Experience ----

bool PetPort::IsHeroCanAddExp(const User_pet& up, const std::vector<Ptr<User_item>>* expBottles)
{
    constexpr int32_t behind = 5; // a hero gets a red dot when it is this many levels below the main role
    const auto role = DataPort::user->Role();
    if (up.position <= 0 || !role || role->lv < up.lv + behind || up.lv >= GameConfig::PET_LV_MAX)
        return false;
    const auto next = ListBaseExp.First([&](const Base_exp& row) { return row.lv == up.lv + 1; });
    if (!next)
        return false;
    const int32_t career = up.BasePet()->career;
    if (const auto cost = next->Cost().find(career); cost != next->Cost().end() && cost->second != "0")
        return IsHeroExpCostEnough(career, *next) == Short::Nothing;
    return expBottles ? !expBottles->empty() : !DataPort::item->GetAllExpBottle().empty();
}

PetPort::Short PetPort::IsHeroExpCostEnough(int32_t career, const Base_exp& be)
{
    const auto cost = be.Cost().find(career);
    for (const std::string& entry : cost == be.Cost().end() ? std::vector<std::string>() : values::Split(cost->second)) {
        const int64_t count = NumberOf(values::Entry(entry, 1, ':'));
        const bool isGold = values::Entry(entry, 0, ':').find("gold") != std::string_view::npos;
        if (isGold ? DataPort::user->data->gold < count : DataPort::item->GetUserHasNum(entry) < count)
            return isGold ? Short::Gold : Short::Item;
    }
    return Short::Nothing;
}

// ---- Runes ----

namespace {

/// Returns the id of the rune that fits into a slot, or 0 if the slot isn't empty.
int32_t WantedRune(const User_pet& hero, size_t slot)
{
    if (slot >= hero.rune.size() || hero.rune[slot] != "0")
        return 0;
    const auto grade = DataPort::rune->SelectFirstBaseRuneUpgrade(hero.upgrade + 1, hero.BasePet()->heroType);
    return grade && slot < grade->runeIdList().size() ? grade->runeIdList()[slot] : 0;
}

/// Returns whether the player has as many of these runes as the slot needs.
bool HasRunesFor(const User_pet& hero, size_t slot, int32_t rune)
{
    const auto held = DataPort::rune->getUserRune(rune);
    return held && held->num >= DataPort::rune->GetNeedRuneNum(static_cast<int32_t>(slot), hero);
}

}

bool PetPort::IsSlotCanEquipRun(const User_pet& up, int32_t index)
{
    const int32_t rune = up.lv >= 1 && index >= 0 ? WantedRune(up, index) : 0;
    const auto row = rune != 0 ? DataPort::rune->SelectFirstBase(rune) : nullptr;
    return row && up.lv >= row->lv && HasRunesFor(up, index, rune);
}

bool PetPort::IsCanEquipRune(const User_pet& up)
{
    for (int32_t slot = 0; slot < std::ssize(up.rune); ++slot) {
        if (IsSlotCanEquipRun(up, slot))
            return true;
    }
    return false;
}

PetPort::RuneSlot PetPort::RuneSlotOf(const User_pet& up, int32_t index)
{
    const int32_t rune = up.lv >= 1 && index >= 0 ? WantedRune(up, index) : 0;
    if (rune == 0)
        return RuneSlot::Nothing;
    return HasRunesFor(up, index, rune)                                ? RuneSlot::CanWear
        : DataPort::getWay->GetDataOpenCopy(fmt::format("f_{}", rune)) ? RuneSlot::CanGet
                                                                       : RuneSlot::Nothing;
}

bool PetPort::ChectEquipRuneed() const
{
    return AnyOf(queue, [](const User_pet& hero) {
        return hero.upgrade > 0 || std::ranges::any_of(hero.rune, [](const std::string& rune) { return rune != "0"; });
    });
}

bool PetPort::HasGetWayRune() const
{
    return AnyOf(queue, [](const User_pet& hero) {
        for (size_t slot = 0; hero.position > 0 && slot < hero.rune.size(); ++slot) {
            const int32_t rune = WantedRune(hero, slot);
            if (rune != 0 && !HasRunesFor(hero, slot, rune) && DataPort::getWay->GetDataOpenCopy(fmt::format("f_{}", rune)))
                return true;
        }
        return false;
    });
}
