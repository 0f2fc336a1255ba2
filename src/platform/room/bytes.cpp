#include "platform/room/bytes.h"

#include "platform/room/player.h"
#include "platform/room/visit.h"
#include "platform/values/utf8.h"

namespace room {

/// Writes seven bits in each byte. The highest bit says that another byte follows.
void Writer::Size(size_t size)
{
    for (; size >= 0x80; size >>= 7)
        bytes.push_back(static_cast<char>(size | 0x80));
    bytes.push_back(static_cast<char>(size));
}

void Writer::Put(const Value& value, Kind as)
{
    if (as == Kind::Any || as == Kind::MaybeFloat)
        *this& value.Holds();
    value.Visit([this]<class T>(const T& held) {
        if constexpr (std::same_as<T, Ptr<Player>>)
            *this&(held ? held->number : int32_t());
        else if constexpr (std::same_as<T, Name>) {
            const auto number = sharedNames.NumberOf(held.text);
            *this& static_cast<uint16_t>(number ? *number + 1 : 0); // 0 says that the text follows
            if (!number)
                *this& held.text;
        } else if constexpr (std::same_as<T, Record>)
            *this& held.type & held.bytes; // the Reader takes these bytes without checking that they are text
        else if constexpr (!std::same_as<T, std::monostate>)
            *this& held;
    });
}

void Reader::ExpectEnd() const
{
    if (!AtEnd())
        throw Unreadable("a message is longer than it should be");
}

std::string_view Reader::Take(size_t size)
{
    if (size > bytes_.size())
        throw Unreadable("a message ends too soon");
    const std::string_view taken = bytes_.substr(0, size);
    bytes_.remove_prefix(size);
    return taken;
}

/// Reads a text and throws if it isn't valid UTF-8, because code that uses it later would fail.
std::string_view Reader::TakeText()
{
    const std::string_view text = Take(Size());
    return values::IsText(text) ? text : throw Unreadable("a text is broken");
}

/// Reads the number of elements that follow. Each element takes at least one byte, so a number above that of the remaining bytes is refused
/// before any memory is reserved.
size_t Reader::Size()
{
    size_t size = 0;
    for (int shift = 0; shift < 28; shift += 7) {
        const auto byte = Get<uint8_t>();
        size |= static_cast<size_t>(byte & 0x7f) << shift;
        if (byte < 0x80)
            return size <= bytes_.size() ? size : throw Unreadable("a size is larger than its message");
    }
    throw Unreadable("a size is too large");
}

Value Reader::Take(Kind as)
{
    const Kind kind = as == Kind::Any || as == Kind::MaybeFloat ? Get<Kind>() : as;
    if (as == Kind::MaybeFloat && kind != Kind::Nothing && kind != Kind::Float)
        throw Unreadable("a value is no number");
    switch (kind) {
    case Kind::Nothing: return {};
    case Kind::Bool: return Get<bool>();
    case Kind::Byte: return Get<uint8_t>();
    case Kind::Short: return Get<int16_t>();
    case Kind::Int: return Get<int32_t>();
    case Kind::Float: return Get<float>();
    case Kind::Text: return Get<std::string>();
    case Kind::Ints: return Get<std::vector<int32_t>>();
    case Kind::Texts: return Get<std::vector<std::string>>();
    case Kind::List: return TakeList();
    case Kind::Vector: return Get<glm::vec3>();
    case Kind::Rotation: return Get<glm::quat>();
    case Kind::Player: return FindMember(Get<int32_t>());
    case Kind::Name: return TakeName();
    case Kind::Record: {
        Record record { Get<uint8_t>(), {} };
        *this& Bytes { record.bytes };
        return record;
    }
    default: throw Unreadable("a value is of no known kind");
    }
}

Value Reader::TakeList()
{
    if (++nesting_ > MostNesting)
        throw Unreadable("lists are nested too deep");
    Value list = Get<List>();
    --nesting_;
    return list;
}

/// Reads a name: its number in the list of shared names, or 0 and its text.
Value Reader::TakeName()
{
    const auto place = Get<uint16_t>();
    if (place == 0)
        return Name { Get<std::string>() };
    try {
        return Name { sharedNames.At(place - 1) };
    } catch (const std::out_of_range&) {
        throw Unreadable("a name has no such number");
    }
}

/// Returns the member with this number, or null if it has left. Without a list of members, returns a new player who has only the number.
Ptr<Player> Reader::FindMember(int32_t number) const
{
    if (!members_) {
        const auto made = New<Player>();
        made->number = number;
        return made;
    }
    const auto found = std::ranges::find(*members_, number, [](const auto& member) { return member->number; });
    return found == members_->end() ? nullptr : *found;
}

}
