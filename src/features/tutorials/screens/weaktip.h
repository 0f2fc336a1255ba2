#pragma once

#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/screens/standstill.h"
#include "platform/ui/widgets.h"

class Spotlight;
struct User_mission;

/// The soft guide through functions that are new. It points at buttons, and ends when the player does something else. The server remembers
/// which guides wait, until the player has followed the first step of each. A server that knows only of one names it in User::weakID.
class WeakTipOverlay : public Box {
public:
    /// In the town, it begins with what waits for the player.
    static void Show();
    static void Make();
    bool IsRunning() const { return !listSteps.empty(); }
    void OnOpens(const std::string& view);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    void setVO(int32_t function);
    bool hasVOToMissionStep(const Ptr<User_mission>& mission);
    void setVOToStep(std::string guide);
    bool Install(int32_t function);
    void StepClick(Ref<GameObject> sender, std::string news);
    void ShowStep();
    void hideClear();
    void setVisible(bool isShown);
    void OnClickNext();
    void OnClickMsgBtn();
    bool Resume();
    void OnMissed();
    void OnPressed();
    bool HasLeftScreen();

    Ref<Spotlight> light;
    std::vector<GuideStep> listSteps;
    size_t currentStep = 0; // how many have been shown
    std::optional<GuideStep> step;
    Standstill standstill_;
    int32_t taps_ = 0;
    double pressedAt_ = -1; // the present target, in real time
    bool isInBattle_ = false;
    bool isOverScreen_ = false; // since the present step began, a screen has covered the town
    bool end = false;
};
