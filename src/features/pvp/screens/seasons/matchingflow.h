#pragma once

#include "features/heroes/model/petport.h"
#include "features/rooms/model/basenetconnection.h"

/// What ranked matches and those of the ladder share: they look for a room with somebody in it or open one, have a battle
/// server called when it is full, and fight a robot when nobody comes.
///
/// The search runs while the panel is shown. Its screen hears when it ends without a match.
class MatchingFlow : public M::Network::BaseNetConnection {
public:
    /// Ends the search. Does nothing once the battle begins.
    void Cancel();
    void OnBeforeEnter() { }
    /// Chooses the kind of match: "1v1", "2v2" or "3v3".
    virtual void ChooseType(const std::string& mode);
    /// The room is full and set up.
    void BattleStart();
    /// A match has been found; there is no way back.
    bool doBattleStart = false;

    /// The player wants to stop; the screen may ask first.
    Signal<> cancel;
    void OnClickCancel() { cancel(); }
    /// Raised when the search ended by itself, because something failed.
    Signal<> onFailed;

    std::string PVPType = "1v1";
    float matchingTime = 3; // seconds for which a room stays open for others, at least

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;

protected:
    // What differs.
    virtual std::string LobbyName() const = 0;
    virtual bool IsAlwaysOffline() const = 0;
    /// Takes the heroes that will fight.
    virtual void TakeTeam() = 0;
    virtual room::Keys RoomKeys() const = 0;
    virtual room::Keys TeamKeys(const PetPort::Heroes& heroes) const = 0;
    /// Stores the player's own heroes for the battle, in a room of their own.
    virtual Routine TakeOwnHeroes(Ptr<Fetched> result) = 0;
    virtual room::Keys OfflineKeys() const = 0;
    virtual std::string RobotRequest(json::object& parameters) const = 0;
    virtual int32_t FetchType() const = 0;
    /// How many heroes each player brings.
    virtual size_t TeamSize() const = 0;
    // What the panel shows.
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

    PetPort::Heroes team; // whom the player brings
    int32_t type = 1; // players on each side
    int32_t currTime = 0; // the server's second in which the search began

private:
    int32_t Places() const;
    bool IsFull() const;
    // The way of a search: it looks for players online, then for robots, and leads into the battle. Only one of these runs at a time.
    Routine IEWaiteDisconnect();
    Routine ChangeToOfflineMode();
    Routine ProcessStartBattle();
    // Parts of these.
    Routine WaitAndChangeToOfflineMode();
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

    double fullSince_ = -1; // by the real clock
};
