#pragma once

#include "features/rooms/model/basenetconnection.h"
#include "features/heroes/model/petport.h"
#include "platform/ui/widgets.h"

class CommonCell;
struct Base_teamboss_robot;

/// One of the team, and whether they are ready.
class TBRobotPlayerCell : public Column {
public:
    /// `readyTime` is in seconds. The player is ready when they say so.
    void setData(int32_t readyTime, Ptr<User_pet> pet, bool isMy);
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

/// The team of robots: it seems to be looked for, then everybody has to be ready in time, and the battle begins in a room of this
/// device's own.
class TBRobotPlayer : public M::Network::BaseNetConnection {
public:
    void show(Ptr<Base_teamboss_robot> area);
    void onClickReady();
    void onClickCancel();
    /// The panel ends without a battle. True: the player wasn't ready in time.
    Signal<bool> cancelled;

    void SetRoomnetPlayerInfo() override;

    int32_t timeWaite = 5, timeTotalReady = 25, timeRobotReady = 15; // seconds; robots are ready before the last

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
    PetPort::Heroes listPet; // the team's heroes
    int32_t timeCurWait = 0, timeCurReady = 0;
    int32_t asked_ = 0; // counts the teams: answers about earlier ones come too late
    bool isBeginning_ = false;
};
