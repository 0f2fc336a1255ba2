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

/// Writes the values of a state. A StateReader must read them in the same order.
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

    /// Reads the next value. Throws if it has another type, or if there is none.
    template <Travels T> StateReader& operator>>(T& item) { return item = from_.Get<Value>().template To<T>(), *this; }
    bool AtEnd() const { return from_.AtEnd(); }
    template <Travels T> bool NextIs() const { return !AtEnd() && static_cast<Kind>(from_.Rest()[0]) == KindOf<T>(); }

private:
    Reader from_;
};

/// Implemented by a component whose object has a state that changes all the time, such as its position. The owner of the object's view
/// sends this state to the other members, several times a second (see Rooms::statesPerSecond).
class StateSource {
public:
    virtual ~StateSource() = default;
    virtual void WriteState(StateWriter& to) = 0;
    virtual void ReadState(StateReader& from) = 0;
};

/// How the states of a view are sent.
enum class States : uint8_t {
    Latest, // To everybody. Lost states aren't sent again, because only the newest counts, as for positions.
    Ordered, // To the master only. All states arrive in order, as for a player's input.
};

}

/// Identifies an object in a room. Its id is the same on all machines, so that members can send calls and states for this object.
class RoomView : public Component {
public:
    /// Returns the view of an object, or of its nearest parent that has one, or null.
    static Ref<RoomView> Of(const GameObject& object);

    /// Returns 0 while the room doesn't know the object.
    int32_t Id() const { return viewId_; }
    /// Sets the id. 0 removes the object from the room. If another view has this id, that view loses it.
    void Id(int32_t id);
    /// Returns the number of the member who created the object, or 0 if it belongs to the room.
    int32_t Creator() const { return viewId_ / room::ViewsPerMember; }
    /// Returns the number of the member who owns the object. The room's own objects belong to its master.
    int32_t Owner() const;
    bool IsMine() const;
    /// Gives the object to another player, which only the master may do. `AskFor` asks the owner for it (see
    /// RoomListener::OnOwnershipAsked).
    void Give(const room::Player& to);
    void AskFor();

    /// Calls the handlers of this name and these argument types on this object, on all machines that `to` names. If this machine is one of
    /// them, the handler has run when Call returns, and its result is returned.
    template <class... Args>
    Any Call(const room::To& to, std::string_view name, const Args&... arguments)
    {
        static constexpr room::Kind kinds[] = { room::KindOf<Args>()..., room::Kind::Nothing };
        return Call(to, room::RemoteCall::Of(name, { kinds, sizeof...(Args) }), { room::Value(arguments)... });
    }
    Any Call(const room::To& to, const room::RemoteCall& call, const room::List& arguments);

    room::States states = room::States::Latest;
    /// The data that was given to Rooms::Make when the object was created.
    room::List data;

private:
    friend class Rooms;

    int32_t viewId_ = 0;
    int32_t madeAs_ = 0; // for an object made by Rooms::Make: the id of its first view
    // The last state that was sent or received.
    std::string lastState_;
    int32_t lastSender_ = 0;
    uint16_t stateNumber_ = 0;
    int unchanged_ = 0;
};

namespace room {

/// Runs a handler that has a REMOTE line. If `view` is null, it runs only here; otherwise it is also called on the machines that `to`
/// names. It has run here when this function returns. If the handler is a routine, it is started.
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
