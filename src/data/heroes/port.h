#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/fights/property.h"
#include "data/heroes/expinfo.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "data/pvp/rows.h"
#include "data/skills/rows.h"

#include <set>

struct User_item;
struct User_pet;
struct User_skill;

/// The types of line-ups. Each is used for some modes of the game.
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

/// A card in the list of all heroes, with the values by which the cards are sorted.
struct HeroPetCardSort {
    int32_t sortFormation = 0; // 1: the hero is in the line-up for which the list was made
    int32_t sortId = 0; // 1: summoned, 2: can be summoned, higher: all others
    int32_t sortCall = 0; // 2: summoned, 1: can be summoned
    int32_t sortStar = 0, sortQuality = 0, sortBaseId = 0, sortLV = 0;
    int32_t pos = 0; // the hero's place in the line-up that the player is changing, counted from 1
    Ptr<User_pet> userPet; // null if the player has neither the hero nor cards of it
    Ptr<Base_pet> basePet;
};

/// The highest base attributes that any hero has.
struct InitPropertyMax {
    float initHpMax = 0, initAttackMax = 0, initPDefMax = 0, initCritRateMax = 0, initEnergyMax = 0;
};

/// The player's heroes, including the main role: their data, the line-ups, and what the player can do with each hero next. Records are
/// updated in place, so a stored pointer to a hero always shows the current values.
class PetPort : public Port {
public:
    using Heroes = std::vector<Ptr<User_pet>>;
    using Answer = std::function<void(const json::object& reply)>;
    using Keywords = std::set<std::string, std::less<>>;

    PetPort();

    void Load(const json::value& value);
    /// Removes the heroes of the offline tutorial when it ends.
    void CleanQueue();
    /// Frees the memory of large tables. They are loaded again when they are needed.
    void ReleaseTableCache();

    const Heroes& GetAllUserPet() const { return queue.All(); }
    /// Returns the summoned heroes, and with `withRole` also the main role that the player uses.
    Heroes GetAllUserPetCalled(bool withRole) const;
    /// Returns the heroes of which the player has cards.
    Heroes GetUserPetStone() const;
    Heroes GetUserPetsWithQuality(int32_t quality) const;
    Ptr<User_pet> GetUserPetPID(int32_t pid) const;
    Ptr<User_pet> GetUserPetName(std::string_view name) const;
    /// Returns whether a hero was summoned. At level 0 the player only has cards of it.
    static bool IsPetUserHave(const User_pet& up);
    /// Returns the total power of the heroes, on which the player's fight level depends.
    int32_t GetAllHeroPetFight() const;
    void setUserName(const std::string& name);

    Ptr<Base_pet> SelectFirstBase(int32_t id);
    Ptr<Base_pet> SelectFirstBase(std::string_view urlSwf);
    /// Returns the row for the range that contains the level, or else the last row.
    Ptr<Base_proficiency> GetBaseProficiency(int32_t lv);
    /// Returns, for each attribute, the highest initial value that any hero has.
    const ::InitPropertyMax& InitPropertyMax();

    // The main role. A player may own several main roles, but uses only one of them.

    Ptr<User_pet> GetRoleMain() const;
    /// Returns the first main role in a list, or with `isUser` only the one that the player uses.
    static Ptr<User_pet> GetMainRoleByList(const Heroes& listpet, bool isUser);
    /// Returns the main role's portrait, which depends on its costume. The text is empty until the main role is loaded.
    std::string getMainRoleHeadIconName() const;
    std::string getMainRoleHeadIconURL() const { return getMainRoleHeadIconName(); }
    /// Returns a hero's portrait. Those of main roles depend on the costume.
    static std::string GetDressIconByDressID(const Ptr<Base_pet>& bp, int32_t dressid);
    static std::string GetDressIconByDressID(int32_t pid, int32_t dressid);
    /// Returns the index of a main role among those of the player, or -1.
    static int32_t GetMainRolePosition(int32_t petID);
    static int32_t GetCurrentRolePosition();
    static int32_t GetCurrentSkillNumByIndex(int32_t position);
    static int32_t GetCurrentSkillNumByPetID(int32_t petID) { return GetCurrentSkillNumByIndex(GetMainRolePosition(petID)); }
    /// Returns the attributes of the main role's equipment, which all heroes get.
    const Property& EquipProperty();
    /// Returns the main role's attributes before its last improvement.
    const std::optional<Property>& OldMainRolerProperty() const { return oldMainRoleProperty_; }

    // Experience. Main roles and heroes need different amounts for a level.

    /// Returns the level for a total amount of experience, and the progress to the next level.
    static ExpInfo GetExpInfo(int32_t cur, bool role);
    /// Returns a hero's level, its experience in this level, and what the next level needs. If the hero has reached `limitLv`, it is what
    /// the level after `limitLv` needs; -1 means no limit.
    static ExpInfo GetFormatPetExp(const User_pet& pet, int32_t limitLv = -1);
    /// Returns the total experience that a hero or main role needs to reach a level.
    static int32_t GetAchieveLvExp(int32_t lv, bool isRole);

    // Updates of the heroes' attributes. While a reply is loaded, keywords are collected for what has changed, such as "equip"; afterwards
    // the attributes that depend on them are calculated again.

    void AddKeyWord(std::string key) { UpdateKeyWord.insert(std::move(key)); }
    void KeyWordClear() { UpdateKeyWord.clear(); }
    /// Updates all heroes, not only the main role.
    void UpdateRolePet(const Keywords& changed);
    /// To be called when the player's fight level has changed: updates all heroes.
    void UpdateFightlv();

    // Line-ups. The last place is for the lieutenant, who only supports the others.

    std::string GetFormationValue(FormationType type) const;
    /// Returns the field of the player's record that contains the line-up.
    static std::string_view FormationType2String(FormationType type);
    /// Saves a line-up on the server. `posStr` lists the heroes' ids by place, with "0" for an empty place.
    void FormationSaveToApi(FormationType type, const std::string& posStr, Answer CB, std::function<void()> refused = {});
    /// Returns the heroes of a line-up in the order of their places.
    Heroes GetUserPetsInPosition(FormationType type) const;
    /// Returns the heroes in the line-up `currFormation` without the lieutenant, who has the last place. If there are none, returns
    /// only the main role.
    Heroes GetUserPetsForFight() const;
    Heroes GetUserPetsForFightFollow() const { return GetFormationFuJiang(currFormation); }
    /// Sorts heroes by their place in the adventure's line-up. With `position0`, only heroes that have a place are returned.
    static Heroes GetUserPetsForFight(Heroes pets, bool position0);
    /// Returns the lieutenant of a line-up, or an empty list.
    Heroes GetFormationFuJiang(FormationType type) const;
    /// Returns the total power of the heroes in a line-up.
    int32_t GetFightNumFormation(FormationType type) const;
    bool InFormationBuyPID(int32_t pid, FormationType type) const;
    /// Returns whether a line-up contains at least `num` heroes.
    bool HasPetInFormation(FormationType type, int32_t num) const;
    /// Returns the player's level that unlocks a place in the tower's line-up, or 0 if it is never locked. Places are counted from 1.
    static int32_t FormationPosOpenLv(int32_t index);
    /// Returns the player's level that unlocks a place in any line-up except the tower's, or 0 if it is never locked. Places are counted
    /// from 1.
    static int32_t PlaceOpenLv(int32_t position);
    /// Asks the player whether to fight although the line-up has free places. Returns false, without a question, if nothing is wrong with
    /// the line-up.
    bool StartFightCheckFormation(FormationType type, std::function<void()> enter, std::function<void()> cancel) const;
    /// Returns the heroes' ids, separated by commas.
    static std::string GetPidStr(const Heroes& heroes);

    // Heroes that weaken ("restrain") certain others. "L" stands for the player's side, "R" for the enemy's.

    /// Returns lists of pictures for each side: a hero, followed by the enemies that it restrains.
    std::map<std::string, std::vector<std::string>> GetRestraint(const Heroes& listMe, const Heroes& listEnemy);
    /// Returns the attributes that heroes get by restraint. The key consists of side and hero id, such as "L1002".
    std::map<std::string, Property> GetLadderPosAddProperty(const Heroes& listMe, const Heroes& listEnemy);

    // What the player can do with heroes next

    using Cards = std::vector<Ptr<HeroPetCardSort>>;
    /// Returns the cards of all heroes except main roles, the summoned ones first. If `career` or `heroType` is 0, heroes of all careers or
    /// types are included.
    Cards GetPetSortList(int32_t career, int32_t heroType, bool lvUp, const std::vector<std::string>& formation);
    /// Like GetPetSortList. The heroes in the line-up of this type come first.
    Cards GetPetSort(int32_t career, int32_t heroType, bool lvUp, FormationType type);

    /// Returns whether the player has enough cards to summon a hero that isn't there yet.
    static bool IsPetCanCallUp(const User_pet& up);
    /// Returns whether the player can summon a hero. With `listPets`, the hero is only searched in that list.
    bool IsUserPetCanCallUp(int32_t pid, const Heroes* listPets = nullptr) const;
    bool IsHasCanCallHero() const;
    /// Returns whether a summoned hero can gain a level. Heroes can't get a higher level than the player.
    static bool IsPetCanUpgrade(const User_pet& pet);
    /// Returns whether one of the hero's skills can gain a level. `gold` is the amount that may be spent; -1 means any amount.
    bool IsPetCanUpgradeSkills(const User_pet& up, int64_t gold = -1);
    /// Returns whether a main role, other than the player's first one, can learn another skill at its level.
    bool IsPetCanStudySkill(const User_pet& pet);
    /// The requirements for a hero's next star, and the experience that it gives the player.
    struct RiseCost {
        bool isLast = true; // there is no further star; the other fields belong to the last one
        int32_t lv = 0, cards = 0, stones = 0, exp = 0;
        int64_t gold = 0;
    };
    static RiseCost CostOfRise(const User_pet& hero);
    /// Returns whether the hero has the level for its next star, and the player everything that it costs.
    bool IsPetCanRiseUp2(const User_pet& up);
    bool IsPetCanRiseUp(const User_pet& up, int32_t) { return IsPetCanRiseUp2(up); }
    /// Returns whether the hero is far behind the main role, and the player has the means to raise its level.
    bool IsHeroCanAddExp(const User_pet& up, const std::vector<Ptr<User_item>>* expBottles = nullptr);
    /// What the player lacks to raise a hero by a level.
    enum class Short : int32_t { Nothing = -1, Gold, Item };
    /// Returns what the player lacks to raise a hero of this career to the level of the row `be`.
    static Short IsHeroExpCostEnough(int32_t career, const Base_exp& be);
    /// Returns whether the player has a rune for this empty slot, and the hero the level for it.
    static bool IsSlotCanEquipRun(const User_pet& up, int32_t index);
    static bool IsCanEquipRune(const User_pet& up);
    /// What can be done with an empty rune slot: set a rune that the player has, or get one in a stage that is open.
    enum class RuneSlot : uint8_t { Nothing, CanWear, CanGet };
    static RuneSlot RuneSlotOf(const User_pet& up, int32_t index);
    /// Returns whether any hero wears a rune, or has used up runes for a higher tier.
    bool ChectEquipRuneed() const;
    /// Returns whether a hero in the line-up lacks a rune that the player can get in an open stage.
    bool HasGetWayRune() const;
    /// Returns whether a hero is still as it was when it was summoned.
    static bool IsPetInit(const User_pet& pet);
    /// Returns whether the player has the full number of skill points.
    static bool IsRoleMainSkillFull();
    static bool IsUserPetTacticsOpen(const User_pet&, int32_t) { return true; }

    /// Summons a hero from its cards. Returns false, without a request, if that isn't possible.
    bool CallPetToAPI(int32_t pid, Answer CB);
    /// Asks the player to confirm the price, then buys a hero.
    static void BuyPet(const Ptr<Base_pet>& pet, std::function<void()> cb);

    /// Returns the name of a growth step (`User_pet::grow`), such as "Glow 3".
    std::string GetStarInfo(std::string_view grow);
    /// Returns the number of cards that a hero's next star costs.
    static int32_t GetCurUpStarNeedNum(const User_pet& userPet) { return CostOfRise(userPet).cards; }
    /// Returns the phase of a hero, from 1 to 3. It depends on the tier of the runes, and for main roles on the equipment.
    static int32_t GetCurrentPhase(const User_pet& up);

    /// Called when the attributes of a hero, or of the main role, have been calculated again.
    Signal<Ptr<User_pet>> onValueChanged, OnMainRoleValueChanged;
    /// Called after a reply with heroes has been loaded.
    Signal<> onValueChangedPetOne;
    /// Called when the player gets the first card of a hero, or summons one.
    Signal<> onPetNewChanged;
    Signal<> onUpdateUserFightPower;

    /// Called before a reply changes a hero, with the old state and the new row.
    std::function<void(const Ptr<User_pet>& before, const json::object& row)> CheckForUserPetAction;

    RecordList<User_pet> queue;
    Keywords UpdateKeyWord;
    /// The line-up that is used in the next battle.
    FormationType currFormation = FormationType::NORMAL;

    /// The heroes that players can have; other rows of this table are for enemies.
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
