#pragma once

#include "boot/role/chooserolecontroller.h"

/// The screen on which a player adds another main role. The town and its screens are hidden meanwhile.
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
