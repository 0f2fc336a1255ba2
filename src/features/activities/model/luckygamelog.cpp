#include "features/activities/model/luckygamelog.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/player/port.h"

static const bool registered = PlanPort<Port_LuckyGameLog>::Register() && OnBroadcast("Wheel", [](const json::object& push) {
    DataPort::activityYY->planLuckGameLog->InsertData(push.at("wheel_log"), LuckGameLogType::ALL);
});

void Port_LuckyGameLog::InsertData(const json::value& value, LuckGameLogType logType)
{
    std::vector<GetLuckyGameAwardsVo> notices;
    ForEachRow(value, [&](const json::object& row) {
        const auto draw = NewRecord<User_wheel_log>(row);
        if (draw->uid == DataPort::user->Uid())
            dictLog[LuckGameLogType::MY][draw->pid].push_back(draw);
        if (logType != LuckGameLogType::ALL || (draw->type != 2 && draw->type != 3)) // types 2 and 3 are valuable
            return;
        dictLog[LuckGameLogType::ALL][draw->pid].push_back(draw);
        if (value.is_array())
            notices.push_back({ draw->name, draw->content });
    });
    for (auto& [type, plans] : dictLog) {
        for (auto& [pid, log] : plans) {
            std::ranges::stable_sort(log, std::greater(), [](const auto& draw) { return draw->time; });
            log.resize(std::min<size_t>(log.size(), type == LuckGameLogType::ALL ? 20 : 30));
        }
    }
    OnInsertData(notices);
}

void Port_LuckyGameLog::Destroy()
{
    OnInsertData.RemoveAll();
    ClearData();
}
