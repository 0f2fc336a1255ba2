/*
 * Fills and adjusts a fighter's data. SetPro or SetProBase has to supply `property` first, because
 * SetSuppress and SetTowerProperty do nothing without it. Later changes work on `property` in
 * place, while `propertyOrg` keeps the values that SetPro received.
 */
#include "data/fights/fightrolevo.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/constantsport.h"

void FightRoleVo::SetPro(const Property* attributes)
{
    if (!attributes)
        return;
    // Two separate copies, as SetSuppress multiplies the fields of `property` and mustn't alter
    // `propertyOrg`.
    property = New<Property>(attributes->Copy());
    propertyOrg = New<Property>(attributes->Copy());
    hp = maxHp = attributes->hp;
    hpNum = attributes->hpNum;
    energy = maxEnergy = attributes->energy;
}

void FightRoleVo::SetProBase(const Property* attributes)
{
    if (!attributes)
        return;
    if (!property)
        property = New<Property>();
    property->SetBase(attributes);
    maxHp = property->hp;
    maxEnergy = property->energy;
}

void FightRoleVo::SetSuppress(int32_t myFight, int32_t enemyFight, bool outFight)
{
    const float scale = DataPort::gameConfig->GetFloatValue("propertyCoefficient5", 0);
    const float width = DataPort::gameConfig->GetFloatValue("propertyCoefficient5", 1);
    if (!property || myFight < 1 || enemyFight < 1 || width <= 0)
        return;
    // At equal power the factor is scale / 2. With scale 2, width 1 and a power of 50 against 100,
    // distance is 0.5 and the factor 2 / (3.16 + 1), about 0.48. A second call would multiply the
    // attributes again.
    const float distance = (float(enemyFight) - float(myFight)) / float(enemyFight) / width;
    const float factor = scale / (std::pow(10.f, distance) + 1);
    if (factor > 1 && !outFight)
        return;
    for (float Property::* attribute : { &Property::pAtk, &Property::mAtk, &Property::pDef, &Property::mDef, &Property::pArP,
             &Property::mArP, &Property::crit, &Property::tenacity })
        (*property).*attribute *= factor;
}

void FightRoleVo::SetTowerProperty()
{
    // `blood` is a percentage: 40 with 500 life gives 200. At 0 or above 100, `hp` stays as it is.
    if (userPet && property && userPet->blood > 0 && userPet->blood <= 100)
        hp = property->hp * float(userPet->blood) / 100;
}

void FightRoleVo::SetLifeTime(float seconds)
{
    startLifeTime = TheWorld().clock.Now();
    lifeTime = seconds;
}

std::string FightRoleVo::GetSkillBySlot(int32_t slot) const
{
    for (const auto& [id, skill] : skills) {
        if (skill->slot == slot)
            return id;
    }
    return {};
}

Ptr<FightRoleVo> FightRoleVo::Clone(bool total) const
{
    const auto copy = New<FightRoleVo>(*this);
    copy->changeRole = false;
    copy->exp = copy->expMax = 0;
    copy->energy = copy->maxEnergy = 1;
    copy->propertyOrg = nullptr;
    copy->passiveBuffs.clear();
    copy->equipName.clear();
    if (total) {
        // The copied pointers still lead to the original's objects. Only the attributes are
        // duplicated, so that scaling one fighter leaves the other alone.
        copy->property = property ? New<Property>(property->Copy()) : nullptr;
        copy->SetLifeTime(lifeTime);
    } else {
        copy->property = nullptr;
        copy->userPet = nullptr;
        copy->skills = {};
        copy->skillWeapon = nullptr;
        copy->aiData = nullptr;
        copy->equipId.clear();
        copy->IgnoreGauge = false;
        copy->startLifeTime = copy->lifeTime = -1;
    }
    return copy;
}
