#pragma once

#include "boot/role/chooserolecontroller.h"

/// In the town a player takes another main role. The town and its screens make way meanwhile.
class ChangeMainRoleAddController : public ChooseRoleController {
private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnBackKey() override { Leave(); }

    void SetButtonStatus() override;
    void SendToServer() override;
    void Added();
    void Leave();
    static void ShowTown(bool isShown);

    Ref<Widget> obj_click, obj_unclick;
};
