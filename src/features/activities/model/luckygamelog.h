#pragma once

#include "data/base/port.h"

#include <map>

struct User_wheel_log;

/// A valuable prize from the lucky wheel, which is announced to all players.
struct GetLuckyGameAwardsVo {
    std::string name, data;
};

enum class LuckGameLogType : int32_t { MY, ALL };

/// The logs of the lucky wheel for each plan: the player's own draws, and the valuable ones of all players.
class Port_LuckyGameLog : public Port {
public:
    using Log = std::vector<Ptr<User_wheel_log>>;

    void Load(const json::value& value, LuckGameLogType logType) { InsertData(value, logType); }
    void LoadSpecialLog(const json::value& value) { InsertData(value, LuckGameLogType::ALL); }
    /// Adds the player's draws to the player's own log. With `ALL`, also adds the valuable ones among all draws to the log of all
    /// players.
    void InsertData(const json::value& value, LuckGameLogType logType);
    /// Returns a log with the newest draw first.
    Log& GetListUserLog(int32_t pid, LuckGameLogType logType) { return dictLog[logType][pid]; }
    void ClearData() { dictLog.clear(); }
    void Destroy() override;

    /// Sent with the valuable draws among those that were just inserted.
    Signal<std::vector<GetLuckyGameAwardsVo>> OnInsertData;

private:
    std::map<LuckGameLogType, std::map<int32_t, Log>> dictLog;
};
