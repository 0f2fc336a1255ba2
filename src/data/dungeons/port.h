#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/stages.h"

struct User_copy;

/// The player's progress in the main dungeon, which has chapters of stages in three difficulties. It decides which stages can be fought,
/// and starts fights and sweeps (fights that are won without being played).
class Port_copy : public Port {
public:
    using Answer = stages::Answer;
    using Refused = std::function<void(const json::object& reply, const std::string& error)>;

    Port_copy();

    void Load(const json::value& value);

    Ptr<Base_copy> GetBaseByID(int32_t id) { return ListBaseCopy.Find(id); }
    /// Returns the stages that meet an SQL condition.
    std::vector<Ptr<Base_copy>> ListBase(std::string_view where) const;

    const std::vector<Ptr<User_copy>>& GetCopyAll() const { return queue.All(); }
    /// Returns the record of a teaching stage. These belong to no chapter, so they are in a separate list.
    Ptr<User_copy> hasTeachCopyByID(int32_t id) const { return TeachCopyList.Find(id); }
    Ptr<User_copy> GetCopyBuyID(int32_t cid) const { return queue.Find(cid); }
    /// Returns the player's record of any stage, even a teaching stage, or null if it is locked.
    Ptr<User_copy> GetSection(int32_t cid) const;
    bool isOpenCopyID(int32_t cid) const { return GetCopyBuyID(cid) != nullptr; }

    /// Returns how many stars the player has won in a chapter.
    int32_t GetAllStar(int32_t partID, int32_t copyType) const;
    Ptr<User_copy> GetFirstByChapter(int32_t chapterID, int32_t copyType) const;
    Ptr<Base_copy> GetLastByChapter(int32_t chapterID, int32_t copyType);
    /// Returns whether the first stage of the chapter is unlocked, and the player has the level for it.
    bool isOpenChapterID(int32_t chapterID, int32_t copyType) const;
    /// Returns whether the player has won all stages of a chapter. The second function checks only the last one.
    bool isPassChapterID(int32_t chapter, int32_t copyType);
    bool isPassAll(int32_t chapter, int32_t type);
    /// Returns the furthest stage that the player's level opens, or with `isComplete` 1 the furthest that the player has passed.
    Ptr<User_copy> getLastCopy(int32_t copyType, int32_t isComplete) const;
    /// The same within a chapter, whatever the player's level is.
    Ptr<User_copy> getLastCopyBuyChapter(int32_t chapter, int32_t copyType, int32_t isComplete) const;
    /// Returns whether the stage is the last one of its chapter.
    bool IsLastInPart(int32_t cid);
    /// Returns each kind of enemy once, bosses last.
    std::vector<Ptr<FightEnemy>> GetEnemysInCopy(const Base_copy& row) const;

    /// Returns whether the player may fight at the stage now. If not, `isTip` shows the reason, and `isTipOpen` also offers to buy what is
    /// missing.
    static bool isCanFight(int32_t cid, bool isFrenzy, bool isTip, bool isTipOpen);
    /// Tells the player which stage must be won to unlock this one.
    void TipNoOpenCopy(int32_t cid);
    /// Returns whether the last fight has just unlocked a feature that a guide introduces.
    bool hasOpenFunc(int32_t oldLv) const;
    bool hasSkillPut() const { return false; }

    /// Asks the server for a fight at a stage. `fight` starts it when the server has agreed.
    void GoFightApi(int32_t cid, int32_t frenzy, Answer answer, stages::Fight fight = {}, Refused refused = {});
    /// Starts a fight after the server has allowed it.
    void ToFightCB(const json::object& reply, int32_t id);
    /// Have the server sweep a stage several times, and reset its attempts of today.
    void SweepToJava(int32_t num, int32_t cid, Answer answer);
    void ResetFightNumToJava(int32_t cid, Answer answer);

    Signal<Ptr<User_copy>> onValueChanged;
    RecordList<User_copy> queue, TeachCopyList;
    CachedTable<Base_copy> ListBaseCopy { "base_copy" };

private:
    void AddUserCopy(const json::object& row);
};
