#pragma once

#include "platform/guard.h"
#include "platform/orderedmap.h"
#include "platform/ref.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <variant> // std::monostate

namespace room {

struct Player;
class Value;

/// The name of a move, a clip or an asset. It is sent as its number in `sharedNames`, or as text if that list doesn't contain it.
struct Name {
    Name() = default;
    template <class T>
        requires std::constructible_from<std::string, const T&>
    Name(const T& text)
        : text(text)
    {
    }
    bool operator==(const Name&) const = default;

    std::string text;
};

/// A value of a type with its own binary format. `type` identifies the type.
struct Record {
    uint8_t type = 0;
    std::string bytes;
    bool operator==(const Record&) const = default;
};

/// The types that a value can have. The last two are for parameters only: any value, and a float that may be missing.
enum class Kind : uint8_t {
    Nothing,
    Bool,
    Byte,
    Short,
    Int,
    Float,
    Text,
    Ints,
    Texts,
    List,
    Vector,
    Rotation,
    Player,
    Name,
    Record,
    Any,
    MaybeFloat
};

namespace detail {

template <class... All> struct Types {
    static constexpr size_t count = sizeof...(All);
    template <class T>
    static constexpr size_t Place()
    {
        const bool same[] = { std::same_as<T, All>... };
        return static_cast<size_t>(std::ranges::find(same, true) - same);
    }
};

/// The C++ types that a value can hold, in the order of Kind.
using Held = Types<std::monostate, bool, uint8_t, int16_t, int32_t, float, std::string, std::vector<int32_t>, std::vector<std::string>,
    std::vector<Value>, glm::vec3, glm::quat, Ptr<Player>, Name, Record>;

/// Returns a value of the type in which a T is sent: enumerations are sent as numbers, and string literals as text.
template <class T>
auto HeldFor()
{
    if constexpr (std::is_enum_v<T>)
        return std::type_identity<std::underlying_type_t<T>>();
    else if constexpr (std::is_convertible_v<T, std::string_view> && !std::same_as<T, std::nullptr_t>)
        return std::type_identity<std::string>();
    else
        return std::type_identity<T>();
}
template <class T> using HeldAs = typename decltype(HeldFor<std::decay_t<T>>())::type;

}

/// The types that members of a room can send each other: bool, 8-, 16- and 32-bit integers, float, text, vectors, lists.
template <class T>
concept Travels = detail::Held::Place<detail::HeldAs<T>>() < detail::Held::count;

/// Returns the kind of value that a parameter of type T takes.
template <class T>
constexpr Kind KindOf()
{
    if constexpr (std::same_as<T, Value>)
        return Kind::Any;
    else if constexpr (std::same_as<T, std::optional<float>>)
        return Kind::MaybeFloat;
    else
        return static_cast<Kind>(detail::Held::Place<detail::HeldAs<T>>());
}

/// The value of a key, an argument of a call, or an item of a state. Types aren't converted: an integer can't be read as a float.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) { }
    Value(const std::optional<float>& number)
    {
        if (number)
            *this = Value(*number);
    }
    template <Travels T>
    Value(const T& value)
        : kind_(KindOf<detail::HeldAs<T>>())
    {
        using Held = detail::HeldAs<T>;
        if constexpr (isPlain<Held>)
            new (plain_) Held(static_cast<Held>(value));
        else
            rest_ = Stored<Held>(static_cast<Held>(value));
    }

    Kind Holds() const { return kind_; }
    bool IsNothing() const { return kind_ == Kind::Nothing; }
    template <Travels T> bool Is() const { return kind_ == KindOf<T>(); }

    /// Returns the value if it is a T, or else `otherwise`.
    template <Travels T>
    T As(const T& otherwise) const
    {
        return Is<T>() ? static_cast<T>(Get<detail::HeldAs<T>>()) : otherwise;
    }
    /// Returns the value. Throws if it isn't a T.
    template <class T>
    T To() const
    {
        if constexpr (std::same_as<T, Value>)
            return *this;
        else if constexpr (std::same_as<T, std::optional<float>>)
            return IsNothing() ? T() : T(To<float>());
        else if (Is<T>())
            return static_cast<T>(Get<detail::HeldAs<T>>());
        else
            ThrowWrongType(typeid(T));
    }

    bool operator==(const Value& other) const;

private:
    friend class Writer;
    template <class T> static constexpr bool isPlain = std::is_trivially_copyable_v<T>;
    /// Allocates a value that doesn't fit into this object. Copies share it, so it must never be changed.
    template <class T> static std::shared_ptr<const void> Stored(T value);
    [[noreturn]] void ThrowWrongType(const std::type_info& wanted) const;
    template <class T>
    const T& Get() const
    {
        if constexpr (isPlain<T>)
            return *std::launder(reinterpret_cast<const T*>(plain_));
        else
            return *static_cast<const T*>(rest_.get());
    }
    /// Calls `call` with the value in its own type.
    template <class Call> decltype(auto) Visit(Call&& call) const;

    Kind kind_ = Kind::Nothing;
    alignas(float) std::byte plain_[sizeof(glm::quat)] {}; // the value, if it is trivially copyable
    std::shared_ptr<const void> rest_; // any other value
};

using List = std::vector<Value>;
/// The keys of a room or of a player, in the order in which they were first set.
using Keys = OrderedMap<std::string, Value>;

/// A list of names that all members of a room share, so that messages can contain their numbers.
class SharedNames {
public:
    /// The number of a name is its index in the list. If a name occurs twice, the last index is used.
    void Set(std::vector<std::string> names);
    std::optional<uint16_t> NumberOf(const std::string& name) const;
    /// Returns a checksum by which clients with different lists recognize each other.
    uint32_t Checksum() const { return checksum_; }
    /// Returns the name with this number. Throws if there is none.
    const std::string& At(uint16_t number) const { return names_.at(number); }
    /// Returns the name with this number, or an empty text if there is none.
    std::string NameOf(int32_t number) const { return number >= 0 && number < std::ssize(names_) ? names_[number] : ""; }

private:
    std::vector<std::string> names_;
    std::unordered_map<std::string, uint16_t> numbers_;
    uint32_t checksum_ = 0;
};
extern SharedNames sharedNames;

}
