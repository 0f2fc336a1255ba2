#pragma once

#include "boot/role/rolechoice.h"

/// A screen for choosing a main role. The roles stand on a stage that the player turns; the one in front looks up.
class ChooseRoleController2 : public RoleChoice {
public:
    // Angles of the stage for the first and the second role.
    static constexpr float POSITION_0 = 260, POSITION_1 = 333;

private:
    void OnStart() override;
    void OnFrame() override;

    void OnDrag(const Touch& touch);
    void OnEndDrag();
    void OnClickChagePage(int32_t role);
    void SetAngle(float angle);
    /// Updates which role looks up, and which one returns to rest, at the stage's current angle.
    void ShowBands();
    void RollTo(int32_t role, double time, bool needSound);
    Routine Arrived(int32_t role, bool needSound);
    bool IsTurning() const { return rotTarY >= 0; }

    void OnClickBtnConfirm();
    Routine Enter();
    void SendToServerToGame();
    /// Creates the role with its default name, without asking for another.
    void SendToServer();
    /// Like SendToServer, but the player can choose again if no reply arrives.
    void SendToServer2();
    Routine WaitForServer();
    void Unlock();
    void Refused() override;

    enum class Status : uint8_t { Rests, LooksUp };

    Ref<GameObject> trans_stage;
    float angle_ = POSITION_0, begun_ = POSITION_0; // the current angle, and that at the beginning of the drag
    float rotTarY = -1; // the angle to which the stage turns by itself; below 0 if it doesn't turn
    double sweepTime = -1; // duration of the drag in seconds; below 0 without a drag
    int32_t direction = 0; // +1 is the direction towards the second role
    std::array<Status, 2> heroStatus {};
};
