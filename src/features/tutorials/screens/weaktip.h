#pragma once

#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/screens/standstill.h"
#include "platform/ui/widgets.h"

class Spotlight;
struct User_mission;

/// The overlay of the guides that explain new features. A guide points at buttons, and ends when the player does something else. The
/// server stores which guides the player hasn't begun to follow yet, and one of them is offered at each arrival in town. If none is, the
/// guide in User::weakID begins, which the last new level or mission has set. Servers of versions before 2026-12-27 store only that one.
class WeakTipOverlay : public Box {
public:
    /// Creates the overlay, and continues or starts a guide that waits for the player. Called whenever the player arrives in town.
    static void Show();
    /// Creates the overlay if there is none, behind questions and notices.
    static void Make();
    bool IsRunning() const { return !listSteps.empty(); }
    /// Called when a screen opens. Reports that as an event, such as "OpenChat", if the step waits for it.
    void OnOpens(const std::string& view);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    void BeginForFeature(int32_t function);
    bool BeginForMission(const Ptr<User_mission>& mission);
    void BeginNamed(std::string guide);
    bool Prepare(int32_t function);
    void Load(std::vector<GuideStep> steps, int32_t function);
    void StepClick(Ref<GameObject> sender, std::string news);
    void ShowStep();
    void EndGuide();
    void setVisible(bool isShown);
    void OnClickNext();
    void OnClickMsgBtn();
    bool Resume();
    void OnMissed();
    void OnPressed();
    bool HasLeftScreen();

    Ref<Spotlight> light;
    std::vector<GuideStep> listSteps;
    size_t currentStep = 0; // the number of steps that have been shown
    std::optional<GuideStep> step;
    Standstill standstill_;
    int32_t taps_ = 0;
    double pressedAt_ = -1; // when the current target was pressed, in real time; -1 before
    bool isInBattle_ = false;
    bool isOverScreen_ = false; // whether a screen has covered the town since the current step began
    bool end = false;
};
