#pragma once

#include "boot/role/carousel.h"
#include "data/tables/fwd.h"
#include "platform/motion/animator.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroRadar;

/// The main roles stand on a plate that the player turns, one in front at a time. What is done with the chosen one,
/// and which can be chosen, is up to derived screens; here it becomes a new player's.
class ChooseRoleController : public UIViewController<> {
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { StopAllRoleSounds(); }

    /// The role in front has changed.
    virtual void SetButtonStatus() { }
    virtual void SendToServer();

    void UpdateUI();
    void PlayRoleSound();
    void StopAllRoleSounds();
    /// Puts a role in front before the screen shows.
    void BeginWith(int32_t role);
    /// Plays the chosen role's animation of victory, then calls `then`.
    void Celebrate(std::function<void()> then);
    void Unlock() { isChoose = false; }
    int32_t position() const { return carousel.Stop(); }

    std::vector<Ptr<Base_pet>> lsBasePet;
    std::vector<Ref<motion::Animator>> models;
    bool isChoose = false; // a request is under way
    bool entering = false; // it has succeeded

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

    std::vector<Ref<Widget>> objButtons; // to the role before, and to the next
    std::vector<Ref<Widget>> img_choosePos;
    Ref<HeroRadar> heroProp;
    Ref<Widget> canvasGroupAll, objInfo;
    Ref<Label> txtCareer, txtInfo;
    Ref<Input> inputName; // left empty, the role keeps the name of its own that shows there
    Ref<GameObject> spinner;
    Carousel carousel { 1 };
    bool isDragging = false;
    int32_t currTime = -1; // server second of the last press
};
