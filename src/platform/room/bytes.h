#pragma once

#include "platform/room/value.h"

#include "platform/words.h"

#include <fmt/format.h>

#include <cstring>

namespace room {

/// Thrown by a Reader when the bytes are not what was expected.
struct Unreadable : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Marks a string member that holds arbitrary bytes. All other strings must be valid text.
struct Bytes {
    std::string& held;
};

template <class T>
inline constexpr bool isMap = requires { typename T::Entry; };

/// Converts values to bytes. A struct lists its fields in one function, which a Writer and a Reader use alike:
///
///     template <class Wire> void Fields(Wire& wire) { wire & view & number; }
class Writer {
public:
    template <class T>
    Writer& operator&(const T& value)
    {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            bytes.append(reinterpret_cast<const char*>(&value), sizeof(value)); // little-endian on all supported machines
        else if constexpr (std::same_as<T, std::string>)
            Size(value.size()), bytes += value;
        else if constexpr (std::same_as<T, glm::vec3>)
            *this& value.x & value.y & value.z;
        else if constexpr (std::same_as<T, glm::quat>)
            *this& value.x & value.y & value.z & value.w;
        else if constexpr (std::same_as<T, Value>)
            Put(value, Kind::Any);
        else if constexpr (requires { value.size(); })
            All(value);
        else
            const_cast<T&>(value).Fields(*this);
        return *this;
    }
    Writer& operator&(Bytes raw) { return *this & raw.held; }
    /// Writes an argument. Its kind is written only if `as`, the kind of the parameter, leaves it open.
    void Put(const Value& value, Kind as);

    std::string bytes;

private:
    template <class T>
    void All(const T& list)
    {
        Size(list.size());
        for (const auto& item : list) {
            if constexpr (isMap<T>)
                *this& item.first & item.second;
            else
                *this& item;
        }
    }
    void Size(size_t size);
};

/// Reads what a Writer has written. The bytes may come from an attacker: whatever is invalid throws Unreadable.
class Reader {
public:
    using Members = std::vector<Ptr<Player>>;

    /// A player is sent as a number, which is looked up in `members`. If `members` is null, each player is read as a new one that has only
    /// a number.
    explicit Reader(std::string_view bytes, const Members* members = nullptr)
        : bytes_(bytes)
        , members_(members)
    {
    }

    /// The most keys in a map. It is low, because each copy of a map sorts its keys again.
    static constexpr size_t MostKeys = 1000;

    bool AtEnd() const { return bytes_.empty(); }
    void ExpectEnd() const;
    std::string_view Rest() const { return bytes_; }

    template <class T> T Get()
    {
        T value {};
        *this& value;
        return value;
    }
    template <class T>
    Reader& operator&(T& value)
    {
        if constexpr (std::same_as<T, bool>)
            value = Get<uint8_t>() != 0;
        else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            std::memcpy(&value, Take(sizeof(value)).data(), sizeof(value));
        else if constexpr (std::same_as<T, std::string>)
            value = TakeText();
        else if constexpr (std::same_as<T, glm::vec3>)
            *this& value.x & value.y & value.z;
        else if constexpr (std::same_as<T, glm::quat>)
            *this& value.x & value.y & value.z & value.w;
        else if constexpr (std::same_as<T, Value>)
            value = Take(Kind::Any);
        else if constexpr (requires { value.size(); })
            All(value);
        else
            value.Fields(*this);
        return *this;
    }
    Reader& operator&(Bytes raw)
    {
        raw.held = Take(Size());
        return *this;
    }
    /// Reads an argument that Writer::Put has written with the same `as`.
    Value Take(Kind as);

private:
    static constexpr int MostNesting = 8;

    template <class T>
    void All(T& list)
    {
        size_t left = Size();
        if (isMap<T> && left > MostKeys)
            throw Unreadable("a map has too many keys");
        for (; left > 0; --left) {
            if constexpr (isMap<T>) {
                std::string key = Get<std::string>();
                *this& list[key];
            } else {
                *this& list.emplace_back();
            }
        }
    }
    std::string_view Take(size_t size);
    std::string_view TakeText();
    size_t Size();
    Value TakeList();
    Value TakeName();
    Ptr<Player> FindMember(int32_t number) const;

    std::string_view bytes_;
    const Members* members_;
    int nesting_ = 0;
};

/// Describes the fields of a struct as text. Two builds whose descriptions differ can't read each other's messages.
class Shape {
public:
    template <class T>
    Shape& operator&(const T& value)
    {
        if constexpr (std::is_enum_v<T>)
            text += fmt::format("{} {} ", sizeof(T), fmt::join(enumWords<T>, ","));
        else if constexpr (std::same_as<T, Value>)
            *this& Kind();
        else if constexpr (isMap<T>)
            *this& typename T::Entry().first& typename T::Entry().second, text += "map ";
        else if constexpr (requires { const_cast<T&>(value).emplace_back(); })
            *this& typename T::value_type(), text += "list ";
        else if constexpr (requires { const_cast<T&>(value).Fields(*this); })
            text += "( ", const_cast<T&>(value).Fields(*this), text += ") ";
        else
            text += fmt::format("{} ", typeid(T).name());
        return *this;
    }
    Shape& operator&(Bytes) { return text += "bytes ", *this; }

    std::string text;
};

namespace detail {

/// Includes a text in RemoteCall::Checksum(). Called before main.
bool AddToChecksum(std::string_view text);

/// Includes the fields of a message in the checksum. Pack and Unpack refer to this variable, which makes the compiler create it for each
/// message that they use.
template <class Message>
inline const bool isInChecksum = AddToChecksum((Shape() & Message()).text + std::to_string(int64_t(Message::op)));

}

/// Turns a message into bytes: its constant `op`, followed by its fields.
template <class Message>
std::string Pack(const Message& message)
{
    static_cast<void>(&detail::isInChecksum<Message>);
    Writer to;
    to.bytes.reserve(128); // most messages are shorter
    to& Message::op& message;
    return std::move(to.bytes);
}

/// Reads a message that must be of one of these types, and passes it to `take`. Other messages throw Unreadable.
template <class First, class... Messages, class Take>
void Unpack(Reader from, Take&& take)
{
    const auto op = from.Get<std::remove_const_t<decltype(First::op)>>();
    const auto read = [&]<class Message>(std::type_identity<Message>) {
        static_cast<void>(&detail::isInChecksum<Message>);
        if (op != Message::op)
            return false;
        Message message = from.Get<Message>();
        from.ExpectEnd();
        take(std::move(message));
        return true;
    };
    if (!read(std::type_identity<First>()) && !(read(std::type_identity<Messages>()) || ...))
        throw Unreadable("a message is of no expected kind");
}

}
