#pragma once

#include "platform/gameobject.h"
#include "platform/orderedmap.h"

namespace M {

struct CharacterInfo;
struct MoveInfo;

namespace Battle {

class Character;

/// Damage by the time of the hit, the oldest first.
struct DamageRecord {
    void Add(double time, float damage);
    /// Returns the damage of all hits after `time`.
    float Since(double time) const;

    std::vector<std::pair<double, float>> hits;
};

/// What a fighter knows of another one that it has seen, or that has hurt it.
struct HateData {
    explicit HateData(Ref<GameObject> seen);
    bool IsGone() const;

    Ref<GameObject> obj;
    Ref<Character> character;
    int32_t damageTimes = 0;
    float totalDamageValue = 0, lastDamageValue = 0;
    float distance = 0; // when it was last looked at
    DamageRecord damageDic;
};

/// Something that a fighter can do: all its moves of one `moveMode`, and the buttons that start them.
struct AIActionData {
    void Add(const Ptr<MoveInfo>& move, float judgmentLength);
    bool HasMove(std::string_view moveName) const;

    std::vector<Ptr<MoveInfo>> moveList;
    std::vector<std::string> buttons; // as in Character::SetKeyState
    float pressTime = 0; // how long the buttons are held, in seconds; 0 is a tap
    bool autoSeek = false; // it may walk up to its target first
    bool autoLoop = false; // it goes on for as long as the buttons are held
    Ptr<MoveInfo> selectMove; // the one that was found to be possible
};

/// An attack or a skill as the tasks CheckRollAttack, CheckRollSkill and SkillChoose know it.
struct AIMoveData {
    std::string name, button;
    float distance = 0, aniLength = 0, chance = 0;
    int32_t id = 0;
    std::string idStr, chainIdStr; // its own, and that of the attack that follows it. Names of moves, since a chain has one skill
    int32_t beginFrame = 0, endFrame = 0; // when the next may follow
};

/// What the tasks of a running tree share. AiInitialize makes one whenever the tree is switched on.
class AIData {
public:
    /// Reads a row's `data`. What is no JSON object configures nothing.
    void InitJson(const std::string& data);
    /// Finds out what the fighter can do. With `checkFightData`, attacks and skills must be among the skills of its tables.
    void SearchSkill(bool checkFightData);
    /// A fighter that has changed its stance has other moves.
    void RefreshActions();
    AIActionData* FindAction(const std::string& name);

    /// The place in `AttackList` of the move of that name, or -1.
    int32_t AttackIndex(std::string_view id) const;
    int32_t AttackIndex(const MoveInfo* move) const;
    bool IsComplete() const { return !AttackList.empty() || !SkillList.empty(); }

    void CleanIgnoreList();
    void Ignore(const Ref<GameObject>& target);

    /// Returns a random guide position, or zero if there are none.
    glm::vec3 GetRandomGuidePos() const;
    /// Returns the next guide position, to the last one and back again; zero if there are fewer than two.
    glm::vec3 GetNextGuidePos(const glm::vec3& from);

    // The hate table

    /// Everybody in sight gets an entry, and distances are measured anew.
    void InitHateData();
    HateData* GetHateData(const Ref<GameObject>& who);
    /// A hit that the fighter took. Its damage stands in `to`.
    void UpdateHateData(CharacterInfo& from, CharacterInfo& to, double now);
    /// Whoever takes another one's place is hated for what that one did.
    void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now);
    /// Forgets those who are dead or have left the field, and this one.
    void CleanHateData(const Ref<GameObject>& who = {});
    /// Sorts the hate table by distance, the nearest first.
    void SortDistance();
    /// Who has struck most often comes first. Equals keep their order.
    void SortDamageTimes();

    Ref<GameObject> myObj; // the tree's own object, which goes with the fighter
    Ref<Character> myCharacter;
    bool isHurt = false;
    float bodyRadius = 0;
    OrderedMap<std::string, AIActionData> ActionDic; // by moveMode
    std::vector<HateData> hateDataList;
    std::vector<AIMoveData> AttackList, SkillList;
    float SkillTotalChance = 40; // percent; the row's `data` may name another one
    std::vector<Ref<GameObject>> SeeObjectList, IgnoreObjectList;
    std::vector<glm::vec3> guidePosList;
    DamageRecord damageDic; // that the fighter dealt
    json::object jsonData; // settings of tasks, by their titles
    bool hasJson = false;
    std::string message;
    bool isForward = true; // along guidePosList
    uint32_t life = 0; // counts how often the tree was switched on

private:
    void FillMoveLists();

    bool checkFightData_ = false;
    int32_t stance_ = -1; // whose moves are in ActionDic
};

}

}
