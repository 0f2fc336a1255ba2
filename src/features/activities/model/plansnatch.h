#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

#include <map>

struct User_Plan_Snatch;
struct User_planSnatchLog;
struct User_snatch;

/// The current draws of all plans in which players buy shares of a prize, and one of them wins it.
class Port_PlanSnatch : public Port {
public:
    void Load(const json::value& value);
    void LoadUserSnatch(const json::value& value);
    void Destroy() override;

    /// Returns the current draw for a prize, or null.
    Ptr<User_Plan_Snatch> GetDataBuyID(int32_t pid, int32_t snid) const;

    Signal<> onValueChanged;
    /// The record of how many shares the player has bought; null before the first reply.
    Ptr<User_snatch> userSnatch;

private:
    std::map<std::pair<int32_t, int32_t>, Ptr<User_Plan_Snatch>> draws_; // by plan and prize
};

/// The latest winners in these plans, among all players and of the player alone: the newest ten of each plan.
class Port_PlanSnatchLog : public Port {
public:
    using Log = RecordList<User_planSnatchLog>;

    void Load(const json::value& value) { LoadInto(all_, value); }
    void LoadMy(const json::value& value) { LoadInto(my_, value); }
    void Destroy() override;

    const std::vector<Ptr<User_planSnatchLog>>& GetDataAll(int32_t pid) { return all_[pid].All(); }
    const std::vector<Ptr<User_planSnatchLog>>& GetDataMy(int32_t pid) { return my_[pid].All(); }

    Signal<> onValueChanged;

private:
    using Logs = std::map<int32_t, Log>;
    void LoadInto(Logs& logs, const json::value& value);

    Logs all_, my_;
};
