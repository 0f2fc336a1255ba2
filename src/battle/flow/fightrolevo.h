#pragma once

#include "data/base/property.h"
#include "features/skills/model/skilldata.h"
#include "platform/orderedmap.h"

struct Base_ai;
struct User_pet;
class User_skill_buff;

/// What a battle knows of a fighter before it stands in the scene: who it is, how strong, and what it can do. GameInfo builds one
/// for each hero and each enemy. The live values are in CharacterInfo.
struct FightRoleVo {
    /// Takes the attributes, and fills life and energy with them.
    void SetPro(const Property* attributes);
    /// Changes the attributes and the maxima; life and energy stay as they are.
    void SetProBase(const Property* attributes);
    /// The weaker side of a battle fights below its strength, so that a stage's advised power means something. `outFight` also
    /// lets the stronger side grow.
    void SetSuppress(int32_t myFight, int32_t enemyFight, bool outFight);
    /// In the tower heroes keep the life that the last floor left them.
    void SetTowerProperty();
    /// Counted from now.
    void SetLifeTime(float seconds);
    /// The id of the first skill on that button, or nothing.
    std::string GetSkillBySlot(int32_t slot) const;
    /// Another fighter of the same kind. Without `total` it has no attributes and no skills.
    Ptr<FightRoleVo> Clone(bool total) const;

    int32_t eid = 0; // in base_pet or base_enemy
    std::string nameInfo; // as players see it
    std::string name; // of its template
    std::string assetBundle, urlPic;
    bool controlRole = false; // the player controls it first
    bool mainRole = false; // the player themselves, not a collected hero
    bool changeRole = false; // the stage has turned the player into another hero
    std::string type = "Role"; // "Role" on the player's side, "enemy", or another word of a spawner
    int32_t enemyType = -1, heroType = -1, nation = 0;
    int32_t lv = 0, exp = 0, expMax = 0;
    float hp = 1, maxHp = 1;
    int32_t hpNum = 1; // life bars
    float energy = 1, maxEnergy = 1;
    int32_t career = 1;
    float hitRecover = 0, hitRecoverMax = 0, hitRecoverTime = -1;
    float WalkForwardSpeed = 0, RunForwardSpeed = 0, RunToDashTime = 0, DashForwardSpeed = 0, RotateSpeed = 0;
    Ptr<Property> property; // null without attributes
    Ptr<const Property> propertyOrg; // as they were given
    Ptr<User_pet> userPet; // null for enemies
    OrderedMap<std::string, Ptr<SkillData>> skills; // by id
    Ptr<SkillData> skillWeapon; // one of them, or null
    std::vector<Ptr<User_skill_buff>> passiveBuffs;
    Ptr<Base_ai> aiData;
    std::string equipId, equipName; // the weapon's model and name
    bool IgnoreGauge = false; // skills cost it no energy
    double startLifeTime = -1; // of a fighter that was summoned for a while
    float lifeTime = -1;
};
