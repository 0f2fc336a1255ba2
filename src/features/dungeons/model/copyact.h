#pragma once

#include "data/dungeons/port.h"

struct Base_copyActivity;
struct User_copyActNum;
struct User_copyActivity;

/// The dungeons of activities, and how often each chapter was fought.
class Port_copyActivity : public Port {
public:
    Port_copyActivity();

    void Load(const json::value& value);
    void LoadNum(const json::value& value);

    const std::vector<Ptr<User_copyActivity>>& GetCopyAll() const { return queue.All(); }
    const std::vector<Ptr<User_copyActNum>>& GetCopyAllNum() const { return queueNum.All(); }
    Ptr<User_copyActivity> GetCopyBuyID(int32_t cid) const { return queue.Find(cid); }
    Ptr<User_copyActivity> GetSection(int32_t cid) const { return queue.Find(cid); }
    bool isOpenCopyID(int32_t cid) const { return GetCopyBuyID(cid) != nullptr; }
    bool isOpenChapterID(int32_t chapter) const;
    /// Returns the record of the furthest stage, or null if there is no record.
    Ptr<User_copyActivity> GetCopyLast() const;
    /// Returns the records of a chapter, the furthest stage first.
    std::vector<Ptr<User_copyActivity>> GetCopyBuyChapterID(int32_t chapter) const;
    Ptr<User_copyActNum> GetCopyNumBuyChapter(int32_t chapter) const;
    std::vector<Ptr<FightEnemy>> GetEnemysInCopy(const Base_copyActivity& row) const;

    /// Asks the server for a fight at a stage.
    void GoFightApi(int32_t cid, Port_copy::Answer answer);

    Signal<Ptr<User_copyActivity>> onValueChanged;
    Signal<Ptr<User_copyActNum>> onValueChangedNum;
    RecordList<User_copyActivity> queue;
    RecordList<User_copyActNum> queueNum;
};
