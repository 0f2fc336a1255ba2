#pragma once

#include "battle/modes/room/netingamemanager.h"

namespace M::Battle {

/// A state of a battle in a room.
class RoomState : public ::State<InGameManager> {
public:
    /// Null in any other battle.
    Ref<NetInGameManager> Owner() const { return dynamic_cast<NetInGameManager*>(::State<InGameManager>::Owner().Get()); }

protected:
    /// Changes to the next state, in which the fight begins or goes on.
    void EnterNext();
};

/// Nobody moves until all players are ready and the interface has counted down.
class State_InGame_Countdown : public RoomState {
public:
    void OnEnter() override;
    void OnExit() override;

    int32_t countdown = 3;

private:
    Routine StartCountdown();

    RoutineHandle counting_;
};

/// The same between the rounds of a duel of several heroes each: the next ones take their places.
class State_InGame_RoundCountdown : public RoomState {
public:
    void OnEnter() override;
    void OnExit() override;

    int32_t winner = -1; // of the last round; -1 is a draw

private:
    Routine StartCountdown();
    Routine PrepareRound();
    /// Waits until all players have set this flag, or the others fight already.
    Routine AwaitAll(std::string flag);
    bool IsFought() const;
    Routine ShowBanner(std::string banner, int32_t round);
    Routine WaitPlayerMoveEnd();
    Routine ProcessNextRoundInfo();
    void ClearField();
    void Place(const Ref<Player>& hero);

    bool isEnState_ = false;
    bool isCovered_ = false; // the picture is black, or on the way there or back
    Ref<GameObject> band_; // the banner that shows
    RoutineHandle countdown_, waiting_;
};

/// The fight in a room: sees whether the master has ended it, and what to do when the master or the connection is gone.
class State_InGame_Net : public RoomState {
public:
    void OnEnter() override;
    void OnUpdate() override;

protected:
    /// Called when the room's master has left.
    virtual void OnMasterLost();
    /// Asks a question, unless the same one was the last that was asked.
    void Ask(int32_t text, std::function<void()> onEnter);
    void AskToLeave(int32_t text);
    void Leave();

private:
    bool CheckEnd();
    void OnDisconnected();
    void AskHowItEnded();
    void ComeBack();

    double endGameTime_ = -1;
    int32_t asked_ = 0; // the text of the last dialog
    bool isAskingEnd_ = false;
    RoutineHandle reconnecting_;
};

/// Together against a boss.
class State_InGame_PVE : public State_InGame_Net { };

/// A battle in a room in which players fight against each other.
class State_InGame_PVP : public State_InGame_Net {
protected:
    void OnMasterLost() override;
};

/// Runs beside the fight on the master, and brings fallen heroes back after a while.
class State_InGame_Net_WaitingResurrection : public RoomState {
public:
    void OnUpdate() override;
    /// Adds a fallen hero, unless another one of the same player waits already.
    void Add(int32_t player, int32_t viewId);
    void RumqRPC_ShowResurrectionTime(int32_t player, int32_t countdown, int32_t diedTime);

    int32_t waitTimes = 120; // seconds

private:
    struct ResurrectionInfo {
        int32_t player, viewId;
        double enterTime, countdown = -1;
    };
    /// Returns false when nobody waits there any more.
    bool Update(ResurrectionInfo& info);

    std::vector<ResurrectionInfo> resurrectionInfoList_;
};

/// Nobody moves any more.
class State_InGame_NetGameOver : public RoomState {
public:
    void OnEnter() override;
};

}
