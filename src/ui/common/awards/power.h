#pragma once

#include "platform/component.h"

/// A component of the main screen that watches the fight power of the player's team. It shows a notice when the power has grown, and
/// reports the power to the server from time to time.
class UpDatePower : public Component {
public:
    /// Adds the component to a screen, unless there is one already.
    static void AddCompAction(GameObject& parent);

    /// The fight power that was last shown to the player. Setting it also changes the player's record.
    static int32_t powerOld();
    static void powerOld(int32_t power);

private:
    void OnStart() override;
    void OnDestroy() override;
    /// Called when the fight power may have changed. The growth is shown a moment later.
    void updatePower();
    void Settle();
    void ShowGrowth();
    void Report();

    int32_t toJavaTime = 0; // when the power was last reported to the server
};
