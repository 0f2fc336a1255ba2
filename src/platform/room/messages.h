#pragma once

#include "platform/room/bytes.h"
#include "platform/room/player.h"

namespace room {

/// The kinds of messages between clients and halls. Each message begins with its Op. Its struct lists its fields once, for writing and for
/// reading.
enum class Op : uint8_t {
    Hello,
    Welcome,
    Refused,
    Ping,
    EnterLobby,
    LeaveLobby,
    RoomList,
    Join,
    JoinFailed,
    Joined,
    Leave,
    MemberEntered,
    MemberLeft,
    NewMaster,
    SetKeys,
    SetOptions,
    RemoveMember,
    Call,
    State,
    GiveView,
    AskForView,
    Make,
    Unmake,
};

namespace message {

/// The first message that a client sends.
struct Hello {
    static constexpr Op op = Op::Hello;
    template <class Wire> void Fields(Wire& wire) { wire & build & user & login; }

    uint32_t build = 0; // RemoteCall::Checksum(); clients with another value can't understand the room's calls
    std::string user;
    Keys login;
};

/// The hall has accepted the login. `user` is the client's true user id.
struct Welcome {
    static constexpr Op op = Op::Welcome;
    template <class Wire> void Fields(Wire& wire) { wire & user; }

    std::string user;
};

/// Tells a client why its login is refused. Then the hall closes the connection.
struct Refused {
    static constexpr Op op = Op::Refused;
    template <class Wire> void Fields(Wire& wire) { wire & why; }

    std::string why;
};

/// Sent by the client about once a second. The hall sends it back with its own time.
struct Ping {
    static constexpr Op op = Op::Ping;
    template <class Wire> void Fields(Wire& wire) { wire & sent & hallTime & heard; }

    double sent = 0, hallTime = 0;
    uint32_t heard = 0; // how many lasting messages of its room the client has got (see IsLasting)
};

/// Sent by a client to enter a lobby. The hall sends it back, followed by the lobby's rooms.
struct EnterLobby {
    static constexpr Op op = Op::EnterLobby;
    template <class Wire> void Fields(Wire& wire) { wire & lobby; }

    Lobby lobby;
};

struct LeaveLobby {
    static constexpr Op op = Op::LeaveLobby;
    template <class Wire> void Fields(Wire&) { }
};

/// The rooms of the client's lobby that have changed.
struct RoomList {
    static constexpr Op op = Op::RoomList;
    template <class Wire> void Fields(Wire& wire) { wire & rooms; }

    std::vector<Listing> rooms;
};

enum class How : uint8_t { Join, Create, JoinOrCreate, Any };

/// Asks the hall for a room. The answer is Joined or JoinFailed.
struct Join {
    static constexpr Op op = Op::Join;
    template <class Wire> void Fields(Wire& wire) { wire & how & room & me & expected & filter & names & returns & heard; }

    How how = How::Join;
    Room room; // describes the room if it must be created; How::Any uses only its lobby and number of places
    Player me;
    std::vector<std::string> expected; // users for whom places are kept
    std::string filter;
    uint32_t names = 0; // SharedNames::Checksum(); 0 means an empty list
    bool returns = false; // the client was in this room before, and still has its objects
    uint32_t heard = 0; // if it returns: how many lasting messages (see IsLasting) it had received
};

struct JoinFailed {
    static constexpr Op op = Op::JoinFailed;
    template <class Wire> void Fields(Wire& wire) { wire & how & why; }

    How how = How::Join;
    Refusal why = Refusal::None;
};

/// Tells a client that it is in a room now, with the room's state.
struct Joined {
    static constexpr Op op = Op::Joined;
    template <class Wire> void Fields(Wire& wire) { wire & room & members & me & isNew & heard; }

    Room room;
    std::vector<Player> members;
    int32_t me = 0;
    bool isNew = false;
    uint32_t heard = 0; // how many lasting messages (see IsLasting) the member already has; the missing ones follow
};

/// Sent by a client to leave its room. The hall sends it back; it also sends it to members who were removed.
struct Leave {
    static constexpr Op op = Op::Leave;
    template <class Wire> void Fields(Wire& wire) { wire & comesBack; }

    bool comesBack = false;
};

struct MemberEntered {
    static constexpr Op op = Op::MemberEntered;
    template <class Wire> void Fields(Wire& wire) { wire & member; }

    Player member;
};

struct MemberLeft {
    static constexpr Op op = Op::MemberLeft;
    template <class Wire> void Fields(Wire& wire) { wire & member & comesBack; }

    int32_t member = 0;
    bool comesBack = false;
};

struct NewMaster {
    static constexpr Op op = Op::NewMaster;
    template <class Wire> void Fields(Wire& wire) { wire & member; }

    int32_t member = 0;
};

/// Changes keys of the room or of a member. The hall sends it to all members, including the sender.
struct SetKeys {
    static constexpr Op op = Op::SetKeys;
    template <class Wire> void Fields(Wire& wire) { wire & member & keys & sender & number; }

    int32_t member = 0; // the member whose keys these are, or 0 for the room's keys
    Keys keys;
    int32_t sender = 0;
    uint32_t number = 0; // counter of the sender, by which it recognizes the confirmation
};

struct SetOptions {
    static constexpr Op op = Op::SetOptions;
    template <class Wire> void Fields(Wire& wire) { wire & options; }

    Options options;
};

struct RemoveMember {
    static constexpr Op op = Op::RemoveMember;
    template <class Wire> void Fields(Wire& wire) { wire & member; }

    int32_t member = 0;
};

/// A remote call for a networked object, see RemoteCall.
struct Call {
    static constexpr Op op = Op::Call;
    template <class Wire> void Fields(Wire& wire) { wire & view & number & whom & isBuffered & member& Bytes { arguments }; }

    int32_t view = 0;
    uint32_t number = 0;
    uint8_t whom = 0;
    bool isBuffered = false;
    int32_t member = 0; // from a client: the recipient, if it is a single member; from the hall: the sender
    std::string arguments;
};

/// The state of a networked object, see StateSource.
struct State {
    static constexpr Op op = Op::State;
    template <class Wire> void Fields(Wire& wire) { wire & view & number & isOrdered & sender& Bytes { items }; }

    int32_t view = 0;
    uint16_t number = 0;
    bool isOrdered = false;
    int32_t sender = 0;
    std::string items;
};

/// Makes another member the owner of a networked object.
struct GiveView {
    static constexpr Op op = Op::GiveView;
    template <class Wire> void Fields(Wire& wire) { wire & view & member; }

    int32_t view = 0;
    int32_t member = 0;
};

/// Asks the owner of a networked object to give it away.
struct AskForView {
    static constexpr Op op = Op::AskForView;
    template <class Wire> void Fields(Wire& wire) { wire & view & member; }

    int32_t view = 0;
    int32_t member = 0; // the member who asks for the view
};

/// Creates an object that belongs to the room. `view` is the number of its first view; the others follow in scene order.
struct Make {
    static constexpr Op op = Op::Make;
    template <class Wire> void Fields(Wire& wire) { wire & view & views & what & position & rotation & data; }

    int32_t view = 0;
    uint8_t views = 0;
    std::string what;
    glm::vec3 position { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    List data;
};

/// Removes an object that Make has created.
struct Unmake {
    static constexpr Op op = Op::Unmake;
    template <class Wire> void Fields(Wire& wire) { wire & view & views; }

    int32_t view = 0;
    uint8_t views = 0;
};

/// Returns whether a message changes the room permanently, and so must reach each member even if the connection is lost in between:
/// buffered calls, and objects that are created or removed. Both ends count these messages, so that a returning member gets exactly those
/// that were lost.
template <class Message>
bool IsLasting(const Message& message)
{
    if constexpr (std::same_as<Message, Call>)
        return message.isBuffered;
    return std::same_as<Message, Make> || std::same_as<Message, Unmake>;
}

}

}
