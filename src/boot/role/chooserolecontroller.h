#pragma once

#include "boot/role/carousel.h"
#include "data/base/fwdrows.h"
#include "platform/motion/animator.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroRadar;

/// A screen for choosing a main role. The roles stand on a plate that the player turns, and the one in front is selected. This class
/// creates the role for a new player; derived classes decide which roles can be chosen, and what happens then.
class ChooseRoleController : public UIViewController<> {
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { StopAllRoleSounds(); }

    /// Called when another role is in front.
    virtual void SetButtonStatus() { }
    virtual void SendToServer();

    void UpdateUI();
    void PlayRoleSound();
    void StopAllRoleSounds();
    /// Moves a role to the front before the screen is shown.
    void BeginWith(int32_t role);
    /// Plays the victory animation of the chosen role, then calls `then`.
    void Celebrate(std::function<void()> then);
    void Unlock() { isChoose = false; }
    int32_t position() const { return carousel.Stop(); }

    std::vector<Ptr<Base_pet>> lsBasePet;
    std::vector<Ref<motion::Animator>> models;
    bool isChoose = false; // whether a request to the server is running
    bool entering = false; // whether the request has succeeded

private:
    void OnDrag(const Touch& touch);
    void OnEndDrag();
    void OnClickChangeRole(int32_t step);
    void OnClickBtnChoose();
    void OnClickBtnRandomName();
    void changeTxt();
    void OnAnimationShowUI();
    void OnAnimationHideUI();
    void Turn();
    Routine Appear();
    Routine WaitForWin(std::function<void()> then);
    void Made();

    std::vector<Ref<Widget>> objButtons; // the buttons for the previous and the next role
    std::vector<Ref<Widget>> img_choosePos;
    Ref<HeroRadar> heroProp;
    Ref<Widget> canvasGroupAll, objInfo;
    Ref<Label> txtCareer, txtInfo;
    Ref<Input> inputName; // if the player types no name, the role gets the default name that is shown there
    Ref<GameObject> spinner;
    Carousel carousel { 1 };
    bool isDragging = false;
    int32_t currTime = -1; // when the button was last pressed, in server seconds
};
