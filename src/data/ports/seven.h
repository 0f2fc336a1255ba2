#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct Base_seven;
struct User_plan_seven_box;
struct User_seven;
struct User_sevenGamesShop;

/// The steps of progress in the seven days, each with its award.
struct FlockData {
    std::vector<std::string> awards, flockNum;
};

/// The event of the first seven days.
class Port_Seven : public Port {
public:
    Port_Seven();

    void LoadBaseSeven(const json::value& value);
    void Load(const json::value& value);
    void LoadShop(const json::value& value);
    void LoadUserSevenBox(const json::value& value);

    Ptr<User_seven> GetUserSeven(int32_t sid) const { return queue.Find(sid); }
    Ptr<User_sevenGamesShop> GetUserSevenShop(int32_t sid) const { return queueShop.Find(sid); }
    const ::FlockData& FlockData();

    bool IsOpenActivityCrazy() const;
    bool IsCanGetFlockPrize();
    bool IsCanGetDayTab(const Ptr<User_seven>& task) const;
    bool IsCanGetDayTab(int32_t day, int32_t index) const;
    bool IsCanGetDay(int32_t day) const;
    /// Whether the player has the hero that this day offers.
    bool IsHaveActivityHero(int32_t day) const;

    Signal<> onValueChanged;
    RecordList<User_seven> queue;
    RecordList<User_sevenGamesShop> queueShop;
    /// Server seconds: until then it runs, and awards can be taken.
    int32_t sevenActEndTime = 0, sevenActAwardTime = 0;
    /// By day and page.
    std::vector<Ptr<Base_seven>> listBaseSeven;
    Ptr<User_plan_seven_box> UserPlanSevenBox;

private:
    std::vector<Ptr<Base_seven>> RowsOf(int32_t day) const;

    std::optional<::FlockData> _flockData;
};
