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

/// What became of a request. It is over in any case: answered, refused, or without an answer because the line broke.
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

/// What any room must be like. Without a lobby, it is looked for in the one that was joined last.
struct Wanted {
    std::string filter;
    uint8_t places = 0; // exactly so many; 0: any number
    std::vector<std::string> expected; // users who will come and need places, too
    std::optional<Lobby> lobby;
};

/// A new room.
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

/// Makes and removes the objects of the room's own, by names that the game chooses.
struct ObjectSource {
    /// Returns an inactive object, or null.
    std::function<Ref<GameObject>(const std::string& what, const glm::vec3& position, const glm::quat& rotation)> make;
    std::function<void(GameObject&)> remove;
};

}

/// The client of the room service: `world.Get<Rooms>()`. Offline it has a hall of its own, where everything happens within
/// the call; else answers and events come at the beginning of a frame.
class Rooms {
public:
    explicit Rooms(World& world);
    /// Whoever closes the program has left for good.
    ~Rooms();

    void Connect(std::unique_ptr<room::Line> line, const room::Login& login);
    /// Leaves for good, ends the connection and then raises OnServerReached. It counts as connected; Disconnect ends it.
    void PlayOffline();
    /// Ends the connection. The others in the room are told at once whether this player comes back.
    void Disconnect(room::Leaving how);

    bool IsOffline() const { return hall_ != nullptr; }
    bool IsConnected() const { return standing_ >= Standing::Ready; }
    /// Neither connected nor on the way there.
    bool CanConnect() const { return standing_ == Standing::Away; }
    bool IsInLobby() const { return isInLobby_; }
    bool IsInRoom() const { return standing_ == Standing::InRoom; }
    /// Also offline before there is a room.
    bool IsMaster() const;

    room::Request JoinLobby(const room::Lobby& lobby);
    void LeaveLobby();
    const room::Lobby& Lobby() const { return lobby_; }

    room::Request Join(const std::string& name, std::vector<std::string> expected = {});
    /// Comes back into a room after the connection was lost, with all objects that were there. Only the buffered calls and the objects
    /// of the meantime follow.
    room::Request Return(const std::string& name);
    room::Request JoinAny(const room::Wanted& wanted);
    /// An empty name is replaced by a new one.
    room::Request Create(const std::string& name, const room::Plan& plan);
    room::Request JoinOrCreate(const std::string& name, const room::Plan& plan);
    /// Leaves the room, also one whose answer is still under way: the player never enters it then. OnServerReached follows. Returns false
    /// when there is no room to leave.
    bool Leave(room::Leaving how);

    /// Null outside a room.
    const room::Room* Current() const { return IsInRoom() ? &room_ : nullptr; }
    /// This player, also outside a room. The name and the user id may be written until a room is joined.
    const Ptr<room::Player>& Me() const { return me_; }
    /// By number, those who are away too. Empty outside a room.
    const std::vector<Ptr<room::Player>>& Members() const { return members_; }
    Ptr<room::Player> Find(int32_t number) const;
    /// Returns whether the player with this user id is in the room, and not away.
    bool Has(std::string_view user) const;
    /// Returns whether this user can be called into the room: it has a free place besides the `kept` ones, and the user isn't in it. Nobody
    /// comes to a room that only this client knows.
    bool HasPlaceFor(std::string_view user, size_t kept = 0) const;
    /// Null outside a room.
    Ptr<room::Player> Master() const { return Find(room_.master); }

    /// Keys show here at once. Only the master sets the room's and others'.
    void SetRoom(const room::Keys& keys);
    void SetPlayer(const room::Keys& keys) { SetPlayer(me_, keys); }
    void SetPlayer(const Ptr<room::Player>& player, const room::Keys& keys);
    /// For the master.
    void SetOptions(const room::Options& options);
    void SetMaster(const room::Player& member);
    void Remove(const room::Player& member);

    /// A player whom only this client knows: a robot in an offline room. False when the number is taken.
    bool AddLocal(const Ptr<room::Player>& player);
    void DropLocal(int32_t number);

    /// Null when no object here has that number.
    Ref<RoomView> FindView(int32_t id) const;
    /// A free number: the room's own on the master, else one of this player's. Of several, it is the first in a row.
    int32_t NewViewId(int32_t count = 1);
    /// An object of the room's own, for everybody in it. Only the master makes and removes them.
    Ref<GameObject> Make(const std::string& what, const glm::vec3& position, const glm::quat& rotation, const room::List& data = {});
    void Unmake(GameObject& object);

    /// While any such hold lasts, messages wait: objects that they are meant for may still be loading.
    Hold Pause(Object& owner) { return pauses_.Take(owner, true); }

    /// The time that all clients share, in seconds.
    double Time() const;
    /// The same in milliseconds, as a number that begins anew now and then.
    int32_t Stamp() const { return static_cast<int32_t>(static_cast<int64_t>(Time() * 1000)); }
    /// To the server and back, in milliseconds.
    int32_t RoundTrip() const { return static_cast<int32_t>(roundTrip_ * 1000); }

    int32_t statesPerSecond = 30;
    room::ObjectSource objects;
    /// What the last handler returned that a call ran here.
    Any lastResult;
    /// Who sent the call whose handler runs now. The server vouches for it; what arguments say may be a lie.
    const Ptr<room::Player>& Caller() const { return caller_; }

private:
    friend class RoomListener;
    friend class RoomView;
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

    template <class... Params, class... Args>
    void Tell(void (RoomListener::*event)(Params...), const Args&... args)
    {
        events_.push_back([=, this] { ForListeners([&](RoomListener& listener) { (listener.*event)(args...); }); });
    }
    void ForListeners(const std::function<void(RoomListener&)>& tell);
    void RunEvents();

    World& world_;
    std::unique_ptr<room::Hall> hall_; // offline only
    std::unique_ptr<room::Line> line_;
    Standing standing_ = Standing::Away;
    room::Lobby lobby_;
    bool isInLobby_ = false;
    room::Room room_;
    Ptr<room::Player> me_ = New<room::Player>();
    std::vector<Ptr<room::Player>> members_;
    std::map<int32_t, Ref<RoomView>> views_;
    std::map<int32_t, int32_t> owners_; // of views that were given away
    int32_t lastViewId_ = 0;
    Ptr<room::Player> caller_;

    room::Request joining_, enteringLobby_;
    bool isLeaving_ = false;
    uint32_t heard_ = 0; // lasting messages of the room, since it was joined first
    std::map<std::pair<int32_t, std::string>, uint32_t> unconfirmed_; // keys that were set here, and the newest message with each
    uint32_t lastSet_ = 0;
    room::Keys said_; // of this player, with the last request for a room
    std::set<std::string> unsaid_; // keys of this player that were set outside a room, or may have been lost with the line

    std::vector<Ref<RoomListener>> listeners_;
    std::deque<std::function<void()>> events_; // what the game must still hear, in order
    bool isTelling_ = false;
    Holds<bool> pauses_;
    std::shared_ptr<void> underway_;

    double nextPing_ = 0, nextStates_ = 0, answerDue_ = 0;
    double askedAt_ = 0; // when the first ping was sent that has no answer yet, or 0
    double roundTrip_ = 0, quickest_ = 0;
    double ahead_ = 0; // how much the hall's clock is ahead of this one
};

// Names that callers use so often that they need no prefix.
using room::Leaving;
using room::Over;
using room::StateReader;
using room::StateWriter;
using room::To;
