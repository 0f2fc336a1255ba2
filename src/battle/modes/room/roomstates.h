#pragma once

#include "battle/modes/room/netingamemanager.h"

namespace M::Battle {

/// Base class for the states of a battle in a room.
class RoomState : public ::State<InGameManager> {
public:
    /// The battle's manager. Null if the battle isn't in a room.
    Ref<NetInGameManager> Owner() const { return dynamic_cast<NetInGameManager*>(::State<InGameManager>::Owner().Get()); }

protected:
    /// Changes to the next state and unlocks input and movement.
    void EnterNext();
};

/// The countdown before the fight. Input and movement are locked until all players are ready and the countdown is over.
class State_InGame_Countdown : public RoomState {
public:
    void OnEnter() override;
    void OnExit() override;

    int32_t countdown = 3;

private:
    Routine StartCountdown();

    RoutineHandle counting_;
};

/// The countdown before each round of a duel with several heroes per player. The next heroes take their places meanwhile.
class State_InGame_RoundCountdown : public RoomState {
public:
    void OnEnter() override;
    void OnExit() override;

    int32_t winner = -1; // winner of the last round; -1 after a draw

private:
    Routine StartCountdown();
    Routine PrepareRound();
    /// Waits until all players have set this flag, or until the master has already started the round.
    Routine AwaitAll(std::string flag);
    bool IsFought() const;
    Routine ShowBanner(std::string banner, int32_t round);
    Routine WaitPlayerMoveEnd();
    Routine ProcessNextRoundInfo();
    void ClearField();
    void Place(const Ref<Player>& hero);

    bool isEnState_ = false; // true: the countdown has begun and not ended yet
    bool isCovered_ = false; // true: the screen is black, or is being faded
    Ref<GameObject> band_; // the visible banner
    RoutineHandle countdown_, waiting_;
};

/// The fight in a room. Checks whether the master has ended it, and reacts to the loss of the master or of the connection.
class State_InGame_Net : public RoomState {
public:
    void OnEnter() override;
    void OnUpdate() override;

protected:
    /// Called when the room's master has left.
    virtual void OnMasterLost();
    /// Shows a notice with a single button, unless the last notice had the same text.
    void Ask(int32_t text, std::function<void()> onEnter);
    void AskToLeave(int32_t text);
    void Leave();

private:
    bool CheckEnd();
    void OnDisconnected();
    void AskHowItEnded();
    void ComeBack();

    double endGameTime_ = -1;
    int32_t asked_ = 0; // id of the text of the last dialog
    bool isAskingEnd_ = false;
    RoutineHandle reconnecting_;
};

/// The fight against a boss.
class State_InGame_PVE : public State_InGame_Net { };

/// A battle in a room in which players fight against each other.
class State_InGame_PVP : public State_InGame_Net {
protected:
    void OnMasterLost() override;
};

/// Runs on the master in parallel with the fight, and revives dead heroes after some time.
class State_InGame_Net_WaitingResurrection : public RoomState {
public:
    void OnUpdate() override;
    /// Adds a dead hero to the list, unless another one of the same player is in it already.
    void Add(int32_t player, int32_t viewId);
    /// Remote call: shows the seconds until a dead hero returns.
    void RumqRPC_ShowResurrectionTime(int32_t player, int32_t countdown, int32_t diedTime);

    int32_t waitTimes = 120; // seconds until a hero is revived

private:
    struct ResurrectionInfo {
        int32_t player, viewId;
        double enterTime, countdown = -1;
    };
    /// Counts down until a dead hero is revived. Returns false if the hero can be removed from the list.
    bool Update(ResurrectionInfo& info);

    std::vector<ResurrectionInfo> resurrectionInfoList_;
};

/// The end of the battle. Input and movement are locked.
class State_InGame_NetGameOver : public RoomState {
public:
    void OnEnter() override;
};

}
