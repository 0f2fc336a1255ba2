#pragma once

#include "boot/role/rolechoice.h"

namespace stage {
class Eye;
}

/// A screen for choosing a main role. The camera shows one of two roles, and a drag turns it to the other.
class ChooseRoleV3 : public RoleChoice {
private:
    void OnStart() override;

    void OnEndDrag(const Touch& touch);
    void OnClickRole(int32_t role);
    /// Moves the camera to a role within so many seconds, or at once for 0.
    void Turn(int32_t role, double seconds);
    void Greet(std::string_view rest);
    void Arrived();

    void OnClickBtnRandomName();
    void OnClickBtnConfirm();
    Routine Enter();
    void Refused() override;

    Ref<stage::Eye> eye;
    // position of the camera for the first role, and the point at which it looks; both are mirrored for the other role
    glm::vec3 view { 0 }, target { 0 };
    Ref<Input> txt_input;
    Ref<Button> btnRand;
    bool isCameraAnimation = false;
    int32_t wanted = 0; // the role that was last selected
    std::array<bool, 2> wasShown {}; // whether each role has already been introduced
    float dragXValueOnDrag = 20;
};
