#pragma once

#include "platform/room/line.h"
#include "platform/room/listener.h"
#include "platform/room/messages.h"
#include "platform/room/view.h"

#include "platform/hold.h"

#include <deque>
#include <set>

namespace room {

class Hall;

/// The result of a request. Each request ends: it is accepted, refused, or fails because the connection was lost.
struct Answer {
    explicit operator bool() const { return isOver && why == Refusal::None; }

    bool isOver = false;
    Refusal why = Refusal::None;
};
using Request = Ptr<Answer>;

/// `if (co_await Over(rooms.JoinAny({ "C1 = 3", 2 })))` waits for the answer.
inline auto Over(Request request)
{
    struct Ended : Wait {
        Request request;
        const Answer& await_resume() const { return *request; }
    };
    return Ended { Until([request] { return request->isOver; }), request };
}

/// The conditions for JoinAny. Without a lobby, it searches the lobby that was entered last.
struct Wanted {
    std::string filter;
    uint8_t places = 0; // the exact number of places, or 0 for any
    std::vector<std::string> expected; // users who will follow and need places, too
    std::optional<Lobby> lobby;
};

/// The settings of a new room.
struct Plan {
    Options options;
    Keys keys;
    std::vector<std::string> expected;
    std::optional<Lobby> lobby;
};

struct Login {
    std::string user;
    Keys proof;
};

enum class Leaving : uint8_t { ForGood, ToComeBack };

/// Creates and removes the objects that belong to a room, by names that the game chooses.
struct ObjectSource {
    /// Returns an inactive object, or null if it can't be created.
    std::function<Ref<GameObject>(const std::string& what, const glm::vec3& position, const glm::quat& rotation)> make;
    std::function<void(GameObject&)> remove;
};

}

/// The client of the room service: `world.Get<Rooms>()`. In offline mode it uses a hall within this process, which answers each request at
/// once. Online, answers and events arrive at the beginning of a frame.
class Rooms {
public:
    explicit Rooms(World& world);
    /// Leaves the room for good.
    ~Rooms();

    /// Uses this connection from now on, and sends the login.
    void Connect(std::unique_ptr<room::Line> line, const room::Login& login);
    /// Leaves the room for good, ends the connection, and begins offline mode. Then OnServerReached is called, as after connecting.
    /// Disconnect ends offline mode.
    void PlayOffline();
    /// Ends the connection. `how` tells the other members whether this player will come back.
    void Disconnect(room::Leaving how);

    bool IsOffline() const { return hall_ != nullptr; }
    bool IsConnected() const { return standing_ >= Standing::Ready; }
    /// Returns whether there is neither a connection nor an attempt to connect.
    bool CanConnect() const { return standing_ == Standing::Away; }
    bool IsInLobby() const { return isInLobby_; }
    bool IsInRoom() const { return standing_ == Standing::InRoom; }
    /// Returns whether this player is the master of the room. In offline mode this is true even without a room.
    bool IsMaster() const;

    room::Request JoinLobby(const room::Lobby& lobby);
    void LeaveLobby();
    const room::Lobby& Lobby() const { return lobby_; }

    /// Asks to enter a room. `expected` are other users for whom the room shall keep places.
    room::Request Join(const std::string& name, std::vector<std::string> expected = {});
    /// Returns to a room after the connection was lost. The room's objects must still exist here: only the buffered calls and the changes
    /// of objects since then are sent.
    room::Request Return(const std::string& name);
    room::Request JoinAny(const room::Wanted& wanted);
    /// If `name` is empty, the room gets a new, unique name.
    room::Request Create(const std::string& name, const room::Plan& plan);
    room::Request JoinOrCreate(const std::string& name, const room::Plan& plan);
    /// Leaves the room, or cancels a request to join one. OnServerReached is called afterwards. Returns false if there is neither.
    bool Leave(room::Leaving how);

    /// Returns the room, or null if the player is in none.
    const room::Room* Current() const { return IsInRoom() ? &room_ : nullptr; }
    /// Returns this player, also outside a room. Until a room is joined, the name and the user id may be changed.
    const Ptr<room::Player>& Me() const { return me_; }
    /// The members in the order of their numbers, including those who are away. Empty outside a room.
    const std::vector<Ptr<room::Player>>& Members() const { return members_; }
    Ptr<room::Player> Find(int32_t number) const;
    /// Returns whether the player with this user id is in the room and connected.
    bool Has(std::string_view user) const;
    /// Returns whether this user can be invited into the room: the user isn't in it, and there is a free place in addition to `kept`
    /// reserved ones. Always false for an offline room.
    bool HasPlaceFor(std::string_view user, size_t kept = 0) const;
    /// Returns the master of the room, or null outside a room.
    Ptr<room::Player> Master() const { return Find(room_.master); }

    /// Changes keys. The new values can be read here at once. Only the master can set the keys of the room and of other players.
    void SetRoom(const room::Keys& keys);
    void SetPlayer(const room::Keys& keys) { SetPlayer(me_, keys); }
    void SetPlayer(const Ptr<room::Player>& player, const room::Keys& keys);
    /// Only the master may call these functions.
    void SetOptions(const room::Options& options);
    void SetMaster(const room::Player& member);
    void Remove(const room::Player& member);

    /// Adds a player who exists only on this client, such as a robot in an offline room. Returns false outside a room, or if the
    /// player's number is in use.
    bool AddLocal(const Ptr<room::Player>& player);
    /// Removes a member from this client's own list, without informing the server.
    void DropLocal(int32_t number);

    /// Returns the view with this id, or null if no object on this client has it.
    Ref<RoomView> FindView(int32_t id) const;
    /// Returns the first of `count` consecutive free view ids. On the master's client they belong to the room, on others to this player.
    int32_t NewViewId(int32_t count = 1);
    /// Creates an object that belongs to the room, for all members. Only the master may create and remove such objects.
    Ref<GameObject> Make(const std::string& what, const glm::vec3& position, const glm::quat& rotation, const room::List& data = {});
    /// Removes an object that Make has created, for all members.
    void Unmake(GameObject& object);

    /// Delays all messages while the hold exists, because the objects that they are for may still be loading.
    Hold Pause(Object& owner) { return pauses_.Take(owner, true); }

    /// Returns the time in seconds on the clock of the server, which is the same for all clients.
    double Time() const;
    /// Returns the server's time (see Time) in milliseconds, as a 32-bit number that overflows from time to time.
    int32_t Stamp() const { return static_cast<int32_t>(static_cast<int64_t>(Time() * 1000)); }
    /// Returns the average time that a message takes to the server and back, in milliseconds. While the server is silent, it grows.
    int32_t RoundTrip() const;

    int32_t statesPerSecond = 30;
    room::ObjectSource objects;
    /// The result of the handler that was run last for a call.
    Any lastResult;
    /// Returns the sender of the call whose handler is running. The server guarantees that it is the true one, which it can't do for the
    /// call's arguments.
    const Ptr<room::Player>& Caller() const { return caller_; }

private:
    friend class RoomListener;
    friend class RoomView;
    /// How far the connection to the server or the offline hall has got.
    enum class Standing : uint8_t { Away, Connecting, Ready, Joining, InRoom };

    Any Call(RoomView& view, const room::To& to, const room::RemoteCall& call, const room::List& arguments);
    Any Run(RoomView& view, const room::RemoteCall& call, const room::List& arguments, const Ptr<room::Player>& caller);
    int32_t OwnerOf(const RoomView& view) const;
    bool MaySend(const room::RemoteCall& call, const RoomView& view) const;
    void Register(RoomView& view, int32_t id);

    template <class Message> void Send(const Message& message) { Send(room::Pack(message)); }
    void Send(std::string message);
    room::Request Ask(room::message::Join join);
    void Answer(room::Request& request, room::Refusal why);
    void Lose(const std::string& why);
    void LeaveRoom();
    void Settle(GameObject& object, const room::message::Make& made);

    void Update();
    void Pump();
    void MarkUnderway();
    void EndFrame();
    void WriteStates();
    void WriteState(RoomView& view);
    void Take(const std::string& message);
    void Take(const room::message::Welcome& message);
    void Take(const room::message::Refused& message);
    void Take(const room::message::Ping& message);
    void Take(const room::message::EnterLobby& message);
    void Take(const room::message::LeaveLobby& message);
    void Take(const room::message::RoomList& message);
    void Take(const room::message::JoinFailed& message);
    void Take(const room::message::Joined& message);
    void Take(const room::message::Leave& message);
    void Take(const room::message::MemberEntered& message);
    void Take(const room::message::MemberLeft& message);
    void Take(const room::message::NewMaster& message);
    void Take(const room::message::SetKeys& message);
    void Take(const room::message::SetOptions& message) { room_.options = message.options; }
    void Take(const room::message::Call& message);
    void Take(const room::message::State& message);
    void Take(const room::message::GiveView& message);
    void Take(const room::message::AskForView& message);
    void Take(const room::message::Make& message);
    void Take(const room::message::Unmake& message);

    /// Queues an event for all listeners.
    template <class... Params, class... Args>
    void Tell(void (RoomListener::*event)(Params...), const Args&... args)
    {
        events_.push_back([=, this] { ForListeners([&](RoomListener& listener) { (listener.*event)(args...); }); });
    }
    void ForListeners(const std::function<void(RoomListener&)>& tell);
    void RunEvents();

    World& world_;
    std::unique_ptr<room::Hall> hall_; // null unless offline
    std::unique_ptr<room::Line> line_;
    Standing standing_ = Standing::Away;
    room::Lobby lobby_;
    bool isInLobby_ = false;
    room::Room room_;
    Ptr<room::Player> me_ = New<room::Player>();
    std::vector<Ptr<room::Player>> members_;
    std::map<int32_t, Ref<RoomView>> views_;
    std::map<int32_t, int32_t> owners_; // new owners of views that were given away, by view
    int32_t lastViewId_ = 0;
    Ptr<room::Player> caller_;

    room::Request joining_, enteringLobby_;
    bool isLeaving_ = false;
    uint32_t heard_ = 0; // number of lasting messages received since the room was first joined
    // keys that were set here, and the number of the latest message with each
    std::map<std::pair<int32_t, std::string>, uint32_t> unconfirmed_;
    uint32_t lastSet_ = 0;
    room::Keys said_; // this player's keys as they were in the last request for a room
    std::set<std::string> unsaid_; // this player's keys that the room may not know: set outside a room, or lost with the connection

    std::vector<Ref<RoomListener>> listeners_;
    std::deque<std::function<void()>> events_; // events whose handlers haven't run yet
    bool isTelling_ = false;
    Holds<bool> pauses_;
    std::shared_ptr<void> underway_;

    double nextPing_ = 0, nextStates_ = 0, answerDue_ = 0;
    double askedAt_ = 0; // time of the first ping since the last answer, or 0
    double pausedAt_ = 0; // the last time at which messages were delayed by Pause
    double roundTrip_ = 0, quickest_ = 0; // average and lowest time of a ping, in seconds
    double ahead_ = 0; // seconds by which the server's clock is ahead of this one
};

// Names that callers use so often that they need no prefix.
using room::Leaving;
using room::Over;
using room::StateReader;
using room::StateWriter;
using room::To;
