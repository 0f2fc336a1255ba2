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

/// The events of seven days: tasks, offers and boxes for each day. Several can run at a time as plans; `pid` is the plan. Where a
/// question leaves it out, all of them count.
class Port_Seven : public Port {
public:
    Port_Seven();

    void LoadBaseSeven(const json::value& value);
    void Load(const json::value& value);
    void LoadShop(const json::value& value);
    void LoadUserSevenBox(const json::value& value);
    /// Loads what only the screens of these events read in the reply of "PlanSevenAct.open".
    void LoadPlan(const json::object& reply);

    Ptr<User_seven> GetUserSeven(int32_t sid) const { return queue.Find(sid); }
    Ptr<User_sevenGamesShop> GetUserSevenShop(int32_t sid) const { return queueShop.Find(sid); }
    const ::FlockData& FlockData();

    bool IsOpenActivityCrazy() const;
    bool IsCanGetFlockPrize();
    bool IsCanGetDayTab(const Ptr<User_seven>& task) const;
    bool IsCanGetDayTab(int32_t day, int32_t index, int32_t pid = 0) const;
    bool IsCanGetDay(int32_t day, int32_t pid = 0) const;
    /// Whether the player has the hero that this day offers.
    bool IsHaveActivityHero(int32_t day) const;

    Signal<> onValueChanged;
    RecordList<User_seven> queue;
    RecordList<User_sevenGamesShop> queueShop;
    /// Server seconds: until then it runs, and awards can be taken.
    int32_t sevenActEndTime = 0, sevenActAwardTime = 0;
    /// By day and page.
    std::vector<Ptr<Base_seven>> listBaseSeven;
    /// Returns the rows of one day, or of all days for 0.
    std::vector<Ptr<Base_seven>> RowsOf(int32_t day, int32_t pid = 0) const;
    /// The points of each plan, and the boxes taken for them.
    RecordList<User_plan_seven_box> UserPlanSevenBox;

private:
    std::optional<::FlockData> _flockData;
};
