#pragma once

#include "platform/budget.h"
#include "platform/room/lasting.h"
#include "platform/room/line.h"
#include "platform/room/messages.h"

#include <map>
#include <set>

namespace room {

class HallRoom;

/// The identity of a client, as the login check has determined it.
struct Identity {
    Identity(std::string user, Keys known = {}, bool isInvited = false)
        : user(std::move(user))
        , known(std::move(known))
        , isInvited(isInvited)
    {
    }

    std::string user;
    Keys known; // keys that this user has in every room, such as the name; clients can't change them
    bool isInvited; // invited by the host, who reserves some battle servers for invited players
};

/// A client that is connected to the hall.
struct Guest {
    explicit Guest(size_t& sentBytes)
        : sentBytes(sentBytes)
    {
    }

    template <class Message> void Tell(const Message& message) { Send(Pack(message)); }
    void Send(std::string packed)
    {
        Count(packed);
        line->Send(std::move(packed));
    }
    void SendLatest(int32_t view, const std::string& packed)
    {
        Count(packed);
        line->SendLatest(view, packed);
    }
    /// Counts the bytes that are sent. Those for battle servers don't count, because most of these run on the host's own machine.
    void Count(const std::string& packed) { sentBytes += Payer() == Budget::host ? 0 : packed.size(); }
    /// Closes the connection. Messages that still arrive are ignored.
    void HangUp()
    {
        isOut = true;
        line->Close();
    }

    /// Returns the account that is charged for this client's messages (see Budget).
    std::string_view Payer() const { return isLocal || user == BattleServerUser ? Budget::host : std::string_view(user); }

    std::unique_ptr<Line> line;
    bool isGreeted = false, isOut = false; // has sent a greeting; was cut off by HangUp
    bool isLocal = false; // a client within this process, whose connection can't be lost
    std::string user; // empty until the login has been accepted
    bool isInvited = false; // see Identity
    Keys known; // see Identity
    std::string onlyRoom; // for battle servers: the only room that they may enter
    Lobby lobby;
    bool isInLobby = false;
    uint64_t heard = 0; // the number of the latest change of the room list that was sent, or 0
    HallRoom* room = nullptr;
    int32_t number = 0; // the member's number in `room`
    double since = -1; // when the client connected, or negative until the first update
    size_t& sentBytes; // the hall's counter of the bytes sent to all guests but those of the host
};

/// Thrown when a client exceeds a limit. The hall then closes its connection.
struct Overstepped : std::runtime_error {
    using runtime_error::runtime_error;
};

/// One room of a hall. It forwards the messages that its members may send, and drops all others.
class HallRoom {
public:
    static constexpr size_t MostMembers = 16;
    static constexpr int32_t LongestKept = 300'000; // the longest time, in milliseconds, for which places or an empty room are kept
    static constexpr double LongestExpected = 20; // seconds for which a place is kept for a player who hasn't been here yet
    static constexpr size_t MostRoomKeys = 8 << 10, MostMemberKeys = 2 << 10; // in bytes; battles need an eighth of that
    static constexpr size_t MostKeys = 250; // for the room, and for each member; battles need less than a hundred
    // how many keys, and how many bytes of them, the lobby's room list shows
    static constexpr size_t MostListed = 16, MostListedKeys = 1 << 10;

    /// Throws if there are more keys than a new room may have.
    static void CheckKeys(const Guest& guest, const Keys& keys);
    /// Returns the part of a limit that this client may use. Players can't use the last quarter, so that there is room for the battle
    /// server's keys.
    static size_t MostFor(const Guest& guest, size_t most) { return guest.user == BattleServerUser ? most : most * 3 / 4; }

    /// Returns whether the battle in `room` is decided for this member, who may then leave without being a deserter.
    using MayLeave = std::function<bool(const HallRoom& room, int32_t member)>;

    HallRoom(Room room, std::string maker, uint32_t names, int32_t waitingRoom, bool isForMatch, MayLeave mayLeave, double now)
        : names(names)
        , maker(std::move(maker))
        , waitingRoom(waitingRoom)
        , isForMatch_(isForMatch)
        , mayLeave_(std::move(mayLeave))
        , room_(std::move(room))
        , leader_(this->maker)
        , leaderSeen_(now)
        , now_(now)
        , emptySince_(now)
        , waitsSince_(now)
    {
    }

    /// Returns the options with all values limited to what a hall allows. `places` is used if they contain no valid number of places.
    static Options Allowed(Options options, uint8_t places);

    /// Returns why this user can't enter the room and keep places for the users in `expected`, or Refusal::None.
    Refusal Check(const std::string& user, const std::vector<std::string>& expected) const;
    /// Lets a guest in, or back into the place that was kept for this user. `isNew` is true if the room was created for this guest.
    void Enter(Guest& guest, const message::Join& join, bool isNew);
    /// Takes a guest out of the room. The place is kept for a while if the guest may come back.
    void Leave(Guest& guest, bool comesBack);
    /// Lets a member leave who wants to come back. If a team leaves to look for a match, its members' places are kept as long as the room.
    void SetOut(Guest& guest);
    /// Called when a disconnected member has entered another room. The member's place isn't kept any longer, unless the whole team has left
    /// this room to look for a match.
    void GiveUp(const std::string& user, bool looksForMatch);
    /// Called when a member has confirmed the receipt of `heard` lasting messages.
    void Confirm(const Guest& guest, uint32_t heard) { Find(guest.number)->unheard.Confirm(heard); }
    /// Returns whether a member has too many unconfirmed messages.
    bool IsBehind(const Guest& guest) { return Find(guest.number)->unheard.AreTooMany(); }
    /// Removes members who were away for too long, and decides who leads the team and the room.
    void Update(double now);
    bool IsOver() const;
    /// Returns whether nobody is connected to the room. Members who are away may still come back.
    bool IsDeserted() const;
    /// Lets the room end as soon as nobody is connected to it, instead of keeping it for a while.
    void Close();
    /// Returns what lobbies are told about the room. If the room was never visible, its name and keys are left out, so that strangers
    /// can't find it.
    const Listing& List() const;
    /// Returns whether this user was removed from the room. A search doesn't lead such users here again; otherwise a cheat could keep them
    /// from all other rooms.
    bool HasSentAway(const std::string& user) const { return sentAway_.contains(user); }

    void Take(Guest& from, const message::SetKeys& message);
    /// Changes the room's options. Only the master may do that, and players can't change all of them.
    void Take(Guest& from, const message::SetOptions& message);
    /// Changes the master. A battle server may make itself the master at any time. Otherwise only the master can pass the role on.
    void Take(Guest& from, const message::NewMaster& message);
    void Take(Guest& from, const message::RemoveMember& message);
    void Take(Guest& from, message::Call message);
    /// Passes the state of a networked object on to the other members. Ordered states go to the master only.
    void Take(Guest& from, message::State message);
    void Take(Guest& from, const message::GiveView& message);
    void Take(Guest& from, const message::AskForView& message);
    void Take(Guest& from, const message::Make& message);
    void Take(Guest& from, const message::Unmake& message);

    const Room& Data() const { return room_; }
    const uint32_t names;
    const std::string maker; // the user id of the player who created the room
    /// The number of the only object whose calls are forwarded while a player, who may be a cheat, is the master. 0 allows the calls of all
    /// objects, and then such a player may also create and remove objects.
    const int32_t waitingRoom;
    /// Returns whether a battle server has been in the room. The keys that it has written then stay.
    bool HadServer() const { return hadServer_; }
    /// Returns whether a battle server leads the room, so that a battle is on.
    bool IsFighting() const { return MasterUser() == BattleServerUser; }
    /// Returns the user id of the master, or an empty text if the master isn't connected.
    std::string MasterUser() const;
    /// Returns the user ids of all members, including those who are away.
    std::set<std::string> Users() const;
    /// Returns whether one of the members was invited by the host.
    bool HasInvited() const;
    /// Returns whether the room is for a match of two equal sides, which players find by a search. The match begins as soon as the room is
    /// full. See Hall::isForMatch.
    bool IsForMatch() const { return isForMatch_; }
    /// How a member has left a match: not as a deserter, in its first seconds, or later but before it was decided.
    enum class Desertion : uint8_t { None, AtOnce, Later };
    /// Returns the users who have deserted since the last call and won't come back.
    std::vector<std::pair<std::string, Desertion>> TakeDeserters();
    uint64_t news = 0; // the number of this room's latest entry in the lobby's news
    /// Returns whether the lobby must be told about a change of this room. It returns true only every half second, because a member may
    /// change the room all the time, and every client in the lobby would be sent each change.
    bool TakeNews()
    {
        constexpr double pause = 0.5;
        if (!hasChanged_ || (now_ < nextNews_ && !IsDeserted()))
            return false;
        nextNews_ = now_ + pause;
        return std::exchange(hasChanged_, false);
    }
    /// The number of messages that were dropped because their sender wasn't allowed to send them.
    uint64_t forbidden = 0;

private:
    struct Seat {
        Player member;
        Guest* guest = nullptr; // null while the member is away
        double awaySince = 0;
        bool isSentAway = false; // was removed by the master, see Drop
        bool hasSetOut = false; // left to look for a match with the team
        Desertion desertion = Desertion::None; // recorded when the member leaves; it counts only if the member doesn't come back
        UnheardMessages unheard;
        std::set<std::string> fixed; // keys that the battle server has set for the member, such as the side
        Keys known; // see Identity
    };
    struct Expected {
        int32_t by = 0; // the member who asked to keep the place, or 0 if that was the room's creator
        double until = 0;
    };
    struct SentAway {
        double until = 0, pause = 1; // end and length of the time for which the user can't enter, in seconds
    };

    /// Called when something has changed that the lobby's room list shows.
    void Change()
    {
        hasChanged_ = true;
        listing_.reset();
    }
    template <class Message> void TellAll(const Message& message, const Guest* except = nullptr);
    static void TellForGood(Seat& seat, const std::string& message);
    void TellAllForGood(const std::string& message, const Guest* except);
    bool Allow(bool isAllowed) { return isAllowed || (++forbidden, false); }
    bool IsMaster(const Guest& guest) const { return guest.number == room_.master; }
    /// Returns whether this is a room in which a team gathers before it looks for a match. Such rooms are in a lobby with a room list.
    bool IsTeams() const { return waitingRoom != 0 && room_.lobby.type == Lobby::Listed && !hadServer_; }
    /// Returns whether the master is a player, who may be a cheat, and not the battle server. It is never so where `waitingRoom` is 0.
    bool IsLedByPlayer() const { return waitingRoom != 0 && !IsFighting(); }
    bool MayDecide(const Guest& guest, int32_t view) const { return IsMaster(guest) && (view == waitingRoom || !IsLedByPlayer()); }
    bool MayMake(const Guest& guest) const { return IsMaster(guest) && !IsLedByPlayer(); }
    /// Returns whether this user leads the team that gathers here. Another member who is the master only stands in for the leader.
    bool IsLeader(const std::string& user) const { return IsTeams() && user == leader_; }
    static void TellKeys(Guest& from, const message::SetKeys& message, const Keys& known);
    Seat* Find(int32_t number);
    Seat* FindUser(const std::string& user);
    void Expect(const std::vector<std::string>& users, const Player& keeper, bool isNew);
    void Remove(int32_t number);
    /// Removes a member who has left for good.
    void Drop(int32_t number);
    Desertion DesertionOf(const Seat& leaver) const;
    int32_t OwnerOf(int32_t view);
    int32_t Heir() const;
    void Lead(int32_t number);
    void ForgetLeaders();
    void NoteLeader();
    void PassLeadOn();
    void Welcome(Seat& seat, bool isNew, bool returns);

    const bool isForMatch_;
    MayLeave mayLeave_;
    Room room_;
    std::string leader_; // the leader of the team, who becomes the master whenever present
    double leaderSeen_; // when the leader was last connected
    bool hasChanged_ = true;
    double nextNews_ = 0; // the earliest time at which lobbies are told about the next change
    mutable std::optional<Listing> listing_; // cache for List; empty after a change
    mutable bool wasShown_ = false; // the lobby's room list has already shown the room's name
    std::vector<Seat> seats_; // the members, in the order of their numbers
    std::map<std::string, Expected> expected_; // users for whom places are kept
    std::set<std::string> keepers_; // users who have already used their right to keep places for others
    std::map<std::string, SentAway> sentAway_; // removed members, by user id
    bool hadServer_ = false; // a battle server has been the master
    double serverCame_ = 0; // when the battle server entered
    std::vector<std::pair<std::string, Desertion>> deserters_;
    KeptMessages kept_;
    std::map<int32_t, int32_t> owners_; // new owners of views that were given away, by view
    int32_t lastNumber_ = 0;
    double now_;
    double emptySince_; // when the last connected member left
    double waitsSince_; // since when the room has been waiting for its battle server
};

}
