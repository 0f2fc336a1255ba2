#pragma once

#include "platform/component.h"

/// Requests the data about free stamina whenever a period in which it is available begins or ends.
class ReNewBuyAction : public Component {
public:
    /// Returns the index of the interval between two of the `moments` that contains `secondOfDay`, or -1. `moments` are seconds of the day.
    static int32_t IntervalAt(const std::vector<int32_t>& moments, int32_t secondOfDay);

    /// Emitted when the server has sent the new data.
    static Signal<>& OnServerCallBack();

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdateTime();

    std::vector<int32_t> listTimerRefresh;
    int32_t currentTimerIndex = -1, lastRequest = 0;
};
