#pragma once

#include "data/dungeons/port.h"
#include "data/dungeons/rows.h"

struct User_copyactivity_campaign;

/// The campaign, whose stages are fought with tickets.
class Port_copyCampaign : public Port {
public:
    using Answer = Port_copy::Answer;
    using Copies = std::vector<Ptr<User_copyactivity_campaign>>;

    Port_copyCampaign();

    void Load(const json::value& value);

    std::vector<Ptr<Base_copyactivity_campaign>> ListBase(std::string_view where) const;
    Ptr<Base_copyactivity_campaign> BaseFirst(std::string_view where) const;

    const Copies& GetCopyAll() const { return queue.All(); }
    Ptr<User_copyactivity_campaign> GetCopyBuyID(int32_t cid) const { return queue.Find(cid); }
    bool isOpenCopyID(int32_t cid) const { return GetCopyBuyID(cid) != nullptr; }

    // Campaign chapters aren't divided into stages. Some functions still have a second parameter, because the other dungeons' functions
    // have it.
    int32_t GetAllStar(int32_t chapter, int32_t stage = 0) const;
    Ptr<User_copyactivity_campaign> GetFirstByChapter(int32_t chapter, int32_t type, int32_t pass) const;
    Copies GetByChapterAndStage(int32_t chapter, int32_t stage = 0) const;
    bool isOpenChapterID(int32_t chapter, int32_t type = 0) const;
    /// Returns whether the player has won all stages of a chapter. The second function checks only the last one.
    bool isPassChapterID(int32_t chapter, int32_t type);
    /// Returns whether the player has won the last stage of the chapter.
    bool isPassAll(int32_t chapter, int32_t type);
    /// Return the furthest stage of a chapter, or with `isComplete` 1 the furthest that the player has passed. The first function
    /// considers only stages that the player's level opens.
    Ptr<User_copyactivity_campaign> getLastCopy(int32_t chapter, int32_t isComplete) const;
    Ptr<User_copyactivity_campaign> getLastCopyBuyChapter(int32_t chapter, int32_t isComplete) const;
    /// Returns whether the stage is the last one of its chapter.
    bool IsLastInPart(int32_t cid);
    std::vector<Ptr<FightEnemy>> GetEnemysInCopy(const Base_copyactivity_campaign& row) const;

    /// Returns whether the player may fight at the stage now. If not, `isTip` shows the reason, and `isTipOpen` also offers to buy what is
    /// missing.
    static bool isCanFight(int32_t cid, bool isTip, bool isTipOpen);
    /// Asks the server for a fight at a stage. `fight` starts it when the server has agreed.
    void GoFightApi(int32_t cid, Answer answer, stages::Fight fight = {});
    void ToFightCB(const json::object&, int32_t) { }

    Signal<Ptr<User_copyactivity_campaign>> onValueChanged;
    RecordList<User_copyactivity_campaign> queue;

private:
    CachedTable<Base_copyactivity_campaign> rows_ { "base_copyactivity_campaign" };
};
