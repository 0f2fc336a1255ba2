#pragma once

#include "data/base/row.h"
#include "data/base/property.h"
#include "data/base/record.h"
#include "data/records/skillstate.h"

#include <array>
#include <map>

struct Base_equip;
struct Base_grow;
struct Base_pet;
struct User_artifact;
struct User_dress;
struct User_equip;
struct User_fetters;
struct User_flourish_mask;
struct User_maid;
struct User_pet_star_item;
struct User_ride;
struct User_skill;
struct User_skill_tactics;

/// How the main role looks in a fight.
struct FightPlayerInfo {
    int32_t career = 0;
    std::string dressHead;
    std::array<std::string, 5> dressURL;
    Ptr<Base_equip> eid; // the weapon
    Ptr<User_skill> equipSkill;
};

/// A hero, or the player's main role: the player's own, another player's, or one that the player hasn't got yet.
///
/// Own heroes draw on the ports of all features; others have only what came with them. What is derived stays until
/// UpdateData says which sources changed.
struct User_pet : Record<User_pet> {
    using Skillset = std::map<int32_t, Ptr<SkillStatuVo>>;
    using SkillList = std::vector<Ptr<User_skill>>;

    void Update(const json::object& row);
    /// A hero that the player hasn't got.
    void SetEmptyData(int32_t pid);
    Ptr<User_pet> Copy() const;
    /// Forgets what depends on the named sources: "equip", "title", "pet1002" ...
    void UpdateData(const std::vector<std::string>& sources);
    /// Forgets everything that the player's own state may change.
    void UpdateData();

    /// One of the player's own.
    bool IsPlayer() const;
    /// A main role.
    bool IsRole() const;
    Ptr<Base_pet> BasePet() const;
    Ptr<Base_grow> BGrow() const;
    int32_t curCareer() const;
    std::vector<int32_t> CurDress() const;
    std::string UserName() const { return userName; }
    void setUserName(std::string name) { userName = std::move(name); }
    bool IsFormation() const;
    /// Experience in this level, and what the next one needs.
    int32_t LvExp() const;
    int32_t LvExpMax() const;

    // By career.
    const Skillset& DicSkillNormal() const;
    const Skillset& DicSkillAoyi() const;
    const Skillset& DicSkillAwake() const;
    const std::map<int32_t, AoyiStatus>& DicAoyiStatus() const;
    // Of the current career.
    const SkillList& Skills() const;
    const SkillList& SkillsAoyi() const;
    SkillList EquipedSkills() const;
    SkillList AutoReleaseSkill() const;
    SkillList PassiveSkills() const;
    /// From costumes: the main role's alone.
    SkillList DressSkills() const;
    std::string aoyiCurrID() const;
    Ptr<User_skill_tactics> SkillTactics() const;

    const std::vector<Ptr<User_equip>>& Equips() const;
    Ptr<User_equip> GetWeapon() const;
    /// What it wears. The player's heroes wear none, the main role does.
    const std::vector<Ptr<User_dress>>& UserDresses() const;
    Ptr<User_ride> UserRide() const;

    /// All attributes. Made at each question: screens ask for the power instead.
    ::Property Property() const;
    int32_t FightPower() const;
    const ::FightPlayerInfo& FightPlayerInfo() const;

    // The power of the player's line-ups.
    static int32_t UserFightPower();
    static int32_t UserLadderPower();
    static int32_t UserFightPowerTower();
    static void UpdateUserFightPower();
    static void UpdateLadderFightPower();
    static void UpdateTowerFightPower();

    int32_t id = 0, uid = 0, pid = 0, cid = 0;
    int32_t lv = 0; // 0: not summoned yet
    int32_t grow = 0, upgrade = 0; // upgrade: the tier of its runes
    float blood = 0; // left in the tower, in percent
    std::vector<std::string> rune; // by slot, "0" for an empty one
    int32_t card = 0, wh = 0, resetwhnum = 0;
    int32_t position = 0, position2 = 0, positionTower = 0, positionPig = 0, positionMaid = 0, positionLadder = 0;
    int32_t addBloodNum = 0, revival = 0, aoyistatus = 0, exp = 0;
    std::string property, tactics;
    std::string coe = "1,1,1,1,1"; // factors of a robot's hero
    int32_t equiplv = 0;
    std::string aoyiall, skillNormal, skillAoyi, skillawake, dressid;
    bool forceFirstControlRole = false;
    float hpPStart = 1;
    std::string userName, skill;
    bool isRobot = false;
    int32_t fightRobot = 0; // a robot's power, if it is fixed

    /// What came with another player's hero.
    struct Belongings {
        SkillList skills;
        std::vector<Ptr<User_equip>> equips;
        Ptr<User_ride> ride;
        std::optional<std::vector<Ptr<User_dress>>> dresses;
        Ptr<User_fetters> fetters;
        Ptr<User_flourish_mask> masks;
    };
    Belongings belongings;

private:
    Skillset SkillsetOf(int32_t kind, std::string_view text) const;
    SkillList UsableSkills() const;
    std::vector<Ptr<User_dress>> WornDresses() const;
    ::FightPlayerInfo Look() const;
    int32_t Power() const;

    struct Derived {
        Kept<Skillset> normal, aoyi, awake;
        Kept<std::map<int32_t, AoyiStatus>> slots;
        Kept<SkillList> skills, ultimates;
        Kept<std::vector<Ptr<User_equip>>> equips;
        Kept<std::vector<Ptr<User_dress>>> dresses;
        Kept<Ptr<User_skill_tactics>> tactics;
        Kept<::FightPlayerInfo> look;
        Kept<int32_t> power;
    };
    Derived derived_;
};
