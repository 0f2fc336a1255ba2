#pragma once

#include "platform/guard.h"
#include "platform/orderedmap.h"
#include "platform/ref.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <variant>

namespace room {

struct Player;
class Value;

/// The name of a move, a clip or an asset. It travels as its number in `sharedNames`, or as text if it isn't there.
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

/// The bytes of a type that has a layout of its own, and the code of that type.
struct Record {
    uint8_t type = 0;
    std::string bytes;
    bool operator==(const Record&) const = default;
};

/// What a value holds. The last two describe parameters only: any value at all, and a float that may be missing.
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

using Held = std::variant<std::monostate, bool, uint8_t, int16_t, int32_t, float, std::string, std::vector<int32_t>,
    std::vector<std::string>, std::vector<Value>, glm::vec3, glm::quat, Ptr<Player>, Name, Record>;

template <class T, class Variant> inline constexpr size_t placeIn = 0;
template <class T, class... All>
inline constexpr size_t placeIn<T, std::variant<All...>> = [] {
    const bool same[] = { std::same_as<T, All>... };
    return static_cast<size_t>(std::ranges::find(same, true) - same);
}();

/// Enumerations travel as their numbers, and letters as text.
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

/// Types that members of a room can send each other: bool, 8-, 16- and 32-bit integers, float, text, vectors, lists.
template <class T>
concept Travels = detail::placeIn<detail::HeldAs<T>, detail::Held> < std::variant_size_v<detail::Held>;

/// A key's value, an argument of a call or an item of a state. Its type is exact: an integer never reads as a float.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) { }
    Value(const std::optional<float>& number)
    {
        if (number)
            held_ = *number;
    }
    template <Travels T>
    Value(const T& value)
        : held_(std::in_place_type<detail::HeldAs<T>>, static_cast<detail::HeldAs<T>>(value))
    {
    }

    Kind Holds() const { return static_cast<Kind>(held_.index()); }
    bool IsNothing() const { return Holds() == Kind::Nothing; }
    template <Travels T> bool Is() const { return std::holds_alternative<detail::HeldAs<T>>(held_); }

    /// The value as a T, or the other one when it holds anything else.
    template <Travels T>
    T As(const T& otherwise) const
    {
        const auto* held = std::get_if<detail::HeldAs<T>>(&held_);
        return held ? static_cast<T>(*held) : otherwise;
    }
    /// The value as a T. Throws when it holds anything else.
    template <class T>
    T To() const
    {
        if constexpr (std::same_as<T, Value>)
            return *this;
        else if constexpr (std::same_as<T, std::optional<float>>)
            return IsNothing() ? T() : T(To<float>());
        else if (const auto* held = std::get_if<detail::HeldAs<T>>(&held_))
            return static_cast<T>(*held);
        else
            ThrowWrongType(typeid(T));
    }

    bool operator==(const Value& other) const;

private:
    friend class Writer;
    [[noreturn]] void ThrowWrongType(const std::type_info& wanted) const;

    detail::Held held_;
};

using List = std::vector<Value>;
/// The keys of a room or of a player, in the order in which they were first set.
using Keys = OrderedMap<std::string, Value>;

/// The kind of a parameter of this type.
template <class T>
constexpr Kind KindOf()
{
    if constexpr (std::same_as<T, Value>)
        return Kind::Any;
    else if constexpr (std::same_as<T, std::optional<float>>)
        return Kind::MaybeFloat;
    else
        return static_cast<Kind>(detail::placeIn<detail::HeldAs<T>, detail::Held>);
}

/// The names that all members of a room know by the same numbers.
class SharedNames {
public:
    /// The numbers are the places in the list; of a name that comes twice the last one counts.
    void Set(std::vector<std::string> names);
    std::optional<uint16_t> NumberOf(const std::string& name) const;
    /// Differs when the lists do.
    uint32_t Checksum() const { return checksum_; }
    /// Throws when there is no such number.
    const std::string& At(uint16_t number) const { return names_.at(number); }
    /// Empty when there is no such number.
    std::string NameOf(int32_t number) const { return number >= 0 && number < std::ssize(names_) ? names_[number] : ""; }

private:
    std::vector<std::string> names_;
    std::unordered_map<std::string, uint16_t> numbers_;
    uint32_t checksum_ = 0;
};
inline SharedNames sharedNames;

}
