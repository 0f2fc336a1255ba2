#pragma once

#include "platform/room/bytes.h"
#include "platform/room/player.h"
#include "platform/room/remote.h"

#include "platform/component.h"

class Rooms;

namespace room {

/// The members of a room that a call is sent to.
class To {
public:
    enum Whom : uint8_t {
        All, // all members; the handlers run here at once
        AllViaServer, // all members; the handlers run here when the server sends the call back, so the order is the same for everybody
        Others,
        Master,
        One,
    };

    To(Whom whom)
        : whom(whom)
    {
    }
    To(const Ptr<Player>& member)
        : whom(One)
        , member(member->number)
    {
    }
    /// Makes the server store the call for members who enter later.
    To Buffered() const
    {
        To copy = *this;
        return copy.isBuffered = true, copy;
    }

    Whom whom;
    int32_t member = 0;
    bool isBuffered = false;
};

/// Takes the items of a state, in the order in which they are read.
class StateWriter {
public:
    template <Travels T> StateWriter& operator<<(const T& item) { return to_ & Value(item), *this; }
    const std::string& Bytes() const { return to_.bytes; }

private:
    Writer to_;
};

class StateReader {
public:
    explicit StateReader(std::string_view bytes)
        : from_(bytes)
    {
    }

    /// Throws when the next item has another type, or there is none.
    template <Travels T> StateReader& operator>>(T& item) { return item = from_.Get<Value>().template To<T>(), *this; }
    bool AtEnd() const { return from_.AtEnd(); }
    template <Travels T> bool NextIs() const { return !AtEnd() && static_cast<Kind>(from_.Rest()[0]) == KindOf<T>(); }

private:
    Reader from_;
};

/// A component whose state its view's owner sends to the others, so many times a second.
class StateSource {
public:
    virtual ~StateSource() = default;
    virtual void WriteState(StateWriter& to) = 0;
    virtual void ReadState(StateReader& from) = 0;
};

/// What happens to states that get lost.
enum class States : uint8_t {
    Latest, // Only the newest counts, as for motion. It goes to everybody.
    Ordered, // Each arrives, in order, as for input. They go to the master only.
};

}

/// Makes an object known to the other members of a room: under the same number everywhere, it takes calls and states.
class RoomView : public Component {
public:
    /// The view of an object, or of the nearest object around it that has one; or null.
    static Ref<RoomView> Of(const GameObject& object);

    /// 0 until it is known to the room.
    int32_t Id() const { return viewId_; }
    /// Changes the number; 0 makes the object unknown to the room. Another view that had this number loses it.
    void Id(int32_t id);
    /// The number of the member who created the object, or 0 if it belongs to the room.
    int32_t Creator() const { return viewId_ / room::ViewsPerMember; }
    /// The room's own objects belong to its master.
    int32_t Owner() const;
    bool IsMine() const;
    /// Gives the object to another player, which only the master may do. `AskFor` asks its owner for it (see OnOwnershipAsked).
    void Give(const room::Player& to);
    void AskFor();

    /// Calls the handlers of that name and those argument types on this object, on all machines that `to` names. It has
    /// run here when this returns, and gives back what the handler here returned.
    template <class... Args>
    Any Call(const room::To& to, std::string_view name, const Args&... arguments)
    {
        static constexpr room::Kind kinds[] = { room::KindOf<Args>()..., room::Kind::Nothing };
        return Call(to, room::RemoteCall::Of(name, { kinds, sizeof...(Args) }), { room::Value(arguments)... });
    }
    Any Call(const room::To& to, const room::RemoteCall& call, const room::List& arguments);

    room::States states = room::States::Latest;
    /// What the maker of a networked object sent along.
    room::List data;

private:
    friend class Rooms;

    int32_t viewId_ = 0;
    int32_t madeAs_ = 0; // the first id of an object that the room made
    // The last state that was sent or came in.
    std::string lastState_;
    int32_t lastSender_ = 0;
    uint16_t stateNumber_ = 0;
    int unchanged_ = 0;
};

namespace room {

/// Runs a handler that has a REMOTE line: through `view` for everybody, or with a null view only here. Either way it has
/// run here when this returns. A handler that is a routine is started.
template <class T, class Result, class Base, class... Params, class... Args>
auto Everywhere(RoomView* view, const To& to, T& self, Result (Base::*handler)(Params...), const Args&... arguments)
{
    const auto call = [&] { return (self.*handler)(static_cast<std::decay_t<Params>>(arguments)...); };
    if (view) {
        const Any result = view->Call(to, RemoteCall::Of(handler), { Value(static_cast<std::decay_t<Params>>(arguments))... });
        if constexpr (!std::is_void_v<Result> && !std::same_as<Result, Routine>) {
            const auto* given = result.template Value<Result>();
            return given ? *given : Result();
        }
    } else if constexpr (std::same_as<Result, Routine>) {
        self.object->Start(call());
    } else {
        return call();
    }
}

}
