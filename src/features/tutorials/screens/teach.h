#pragma once

#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/screens/standstill.h"
#include "platform/ui/widgets.h"

class Spotlight;

/// The forced tutorial of a new player: it lights up what to press next, and nothing else can be pressed. The server knows how far the
/// player is, User::teachID; each of its stages has a list of steps, which go on with the news from the screens.
class TeachOverlay : public Box {
public:
    /// Makes sure that it is there while the tutorial runs, and gone otherwise.
    static void ShowTeach();
    /// The step that waits to be shown next, or the number of steps if the list is used up.
    size_t CurrentStep() const { return currentStep; }
    /// Goes through the list of that name, and then on from where the player is.
    void Run(const std::string& guide);
    /// Whether that list is still running.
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
    int32_t stage_ = -10; // that the steps belong to
    std::optional<GuideStep> step; // the one that was chosen last
    Standstill standstill_;
    bool isGiven_ = false; // the steps are of a list that was asked for by its name
    bool isAstray_ = false; // the player was led back, and isn't held until the light has fallen on something again
    bool willEnd = false;
    double awaitsSince_ = 0;
    bool awaitsStage_ = false; // the list is used up, and the server hasn't named the next one yet
};
