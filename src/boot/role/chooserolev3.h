#pragma once

#include "boot/role/rolechoice.h"

namespace stage {
class Eye;
}

/// The camera stands before one of the roles; a drag turns it to the other.
class ChooseRoleV3 : public RoleChoice {
private:
    void OnStart() override;

    void OnEndDrag(const Touch& touch);
    void OnClickRole(int32_t role);
    /// The camera goes to a role, or stands there at once.
    void Turn(int32_t role, double seconds);
    void Greet(std::string_view rest);
    void Arrived();

    void OnClickBtnRandomName();
    void OnClickBtnConfirm();
    Routine Enter();
    void Refused() override;

    Ref<stage::Eye> eye;
    glm::vec3 view { 0 }, target { 0 }; // where the camera stands for the first role, and looks; the other's mirrors it
    Ref<Input> txt_input;
    Ref<Button> btnRand;
    bool isCameraAnimation = false;
    int32_t wanted = 0; // the role that was touched last
    std::array<bool, 2> wasShown {}; // a role introduces itself once
    float dragXValueOnDrag = 20;
};
