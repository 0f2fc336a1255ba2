#pragma once

#include "boot/role/rolenames.h"
#include "data/base/fwdrows.h"
#include "platform/motion/animator.h"
#include "platform/ui/widgets.h"

/// Base of the screens in which a new player creates the main role: the player selects one of two roles and gives it a name. Derived
/// classes define how the player changes from one role to the other.
class RoleChoice : public Component {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { StopAllRoleSounds(); }

    using IfPlaying = motion::Animator::IfPlaying;
    void Play(int32_t role, std::string_view state, IfPlaying same = IfPlaying::GoOn);
    /// Draws a ring around the picture of a role.
    void Ring(int32_t role);
    /// Shows the description of a role instead of the other one's, or hides it, with a fade.
    void ShowRole(int32_t role);
    void HideRole(int32_t role);
    void StopAllRoleSounds();
    /// Disables the button until the server has replied.
    void LockConfirm(bool isLocked);

    /// Plays the victory animation of the chosen role to its end.
    Routine Win();
    void CreateRole(const std::string& name);
    /// Called when the server has refused the name, or didn't reply.
    virtual void Refused() = 0;

    int32_t position = 0;
    bool entering = false;
    std::vector<Ptr<Base_pet>> lsBasePet;
    std::vector<Ref<motion::Animator>> personModels;
    std::optional<RoleNames> names;

private:
    void Made();

    std::vector<Ref<Image>> img_icon;
    std::vector<Ref<Widget>> objRoleInfo, rings;
    std::vector<Ref<Label>> txtNames, txtInfos;
    Ref<Button> btn_confirm;
    bool isMade = false;
};
