#pragma once

#include "platform/component.h"

/// Watches the power of the player's team: shows when it grew, and tells the server now and then. Lives on the main
/// screen.
class UpDatePower : public Component {
public:
    /// Adds the component to a screen, unless there is one already.
    static void AddCompAction(GameObject& parent);

    /// The power that the player has been shown. Written, it becomes that of the player's record, too.
    static int32_t powerOld();
    static void powerOld(int32_t power);

private:
    void OnStart() override;
    void OnDestroy() override;
    void updatePower();
    void Settle();
    void ShowGrowth();
    void Report();

    int32_t toJavaTime = 0; // when the server was told last
};
