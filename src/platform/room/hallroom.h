#pragma once

#include "platform/budget.h"
#include "platform/room/line.h"
#include "platform/room/messages.h"

#include <map>
#include <set>

namespace room {

class HallRoom;

/// Who somebody is, as whoever checks the logins knows it.
struct Identity {
    Identity(std::string user, Keys known = {}, bool isInvited = false)
        : user(std::move(user))
        , known(std::move(known))
        , isInvited(isInvited)
    {
    }

    std::string user;
    Keys known; // keys that a member has in every room, such as the name. Nobody's own word changes them.
    bool isInvited; // by the host, who keeps some places for battles for them
};

/// A client as the hall knows it.
struct Guest {
    explicit Guest(size_t& told)
        : told(told)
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
    /// Most battle servers run on the host's own machine.
    void Count(const std::string& packed) { told += Payer() == Budget::host ? 0 : packed.size(); }
    /// What still comes in on the line doesn't count any more.
    void HangUp()
    {
        isOut = true;
        line->Close();
    }

    /// Whose budget it uses up.
    std::string_view Payer() const { return isLocal || user == BattleServerUser ? Budget::host : std::string_view(user); }

    std::unique_ptr<Line> line;
    bool isGreeted = false, isOut = false;
    bool isLocal = false; // of this process: its line doesn't break
    std::string user; // empty until it was admitted
    bool isInvited = false; // see Identity
    Keys known; // see Identity
    std::string onlyRoom; // the only one that it may enter
    Lobby lobby;
    bool isInLobby = false;
    uint64_t heard = 0; // the number of the latest news from there; 0: none yet
    HallRoom* room = nullptr;
    int32_t number = 0; // in that room
    double since = -1;
    size_t& told; // the bytes that all guests together were sent
};

/// Whoever oversteps a limit is cut off.
struct Overstepped : std::runtime_error {
    using runtime_error::runtime_error;
};

/// One room of a hall: it passes on what its members may do, and drops the rest.
class HallRoom {
public:
    static constexpr size_t MostMembers = 16, MostKept = 20000, MostKeptBytes = 2 << 20;
    static constexpr size_t MostKeptOfMember = 1000, MostKeptBytesOfMember = 64 << 10; // of one that isn't the master
    static constexpr size_t MostUnheard = 4 << 20; // bytes that a member hasn't confirmed
    static constexpr int32_t LongestKept = 300'000; // milliseconds for which a room waits for somebody
    static constexpr double LongestExpected = 20; // seconds for which a place is kept for a player who was never there
    static constexpr size_t MostRoomKeys = 8 << 10, MostMemberKeys = 2 << 10; // bytes; battles need an eighth
    /// Whoever enters a room while it waits for its battle server is told all that others keep there, and may come through many rooms of
    /// cheats. So each one costs less than comes back until the next. Who leads has as much again, so that nobody else can use it up.
    static constexpr size_t MostKeptBytesOfWaiting = 4 << 10;
    static constexpr size_t MostKeys = 250; // of the room or a member; battles need less than a hundred
    static constexpr size_t MostListed = 16, MostListedKeys = 1 << 10; // further ones aren't shown to the lobby

    /// Throws when there are more than a room may begin with.
    static void CheckKeys(const Guest& guest, const Keys& keys);
    /// Whatever players write leaves a quarter of the table to the battle server.
    static size_t MostFor(const Guest& guest, size_t most) { return guest.user == BattleServerUser ? most : most * 3 / 4; }

    /// Tells whether the battle of a room has a result for the member with this number, who may go then.
    using IsDecided = std::function<bool(const HallRoom& room, int32_t member)>;

    HallRoom(Room room, std::string maker, uint32_t names, int32_t waitingRoom, IsDecided isDecided, double now)
        : names(names)
        , maker(std::move(maker))
        , waitingRoom(waitingRoom)
        , isDecided_(std::move(isDecided))
        , room_(std::move(room))
        , leader_(this->maker)
        , leaderSeen_(now)
        , now_(now)
        , emptySince_(now)
        , waitsSince_(now)
    {
    }

    /// The options as far as a hall allows them. `places` counts when they name no number, or too many.
    static Options Allowed(Options options, uint8_t places);

    /// Whether this user may enter, and keep places for others besides.
    Refusal Check(const std::string& user, const std::vector<std::string>& expected) const;
    void Enter(Guest& guest, const message::Join& join, bool isNew);
    void Leave(Guest& guest, bool comesBack);
    /// The member leaves for a while. A team that sets out to look for a match gathers here again: its places are kept as long as the room.
    void SetOut(Guest& guest);
    /// Whoever has lost the connection is somewhere else by now, and doesn't come back, unless the team looks for a match there.
    void GiveUp(const std::string& user, bool looksForMatch);
    /// The member has got so many lasting messages.
    void Confirm(const Guest& guest, uint32_t heard) { Confirm(*Find(guest.number), heard); }
    /// Too many others are under way.
    bool IsBehind(const Guest& guest) { return Find(guest.number)->unheardBytes > MostUnheard; }
    /// Forgets members who were away for too long.
    void Update(double now);
    bool IsOver() const;
    /// Nobody is there, though some may come back.
    bool IsDeserted() const;
    /// It isn't kept for anybody any more.
    void Close();
    const Listing& List() const;
    /// Whoever was sent away isn't led here again by a search: a cheat would keep them from all others.
    bool HasSentAway(const std::string& user) const { return sentAway_.contains(user); }

    void Take(Guest& from, const message::SetKeys& message);
    void Take(Guest& from, const message::SetOptions& message);
    void Take(Guest& from, const message::NewMaster& message);
    void Take(Guest& from, const message::RemoveMember& message);
    void Take(Guest& from, message::Call message);
    void Take(Guest& from, message::State message);
    void Take(Guest& from, const message::GiveView& message);
    void Take(Guest& from, const message::AskForView& message);
    void Take(Guest& from, const message::Make& message);
    void Take(Guest& from, const message::Unmake& message);

    const Room& Data() const { return room_; }
    const uint32_t names;
    const std::string maker; // the user id
    /// A player who leads a room may be a cheat, and is heard only by the object with this number. 0: by all, which that player may also
    /// make and remove.
    const int32_t waitingRoom;
    /// A battle server has led the room. What it has written there stays.
    bool HadServer() const { return hadServer_; }
    /// The user id of the master; empty when nobody is there.
    std::string MasterUser() const;
    /// Of all members, those who are away too.
    std::set<std::string> Users() const;
    /// Whether the host has invited one of its members.
    bool HasInvited() const;
    /// A search leads here, and a match of two equal sides begins as soon as the room is full. One place is the battle server's. Rooms of
    /// guilds have one more place: strangers may come by.
    bool IsForMatch() const { return waitingRoom != 0 && room_.lobby.type != 0 && room_.options.places % 2 != 0; }
    /// Whether somebody has left others behind in a match: just as it began, or before it was decided.
    enum class Desertion : uint8_t { None, AtOnce, Later };
    /// Returns the users who have done so and don't come back, each once.
    std::vector<std::pair<std::string, Desertion>> TakeDeserters();
    uint64_t news = 0; // the number of the latest that its lobby was told of it
    /// Whether the lobby should hear of it. Somebody may change a room in each moment, and all who look at the list would get that.
    bool TakeNews()
    {
        constexpr double pause = 0.5;
        if (!hasChanged_ || (now_ < nextNews_ && !IsDeserted()))
            return false;
        nextNews_ = now_ + pause;
        return std::exchange(hasChanged_, false);
    }
    /// How many messages were dropped because their sender had no right to them.
    uint64_t forbidden = 0;

private:
    struct Seat {
        Player member;
        Guest* guest = nullptr; // null while away
        double awaySince = 0;
        bool isOver = false; // it isn't kept any longer, and the next update forgets it
        bool isSentAway = false;
        bool hasSetOut = false; // with the team
        Desertion desertion = Desertion::None; // by leaving; counts unless the member comes back
        std::deque<std::string> unheard; // lasting messages that the member may not have got yet
        size_t unheardBytes = 0;
        uint32_t heard = 0; // how many came before these
        std::set<std::string> fixed; // keys that the battle server has decided, such as the player's side
        Keys known; // see Identity
    };
    struct Expected {
        int32_t by = 0; // the member who asked for it; 0: whoever made the room
        double until = 0;
    };
    struct SentAway {
        double until = 0, pause = 1; // seconds
    };
    struct Kept {
        int32_t sender;
        int32_t view;
        std::string message;
    };

    /// Called when something changes that the lobby shows of this room.
    void Change()
    {
        hasChanged_ = true;
        listing_.reset();
    }
    template <class Message> void TellAll(const Message& message, const Guest* except = nullptr);
    static void TellForGood(Seat& seat, const std::string& message);
    void TellAllForGood(const std::string& message, const Guest* except);
    static void Confirm(Seat& seat, uint32_t heard);
    bool Forbid(bool isAllowed) { return isAllowed ? false : (++forbidden, true); }
    bool IsMaster(const Guest& guest) const { return guest.number == room_.master; }
    /// Teams gather in rooms that a lobby lists. In others a match is looked for, which waits for nobody.
    bool IsTeams() const { return waitingRoom != 0 && room_.lobby.type == 0 && !hadServer_; }
    bool MayDecide(const Guest& guest, int32_t view) const
    {
        return IsMaster(guest) && (waitingRoom == 0 || view == waitingRoom || guest.user == BattleServerUser);
    }
    bool MayMake(const Guest& guest) const { return IsMaster(guest) && (waitingRoom == 0 || guest.user == BattleServerUser); }
    /// Of a team that gathers here. Anybody else who leads the room only stands in.
    bool IsLeader(const std::string& user) const { return IsTeams() && user == leader_; }
    static void TellKeys(Guest& from, const message::SetKeys& message, const Keys& known);
    Seat* Find(int32_t number);
    Seat* FindUser(const std::string& user);
    void Expect(const std::vector<std::string>& users, const Player& keeper, bool isNew);
    /// Forgets a member who has left for good.
    void Drop(int32_t number);
    Desertion DesertionOf(const Seat& leaver) const;
    int32_t OwnerOf(int32_t view);
    bool Keep(Kept kept);
    void Forget(const std::function<bool(const Kept&)>& which);
    void Lead(int32_t number);
    void ForgetLeaders();
    void NoteLeader();
    void PassLeadOn();
    void Welcome(Seat& seat, bool isNew, bool returns);

    IsDecided isDecided_;
    Room room_;
    std::string leader_; // the user who leads a team's room whenever there
    double leaderSeen_;
    bool hasChanged_ = true;
    double nextNews_ = 0;
    mutable std::optional<Listing> listing_; // made when somebody asks for it
    mutable bool wasShown_ = false; // to the lobby, with its name
    std::vector<Seat> seats_; // by number
    std::map<std::string, Expected> expected_; // users for whom places are kept
    std::set<std::string> keepers_; // users who could keep places for others
    std::map<std::string, SentAway> sentAway_; // by their users
    bool hadServer_ = false; // a battle server has led it
    double serverCame_ = 0;
    std::vector<std::pair<std::string, Desertion>> deserters_;
    std::vector<Kept> kept_; // calls and objects, for those who join later
    size_t keptBytes_ = 0;
    std::map<int32_t, int32_t> owners_; // of views that were given away
    int32_t lastNumber_ = 0;
    double now_;
    double emptySince_;
    double waitsSince_; // for its battle server
};

}
