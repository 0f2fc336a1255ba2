#pragma once

#include "data/base/cachedtable.h"
#include "data/base/property.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/records/expinfo.h"
#include "data/tables/heroes.h"
#include "data/tables/levels.h"
#include "data/tables/ranked.h"
#include "data/tables/skills.h"

#include <set>

struct User_item;
struct User_pet;
struct User_skill;

/// The line-ups, each for some modes of play.
enum class FormationType : int32_t {
    NORMAL,
    TEAM_BOSS,
    GUILD_ENEMY,
    GUILDFIGHT,
    LADDER,
    RANKING,
    REWARD,
    TIAN_TI,
    PIG,
    MAID,
    WORLDBOSS,
    NORMAL2V2,
    TOWER,
    Null
};

/// One card in the list of all heroes. Cards are ordered by `sortFormation`, `sortCall`, `sortLV` and `sortStar`.
struct HeroPetCardSort {
    int32_t sortFormation = 0; // 1: stands in the line-up that was asked for
    int32_t sortId = 0;
    int32_t sortCall = 0; // 2: summoned, 1: can be summoned
    int32_t sortStar = 0, sortQuality = 0, sortBaseId = 0, sortLV = 0;
    int32_t pos = 0; // its place in the line-up that is being changed, from 1
    Ptr<User_pet> userPet; // null while the player has no card of it
    Ptr<Base_pet> basePet;
};

/// The highest base attributes of all heroes.
struct InitPropertyMax {
    float initHpMax = 0, initAttackMax = 0, initPDefMax = 0, initCritRateMax = 0, initEnergyMax = 0;
};

/// The player's heroes, the main role among them: what they are, where they stand, and what can be done with them next.
///
/// Records keep their identity as long as the port lives, so whoever holds one sees its new values.
class PetPort : public Port {
public:
    using Heroes = std::vector<Ptr<User_pet>>;
    using Answer = std::function<void(const json::object& reply)>;
    using Keywords = std::set<std::string, std::less<>>;

    PetPort();

    void Load(const json::value& value);
    /// The offline tutorial ends: its heroes go.
    void CleanQueue();
    /// Forgets tables that are large. They are read again when somebody asks for them.
    void ReleaseTableCache();

    const Heroes& GetAllUserPet() const { return queue.All(); }
    /// The summoned ones.
    Heroes GetAllUserPetCalled(bool haseRole) const;
    /// Those of whom the player has cards.
    Heroes GetUserPetStone() const;
    Heroes GetUserPetsWithQuality(int32_t quality) const;
    Ptr<User_pet> GetUserPetPID(int32_t pid) const;
    Ptr<User_pet> GetUserPetName(std::string_view name) const;
    static bool IsPetUserHave(const User_pet& up);
    /// The power that raises the player's fight level.
    int32_t GetAllHeroPetFight() const;
    void setUserName(const std::string& name);

    Ptr<Base_pet> SelectFirstBase(int32_t id);
    Ptr<Base_pet> SelectFirstBase(std::string_view urlSwf);
    Ptr<Base_proficiency> GetBaseProficiency(int32_t lv);
    const ::InitPropertyMax& InitPropertyMax();

    // The main role. The player may own several and plays one of them.

    Ptr<User_pet> GetRoleMain() const;
    /// The first one in a list; with `isUser` only the one that the player plays.
    static Ptr<User_pet> GetMainRoleByList(const Heroes& listpet, bool isUser);
    /// The picture of its face, which the coat decides. Empty before the main role is known.
    std::string getMainRoleHeadIconName() const;
    std::string getMainRoleHeadIconURL() const { return getMainRoleHeadIconName(); }
    /// The face of a hero: main roles have that of their costume.
    static std::string GetDressIconByDressID(const Ptr<Base_pet>& bp, int32_t dressid);
    static std::string GetDressIconByDressID(int32_t pid, int32_t dressid);
    /// Its place among the player's main roles, or -1.
    static int32_t GetMainRolePosition(int32_t petID);
    static int32_t GetCurrentRolePosition();
    static int32_t GetCurrentSkillNumByIndex(int32_t position);
    static int32_t GetCurrentSkillNumByPetID(int32_t petID) { return GetCurrentSkillNumByIndex(GetMainRolePosition(petID)); }
    /// What all of the main role's equipment gives; all heroes share it.
    const Property& EquipProperty();
    /// The main role's attributes before its last rise.
    const std::optional<Property>& OldMainRolerProperty() const { return oldMainRoleProperty_; }

    // Experience. Main roles and heroes need different amounts.

    /// The level that so much experience makes, and how far it is to the next one.
    static ExpInfo GetExpInfo(int32_t cur, bool role);
    /// A hero's experience in its level and what the next level needs, or with `limitLv` the level after that one.
    static ExpInfo GetFormatPetExp(const User_pet& pet, int32_t limitLv = -1);
    static int32_t GetAchieveLvExp(int32_t lv, bool isRole);

    // Changes of what heroes draw on. All words of a reply are collected, then the heroes are worked out anew.

    void AddKeyWord(std::string key) { UpdateKeyWord.insert(std::move(key)); }
    void KeyWordClear() { UpdateKeyWord.clear(); }
    void UpdateRolePet(const Keywords& changed);
    /// After a change of the player's fight level.
    void UpdateFightlv();

    // Line-ups. Their last place is the lieutenant's, who only helps.

    std::string GetFormationValue(FormationType type) const;
    /// The name of its field in the player's record.
    static std::string_view FormationType2String(FormationType type);
    /// Heroes by place, "0" for an empty one.
    void FormationSaveToApi(FormationType type, const std::string& posStr, Answer CB, std::function<void()> refused = {});
    /// The heroes of a line-up in its order, empty places left out.
    Heroes GetUserPetsInPosition(FormationType type) const;
    /// Who fights in `currFormation`. Without anybody the main role fights alone.
    Heroes GetUserPetsForFight() const;
    Heroes GetUserPetsForFightFollow() const { return GetFormationFuJiang(currFormation); }
    /// By their place in the adventure line-up; with `position0` only those who have one.
    static Heroes GetUserPetsForFight(Heroes pets, bool position0);
    /// The lieutenant of a line-up, or nobody.
    Heroes GetFormationFuJiang(FormationType type) const;
    int32_t GetFightNumFormation(FormationType type) const;
    bool InFormationBuyPID(int32_t pid, FormationType type) const;
    bool HasPetInFormation(FormationType type, int32_t num) const;
    /// The player's level that opens the tower's further places, or 0.
    static int32_t FormationPosOpenLv(int32_t index);
    /// The player's level that opens a place of the other line-ups, counted from 1; 0 without a rule.
    static int32_t PlaceOpenLv(int32_t position);
    /// Asks whether to fight with so few heroes. False when the fight may begin at once.
    bool StartFightCheckFormation(FormationType type, std::function<void()> enter, std::function<void()> cancel) const;
    static std::string GetPidStr(const Heroes& heroes);

    // Some heroes weaken others: "L" is the player's side, "R" the enemy's.

    /// The pictures of heroes, each followed by those whom they restrain.
    std::map<std::string, std::vector<std::string>> GetRestraint(const Heroes& listMe, const Heroes& listEnemy);
    /// By side and hero, such as "L1002".
    std::map<std::string, Property> GetLadderPosAddProperty(const Heroes& listMe, const Heroes& listEnemy);

    // What can be done with heroes next.

    using Cards = std::vector<Ptr<HeroPetCardSort>>;
    /// All heroes but the main roles: the summoned ones, then the others. 0 stands for every career or type.
    Cards GetPetSortList(int32_t career, int32_t heroType, bool lvUp, const std::vector<std::string>& formation);
    Cards GetPetSort(int32_t career, int32_t heroType, bool lvUp, FormationType type);

    static bool IsPetCanCallUp(const User_pet& up);
    bool IsUserPetCanCallUp(int32_t pid, const Heroes* listPets = nullptr) const;
    bool IsHasCanCallHero() const;
    static bool IsPetCanUpgrade(const User_pet& pet);
    /// -1: whatever it costs.
    bool IsPetCanUpgradeSkills(const User_pet& up, int64_t gold = -1);
    bool IsPetCanStudySkill(const User_pet& pet);
    /// What a hero's next star asks for, and the experience that it brings the player.
    struct RiseCost {
        bool isLast = true; // there is none; the rest is what its last step names
        int32_t lv = 0, cards = 0, stones = 0, exp = 0;
        int64_t gold = 0;
    };
    static RiseCost CostOfRise(const User_pet& hero);
    bool IsPetCanRiseUp2(const User_pet& up);
    bool IsPetCanRiseUp(const User_pet& up, int32_t) { return IsPetCanRiseUp2(up); }
    bool IsHeroCanAddExp(const User_pet& up, const std::vector<Ptr<User_item>>* expBottles = nullptr);
    /// What is short for a level.
    enum class Short : int32_t { Nothing = -1, Gold, Item };
    static Short IsHeroExpCostEnough(int32_t career, const Base_exp& be);
    static bool IsSlotCanEquipRun(const User_pet& up, int32_t index);
    static bool IsCanEquipRune(const User_pet& up);
    /// What can be done about an empty rune slot: the runes are in the bag, or a stage that is open gives them.
    enum class RuneSlot : uint8_t { Nothing, CanWear, CanGet };
    static RuneSlot RuneSlotOf(const User_pet& up, int32_t index);
    bool ChectEquipRuneed() const;
    /// A stage that is open gives a rune that a placed hero lacks.
    bool HasGetWayRune() const;
    static bool IsPetInit(const User_pet& pet);
    static bool IsRoleMainSkillFull();
    static bool IsUserPetTacticsOpen(const User_pet&, int32_t) { return true; }

    /// Summons a hero from its cards. False when that isn't possible; then nothing was sent.
    bool CallPetToAPI(int32_t pid, Answer CB);
    /// Buys a hero, once the player has agreed to the price.
    static void BuyPet(const Ptr<Base_pet>& pet, std::function<void()> cb);

    /// The name of a growth step, such as "Glow 3".
    std::string GetStarInfo(std::string_view grow);
    /// The cards that a hero's next star costs.
    static int32_t GetCurUpStarNeedNum(const User_pet& userPet) { return CostOfRise(userPet).cards; }
    static int32_t GetCurrentPhase(const User_pet& up);

    /// A hero's derived values were worked out anew; the same for the main role alone.
    Signal<Ptr<User_pet>> onValueChanged, OnMainRoleValueChanged;
    /// A reply with heroes was loaded.
    Signal<> onValueChangedPetOne;
    /// A hero has come, if only as a card, or was summoned.
    Signal<> onPetNewChanged;
    Signal<> onUpdateUserFightPower;

    /// Sees a hero as it was, and the row that is about to change it.
    std::function<void(const Ptr<User_pet>& before, const json::object& row)> CheckForUserPetAction;

    RecordList<User_pet> queue;
    Keywords UpdateKeyWord;
    /// From which line-up the next battle takes its heroes.
    FormationType currFormation = FormationType::NORMAL;

    /// Heroes that players can have.
    CachedTable<Base_pet> ListBase { "base_pet", "", "isShow = 1" };
    CachedTable<Base_skill_lv> ListBaseSkillLv { "base_skill_lv" };
    CachedTable<Base_grow> ListBaseGrow { "base_grow" };
    CachedTable<Base_exp> ListBaseExp { "base_exp" };
    CachedTable<Base_pet_skill> ListBasePetskill { "base_pet_skill" };
    CachedTable<Base_proficiency> ListBaseProficiency { "base_proficiency" };
    CachedTable<Base_compete_room> BaseCompeteRoom { "base_compete_room" };
    CachedTable<Base_skill_open> ListBaseSkillOpen { "base_skill_open" };
    CachedTable<Base_skill_damage> ListBaseSkillDamage { "base_skill_damage" };
    CachedTable<Base_skill> ListBaseSkill { "base_skill" };
    CachedTable<Base_fuse> BaseFusesArray { "base_fuse" };
    CachedTable<Base_skill_tactics_open> ListBaseSkillTacticsOpen { "base_skill_tactics_open" };

private:
    void AddUserPet(const json::object& row);
    void UpdatePower();
    bool CanLearn(const User_pet& role, const User_skill& skill, int32_t lv);
    void AddRestraints(std::map<std::string, Property>& bonuses, const Heroes& side, const Heroes& others, std::string_view mark,
        std::string_view otherMark);

    std::optional<Property> oldMainRoleProperty_, equipProperty_;
    std::optional<::InitPropertyMax> initPropertyMax_;
};
