#pragma once

#include "data/fights/property.h"
#include "data/fights/skilldata.h"
#include "platform/orderedmap.h"

struct Base_ai;
struct User_pet;
class User_skill_buff;

/// The data of a fighter that is known before it is created in the scene: its identity, attributes and skills. GameInfo creates one for
/// each hero and enemy. During the battle, CharacterInfo holds the current values.
struct FightRoleVo {
    /// Sets the attributes, and fills life and energy.
    void SetPro(const Property* attributes);
    /// Sets the attributes and the maxima of life and energy. The current life and energy don't change.
    void SetProBase(const Property* attributes);
    /// Scales the attributes by the ratio of both sides' fighting power. A side that is weaker than the stage's recommended power becomes
    /// even weaker. The stronger side gains only with `outFight`.
    void SetSuppress(int32_t myFight, int32_t enemyFight, bool outFight);
    /// Sets the life to what the hero had left after the previous floor of the tower.
    void SetTowerProperty();
    /// Limits the time for which a summoned fighter stays, starting now.
    void SetLifeTime(float seconds);
    /// The id of the first skill on this button, or an empty string.
    std::string GetSkillBySlot(int32_t slot) const;
    /// Returns the data for another fighter of the same kind. Without `total`, it has no attributes, skills or AI.
    Ptr<FightRoleVo> Clone(bool total) const;

    int32_t eid = 0; // id in base_pet or base_enemy
    std::string nameInfo; // the name that players see
    std::string name; // name of its template
    std::string assetBundle, urlPic;
    bool controlRole = false; // true: the hero that the player controls at the beginning
    bool mainRole = false; // true: the player's own role, not a collected hero
    bool changeRole = false; // true: the stage has replaced the player's role by another hero
    std::string type = "Role"; // "Role" for the player's side, "enemy", or another type that a spawner defines
    int32_t enemyType = -1, heroType = -1, nation = 0;
    int32_t lv = 0, exp = 0, expMax = 0;
    float hp = 1, maxHp = 1;
    bool hasGuildLife = false; // true: a guild's boss, whose `hp` and `maxHp` last for many fights; `property` has the life for one
    int32_t hpNum = 1; // number of layers of the life bar
    float energy = 1, maxEnergy = 1;
    int32_t career = 1;
    float hitRecover = 0, hitRecoverMax = 0, hitRecoverTime = -1;
    float WalkForwardSpeed = 0, RunForwardSpeed = 0, RunToDashTime = 0, DashForwardSpeed = 0, RotateSpeed = 0;
    Ptr<Property> property; // null if the fighter has no attributes
    Ptr<const Property> propertyOrg; // the attributes before any changes
    Ptr<User_pet> userPet; // null for enemies
    OrderedMap<std::string, Ptr<SkillData>> skills; // by id
    Ptr<SkillData> skillWeapon; // the skill of the weapon's button, which is also in `skills`; or null
    std::vector<Ptr<User_skill_buff>> passiveBuffs;
    Ptr<Base_ai> aiData;
    std::string equipId, equipName; // model and name of the weapon
    bool IgnoreGauge = false; // true: skills cost no energy
    double startLifeTime = -1; // time at which a temporary fighter was summoned
    float lifeTime = -1;
};
