#pragma once

#include "battle/net/basenetconnection.h"
#include "data/heroes/port.h"
#include "platform/ui/widgets.h"

class CommonCell;
struct Base_teamboss_robot;

/// A member of the team, with a mark that shows who is ready.
class TBRobotPlayerCell : public Column {
public:
    /// `readyTime` is the number of seconds after which a robot is ready. The player's own cell waits for setMyReady instead.
    void setData(int32_t readyTime, Ptr<User_pet> pet, bool isMy);
    /// Called each second: counts down until the robot is ready.
    void updateTime();
    void setMyReady();
    bool isReady() const { return readyTime < 1; }
    const Ptr<User_pet>& getPet() const { return pet; }

    bool isMy = false;

private:
    void updateUI();

    Ref<CommonCell> cell;
    Ref<Label> txtName;
    Ref<Widget> eff, noReadyObj;
    Ptr<User_pet> pet;
    int32_t readyTime = 0;
};

/// The panel in which a team of robots gathers. It simulates a search for players, then everybody has to be ready in time, and the battle
/// begins in a room that exists only on this client.
class TBRobotPlayer : public M::Network::BaseNetConnection {
public:
    /// Opens the panel, and starts the search for a team for this area.
    void show(Ptr<Base_teamboss_robot> area);
    void onClickReady();
    /// Cancels the search. This is no longer possible when the team has been found.
    void onClickCancel();
    /// Emitted when the panel closes without a battle. True: the player wasn't ready in time.
    Signal<bool> cancelled;

    void SetRoomnetPlayerInfo() override;

    int32_t timeWaite = 5, timeTotalReady = 25, timeRobotReady = 15; // in seconds; robots are ready after `timeRobotReady` at the latest

private:
    void OnCreate() override { autoConnect = false; }
    void OnRoomJoined() override;
    void setTime();
    void AskForRobots();
    void Gather(PetPort::Heroes heroes);
    void End(bool tooLate);
    void CreateRoom();
    Routine Begin();

    Ref<Widget> matePanel, waitPanel;
    Ref<Button> btnCancel, btnEnter;
    Ref<Label> txtNum, txtTime;
    std::vector<Ref<TBRobotPlayerCell>> cells;
    Ptr<Base_teamboss_robot> vo;
    Ptr<User_pet> mainRole;
    PetPort::Heroes listPet; // the heroes of all members of the team
    int32_t timeCurWait = 0, timeCurReady = 0;
    int32_t asked_ = 0; // the number of the latest search; replies to earlier ones are ignored
    bool isBeginning_ = false;
};
