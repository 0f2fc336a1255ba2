#pragma once

#include "core/action.h"
#include "core/messagebus.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class Character;
namespace Controller {
class NewEnemyTipController;
}
namespace UI {
class IntroduceUIController;
}

/// Shows the banners of a battle: the stage's name, the start, a warning before a strong wave, and the notice that the field is cleared.
/// Callers can wait for the end of a banner. The callback is always called exactly once, even if the banner is hidden early.
class GameUIPrompts : public Component {
public:
    /// Adds an enemy that the player hasn't met yet to the list of new enemies, unless it is in it already.
    void AddNewEnemyTip(const std::string& cid);
    /// Opens the window that introduces the new enemies.
    void ClickNewEnemyTip();

private:
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }
    void Listen(bool isListening);

    void ShowStartGameInfoUI(const Message& message);
    void ShowStartGameUI(const Message& message);
    void OnWarningTip(const Message& message);
    void OnExterminate(const Message& message);
    void ShowCinemaUI(const Message& message);
    void ShowIntroduceUI(const Message& message);
    void EndIntroduce();
    void OnNewEnemyTip(const Message& message);
    void OnGameUIBark(const Message& message);
    void OnAfterFrame() override;
    void BarkNowAndThen();
    void Say(const std::string& talk, const Character& speaker);

    Routine StageName(bool isShown, std::string name, std::string condition, Action<> done);
    /// Fades a banner in, waits, fades it out, and then calls `done`.
    Routine Banner(Ref<Widget> banner, double seconds, Action<> done);
    Routine Cinema(bool isEntering);

    Ref<Widget> startInfo, startGame, warningTipUI, exterminateUI, cinemaUI;
    Ref<Label> Name, Terms;
    Ref<UI::IntroduceUIController> IntroduceUI;
    Ref<Object> IntroduceUIOwner; // the fighter whose entrance is shown
    double nextBark_ = 0, lastBark_ = -100;
    Ref<Widget> newEnemyIcon;
    Ref<Image> newEnemyFace;
    Ref<Controller::NewEnemyTipController> newEnemyTipController;
    Ptr<std::vector<std::pair<std::string, std::string>>> newEnemyTip; // see NewEnemyTipController::Pages
};

}
