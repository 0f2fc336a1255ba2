#pragma once

#include "data/dungeons/port.h"
#include "data/dungeons/rows.h"

struct User_copyactivity_outcast;
struct User_copyactivity_outcast_box;

/// The side stories. Their chapters consist of stages, and these of passes, which are the single fights. Stars open boxes with awards.
class Port_copySwordsman : public Port {
public:
    using Answer = Port_copy::Answer;
    using Copies = std::vector<Ptr<User_copyactivity_outcast>>;

    Port_copySwordsman();

    void Load(const json::value& value);
    void LoadBox(const json::value& value);

    std::vector<Ptr<Base_copyactivity_outcast>> ListBase(std::string_view where) const;
    Ptr<Base_copyactivity_outcast> BaseFirst(std::string_view where) const;

    const Copies& GetCopyAll() const { return queue.All(); }
    Ptr<User_copyactivity_outcast> GetCopyBuyID(int32_t cid) const { return queue.Find(cid); }
    bool isOpenCopyID(int32_t cid) const { return GetCopyBuyID(cid) != nullptr; }

    int32_t GetAllStar(int32_t chapter, int32_t stage) const;
    /// Returns the player's record of the very first stage of a chapter, or null.
    Ptr<User_copyactivity_outcast> GetFirstByChapter(int32_t chapter) const;
    Copies GetByChapterAndStage(int32_t chapter, int32_t stage) const;
    /// Returns whether the first fight of the stage is unlocked, and the player has the level for it.
    bool isOpenChapterID(int32_t chapter, int32_t stage) const;
    /// Returns whether the player has won all fights of a stage. The second function checks only the last one.
    bool isPassChapterID(int32_t chapter, int32_t stage);
    /// Returns whether the player has won the last pass of the stage.
    bool isPassAll(int32_t chapter, int32_t stage);
    /// Return the furthest fight of a chapter, or with `isComplete` 1 the furthest that the player has won. The first function
    /// considers only fights that the player's level opens.
    Ptr<User_copyactivity_outcast> getLastCopy(int32_t chapter, int32_t isComplete) const;
    Ptr<User_copyactivity_outcast> getLastCopyBuyChapter(int32_t chapter, int32_t isComplete) const;
    /// Returns whether the fight is the last one of its stage.
    bool IsLastInPart(int32_t cid);
    std::vector<Ptr<FightEnemy>> GetEnemysInCopy(const Base_copyactivity_outcast& row) const;

    /// Returns the player's record of the star boxes of a stage, or null.
    Ptr<User_copyactivity_outcast_box> GetUserStarBoxByCid(int32_t chapter, int32_t stage) const;
    /// Returns how many star boxes of a stage the player can open now.
    int32_t GetStagePrizeCanGetNum(int32_t chapter, int32_t stage);

    /// Returns whether the player may fight at the stage now. If not, `isTip` shows the reason, and with `isTipOpen` also offers to buy
    /// missing stamina.
    static bool isCanFight(int32_t cid, bool isTip, bool isTipOpen);
    /// Asks the server for a fight at a stage. `fight` starts it when the server has agreed.
    void GoFightApi(int32_t cid, Answer answer, stages::Fight fight = {});
    void ToFightCB(const json::object&, int32_t) { }
    /// Has the server sweep a stage `num` times, which gives the awards without a fight.
    void SweepToJava(int32_t num, int32_t cid, Answer answer);
    /// Has the server reset the attempts of today at a stage.
    void ResetFightNumToJava(int32_t cid, Answer answer);

    Signal<Ptr<User_copyactivity_outcast>> onValueChanged;
    Signal<Ptr<User_copyactivity_outcast_box>> onValueChangeBox;
    RecordList<User_copyactivity_outcast> queue;
    RecordList<User_copyactivity_outcast_box> queueBox;

private:
    CachedTable<Base_copyactivity_outcast> rows_ { "base_copyactivity_outcast" };
    CachedTable<Base_copyactivity_outcast_box> boxes_ { "base_copyactivity_outcast_box", "star" };
};
