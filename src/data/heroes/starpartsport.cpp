#include "data/heroes/starpartsport.h"

#include "core/theworld.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "net/playernews.h"

static const bool registered = DataPort::petStar.Register() && Loads("user_pet_star_item", DataPort::petStar, &PetStarPort::Load);

HeroStarPropertyCellVO::HeroStarPropertyCellVO(int32_t num, Ptr<User_pet_star_item> part)
    : num(num)
    , data(std::move(part))
    , dataBase(data->BaseData())
{
}

void PetStarPort::Load(const json::value& value)
{
    std::vector<RecordList<User_pet_star_item>::Loaded> loaded;
    ForEachRow(value, [&](const json::object& row) { loaded.push_back(queue.Load(row)); });
    for (const auto& [part, isNew] : loaded)
        if (isNew)
            OnStarGetNew(part);
    if (!loaded.empty())
        onValueChanged(); // called once for the whole reply, so that an exchange of two parts is one change
}

void PetStarPort::RemoveUser(const std::vector<std::string>& ids)
{
    for (const std::string& id : ids) {
        if (const auto part = GetUserByID(values::ParseInt(id))) {
            OnRemovePetStar(part);
            queue.Remove(part->id);
        }
    }
    onValueChanged();
    TheWorld().Get<PlayerNews>().changed();
}

void PetStarPort::Destroy()
{
    onValueChanged.RemoveAll();
    OnStarGetNew.RemoveAll();
    OnRemovePetStar.RemoveAll();
}

// ---- Searching parts ----

std::vector<Ptr<Base_pet_star_item>> PetStarPort::GetBaseStarItem(int32_t pid) const
{
    return Where(ListBase.All(), [&](const Base_pet_star_item& row) { return row.pid == pid; });
}

PetStarPort::Parts PetStarPort::GetUserAllNoEquip() const
{
    return Where(queue, [](const User_pet_star_item& part) { return part.pos == 0; });
}

PetStarPort::Parts PetStarPort::GetUserByPosBase(int32_t pos, bool includeEquiped) const
{
    return Where(queue, [&](const User_pet_star_item& part) {
        const auto row = part.BaseData();
        return row && row->pos == pos && (includeEquiped || part.pos == 0);
    });
}

Ptr<User_pet_star_item> PetStarPort::GetUserByPosEquip(int32_t pos) const
{
    return First(queue, [&](const User_pet_star_item& part) { return part.pos == pos; });
}

PetStarPort::Parts PetStarPort::GetEquip(const Parts& list)
{
    return Where(list, [](const User_pet_star_item& part) { return part.pos != 0 && part.BaseData(); });
}

PetStarPort::Sets PetStarPort::GetEquipProperty(const Parts& list)
{
    Sets sets;
    for (const auto& part : GetEquip(list)) {
        const int32_t pid = part->BaseData()->pid;
        if (const auto known = First(sets, [&](const HeroStarPropertyCellVO& set) { return set.dataBase->pid == pid; }))
            ++known->num;
        else
            sets.push_back(New<HeroStarPropertyCellVO>(/*num=*/1, part));
    }
    return sets;
}

int32_t PetStarPort::GetEquipNum(const Parts& list, const Base_pet_star_item& row)
{
    const auto set = First(GetEquipProperty(list), [&](const HeroStarPropertyCellVO& each) { return each.dataBase->pid == row.pid; });
    return set ? set->num : 0;
}

namespace {

/// Returns the bonuses that the parts of a set give, the one for the most parts first.
std::vector<std::string> BonusesOf(const HeroStarPropertyCellVO& set)
{
    const Ptr<Base_pet> hero = set.dataBase->basePet();
    std::vector<std::string> bonuses;
    if (hero && set.num > 5)
        bonuses.push_back(hero->sixsuit);
    if (hero && set.num > 3)
        bonuses.push_back(hero->foursuit);
    if (hero && set.num > 1)
        bonuses.push_back(hero->twosuit);
    return bonuses;
}

}

Property PetStarPort::GetPropertyAll(const Parts& list, StarProperty kind)
{
    Property total;
    for (const auto& part : GetEquip(list)) {
        const Ptr<Base_pet_star_item> row = part->BaseData();
        // `property` has an entry for each level from 0 on, separated by "|". The server may send a higher level than the last one.
        const auto last = int32_t(std::ranges::count(row->property, '|'));
        total += subJs(row->PropertyBuyLv(std::min(part->refine_lv, last)), kind);
    }
    for (const auto& set : GetEquipProperty(list)) {
        for (const std::string& bonus : BonusesOf(*set))
            total += subJs(bonus, kind);
    }
    total.isUpRate = kind == StarProperty::Per;
    return total;
}

std::vector<std::string> PetStarPort::GetSkillID(const Parts& list)
{
    std::vector<std::string> skills;
    const auto add = [&](std::string_view text) { std::ranges::copy(subJsToSkill(text), std::back_inserter(skills)); };
    for (const auto& part : GetEquip(list))
        add(part->BaseData()->PropertyBase());
    for (const auto& set : GetEquipProperty(list))
        std::ranges::for_each(BonusesOf(*set), add);
    return skills;
}

Ptr<User_pet> PetStarPort::getPetFight() const
{
    for (const auto& set : GetEquipProperty(GetUserAll())) {
        const Ptr<Base_pet> hero = set->dataBase->basePet();
        const auto called = hero && hero->callpet != -1 && set->num >= hero->callpet ? DataPort::pet->GetUserPetPID(hero->id) : nullptr;
        if (called && called->lv > 0) // at level 0 the player only has cards of the hero
            return called;
    }
    return nullptr;
}

// ---- The format of the tables: "add#{...}|per#{...}|skill#id" ----

namespace {

/// Calls `use` with the text after "#" in each entry of a kind, which is "add", "per" or "skill".
template <class Use>
void ForEachOf(std::string_view text, std::string_view kind, Use use)
{
    for (const std::string& item : values::Split(text, '|')) {
        const std::string_view payload = values::Entry(item, 1, '#');
        if (values::Entry(item, 0, '#') == kind && !payload.empty())
            use(payload);
    }
}

}

Property PetStarPort::subJs(std::string_view text, StarProperty kind)
{
    const bool isShare = kind == StarProperty::Per;
    Property sum;
    ForEachOf(text, isShare ? "per" : "add", [&](std::string_view json) { sum.InitValueFromJson(json, "", isShare); });
    return sum;
}

std::vector<std::string> PetStarPort::subJsToSkill(std::string_view text)
{
    std::vector<std::string> skills;
    ForEachOf(text, "skill", [&](std::string_view id) { skills.emplace_back(id); });
    return skills;
}

std::string PetStarPort::subJs1(std::string_view text)
{
    return values::Join(subJs(text, StarProperty::Per).ToStringArray(" +", /*isPercent=*/true), "  ");
}
