#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct Base_seven;
struct User_plan_seven_box;
struct User_seven;
struct User_sevenGamesShop;

/// Steps of progress during the seven days, each with its reward.
struct FlockData {
    std::vector<std::string> awards, flockNum;
};

/// Events of seven days with tasks, offers and boxes for each day. Several can run at once; `pid` is the id of their plan, and 0 means all
/// of them.
class Port_Seven : public Port {
public:
    Port_Seven();

    /// Loads rows of the events. They replace all older rows of the same plan.
    void LoadBaseSeven(const json::value& value);
    void Load(const json::value& value);
    void LoadShop(const json::value& value);
    void LoadUserSevenBox(const json::value& value);
    /// Loads the parts of the reply to "PlanSevenAct.open" that only the screens of these events need.
    void LoadPlan(const json::object& reply);

    Ptr<User_seven> GetUserSeven(int32_t sid) const { return queue.Find(sid); }
    Ptr<User_sevenGamesShop> GetUserSevenShop(int32_t sid) const { return queueShop.Find(sid); }
    const ::FlockData& FlockData();

    /// Returns whether rewards of the seven days can still be collected.
    bool IsOpenActivityCrazy() const;
    /// Returns whether a reward for the steps of progress is ready.
    bool IsCanGetFlockPrize();
    /// Return whether the player can collect a prize: for a task, for a page of a day, or for anything of a day.
    bool IsCanGetDayTab(const Ptr<User_seven>& task) const;
    bool IsCanGetDayTab(int32_t day, int32_t index, int32_t pid = 0) const;
    bool IsCanGetDay(int32_t day, int32_t pid = 0) const;
    /// Returns whether the player already owns the hero that this day offers.
    bool IsHaveActivityHero(int32_t day) const;

    Signal<> onValueChanged;
    RecordList<User_seven> queue;
    RecordList<User_sevenGamesShop> queueShop;
    /// When the event ends, and until when rewards can be collected, in server seconds.
    int32_t sevenActEndTime = 0, sevenActAwardTime = 0;
    /// Sorted by day and page.
    std::vector<Ptr<Base_seven>> listBaseSeven;
    /// Returns the rows of a day (0: of all days) in one event (0: in all events).
    std::vector<Ptr<Base_seven>> RowsOf(int32_t day, int32_t pid = 0) const;
    /// The player's points in each plan, and the boxes that were opened for them.
    RecordList<User_plan_seven_box> UserPlanSevenBox;

private:
    std::optional<::FlockData> _flockData;
};
