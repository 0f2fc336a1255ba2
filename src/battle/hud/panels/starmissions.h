#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// One star mission: whether it is passed, its text and how far it has come.
class StarMissionRow : public Component {
public:
    Ref<Widget> star;
    Ref<Label> info, extra;
};

/// How the present battle is won, and its star missions. They can fail again before its end, so whoever shows them calls UpdateUI as often
/// as that matters.
class StarMissions : public Component {
public:
    void InitUI();
    void UpdateUI();

private:
    Ref<Label> goal;
    std::vector<Ref<StarMissionRow>> rows;
};

/// The panel with star missions that slides in when a battle begins, leaves after a few seconds, and comes back when it is tapped.
class FightMissionUIController : public Component {
public:
    void SetData();
    void OnClick();

    float interval = 0.1f; // seconds between two looks at the missions
    float duration = 5; // how long it stays
    float startPos = 0, endPos = 0; // how far it is shifted when it is away, and when it is there
    float launchTime = 0.2f; // of a whole slide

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
