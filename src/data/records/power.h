#pragma once

#include "platform/component.h"

/// Watches the power of the player's team: shows its growth, and tells the server now and then. Lives on the main screen.
class UpDatePower : public Component {
public:
    /// One at a time.
    static void AddCompAction(GameObject& parent);

    /// The power that the player has been shown. Written, it is the player's record's, too.
    static int32_t powerOld();
    static void powerOld(int32_t power);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void updatePower();
    void Settle();
    void ShowGrowth();
    void Report();
};
