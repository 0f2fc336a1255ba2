#pragma once

#include "platform/component.h"

/// Asks for the stamina that has grown back, as long as there is less than the most.
class RenewAction : public Component {
private:
    void OnStart() override;
    void UpdateTime();

    int32_t lastRequest = 0; // on the server's clock
};

/// Asks for the free stamina again whenever one of its hours begins or ends.
class ReNewBuyAction : public Component {
public:
    /// The interval between two of these moments in which the clock stands now, or -1. `moments` are seconds of the day.
    static int32_t IntervalAt(const std::vector<int32_t>& moments, int32_t secondOfDay);

    /// The server has answered.
    static Signal<>& OnServerCallBack();

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdateTime();

    std::vector<int32_t> listTimerRefresh;
    int32_t currentTimerIndex = -1, lastRequest = 0;
};
