#pragma once

#include "data/ports/port.h"

#include <map>

struct User_wheel_log;

/// A draw worth telling everybody.
struct GetLuckyGameAwardsVo {
    std::string name, data;
};

enum class LuckGameLogType : int32_t { MY, ALL };

/// The draws of the lucky wheel, by plan: the player's own, and the notable ones of all.
class Port_LuckyGameLog : public Port {
public:
    using Log = std::vector<Ptr<User_wheel_log>>;

    void Load(const json::value& value, LuckGameLogType logType) { InsertData(value, logType); }
    void LoadSpecialLog(const json::value& value) { InsertData(value, LuckGameLogType::ALL); }
    void InsertData(const json::value& value, LuckGameLogType logType);
    /// The newest first.
    Log& GetListUserLog(int32_t pid, LuckGameLogType logType) { return dictLog[logType][pid]; }
    void ClearData() { dictLog.clear(); }
    void Destroy() override;

    /// The notable draws that came with an insertion.
    Signal<std::vector<GetLuckyGameAwardsVo>> OnInsertData;

private:
    std::map<LuckGameLogType, std::map<int32_t, Log>> dictLog;
};
