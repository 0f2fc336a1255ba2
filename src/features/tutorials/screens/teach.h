#pragma once

#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/screens/standstill.h"
#include "platform/ui/widgets.h"

class Spotlight;

/// The overlay of the forced tutorial for new players. It points at the next widget to press and blocks everything else. The server stores
/// the player's stage in User::teachID. Each stage has a list of steps, which continue when screens report events.
class TeachOverlay : public Box {
public:
    /// Creates the overlay if the tutorial is running, and destroys it otherwise. Called whenever the player arrives in town.
    static void ShowTeach();
    /// Returns the index of the step that will be shown next, or the number of steps after the last one.
    size_t CurrentStep() const { return currentStep; }
    /// Runs the guide with this name, and then continues with the player's stage.
    void Run(const std::string& guide);
    /// Returns whether a guide started by Run is still running.
    bool IsRunning() const { return isGiven_; }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    void StepNext(std::string news, int32_t step);
    void Step(const std::string& news, int32_t step);
    void getNewData();
    void LeadBack();
    void ShowHide(bool isShown);
    void ShowHideFinger(bool isShown);
    void Show(bool isShown);
    void ShowStep();
    void ShowSkipBtn();
    void OnClickSkip();
    void OnMissed();
    void OnPressed();

    Ref<Spotlight> light;
    Ref<Button> btnSkip;
    std::vector<GuideStep> listSteps;
    size_t currentStep = 0;
    int32_t stage_ = -10; // the stage to which the steps belong
    std::optional<GuideStep> step; // the current step
    Standstill standstill_;
    bool isGiven_ = false; // true while a guide started by Run is running
    // True if the stage was started again because the player had left it. Touches aren't blocked then until the spotlight has a target.
    bool isAstray_ = false;
    bool willEnd = false;
    double awaitsSince_ = 0;
    bool awaitsStage_ = false; // true if all steps are done, but the server hasn't sent the next stage yet
};
