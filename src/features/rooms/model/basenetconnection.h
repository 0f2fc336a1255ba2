#pragma once

#include "battle/net/masterconnection.h"
#include "platform/room/rooms.h"

#include <map>

struct User_pet;

namespace M::Network {

/// The base class of all screens that look for rooms, open them or join them. It keeps the room service connected while the
/// screen wants that, asks for a battle server when the room is full, and collects the heroes of everybody in it.
///
/// Subclasses override the events and call the base's version first.
class BaseNetConnection : public RoomListener {
public:
    BaseNetConnection();

    /// The lobby that the screen joins as soon as there is a connection.
    virtual room::Lobby typedLobby() const { return {}; }
    /// Registers this screen's view under the fixed number to which calls in a room go.
    virtual void SetNetRoomViewID();
    /// Sets what the others see of this player. The base class clears it.
    virtual void SetRoomnetPlayerInfo();

    /// Closes the connection to the master server.
    void DisconnectedSpawner();
    /// Asks the master server for a battle server. `callback` is called for success and failure, unless this component dies first.
    /// `timeOut` is in seconds; below 1 it means a minute.
    void RequestSpawn(std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut);

    /// The room's master asks for a battle server: 1 blocks all screens of the room, 2 frees them.
    void RumqRPC_OnEventCall(int16_t code);

    bool autoConnect = true;
    /// The rooms of the last update that can be joined.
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

    /// The view by which all members of the room know this page.
    virtual Ref<RoomView> PageView() { return View(); }
    /// All players but this one, without the battle server.
    std::vector<Ptr<room::Player>> Others() const;
    /// Returns how many are in the room. Whoever has lost the connection keeps the place, but isn't shown there.
    size_t Present() const;
    /// Returns whether a battle server leads the room: the battle is about to begin. That a room is closed tells nothing, as any leader can
    /// close it.
    bool IsBeginning() const;
    /// Removes the robots of an earlier room.
    void DropOthers();
    /// Returns a test for answers that come late: whether the player is still in the room of this moment, and not in a later one.
    std::function<bool()> StaysInRoom() const;

    /// Returns whether a page has to show its room's members anew, and notes what it shows then: how many are there, and when somebody has
    /// changed the hero. Twice a second at most, however often members do so: the master tells the others each time, and would be cut off
    /// for sending too much.
    bool MustRenewMembers(size_t present, size_t& shown, std::string& shownTime);
    void OnPlayerProperties(const Ptr<room::Player>& player, const room::Keys& changed) override;
    void OnPlayerEntered(const Ptr<room::Player>&) override { hasNewMembers_ = true; }
    void OnPlayerLeft(const Ptr<room::Player>&) override { hasNewMembers_ = true; }

    /// Called when the room's master couldn't get a battle server. It goes on asking.
    virtual void OnServersBusy() { }

    /// Has a battle server started, unless one is on its way. To be called each frame while the room needs one. After a
    /// failure it asks again, each time a little later; one that doesn't come within half a minute has failed, too.
    /// With `blocksAll` nobody in the room can touch anything meanwhile.
    void CallBattleServer(bool blocksAll);
    bool isRequestSpawn = false;

    /// Closes the room to other players when the battle begins. Does something only for the room's master.
    void CloseRoom();
    struct Fetched {
        bool failed = false;
        bool isAlone = false; // nobody else is left to fight with
    };
    /// Asks the game server for the heroes of these players, one after the other, and stores them for the battle. It fails as soon
    /// as one doesn't come within ten seconds, unless its player has left meanwhile. `type` is passed on to the server.
    Routine FetchHeroes(Ptr<Fetched> result, std::vector<Ptr<room::Player>> players, int32_t type);
    /// Once the battle server has called: fetches the others' heroes, and waits until everybody has them.
    Routine MeetOthers(Ptr<Fetched> result, int32_t type);
    /// Returns whether the others are about to fight with this player. Whoever loses the line then comes back into the room, as in the
    /// fight.
    virtual bool IsAwaited() const { return false; }
    /// Replaces the routine that leads the player into the battle. A routine that calls this itself runs on until its next wait, so the
    /// call has to come last.
    void Go(Routine way);
    RoutineHandle way_;
    /// Runs as long as the player tries to come back.
    RoutineHandle returning_;
    /// Another player's hero has come.
    virtual void OnHeroFetched(const Ptr<User_pet>& /*hero*/, const Ptr<room::Player>& /*player*/) { }
    /// Frees the screen and says that the battle can't begin.
    void TellFailure();
    /// Frees the screen that Hold has blocked.
    void EndHold();

    Rooms& rooms;

private:
    Routine IERequestSpawn(
        std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut);
    void SpawnFailed(const std::string& why);
    void Hold();
    Routine ReturnToRoom(std::string room);
    /// For a player who comes back late: delays what the room says until the battle is loaded here, too.
    void HearLater();
    ::Hold untilLoaded_;
    bool isCalled_ = false; // by the battle server

    std::string room_; // in which the player is
    double nextConnect_ = 0, connectPause_ = 1;
    double nextWarning_ = 0; // that the room service refuses this game
    double nextSpawn_ = 0, spawnPause_ = 1, spawnDue_ = 0;
    int32_t spawnRequest_ = 0;
    double nextRenewal_ = 0; // of the members
    bool hasNewHeroes_ = false;
    bool hasNewMembers_ = false; // also when equally many are there: somebody else, or a place that isn't kept any more
    bool isHeld_ = false;
    double holdDue_ = -1; // until then the room's master can hold the player
};

}
