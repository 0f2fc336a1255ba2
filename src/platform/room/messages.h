#pragma once

#include "platform/room/bytes.h"
#include "platform/room/player.h"

namespace room {

/// What clients and halls tell each other. Each message begins with its operation; its struct lists its fields once, for
/// writing and reading alike.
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

/// The first message of a client.
struct Hello {
    static constexpr Op op = Op::Hello;
    template <class Wire> void Fields(Wire& wire) { wire & build & user & login; }

    uint32_t build = 0; // RemoteCall::Checksum(); a client with another one wouldn't understand the room's calls
    std::string user;
    Keys login;
};

struct Welcome {
    static constexpr Op op = Op::Welcome;
    template <class Wire> void Fields(Wire& wire) { wire & user; }

    std::string user;
};

/// Says why a client may not enter. The hall closes the line after it.
struct Refused {
    static constexpr Op op = Op::Refused;
    template <class Wire> void Fields(Wire& wire) { wire & why; }

    std::string why;
};

/// The hall sends it back with its own time.
struct Ping {
    static constexpr Op op = Op::Ping;
    template <class Wire> void Fields(Wire& wire) { wire & sent & hallTime & heard; }

    double sent = 0, hallTime = 0;
    uint32_t heard = 0; // how many lasting messages of its room the client has got (see IsLasting)
};

/// The hall sends it back, followed by the lobby's rooms.
struct EnterLobby {
    static constexpr Op op = Op::EnterLobby;
    template <class Wire> void Fields(Wire& wire) { wire & lobby; }

    Lobby lobby;
};

struct LeaveLobby {
    static constexpr Op op = Op::LeaveLobby;
    template <class Wire> void Fields(Wire&) { }
};

/// The rooms of the client's lobby that changed.
struct RoomList {
    static constexpr Op op = Op::RoomList;
    template <class Wire> void Fields(Wire& wire) { wire & rooms; }

    std::vector<Listing> rooms;
};

enum class How : uint8_t { Join, Create, JoinOrCreate, Any };

struct Join {
    static constexpr Op op = Op::Join;
    template <class Wire> void Fields(Wire& wire) { wire & how & room & me & expected & filter & names & returns & heard; }

    How how = How::Join;
    Room room; // describes the room if it has to be created; How::Any looks at its lobby and number of places only
    Player me;
    std::vector<std::string> expected; // users for whom places are kept
    std::string filter;
    uint32_t names = 0; // the checksum of the shared names; 0 knows none
    bool returns = false; // the client comes back and has kept the state of the room
    uint32_t heard = 0; // the number of lasting messages (see IsLasting) that it had received by then
};

struct JoinFailed {
    static constexpr Op op = Op::JoinFailed;
    template <class Wire> void Fields(Wire& wire) { wire & how & why; }

    How how = How::Join;
    Refusal why = Refusal::None;
};

struct Joined {
    static constexpr Op op = Op::Joined;
    template <class Wire> void Fields(Wire& wire) { wire & room & members & me & isNew & heard; }

    Room room;
    std::vector<Player> members;
    int32_t me = 0;
    bool isNew = false;
    uint32_t heard = 0; // the number of lasting messages before those that follow
};

/// The hall sends it back, and also when it removed a member.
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

/// Everybody gets it, the sender too.
struct SetKeys {
    static constexpr Op op = Op::SetKeys;
    template <class Wire> void Fields(Wire& wire) { wire & member & keys & sender & number; }

    int32_t member = 0; // 0: the room's keys
    Keys keys;
    int32_t sender = 0;
    uint32_t number = 0; // counted by the sender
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

struct Call {
    static constexpr Op op = Op::Call;
    template <class Wire> void Fields(Wire& wire) { wire & view & number & whom & isBuffered & member& Bytes { arguments }; }

    int32_t view = 0;
    uint32_t number = 0;
    uint8_t whom = 0;
    bool isBuffered = false;
    int32_t member = 0; // the recipient, if it is a single member; in what the hall sends, the sender
    std::string arguments;
};

struct State {
    static constexpr Op op = Op::State;
    template <class Wire> void Fields(Wire& wire) { wire & view & number & isOrdered & sender& Bytes { items }; }

    int32_t view = 0;
    uint16_t number = 0;
    bool isOrdered = false;
    int32_t sender = 0;
    std::string items;
};

struct GiveView {
    static constexpr Op op = Op::GiveView;
    template <class Wire> void Fields(Wire& wire) { wire & view & member; }

    int32_t view = 0;
    int32_t member = 0;
};

struct AskForView {
    static constexpr Op op = Op::AskForView;
    template <class Wire> void Fields(Wire& wire) { wire & view & member; }

    int32_t view = 0;
    int32_t member = 0; // who asks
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

struct Unmake {
    static constexpr Op op = Op::Unmake;
    template <class Wire> void Fields(Wire& wire) { wire & view & views; }

    int32_t view = 0;
    uint8_t views = 0;
};

/// What changes a room for good, and must reach each member however often its line breaks: buffered calls, and objects that come and go.
/// Both ends count these messages, so that whoever returns gets exactly those that were lost.
template <class Message>
bool IsLasting(const Message& message)
{
    if constexpr (std::same_as<Message, Call>)
        return message.isBuffered;
    return std::same_as<Message, Make> || std::same_as<Message, Unmake>;
}

}

}
