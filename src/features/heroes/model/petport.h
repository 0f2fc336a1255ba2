#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/heroes.h"
#include "data/tables/levels.h"
#include "data/tables/skills.h"

struct User_pet;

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

/// The player's heroes, the main role among them.
class PetPort : public Port {
public:
    using Heroes = std::vector<Ptr<User_pet>>;

    PetPort();

    void Load(const json::value& value);

    const Heroes& GetAllUserPet() const { return queue.All(); }
    Ptr<User_pet> GetRoleMain() const;
    Ptr<User_pet> GetUserPetPID(int32_t pid) const { return queue.Find(pid); }
    /// The heroes of a line-up in its order, empty places left out.
    Heroes GetUserPetsInPosition(FormationType type) const;
    /// Who fights in `currFormation`: its lieutenant stands in the last place and only helps. Without anybody the main
    /// role fights alone.
    Heroes GetUserPetsForFight() const;
    Heroes GetUserPetsForFightFollow() const { return GetFormationFuJiang(currFormation); }
    /// The lieutenant of a line-up, or nobody.
    Heroes GetFormationFuJiang(FormationType type) const;
    std::string GetFormationValue(FormationType type) const;
    /// Of the head costume that the main role wears; empty when there is none.
    std::string getMainRoleHeadIconName() const;
    /// The face of a hero: main roles have that of their costume.
    static std::string GetDressIconByDressID(const Ptr<Base_pet>& pet, int32_t dressid);

    Ptr<Base_pet> SelectFirstBase(int32_t id) { return ListBase.Find(id); }

    /// A source of attributes has changed: heroes are worked out anew once the whole reply is loaded.
    void AddKeyWord(const std::string& key, int32_t data = 1) { UpdateKeyWord.emplace(key, data); }
    void UpdateRolePet(const std::vector<std::string>& sources);
    void KeyWordClear() { UpdateKeyWord.clear(); }

    /// The powers of all line-ups are worked out anew at the next question.
    void UpdatePower();

    Signal<> onUpdateUserFightPower;
    Signal<Ptr<User_pet>> onValueChanged;
    /// After heroes were worked out anew.
    Signal<> onValueChangedRole;

    RecordList<User_pet> queue;
    std::map<std::string, int32_t> UpdateKeyWord;
    FormationType currFormation = FormationType::NORMAL;

    /// Heroes that players can have.
    CachedTable<Base_pet> ListBase { "base_pet", "", "isShow = 1" };
    CachedTable<Base_exp> ListBaseExp { "base_exp" };
    CachedTable<Base_skill> ListBaseSkill { "base_skill" };
    CachedTable<Base_skill_damage> ListBaseSkillDamage { "base_skill_damage" };
    CachedTable<Base_skill_open> listBaseOpen { "base_skill_open" };
};
