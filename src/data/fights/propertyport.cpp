/*
 * Keeps adjusters by role and battle mode and uses them to work out the attributes a hero fights
 * with. SetData looks one up, or takes a default one, and Work stores the result in the fighter's
 * hero.
 */
#include "data/fights/propertyport.h"

#include "data/base/dataport.h"
#include "data/fights/fightrolevo.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/heroes/records.h"

static const bool registered = DataPort::fightProperty.Register();

void FightBasePropertyData::Work(const FightRoleVo& fighter) const
{
    if (!IsFor())
        return;
    User_pet& hero = *fighter.userPet;
    Property record = prop ? *prop : hero.Property();
    if (const json::value* levels = data.if_contains("plv")) {
        User_sciencePerson science;
        science.SetData(std::string_view(levels->as_string()));
        const auto bonus = [&](Port_SciencePerson::Part part) {
            return DataPort::sciencePerson->GetFightProperty(science.ListUserPerson, int32_t(Mode()), part);
        };
        // The addition comes before the share, so the share scales it too: 100 with an addition of
        // 20 and a share of 1.1 gives 132, not 130.
        record = (record + bonus(Port_SciencePerson::Addition)) * bonus(Port_SciencePerson::Share);
    }
    hero.FightProperty(New<const Property>(record));
}

Ptr<FightBasePropertyData> FightProperty::Get(const std::string& role, FightStartTypeEnum type) const
{
    const auto modes = dictFightData.find(role);
    if (modes == dictFightData.end())
        return nullptr;
    const auto found = modes->second.find(type);
    return found == modes->second.end() ? nullptr : found->second;
}

void FightProperty::Clear(const std::string& role, FightStartTypeEnum type)
{
    const auto modes = dictFightData.find(role);
    // The role's own map goes only when this call removed its last mode.
    if (modes != dictFightData.end() && modes->second.erase(type) && modes->second.empty())
        dictFightData.erase(modes);
}

void FightProperty::SetData(const FightRoleVo& fighter, const std::string& role, FightStartTypeEnum type) const
{
    // Cleared first because Work returns early when IsFor is false, and the result of an earlier
    // fight would otherwise remain.
    if (fighter.userPet)
        fighter.userPet->FightProperty(nullptr);
    const Ptr<FightBasePropertyData> adjuster = Get(role, type);
    (adjuster ? *adjuster : FightBasePropertyData()).Work(fighter);
}
