#pragma once

#include "data/base/property.h"
#include "data/base/record.h"
#include "data/base/row.h"
#include "data/records/skillstate.h"

#include <array>
#include <map>
#include <set>

struct Base_equip;
struct Base_grow;
struct Base_pet;
struct Base_skill_awakeopen;
struct User_artifact;
struct User_dress;
struct User_equip;
struct User_fetters;
struct User_flourish_mask;
struct User_maid;
struct User_pet_star_item;
struct User_ride;
struct User_skill;
struct User_skill_pointData;
struct User_skill_tactics;

/// How a hero looks in a fight.
struct FightPlayerInfo {
    int32_t career = 0;
    std::string dressHead;
    std::array<std::string, 5> dressURL;
    Ptr<Base_equip> eid; // the weapon
    Ptr<User_skill> equipSkill;
};

/// The sources of a hero's attributes, in the order in which the log lists them.
enum class HeroSource : uint8_t {
    Base,
    SkillPercent,
    Level,
    Equip,
    Skill,
    Dress,
    Ride,
    Title,
    Maid,
    PetStar,
    Rune,
    EquipMaster,
    SkillPassive,
    FightLevel,
    SciencePerson,
    SciencePersonMul,
    Artifact, // and those that it leaves out:
    PetStarPer,
    WuLing,
    Fetter,
    ArtifactUpgrade,
    ArtifactDisk,
    DressPer,
    Count
};

/// A hero, or the player's main role: the player's own, another player's, or one that the player hasn't got yet.
///
/// Own heroes draw on the ports of all features; others have only what came with them. What is derived stays until
/// UpdateData says which sources changed.
struct User_pet : Record<User_pet> {
    using Skillset = std::map<int32_t, Ptr<SkillStatuVo>>;
    using SkillList = std::vector<Ptr<User_skill>>;
    using Keywords = std::set<std::string, std::less<>>;

    void Update(const json::object& row);
    /// Becomes a hero that the player hasn't got.
    void SetEmptyData(int32_t pid);
    /// The same hero for previews: what is derived follows the copy's own fields, but the skills stay.
    Ptr<User_pet> Copy() const;
    /// Forgets what depends on the named sources: "equip", "title", "pet1002" ...
    void UpdateData(const Keywords& changed);
    /// Forgets all that the player's own state may change. Does nothing for other players' heroes.
    void UpdateData();

    /// One of the player's own.
    bool IsPlayer() const;
    /// A main role.
    bool IsRole() const;
    Ptr<Base_pet> BasePet() const;
    Ptr<Base_grow> BGrow() const;
    /// The hero's career. That of the main role depends on its weapon.
    int32_t curCareer() const;
    /// How far it has grown in looks, from 1 to 3.
    int32_t curPhase() const;
    std::vector<int32_t> CurDress() const;
    /// The picture of its face, in the costume that came with it.
    std::string CurDressIcon() const;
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
    // The main role's alone: from costumes and from star parts.
    SkillList DressSkills() const;
    SkillList SkillsHeroStar() const;
    std::string aoyiCurrID() const;
    Ptr<User_skill_tactics> SkillTactics() const;
    /// Its runes have opened the ultimate skills.
    bool hasOpenAoyi() const;
    /// When its awake skills open; null for a hero without any.
    Ptr<Base_skill_awakeopen> SkillAwake() const;
    std::vector<Ptr<User_skill_pointData>> ListBurstNeed() const;

    const std::vector<Ptr<User_equip>>& Equips() const;
    Ptr<User_equip> GetWeapon() const;
    /// What it wears. The player's heroes wear none, the main role does.
    const std::vector<Ptr<User_dress>>& UserDresses() const;
    Ptr<User_ride> UserRide() const;

    /// All attributes. They are added up at each call, so screens use the power instead.
    ::Property Property() const;
    /// Without what growth steps and the fight level give.
    ::Property PropertyNoFightLv() const;
    /// What one source adds; null if this hero draws nothing from it.
    Ptr<const ::Property> PropertyOf(HeroSource source) const;
    Ptr<const ::Property> EquipProperty() const { return PropertyOf(HeroSource::Equip); }
    /// The attributes for a fight: all of them, unless a battle has set others.
    ::Property FightProperty() const { return fightProperty_ ? *fightProperty_ : Property(); }
    void FightProperty(Ptr<const ::Property> given) { fightProperty_ = std::move(given); }

    int32_t FightPower() const;
    /// Computes it anew, without the cache.
    int32_t FightPowerNow() const;
    /// The power that counts for the player's fight level.
    int32_t FightPowerAtFightLv() const;
    const ::FightPlayerInfo& FightPlayerInfo() const;
    void SetFightPlayInfo(::FightPlayerInfo look) { derived_.look.Set(std::move(look)); }
    /// The look as rooms send it: the models of five parts.
    std::string currentDressStr() const;

    // For the log: the attributes by source, and the power of each.
    std::string Print(bool printTotalProperty) const;
    std::string PrintData() const;
    std::string PrintFightPower() const;

    // The power of the player's line-ups.
    static int32_t UserFightPower();
    static int32_t UserLadderPower();
    static int32_t UserFightPowerBoar();
    static int32_t UserFightPowerTower();
    static void UpdateUserFightPower();
    static void UpdateLadderFightPower();
    static void UpdateTowerFightPower();

    /// "1:101,102|2:201" with level 1 becomes "1:1,1#0,0|2:1#0": every skill at that level, none put on.
    static std::string BaseSkill2User(std::string_view baseSkillStr, int32_t lv);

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
        std::vector<Ptr<User_artifact>> artifacts;
        std::vector<Ptr<User_maid>> maids;
        std::vector<Ptr<User_pet_star_item>> starParts;
        /// Attributes that its owner's other things give, by source.
        std::map<HeroSource, Ptr<const ::Property>> properties;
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
        Kept<int32_t> power, powerAtFightLv;
        std::array<Kept<Ptr<const ::Property>>, size_t(HeroSource::Count)> properties;
    };
    mutable Derived derived_;
    Ptr<const ::Property> fightProperty_;
};
