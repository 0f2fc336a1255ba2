#pragma once

#include "battle/net/masterconnection.h"
#include "platform/room/rooms.h"

#include <map>

struct User_pet;

namespace M::Network {

/// The base class of all screens that search for rooms of other players, open them or join them. It keeps the client connected to the room
/// server while `autoConnect` is true, requests a battle server when the room is full, and fetches the heroes of all members.
///
/// Subclasses override the events and call the base's version first.
class BaseNetConnection : public RoomListener {
public:
    BaseNetConnection();

    /// Returns the lobby of the room server that the screen joins as soon as it is connected.
    virtual room::Lobby typedLobby() const { return {}; }
    /// Registers this screen's view under the fixed number to which the room's members send their calls.
    virtual void SetNetRoomViewID();
    /// Sets the keys that describe this player to the other members of a room. The base class resets them all.
    virtual void SetRoomnetPlayerInfo();

    /// Closes the connection to the master server.
    void DisconnectedSpawner();
    /// Requests a battle server from the master server. `callback` is called after success and failure, unless this component is destroyed
    /// first. `timeOut` is in seconds; values below 1 mean a minute.
    void RequestSpawn(std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut);

    /// Called by the room's master on all members' screens: 1 blocks them while a battle server is requested, 2 unblocks them because none
    /// was free.
    void RumqRPC_OnEventCall(int16_t code);

    bool autoConnect = true;
    /// The rooms that could be joined at the last update from the room server.
    std::vector<room::Listing> roomList;

protected:
    void OnAfterFrame() override;
    void OnServerReached() override;
    void OnDisconnected(const std::string& why) override;
    void OnRefused(const std::string& why) override;
    void OnRoomJoined() override { HearLater(); }
    void OnRoomList(const std::vector<room::Listing>& changed) override;
    void OnRoomLeft() override;
    void OnDestroy() override;

    /// Returns the view that has the same number on all members' clients, so that calls between their pages go through it.
    virtual Ref<RoomView> PageView() { return View(); }
    /// Returns all members of the room except this player and the battle server.
    std::vector<Ptr<room::Player>> Others() const;
    /// Returns how many players are in the room. Players who have lost the connection keep their places, but aren't counted.
    size_t Present() const;
    /// Returns whether a battle server leads the room, which means that the battle is about to begin. A closed room doesn't prove that, as
    /// any leader can close it.
    bool IsBeginning() const;
    /// Removes everybody except the player from this client's list of members, such as robots that were added to an earlier room.
    void DropOthers();
    /// Returns a function for callbacks that may run late: it returns whether the player is still in the room that was current when
    /// StaysInRoom was called.
    std::function<bool()> StaysInRoom() const;

    /// Returns whether a page has to redraw the room's members, because their number or somebody's hero has changed. `present` is their
    /// number now; `shown` and `shownTime` store what the page shows, and are updated. Returns true twice a second at most: on each
    /// redrawing the master notifies the other members, and the room server disconnects clients that send too much.
    bool MustRenewMembers(size_t present, size_t& shown, std::string& shownTime);
    void OnPlayerProperties(const Ptr<room::Player>& player, const room::Keys& changed) override;
    void OnPlayerEntered(const Ptr<room::Player>&) override { hasNewMembers_ = true; }
    void OnPlayerLeft(const Ptr<room::Player>&) override { hasNewMembers_ = true; }

    /// Called when no battle server was free for the room. The room's master goes on requesting one.
    virtual void OnServersBusy() { }

    /// Requests a battle server, unless a request is running. To be called each frame while the room needs one. After a failure it requests
    /// another one, with pauses that grow until the player leaves the room; a server that hasn't entered the room after 30 seconds counts
    /// as a failure. With `blocksAll`, the screens of all members are blocked meanwhile.
    void CallBattleServer(bool blocksAll);

    /// Closes the room to other players when the battle begins. Only the room's master can do so; for others the call does nothing.
    void CloseRoom();
    struct Fetched {
        bool failed = false;
        bool isAlone = false; // No opponent or team mate is left in the room.
    };
    /// Requests the heroes of these players from the game server, one after the other, and stores them for the battle. Sets
    /// `result->failed` as soon as a hero hasn't arrived within ten seconds, unless its player has left meanwhile. `type` is passed on to
    /// the game server.
    Routine FetchHeroes(Ptr<Fetched> result, std::vector<Ptr<room::Player>> players, int32_t type);
    /// To be started when the battle server has called the players. Fetches the other players' heroes, and waits until everybody in the
    /// room has done the same.
    Routine MeetOthers(Ptr<Fetched> result, int32_t type);
    /// Returns whether the other members are about to begin a battle with this player. If the connection is lost then, the client returns
    /// to the room by itself, as it does during a battle.
    virtual bool IsAwaited() const { return false; }
    /// Stops the routine that leads the player into the battle, and starts `way` instead. A routine may replace itself like this, but runs
    /// on until its next `co_await`, so the call has to be its last statement.
    void Go(Routine way);
    RoutineHandle way_;
    /// ReturnToRoom, which runs while the client tries to return to the room after losing the connection.
    RoutineHandle returning_;
    /// Called when the game server has sent the hero of another player.
    virtual void OnHeroFetched(const Ptr<User_pet>& /*hero*/, const Ptr<room::Player>& /*player*/) { }
    /// Unblocks the screen and shows a message that the battle can't begin.
    void TellFailure();
    /// Unblocks the screen after BlockScreen.
    void UnblockScreen();

    Rooms& rooms;

private:
    Routine IERequestSpawn(
        std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut);
    void SpawnFailed(const std::string& why);
    void BlockScreen();
    Routine ReturnToRoom(std::string room);
    /// For a player who has returned to the room late: holds back the room's messages until the battle is loaded on this client, too.
    void HearLater();
    Hold untilLoaded_;
    bool isCalled_ = false; // The battle server has called the players to the battle.

    std::string room_; // the name of the room that the player is in, or empty
    double nextConnect_ = 0, connectPause_ = 1;
    double nextWarning_ = 0; // when the player may see the next message that the room server refuses this client
    bool isRequestSpawn = false; // A battle server was requested for this room, and the request hasn't failed.
    double nextSpawn_ = 0, spawnPause_ = 1, spawnDue_ = 0;
    int32_t spawnRequest_ = 0;
    double nextRenewal_ = 0; // when the page may redraw the room's members again
    bool hasNewHeroes_ = false;
    // Set whenever somebody enters or leaves. Comparing the number of members isn't enough, as one may have replaced another.
    bool hasNewMembers_ = false;
    bool isBlocked_ = false;
    double blockedUntil_ = -1; // when the time ends for which the room's master can block this screen; -1 before the first time
};

}
