#pragma once

#include "data/tables/fwd.h"
#include "platform/motion/animator.h"
#include "platform/ui/widgets.h"
#include "boot/role/rolenames.h"

/// A new player makes the main role: two stand there, one is chosen and gets a name. How the player comes from one to the
/// other is up to the screens.
class RoleChoice : public Component {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { StopAllRoleSounds(); }

    using IfPlaying = motion::Animator::IfPlaying;
    void Play(int32_t role, std::string_view state, IfPlaying same = IfPlaying::GoOn);
    /// Draws a ring around a role's picture.
    void Ring(int32_t role);
    /// Fades a role's description in, in place of the other one's, or out.
    void ShowRole(int32_t role);
    void HideRole(int32_t role);
    void StopAllRoleSounds();
    /// No second press until the server has answered.
    void LockConfirm(bool isLocked);

    /// Plays the chosen role's animation of victory to its end.
    Routine Win();
    void CreateRole(const std::string& name);
    /// The server wants another name, or didn't answer.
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
