#pragma once

#include "platform/gameobject.h"
#include "platform/orderedmap.h"

namespace M {

struct CharacterInfo;
struct MoveInfo;

namespace Battle {

class Character;

/// Records damage with the time of each hit in seconds, oldest first.
struct DamageRecord {
    /// Adds damage. The hits of the same moment share an entry.
    void Add(double time, float damage);
    /// Returns the damage of all hits after `time`.
    float Since(double time) const;

    std::vector<std::pair<double, float>> hits;
};

/// An entry of a fighter's hate table: another fighter whom it has seen or who has hurt it.
struct HateData {
    explicit HateData(Ref<GameObject> seen);
    bool IsGone() const;

    Ref<GameObject> obj;
    Ref<Character> character;
    int32_t damageTimes = 0;
    float totalDamageValue = 0, lastDamageValue = 0;
    float distance = 0; // distance in metres at the last update of the entry
    DamageRecord damageDic;
};

/// An action that a fighter can choose: all its moves with the same `moveMode`, and the buttons that start them.
struct AIActionData {
    /// Adds a move, and derives from it which buttons the AI presses and for how long. `judgmentLength` is the length of its
    /// `judgmentMove` in seconds, or 0.
    void Add(const Ptr<MoveInfo>& move, float judgmentLength);
    bool HasMove(std::string_view moveName) const;

    std::vector<Ptr<MoveInfo>> moveList;
    std::vector<std::string> buttons; // names as in Character::SetKeyState
    float pressTime = 0; // seconds to hold the buttons; 0 means a tap
    bool autoSeek = false; // true: the fighter may walk up to its target first
    bool autoLoop = false; // true: the move repeats while the buttons are held
    Ptr<MoveInfo> selectMove; // the first of the moves that was possible at the last check
};

/// An attack or a skill, as the tasks CheckRollAttack, CheckRollSkill and SkillChoose use it.
struct AIMoveData {
    std::string name, button;
    float distance = 0, aniLength = 0, chance = 0;
    int32_t id = 0;
    // names of the move and of the attack that can follow it. Names instead of ids, as all moves of a chain have the same skill
    std::string idStr, chainIdStr;
    int32_t beginFrame = 0, endFrame = 0; // frames between which the next attack can begin
};

/// Data that the tasks of a running behaviour tree share. AiInitialize creates it each time that the tree is enabled.
class AIData {
public:
    /// Reads the column `data` of the fighter's row in base_ai. Anything but a JSON object is ignored.
    void InitJson(const std::string& data);
    /// Collects the moves that the fighter has. With `checkFightData`, only attacks and skills that are among the skills of its combat data
    /// count.
    void SearchSkill(bool checkFightData);
    /// Collects the moves again if the fighter has changed its stance, as each stance has its own moves.
    void RefreshActions();
    /// Returns the action with this name, or null if the fighter has none in its present stance.
    AIActionData* FindAction(const std::string& name);

    /// The index in `AttackList` of the move with this name, or -1.
    int32_t AttackIndex(std::string_view id) const;
    int32_t AttackIndex(const MoveInfo* move) const;
    bool IsComplete() const { return !AttackList.empty() || !SkillList.empty(); }

    /// Forgets those ignored targets that aren't on the field any more.
    void CleanIgnoreList();
    void Ignore(const Ref<GameObject>& target);

    /// Returns a random guide position, or zero if there are none.
    glm::vec3 GetRandomGuidePos() const;
    /// Returns the guide position after the nearest one. The fighter walks to and fro between the first and the last. Zero if there are
    /// fewer than two.
    glm::vec3 GetNextGuidePos(const glm::vec3& from);

    // The hate table

    /// Adds an entry for everybody in `SeeObjectList`, and updates their distances.
    void InitHateData();
    /// Returns the entry of a fighter in the hate table, or null.
    HateData* GetHateData(const Ref<GameObject>& who);
    /// Records a hit that the fighter took. The damage is read from `to`.
    void UpdateHateData(CharacterInfo& from, CharacterInfo& to, double now);
    /// Transfers the entry of one fighter to another who takes its place, for example when a player changes heroes.
    void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now);
    /// Removes the entries of `who` and of all who are dead or not on the field.
    void CleanHateData(const Ref<GameObject>& who = {});
    /// Sorts the hate table by distance, the nearest first.
    void SortDistance();
    /// Sorts the hate table by number of hits, most first. The order of equal entries doesn't change.
    void SortDamageTimes();

    Ref<GameObject> myObj; // the object of the tree, a child of the fighter's object
    Ref<Character> myCharacter;
    bool isHurt = false;
    float bodyRadius = 0;
    OrderedMap<std::string, AIActionData> ActionDic; // by moveMode
    std::vector<HateData> hateDataList;
    std::vector<AIMoveData> AttackList, SkillList;
    float SkillTotalChance = 40; // percent; `data` of the base_ai row can change it
    std::vector<Ref<GameObject>> SeeObjectList, IgnoreObjectList;
    std::vector<glm::vec3> guidePosList;
    DamageRecord damageDic; // damage that the fighter has dealt
    json::object jsonData; // settings for single tasks, by the titles of the tasks
    bool hasJson = false;
    std::string message;
    bool isForward = true; // direction of the patrol along guidePosList
    uint32_t life = 0; // increases each time that the tree is enabled

private:
    void FillMoveLists();

    bool checkFightData_ = false;
    int32_t stance_ = -1; // the stance whose moves ActionDic contains
};

}

}
