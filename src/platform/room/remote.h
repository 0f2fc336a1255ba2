#pragma once

#include "platform/room/value.h"

#include "platform/any.h"
#include "platform/gameobject.h"

#include <span>

namespace room {

/// Who may send a call. The room server drops calls from anybody else.
enum class Sender : uint8_t {
    Master, // the master of the room
    Owner, // the owner of the view that the call is for
    Anyone, // any member of the room
};

/// A call that members of a room send each other: a name and the types of its arguments. Each REMOTE line registers one,
/// together with its handler.
struct RemoteCall {
    /// Returns null if no class handles a call with this number.
    static const RemoteCall* Find(uint32_t number);
    /// Returns a checksum of all calls and of the fields of all messages. Builds with different checksums can't understand each other.
    static uint32_t Checksum();
    /// Returns the call with this name and these parameters. Throws if no class handles it.
    static const RemoteCall& Of(std::string_view name, std::span<const Kind> parameters);
    /// Returns the call that this handler belongs to. Throws if the handler has no REMOTE line.
    template <class Result, class T, class... Params>
    static const RemoteCall& Of(Result (T::*handler)(Params...))
    {
        static const RemoteCall& found = Of(typeid(T), std::bit_cast<HandlerKey>(handler));
        return found;
    }

    /// Runs the handlers of all components of an object. Returns what the last one has returned. If a handler is a routine, it is started.
    Any Run(GameObject& object, std::span<const Value> arguments) const;

    uint32_t number = 0; // a hash of `text`, which identifies the call in messages
    std::string text; // such as "RumqRPC_SetState(Byte, Any)"
    std::vector<Kind> parameters;
    Sender sender = Sender::Master;

    using HandlerKey = std::array<std::byte, 2 * sizeof(void*)>; // the bytes of a pointer to a member function

private:
    static const RemoteCall& Of(const std::type_info& type, const HandlerKey& handler);
};

namespace detail {

/// The handler that one class has for a call.
struct Handler {
    const std::type_info& type;
    AnyFunction function;
    Any (*run)(Component& self, AnyFunction, std::span<const Value> arguments);
};

/// Called before main. Ends the program if two calls have the same number, or if a call is registered with two kinds of senders.
bool Register(std::string_view name, std::vector<Kind> parameters, Sender sender, const std::type_info& declaredIn, const Handler& handler);

template <class Type> using Passed = std::conditional_t<std::is_class_v<Type>, const Type&, Type>;

/// Chooses the overload of a handler with these parameter types. It accepts parameters by value and by reference; if the handler is
/// overloaded, class types must all be passed in the same way.
template <class... Types>
struct Choose {
    template <class T, class Result>
    static constexpr auto Of(Result (T::*handler)(Types...))
    {
        return handler;
    }
    template <class T, class Result>
        requires(!std::same_as<Types, Passed<Types>> || ...)
    static constexpr auto Of(Result (T::*handler)(Passed<Types>...))
    {
        return handler;
    }
    template <class T, class Result, class... Params>
        requires std::same_as<std::tuple<std::decay_t<Types>...>, std::tuple<std::decay_t<Params>...>>
    static constexpr auto Of(Result (T::*handler)(Params...))
    {
        return handler;
    }
};

/// Calls a handler of a component and returns its result. A routine is started on the component's object instead.
template <class Call>
Any ResultOf(Component& self, Call&& call)
{
    using Result = std::invoke_result_t<Call>;
    if constexpr (std::is_void_v<Result>)
        return call(), Any();
    else if constexpr (std::same_as<Result, Routine>)
        return self.object->Start(call()), Any();
    else
        return call();
}

/// Registers the handler of class T, with a function that converts the arguments and calls it.
template <class T, class Result, class Base, class... Params>
bool Register(std::string_view name, Sender sender, Result (Base::*handler)(Params...))
{
    const auto run = [](Component& self, AnyFunction function, std::span<const Value> arguments) {
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return ResultOf(self, [&] {
                return (static_cast<T&>(self).*reinterpret_cast<Result (Base::*)(Params...)>(function))(
                    arguments[I].template To<std::decay_t<Params>>()...);
            });
        }(std::index_sequence_for<Params...>());
    };
    return Register(
        name, { KindOf<std::decay_t<Params>>()... }, sender, typeid(Base), { typeid(T), reinterpret_cast<AnyFunction>(handler), run });
}

/// REMOTE instantiates this template, whose constant registers the handler before main.
template <class T, uint64_t File, ::detail::FixedString Name, Sender Who, auto Handler>
struct Remote {
    static const bool done;
};
template <class T, uint64_t File, ::detail::FixedString Name, Sender Who, auto Handler>
const bool Remote<T, File, Name, Who, Handler>::done = Register<T>(Name, Who, Handler);

}

}

/// REMOTE(Hero, RumqRPC_AddForce, Master, glm::vec3) in the class's own .cpp, outside any namespace: other members of the
/// room may call this operation. It says who may send the call, and the types of its parameters.
#define REMOTE(Type, operation, who, ...)                                                                                                  \
    template struct room::detail::Remote<Type, ::detail::Hash(__FILE__), #operation, room::Sender::who,                                    \
        room::detail::Choose<__VA_ARGS__>::Of(&Type::operation)>;
