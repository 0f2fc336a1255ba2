#include "battle/actors/waves/formation.h"
#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/rows.h"
#include "data/fights/rows.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/ultimates.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"

/// The part of GameInfo that collects the data of fighters before they are created in the scene.
namespace M::Battle {

namespace {

constexpr int32_t weaponSlot = 10; // slot of the weapon's skill, also used by ultimate skills
constexpr auto words = "battle/ui/word"; // asset pack with the labels of buttons

/// Adds a skill to the fighter's data, and returns its entry there.
Ptr<SkillData> AddSkill(FightRoleVo& role, const Ptr<User_skill>& skill)
{
    const auto data = New<SkillData>(skill);
    role.skills[std::to_string(data->id)] = data;
    return data;
}

/// Returns a skill of level 1 that doesn't belong to a player's hero.
Ptr<User_skill> Plain(const Ptr<Base_skill>& skill) { return New<User_skill>(1, 0, skill->id, 0); }

/// Adds the skill's buffs to the fighter's passive ones. With `onlyWithoutTrigger`, those that need a trigger are left out.
void AddPassive(FightRoleVo& role, const User_skill& skill, bool onlyWithoutTrigger)
{
    for (const Ptr<User_skill_buff>& buff : skill.UserSkillBuffs()) {
        if (!onlyWithoutTrigger || buff->Trigger() == 0)
            role.passiveBuffs.push_back(buff);
    }
}

/// The ultimate skill of a player's own role: that of the master whom the player has chosen, with the level of the role's own skill;
/// otherwise the role's own skill, if it is equipped. Null if there is none.
Ptr<User_skill> UltimateOf(const User_pet& role)
{
    Ptr<User_skill> own;
    for (const Ptr<User_skill>& skill : role.SkillsAoyi())
        if (skill->Type() == SkillType::Ultimate && skill->lv > 0)
            own = skill;
    if (const auto chosen = ChosenUltimate(role, role.curCareer()))
        return New<User_skill>(own ? own->lv : 1, 0, chosen->id, 0);
    return own && !own->useless ? own : nullptr;
}

/// Returns a hero's attributes, including the player's research for this mode of battle. Research doesn't count in rooms, as the other
/// machines have no data about it.
Property AttributesOf(const User_pet& hero)
{
    Property own = hero.Property();
    if (!hero.IsPlayer() || !GameInfo::fightSType || M_Utility::isNetGame)
        return own;
    const auto research = [&levels = DataPort::sciencePerson->UserSciencePerson()->ListUserPerson](Port_SciencePerson::Part part) {
        return DataPort::sciencePerson->GetFightProperty(levels, int32_t(GameInfo::fightSType->type()), part);
    };
    own += research(Port_SciencePerson::Addition);
    return own * research(Port_SciencePerson::Share);
}

/// Adds the skill of the weapon. If the weapon has none, its button gets the role's ultimate skill.
void AddWeapon(FightRoleVo& role, const User_pet& hero, const FightPlayerInfo& look)
{
    if (const Ptr<User_skill> own = look.equipSkill ? nullptr : UltimateOf(hero)) {
        const Ptr<SkillData> data = AddSkill(role, own);
        own->pos = data->slot = weaponSlot;
        data->bgPath = words;
        data->bg2Url = "skillAoyi";
        return;
    }
    if (!look.equipSkill) {
        const auto none = New<SkillData>();
        none->slot = weaponSlot;
        none->useless = true;
        none->iconPath = words;
        none->iconUrl = "skillWeaponNone";
        none->tipInfo = Language::DebugGet(22018); // "Your weapon has no skill yet."
        role.skills["99999"] = none; // an id that no skill has
        return;
    }
    const Ptr<SkillData> skill = AddSkill(role, look.equipSkill);
    skill->us->pos = skill->slot = weaponSlot;
    role.skillWeapon = skill;
    role.equipName = look.eid ? look.eid->name : "";
    skill->bgPath = words;
    const bool isPassive = skill->us->State().empty();
    skill->bg2Url = isPassive ? "skillPassive" : "skillActive";
    if (isPassive) {
        skill->iconPath = "icon/skill";
        skill->iconUrl = skill->bs()->urlPic;
    }
}

/// Adds the hero's ultimate skills, also the locked ones, which show a hint instead.
void AddUltimates(FightRoleVo& role, const User_pet& hero)
{
    for (const Ptr<User_skill>& skill : hero.SkillsAoyi()) {
        if (skill->Type() != SkillType::Ultimate || role.skills.Find(std::to_string(skill->skillid)))
            continue;
        const Ptr<SkillData> data = AddSkill(role, skill);
        skill->pos = data->slot = weaponSlot;
        data->bgPath = words;
        data->bg2Url = "skillAoyi";
        if (skill->useless) {
            data->useless = true;
            data->bg3Url = "skillLock";
            data->tipInfo = Language::DebugGet(22019, { 3 }); // "Opens at rune tier {0}."
        }
    }
}

/// Copies the columns that the tables of enemies and heroes have in common.
template <class Row>
void TakeRow(FightRoleVo& role, const Row& row)
{
    role.heroType = row.heroType;
    role.nation = row.nation;
    role.hitRecover = role.hitRecoverMax = row.hitRecover;
    role.WalkForwardSpeed = row.WalkForwardSpeed;
    role.RunForwardSpeed = row.RunForwardSpeed;
    role.RunToDashTime = row.RunToDashTime;
    role.DashForwardSpeed = row.DashForwardSpeed;
    role.RotateSpeed = row.RotateSpeed;
    role.name = row.urlSwf;
    role.urlPic = row.urlPic;
    role.nameInfo = row.name;
}

/// Returns the row with this behaviour tree, or null.
Ptr<Base_ai> TreeOf(int32_t id) { return id > 0 ? Rows<Base_ai>().Find(id) : nullptr; }

/// Fills in the data of an enemy from its row, with all skills at level 1.
void TakeEnemy(FightRoleVo& role, const Base_enemy& row)
{
    TakeRow(role, row);
    role.enemyType = row.enemyType;
    role.career = row.carrer;
    role.hitRecoverTime = row.hitRecoverTime;
    role.aiData = TreeOf(row.ai);
    for (const Ptr<Base_skill>& skill : row.listAtks())
        AddSkill(role, Plain(skill));
    for (const Ptr<Base_skill>& skill : row.skills()) {
        if (skill->type == SkillType::Awake) // awakened skills are passive
            AddPassive(role, *Plain(skill), /*onlyWithoutTrigger=*/false);
        else
            AddSkill(role, Plain(skill));
    }
}

/// Fills in the data of a hero who doesn't belong to a player.
void TakeHero(FightRoleVo& role, const Base_pet& row)
{
    TakeRow(role, row);
    role.career = row.career;
    role.hitRecoverTime = 0;
    role.aiData = TreeOf(row.ai);
    for (const Ptr<Base_skill>& skill : row.GetListSkills(row.career))
        AddSkill(role, Plain(skill));
    for (const Ptr<Base_skill>& skill : row.GetListAoyi(row.career))
        role.skillWeapon = AddSkill(role, Plain(skill));
}

/// Returns the factors for the attributes of a spawner's enemies. In "1_1_1_1_2|3,0.5_0.5_0.5_0.5_0.5", the first list is for spawner 3,
/// the second for all spawners. The last list that matches is used.
std::vector<std::string> RatiosFor(int32_t spawnIndex)
{
    std::vector<std::string> ratios;
    for (const std::string& entry : values::Split(GameInfo::Started().battleDataSetting)) {
        const std::vector<std::string> parts = values::SplitAll(entry, '|');
        if (!parts[0].empty() && (parts.size() == 1 || (parts.size() == 2 && parts[1] == std::to_string(spawnIndex))))
            ratios = values::SplitAll(parts[0], '_');
    }
    return ratios;
}

}

Ptr<FightRoleVo> GameInfo::GetRoleFightData(const Ptr<User_pet>& pet, const std::string& roleType, bool firstMainRole)
{
    const Ptr<Base_pet> row = pet->BasePet();
    const auto role = New<FightRoleVo>();
    TakeRow(*role, *row);
    role->type = roleType;
    role->eid = row->id;
    role->career = row->career;
    role->mainRole = pet->IsRole();
    role->controlRole = firstMainRole;
    if (role->mainRole && !pet->UserName().empty())
        role->nameInfo = pet->UserName();
    role->assetBundle = "battle/roles";
    role->userPet = pet;
    role->lv = pet->lv;
    role->exp = pet->LvExp();
    role->expMax = pet->LvExpMax();
    const Property attributes = roleType == "Role" ? AttributesOf(*pet) : pet->Property();
    role->SetPro(&attributes);
    const FightPlayerInfo& look = pet->FightPlayerInfo();
    if (role->mainRole) {
        role->career = look.career > 0 ? look.career : role->career;
        role->urlPic = look.dressHead.empty() ? role->urlPic : look.dressHead;
    }
    if (roleType == "Role")
        role->SetSuppress(myFight(), enemyFight(), Started().outFight);

    for (const Ptr<User_skill>& skill : pet->Skills()) {
        if (skill->Type() == SkillType::Ultimate)
            continue;
        const Ptr<SkillData> data = AddSkill(*role, skill);
        data->slot = skill->pos;
        if (skill->useless) {
            data->useless = true;
            data->tipInfo = skill->GetBaseOpenTip();
            data->tipBtnInfo = skill->GetBaseOpenSkillIconInfo();
        }
    }
    if (role->mainRole)
        AddWeapon(*role, *pet, look);
    else
        AddUltimates(*role, *pet);
    for (const Ptr<User_skill>& skill : pet->DressSkills())
        AddPassive(*role, *skill, /*onlyWithoutTrigger=*/true);
    return role;
}

Ptr<FightRoleVo> GameInfo::GetEnemyFightData(
    int32_t id, int32_t lv, int32_t spawnIndex, const std::string& roleType, const Property* externalPro)
{
    const auto role = New<FightRoleVo>();
    std::optional<Property> attributes;
    if (roleType == "enemy") {
        const Ptr<Base_enemy> row = Rows<Base_enemy>().Find(id);
        if (!row)
            return nullptr;
        TakeEnemy(*role, *row);
        attributes.emplace(*row, lv, RatiosFor(spawnIndex));
    } else {
        const Ptr<Base_pet> row = Rows<Base_pet>().Find(id);
        if (!row)
            return nullptr;
        TakeHero(*role, *row);
        attributes.emplace(*row, lv, RatiosFor(spawnIndex));
    }
    role->type = roleType;
    role->eid = id;
    role->lv = lv;
    role->IgnoreGauge = true;
    if (externalPro)
        attributes = *externalPro;
    // A guild's boss keeps its lost life between fights. Its attributes don't contain this life, because fighters whom it summons and
    // effects of buffs are measured by them. Those fighters have `externalPro` and start with full life.
    const Ptr<FightStartBossGuild> guildBoss = fightSType ? fightSType->fightStartBossGuild() : nullptr;
    const int32_t left = guildBoss ? guildBoss->bossLife() : 0;
    role->SetPro(&*attributes);
    role->hasGuildLife = roleType == "enemy" && !externalPro && left > 0 && left <= guildBoss->bossLifeMax;
    if (role->hasGuildLife) {
        role->hp = float(left);
        role->maxHp = float(guildBoss->bossLifeMax);
    }
    return role;
}

Ptr<FightRoleVo> GameInfo::GetEnemyFightData(const Tidewell::FormationData& entry, const std::string& roleType)
{
    return GetEnemyFightData(entry.mId, isLoadFight() ? Started().battleLv : 1, entry.spawnIndex, roleType);
}

Ptr<FightRoleVo> GameInfo::GetCalledFightData(const FightRoleVo& caller)
{
    const Ptr<User_pet>& own = caller.userPet;
    if (!own || !own->BasePet() || !fightSType || !fightSType->ISPVE())
        return nullptr;
    const Ptr<User_pet> hero = own->IsPlayer() && own->IsRole() ? DataPort::petStar->getPetFight() : nullptr;
    const auto fights = [](int32_t pid) {
        const auto isThat = [pid](const Ptr<FightRoleVo>& role) { return role->eid == pid; };
        return std::ranges::any_of(listRole, isThat) || std::ranges::any_of(listLieutenantRole, isThat);
    };
    if (hero && !fights(hero->pid)) {
        const Ptr<FightRoleVo> called = GetRoleFightData(hero, "Role", /*firstMainRole=*/false);
        called->SetPro(caller.property.get());
        return called;
    }
    const std::vector<int32_t>& named = own->BasePet()->summonIds();
    const auto free = std::ranges::find_if_not(named, fights);
    const Ptr<FightRoleVo> called
        = free == named.end() ? nullptr : GetEnemyFightData(*free, own->lv, /*spawnIndex=*/0, "Role", caller.property.get());
    if (!called)
        return nullptr;
    called->IgnoreGauge = false;
    int32_t slot = 0;
    for (const auto& [id, skill] : called->skills) {
        if (skill == called->skillWeapon)
            skill->slot = skill->us->pos = weaponSlot;
        else if (skill->bs() && skill->bs()->type != SkillType::Attack && skill->bs()->type != SkillType::Extra)
            skill->slot = skill->us->pos = ++slot;
    }
    return called;
}

void GameInfo::AddRole(const FightStartTypeVo::Heroes& heroes, Roles& roles, const std::string& roleType)
{
    bool hasControl = false;
    for (const Ptr<User_pet>& hero : heroes) {
        const bool isFirst = !hasControl && hero && ((hero->IsRole() && roleType == "Role") || hero->forceFirstControlRole);
        hasControl |= isFirst;
        if (const Ptr<FightRoleVo> role = hero && hero->BasePet() ? GetRoleFightData(hero, roleType, isFirst) : nullptr)
            roles.push_back(role);
    }
}

// Changes that a stage makes to the player's hero

/// Replaces the hero's weapon, and all skills by those that belong to it.
static void GiveWeapon(FightRoleVo& hero, int32_t id)
{
    const Ptr<Base_equip> weapon = Rows<Base_equip>().Find(id);
    const Ptr<Base_pet> row = weapon ? Rows<Base_pet>().Find(hero.eid) : nullptr;
    if (!row)
        return;
    hero.career = weapon->career;
    hero.equipId = std::to_string(weapon->urlswf);
    hero.skills = {};
    int32_t next = 0;
    const auto add = [&](const Ptr<Base_skill>& skill) {
        const Ptr<SkillData> data = AddSkill(hero, Plain(skill));
        if (skill->type != SkillType::Attack && skill->type != SkillType::Extra)
            data->slot = data->us->pos = ++next;
    };
    for (const Ptr<Base_skill>& skill : row->GetListSkills(hero.career))
        add(skill);
    for (const Ptr<Base_skill>& skill : row->GetListAoyi(hero.career))
        add(skill);
    if (const Ptr<Base_skill> own = weapon->ListSkillID().empty() ? nullptr : weapon->ListSkillID().front()) {
        hero.skillWeapon = AddSkill(hero, Plain(own));
        hero.skillWeapon->slot = hero.skillWeapon->us->pos = weaponSlot;
    }
}

/// Replaces the hero's figure and skills by those of another hero.
static void ChangeShape(FightRoleVo& hero, int32_t id)
{
    if (hero.userPet)
        hero.userPet->cid = id;
    const Ptr<Base_pet> row = Rows<Base_pet>().Find(id);
    if (!row)
        return;
    hero.changeRole = true;
    hero.mainRole = false;
    hero.name = row->urlSwf;
    hero.urlPic = row->urlPic;
    hero.career = row->career;
    hero.skills = {};
    int32_t next = 0;
    for (const Ptr<Base_skill>& skill : row->GetListSkills(row->career)) {
        const Ptr<SkillData> data = AddSkill(hero, Plain(skill));
        data->slot = data->us->pos = next++;
    }
    for (const Ptr<Base_skill>& skill : row->GetListAoyi(row->career)) {
        const Ptr<SkillData> data = AddSkill(hero, Plain(skill));
        // The next free one of the three skill buttons or, if all are taken, the weapon's button.
        data->slot = data->us->pos = next == 0 ? 1 : next - 1 < 3 ? next : weaponSlot;
    }
}

void GameInfo::SetFrontData(const std::string& data)
{
    const auto last = std::find_if(listRole.rbegin(), listRole.rend(), [](const auto& role) { return role->controlRole; });
    if (data.empty() || last == listRole.rend())
        return;
    std::map<std::string, std::string> changes;
    for (const std::string& entry : values::Split(data)) {
        const std::vector<std::string> parts = values::SplitAll(entry, '_');
        if (parts.size() == 2)
            changes[parts[0]] = parts[1];
    }
    if (changes.contains("once") && Started().isPass > 0)
        return;
    if (const auto weapon = changes.find("e"); weapon != changes.end())
        GiveWeapon(**last, std::atoi(weapon->second.c_str()));
    if (const auto shape = changes.find("change"); shape != changes.end())
        ChangeShape(**last, std::atoi(shape->second.c_str()));
}

}
