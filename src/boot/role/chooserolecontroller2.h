#pragma once

#include "boot/role/rolechoice.h"

/// The roles stand on a stage that the player turns; whoever comes to the front looks up.
class ChooseRoleController2 : public RoleChoice {
public:
    // The stage's angles for the first role and for the second.
    static constexpr float POSITION_0 = 260, POSITION_1 = 333;

private:
    void OnStart() override;
    void OnFrame() override;

    void OnDrag(const Touch& touch);
    void OnEndDrag();
    void OnClickChagePage(int32_t role);
    void SetAngle(float angle);
    /// Who looks up and who goes back to rest, as the stage passes.
    void ShowBands();
    void RollTo(int32_t role, double time, bool needSound);
    Routine Arrived(int32_t role, bool needSound);
    bool IsTurning() const { return rotTarY >= 0; }

    void OnClickBtnConfirm();
    Routine Enter();
    void SendToServerToGame();
    /// Creates the role without asking for a name. It keeps its own one.
    void SendToServer();
    /// Like SendToServer, but the player can choose again if no reply arrives.
    void SendToServer2();
    Routine WaitForServer();
    void Unlock();
    void Refused() override;

    enum class Status : uint8_t { Rests, LooksUp };

    Ref<GameObject> trans_stage;
    float angle_ = POSITION_0, begun_ = POSITION_0; // now, and when the drag began
    float rotTarY = -1; // where a roll leads; below 0: none runs
    double sweepTime = -1; // of the drag; below 0: none
    int32_t direction = 0; // +1: towards the second role
    std::array<Status, 2> heroStatus {};
};
