#pragma once

#include "battle/net/basenetconnection.h"
#include "battle/net/battlekind.h"
#include "data/heroes/port.h"

/// The search for a match, as ranked matches and the high ladder have it in common. The player joins a room that somebody has opened, or
/// opens one. When it is full, its master requests a battle server. If nobody joins, the player fights against robots.
///
/// The search runs as long as the panel is shown.
class MatchingFlow : public M::Network::BaseNetConnection {
public:
    /// Cancels the search. Does nothing once the battle has begun.
    void Cancel();
    /// Called when the panel has been shown. Does nothing, because the search has already begun then.
    void OnBeforeEnter() { }
    /// Chooses the size of the teams: "1v1", "2v2" or "3v3".
    virtual void ChooseType(const std::string& mode);
    /// Loads the heroes of both sides and starts the battle. Called when the room is full and the battle server has prepared it, or when
    /// robots have filled a room on this client.
    void BattleStart();
    /// A match has been found, and the player can't cancel it any more.
    bool doBattleStart = false;

    /// Emitted when the player presses the button to cancel. The screen calls Cancel, perhaps after a question.
    Signal<> cancel;
    void OnClickCancel() { cancel(); }
    /// Emitted when the search has ended because of an error.
    Signal<> onFailed;

    std::string PVPType = "1v1";
    float matchingTime = 3; // the shortest time in seconds for which a room waits for other players

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;

protected:
    // Subclasses define these for their kind of match.
    /// Returns the kind of battle, which determines the lobby and the number of each player's heroes.
    virtual const M::Battle::RoomBattleKind& Kind() const = 0;
    virtual bool IsAlwaysOffline() const = 0;
    /// Stores the heroes who will fight in `team`. Those beyond the number for this kind of battle are left out afterwards.
    virtual void TakeTeam() = 0;
    /// The keys of a new room, and those that describe a player's heroes to the other members.
    virtual room::Keys RoomKeys() const = 0;
    virtual room::Keys TeamKeys(const PetPort::Heroes& heroes) const = 0;
    /// Stores the player's own heroes for the battle, by the player's number in the room.
    virtual Routine TakeOwnHeroes(Ptr<Fetched> result) = 0;
    /// Returns the keys that only a room on this client needs, which has no battle server.
    virtual room::Keys OfflineKeys() const = 0;
    /// Returns the name of the request for a robot, and adds its parameters.
    virtual std::string RobotRequest(json::object& parameters) const = 0;
    // Called when a search begins or ends, so that the panel can show it.
    virtual void ShowSearch(bool /*isSearching*/) { }
    virtual void ShowWaiting() { }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void SetRoomnetPlayerInfo() override;
    void OnRoomLeft() override;
    void OnPlayerLeft(const Ptr<room::Player>& player) override;
    void OnDisconnected(const std::string& why) override;
    bool IsAwaited() const override { return autoConnect && (doBattleStart || fullSince_ >= 0); }

    PetPort::Heroes team; // the heroes whom the player brings
    int32_t type = 1; // the number of players in each team
    int32_t currTime = 0; // when the search began, in seconds of the server's clock

private:
    int32_t Places() const;
    bool IsFull() const;
    // The steps of a search: for players online, then for robots, then the start of the battle. Only one of these routines runs at a time.
    Routine IEWaiteDisconnect(); // the whole search for players, which begins with a new connection
    Routine ChangeToOfflineMode();
    Routine ProcessStartBattle();
    // Routines that are parts of these steps.
    Routine WaitAndChangeToOfflineMode(); // waits for players, and then lets robots come
    Routine LookForPlayers();
    Routine StayInRoom();
    Routine ShowWhoFights();
    void toMatching();
    room::Request DoMatching();
    room::Request CreateRoom();
    void AskForRobot();
    void AddRobot(const PetPort::Heroes& heroes, const std::string& name, int32_t uid);
    void CallResidents();
    void LeaveRoom();
    void Fail();

    double fullSince_ = -1; // since when the room has been full, by the real clock; -1 while it isn't
};
