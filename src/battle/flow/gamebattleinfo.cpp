/*
 * Gathers fighters' values during a battle and turns them into a JSON report. Values are copied
 * into plain records, so later changes to a fighter don't touch them. Line-ups are appended to one
 * list in the order of the calls, while the strongest blow has a single pair of records that a
 * stronger one overwrites. Writing the report changes nothing, so it can be repeated.
 */
#include "battle/flow/gamebattleinfo.h"

#include "battle/fighter/character.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"

namespace M::Battle {

namespace {

/// Returns a fighter's record for the report. With `isBase`, it contains the original attributes instead of the present ones.
GameBattleInfo::RoleInfo Snapshot(float time, const Character& fighter, bool isBase)
{
    GameBattleInfo::RoleInfo info { .time = time, .name = fighter.StageObjectName() };
    const Ptr<FightRoleVo> data = fighter.fightRoleVo();
    if (data) {
        // With a hero, beid stays 0 and the ids come from its record; without one, petID keeps its
        // -1 and beid takes the fighter's eid.
        const Ptr<User_pet>& hero = data->userPet;
        info.lv = data->lv;
        info.beid = hero ? 0 : data->eid;
        // nameInfo only fills an empty stage name, and a hero's name from the tables then replaces
        // either.
        if (info.name.empty())
            info.name = data->nameInfo;
        if (hero) {
            info.petID = hero->id;
            info.bpid = hero->pid;
            info.uid = hero->uid;
            info.name = hero->BasePet() ? hero->BasePet()->name : info.name;
        }
    }
    const Ptr<CharacterInfo>& now = fighter.characterInfo;
    // Without attributes a base record falls back to the live values; with neither, the numbers
    // stay 0. The casts cut off fractions, so 99.9 becomes 99.
    if (isBase && data && data->property) {
        const Property& own = *data->property;
        info.hp = int32_t(data->hp);
        info.pDef = int32_t(own.pDef);
        info.mDef = int32_t(own.mDef);
        info.pAtk = int32_t(own.pAtk);
        info.mAtk = int32_t(own.mAtk);
        info.energy = int32_t(own.energy);
    } else if (now) {
        info.hp = int32_t(fighter.CurrentLifePoints());
        info.pDef = int32_t(now->currentDefensivePhy());
        info.mDef = int32_t(now->currentDefensiveMag());
        info.pAtk = int32_t(now->currentAttackPhy());
        info.mAtk = int32_t(now->currentAttackMag());
        info.energy = int32_t(fighter.CurrentGaugePoints());
    }
    return info;
}

json::object ToObject(const GameBattleInfo::RoleInfo& info)
{
    return { { "time", info.time }, { "petID", info.petID }, { "name", info.name }, { "lv", info.lv }, { "hp", info.hp },
        { "pDef", info.pDef }, { "mDef", info.mDef }, { "pAtk", info.pAtk }, { "mAtk", info.mAtk }, { "energy", info.energy },
        { "bpid", info.bpid }, { "beid", info.beid }, { "uid", info.uid } };
}

}

void GameBattleInfo::AddRoleBaseInfo(float time, const Fighters& fighters)
{
    for (const Ref<Character>& fighter : fighters) {
        if (fighter)
            roles.push_back(Snapshot(time, *fighter, /*isBase=*/true));
    }
}

void GameBattleInfo::AddRoleInfo(float time, const Fighters& fighters)
{
    for (const Ref<Character>& fighter : fighters) {
        if (fighter)
            roles.push_back(Snapshot(time, *fighter, /*isBase=*/false));
    }
}

void GameBattleInfo::AddRoleInfo(float time, const Ref<Character>& fighter, std::string_view tag)
{
    if (tag == ConstUtility::TagEnemy || tag == ConstUtility::TagBoss)
        AddRoleInfo(time, { fighter });
}

void GameBattleInfo::CheckHurt(float time, const Ref<Character>& hit, const Ref<Character>& struck, int32_t damage)
{
    // A tie keeps the earlier blow: after 120, another 120 is ignored, but 121 replaces it. As
    // maxHurt starts at -9999, even a first blow of 0 is stored.
    if (damage <= maxHurt)
        return;
    maxHurt = damage;
    if (hit)
        attack = Snapshot(time, *hit, /*isBase=*/false);
    if (struck)
        hurt = Snapshot(time, *struck, /*isBase=*/false);
    attack.time = hurt.time = time;
}

std::string GameBattleInfo::ToJson(float time) const
{
    json::array all;
    for (const RoleInfo& role : roles)
        all.push_back(ToObject(role));
    // The game time goes out as text, unlike the numeric times of the records. If no blow was
    // stored, both of its records hold their defaults.
    return json::serialize(json::object { { "dataName", dataName }, { "uid", uid }, { "name", name },
        { "gameTime", fmt::format("{}", time) }, { "roles", all }, { "attack", ToObject(attack) }, { "hurt", ToObject(hurt) },
        { "maxHurt", maxHurt }, { "checkEnemy", false } });
}

}
