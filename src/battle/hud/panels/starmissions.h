#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// A star mission: whether it is passed, its text and its progress.
class StarMissionRow : public Component {
public:
    Ref<Widget> star;
    Ref<Label> info, extra;
};

/// The condition for victory and the star missions of the present battle. A passed mission can fail again before the end, so the owner must
/// call UpdateUI regularly.
class StarMissions : public Component {
public:
    void InitUI();
    void UpdateUI();

private:
    Ref<Label> goal;
    std::vector<Ref<StarMissionRow>> rows;
};

/// The panel with star missions at the border of the screen. It slides in when a battle begins, disappears after some seconds, and returns
/// when it is tapped.
class FightMissionUIController : public Component {
public:
    void SetData();
    void OnClick();

    float interval = 0.1f; // seconds between two updates of the missions
    float duration = 5; // seconds for which the panel stays
    float startPos = 0, endPos = 0; // shift of the panel when it is hidden, and when it is visible
    float launchTime = 0.2f; // duration of the slide in seconds

private:
    enum class Slide : uint8_t { Rests, Enters, Stays, Leaves };

    void OnStart() override;
    void OnFrame() override;
    void Launch();

    Ref<Widget> moveTrans;
    Ref<StarMissions> missions;
    Slide slide_ = Slide::Rests;
    float deltaTime_ = 0, showTime_ = 0;
};

}
