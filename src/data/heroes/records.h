#pragma once

#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"
#include "data/skills/skillstate.h"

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
    std::array<std::string, 5> dressURL; // models of the hat, the coat, the wings, the held weapon and its costume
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
    Artifact, // the log doesn't list the sources after this one
    PetStarPer,
    WuLing,
    Fetter,
    ArtifactUpgrade,
    ArtifactDisk,
    DressPer,
    Count
};

/// A hero or a main role. It belongs to the player or to another player, or the player doesn't own it yet. The attributes of the player's
/// heroes are computed from the ports of all features; for others, the server sends what is needed. Computed values are cached until
/// UpdateData is called with the sources that have changed.
struct User_pet : Record<User_pet> {
    using Skillset = std::map<int32_t, Ptr<SkillStatuVo>>;
    using SkillList = std::vector<Ptr<User_skill>>;
    using Keywords = std::set<std::string, std::less<>>;

    void Update(const json::object& row);
    /// Fills the record for a hero that the player doesn't own yet.
    void SetEmptyData(int32_t pid);
    /// Returns a copy for previews. Its attributes are computed from its own fields, so these can be changed; its skills stay as they are.
    Ptr<User_pet> Copy() const;
    /// Discards cached values that depend on the named sources, such as "equip", "title" or "pet1002".
    void UpdateData(const Keywords& changed);
    /// Discards all cached values. Does nothing for other players' heroes.
    void UpdateData();

    /// Returns whether the hero belongs to the player.
    bool IsPlayer() const;
    /// Returns whether this is a main role, which stands for a player, and not one of the other heroes.
    bool IsRole() const;
    /// Returns the hero's table row, or null if the table doesn't show the hero.
    Ptr<Base_pet> BasePet() const;
    /// Returns the table row for the hero's stage of growth, on which stars and attributes depend.
    Ptr<Base_grow> BGrow() const;
    /// Returns the hero's career. That of the main role depends on its weapon.
    int32_t curCareer() const;
    /// Returns the stage of the hero's looks, from 1 to 3; it rises as the hero grows.
    int32_t curPhase() const;
    /// Returns the ids of the worn costumes, one for each part of the body.
    std::vector<int32_t> CurDress() const;
    /// Returns the picture of the hero's face in its current costume.
    std::string CurDressIcon() const;
    std::string UserName() const { return userName; }
    void setUserName(std::string name) { userName = std::move(name); }
    /// Returns whether the hero belongs to any line-up.
    bool IsFormation() const;
    /// Return the experience gained in the current level, and what the next level needs.
    int32_t LvExp() const;
    int32_t LvExpMax() const;

    // Skills for each career, which is the key: normal ones, ultimate ones ("aoyi") and awakened ones.
    const Skillset& DicSkillNormal() const;
    const Skillset& DicSkillAoyi() const;
    const Skillset& DicSkillAwake() const;
    const std::map<int32_t, AoyiStatus>& DicAoyiStatus() const;
    // Skills for the current career.
    const SkillList& Skills() const;
    /// Returns the ultimate skills. Those that aren't learnt or equipped are marked as `useless`.
    const SkillList& SkillsAoyi() const;
    /// Return the learnt skills with a place in the career's list, those without one, which heroes other than main roles have, and the
    /// passive ones.
    SkillList EquipedSkills() const;
    SkillList AutoReleaseSkill() const;
    SkillList PassiveSkills() const;
    // Skills from costumes and from star parts, which only the main role has.
    SkillList DressSkills() const;
    SkillList SkillsHeroStar() const;
    /// Returns the id of the equipped ultimate skill as text, or an empty text.
    std::string aoyiCurrID() const;
    /// Returns the tactics that the main role has selected, or null.
    Ptr<User_skill_tactics> SkillTactics() const;
    /// Returns whether the hero's runes have unlocked its ultimate skills.
    bool hasOpenAoyi() const;
    /// Returns the condition that unlocks the hero's awakened skills; null if it has none.
    Ptr<Base_skill_awakeopen> SkillAwake() const;
    /// Returns what the hero needs for a burst: kinds of points, and how many of each.
    std::vector<Ptr<User_skill_pointData>> ListBurstNeed() const;

    const std::vector<Ptr<User_equip>>& Equips() const;
    /// Returns the weapon of a main role, or null.
    Ptr<User_equip> GetWeapon() const;
    /// Returns the costumes that the hero wears. Of the player's own heroes, only the main role wears any.
    const std::vector<Ptr<User_dress>>& UserDresses() const;
    /// Returns the mount that a main role rides, or null.
    Ptr<User_ride> UserRide() const;

    /// Returns the sum of all attributes. It is computed at each call, so screens should show the fight power instead, which is cached.
    ::Property Property() const;
    /// Returns the sum from which the player's fight level is computed, see FightPowerAtFightLv. Growth steps and the fight level
    /// itself don't count, nor does the equipment of heroes other than main roles.
    ::Property PropertyNoFightLv() const;
    /// Returns the attributes from one source, or null if this hero gains nothing from it.
    Ptr<const ::Property> PropertyOf(HeroSource source) const;
    Ptr<const ::Property> EquipProperty() const { return PropertyOf(HeroSource::Equip); }
    /// Returns the attributes for a fight: those that the battle has set, or else the sum of all.
    ::Property FightProperty() const { return fightProperty_ ? *fightProperty_ : Property(); }
    void FightProperty(Ptr<const ::Property> given) { fightProperty_ = std::move(given); }

    int32_t FightPower() const;
    /// Returns the fight power after computing it again.
    int32_t FightPowerNow() const;
    /// Returns the part of the fight power that counts towards the player's fight level.
    int32_t FightPowerAtFightLv() const;
    const ::FightPlayerInfo& FightPlayerInfo() const;
    void SetFightPlayInfo(::FightPlayerInfo look) { derived_.look.Set(std::move(look)); }
    /// Returns the hero's look as the room server expects it: the models of five parts of the body, separated by commas.
    std::string currentDressStr() const;

    // Texts for the log: the attributes from each source, and their fight power.
    std::string Print(bool printTotalProperty) const;
    std::string PrintData() const;
    std::string PrintFightPower() const;

    // The fight power of the player's line-ups.
    static int32_t UserFightPower();
    static int32_t UserLadderPower();
    static int32_t UserFightPowerBoar();
    static int32_t UserFightPowerTower();
    static void UpdateUserFightPower();
    static void UpdateLadderFightPower();
    static void UpdateTowerFightPower();

    /// Converts the skills in a hero's table row to the text of a record: "1:101,102|2:201" with level 1 becomes "1:1,1#0,0|2:1#0", which
    /// means that every skill has that level and none is equipped.
    static std::string BaseSkill2User(std::string_view baseSkillStr, int32_t lv);

    int32_t id = 0, uid = 0, pid = 0, cid = 0;
    int32_t lv = 0; // 0 if the hero isn't summoned yet
    int32_t grow = 0, upgrade = 0; // `upgrade` is the grade of the hero's runes
    float blood = 0; // percentage of life that is left in the tower
    std::vector<std::string> rune; // one entry for each rune slot; "0" if it is empty
    /// The hero's cards that the player has collected, the points of the hero's soul, and how often its awakened skills were reset.
    int32_t card = 0, wh = 0, resetwhnum = 0;
    /// The places in the line-ups for each mode; 0 if the hero isn't in one.
    int32_t position = 0, position2 = 0, positionTower = 0, positionPig = 0, positionMaid = 0, positionLadder = 0;
    int32_t addBloodNum = 0, revival = 0, aoyistatus = 0, exp = 0;
    std::string property, tactics;
    std::string coe = "1,1,1,1,1"; // factors for the attributes of a robot's hero; a robot is an opponent without a real player
    int32_t equiplv = 0;
    std::string aoyiall, skillNormal, skillAoyi, skillawake, dressid;
    bool forceFirstControlRole = false;
    float hpPStart = 1;
    std::string userName, skill;
    bool isRobot = false;
    int32_t fightRobot = 0; // fixed fight power of a robot's hero; 0 if it is computed

    /// What the server sends with another player's hero, since the client has no ports for that player.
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
        /// Attributes from the other player's possessions, such as mounts or titles, by source.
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
