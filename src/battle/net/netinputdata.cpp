/*
 * Turns input changes, fighter movement and clip calls into compact numbers or byte strings, and
 * back. An input change becomes a signed decimal number whose digits hold a name's code, a type
 * and an amount. The two typed records go through one field list each, shared by writing, reading
 * and the protocol's checksum, so these can't disagree on the order. Writer and reader keep a
 * position that each field advances, which makes the order of the fields the layout itself. A
 * wrong length throws before any field is read.
 */
#include "battle/net/netinputdata.h"

#include "platform/room/bytes.h"

#include <array>
#include <bit>
#include <cmath>

namespace {

// The index of a name is its code in the packed numbers, so both ends need the same order:
// "attack1" is 4. A name inserted in the middle would shift the codes of those after it.
constexpr std::array<std::string_view, 18> names { "", "horizontalFB", "horizontalLR", "rotate", "attack1", "attack2", "attack3", "skill1",
    "skill2", "skill3", "skill4", "skill5", "skill6", "skill7", "skill8", "skill9", "skill10", "roll" };
constexpr uint8_t Unknown = 255;

/// Writes the fields of a record with the highest byte first. Bytes without a field stay 0.
class BigEndianWriter {
public:
    // The length must cover all fields that follow, because Put writes by index and doesn't extend
    // the text.
    explicit BigEndianWriter(size_t length)
        : bytes(length, '\0')
    {
    }
    BigEndianWriter& operator&(int16_t value) { return Put(static_cast<uint16_t>(value), 2); }
    BigEndianWriter& operator&(float value) { return Put(std::bit_cast<uint32_t>(value), 4); }

    std::string bytes;

private:
    BigEndianWriter& Put(uint32_t value, int size)
    {
        for (int shift = 8 * (size - 1); shift >= 0; shift -= 8)
            bytes[place_++] = static_cast<char>(value >> shift);
        return *this;
    }

    size_t place_ = 0;
};

class BigEndianReader {
public:
    BigEndianReader(std::string_view bytes, size_t length)
        : bytes_(bytes)
    {
        // Take doesn't check its position, so this test is what keeps reads within the bytes.
        if (bytes.size() != length)
            throw std::invalid_argument("a record has a wrong length");
    }
    BigEndianReader& operator&(int16_t& value) { return value = static_cast<int16_t>(Take(2)), *this; }
    BigEndianReader& operator&(float& value) { return value = std::bit_cast<float>(Take(4)), *this; }

private:
    uint32_t Take(int size)
    {
        uint32_t value = 0;
        for (; size > 0; --size)
            value = value << 8 | static_cast<uint8_t>(bytes_[place_++]);
        return value;
    }

    std::string_view bytes_;
    size_t place_ = 0;
};

// The input fields need 2+4+4+2+4+4+2 = 22 of the 28 bytes, the clip's 12 of 16, and fifteen
// floats fill the 60 exactly. A new field must fit, or the length must grow.
constexpr size_t InputLength = 28, PlayerLength = 60, AnimationLength = 16;

template <class Data, class Wire>
void InputFields(Data& data, Wire&& wire)
{
    wire & data.inputButtonName & data.cAxis & data.cAxisRaw & data.cButton & data.pAxis & data.pAxisRaw & data.pButton;
}

template <class Data, class Wire>
void PlayerFields(Data& data, Wire&& wire)
{
    wire & data.gw & data.speed & data.scale1 & data.scale2 & data.scale3 & data.position1 & data.position2 & data.position3
        & data.rotation1 & data.rotation2 & data.rotation3 & data.rotation4 & data.velocity1 & data.velocity2 & data.velocity3;
}

/// Adds the layout of these records to the protocol's checksum. Rooms transfer them as bytes and wouldn't notice a different layout.
const bool isInChecksum = [] {
    const NetInputData input;
    const NetPlayerData player;
    room::Shape shape;
    InputFields(input, shape);
    PlayerFields(player, shape);
    return room::detail::AddToChecksum(shape.text);
}();

/// Returns the bytes of a record. Throws if it has another type.
std::string_view Require(const room::Record& record, uint8_t type)
{
    // The result points into the record, which must outlive it.
    return record.type == type ? std::string_view(record.bytes) : throw std::invalid_argument("a record is of another type");
}

}

float NetInputData::DecodingInput(std::string_view name, int32_t type, float value)
{
    // "horizontalLR" has code 2, so its axis at -1 gives -(1 + 0 + 20000) = -20001. The amount
    // must stay below 1000, or it would run into the digit of the type.
    const float packed = std::abs(value) + static_cast<float>(type * 1000 + DecodingInput(name) * 10000);
    return value < 0 ? -packed : packed;
}

int32_t NetInputData::DecodingInput(std::string_view name, int32_t type, int32_t value)
{
    // Pressing "attack1" gives 1 + 2 * 1000 + 4 * 10000 = 42001, and releasing it 42000.
    const int32_t packed = std::abs(value) + type * 1000 + DecodingInput(name) * 10000;
    return value < 0 ? -packed : packed;
}

NetInputData::InputDataStruct NetInputData::DecodingInput(float value)
{
    const float size = std::abs(value);
    // The negated comparison also catches NaN, and the limit keeps the code within a uint8_t.
    if (!(size < 2'560'000)) // codes are below 256
        return {};
    // the digits are, from the left: the code of the axis, one for the type, and three for the amount
    const float rest = std::fmod(size, 10000.f), amount = std::fmod(rest, 1000.f);
    // The cast to uint8_t selects the overload that returns a name. -20001 yields code 2, type 0
    // and amount -1.
    return { DecodingInput(static_cast<uint8_t>(size / 10000)), static_cast<int32_t>(rest) / 1000, 0, value < 0 ? -amount : amount };
}

NetInputData::InputDataStruct NetInputData::DecodingInput(int32_t value)
{
    // Widened first, since the magnitude of the lowest int32_t doesn't fit into 32 bits.
    const int64_t size = std::abs(static_cast<int64_t>(value));
    const auto rest = static_cast<int32_t>(size % 10000), amount = rest % 1000;
    return { DecodingInput(static_cast<uint8_t>(size / 10000)), rest / 1000, value < 0 ? -amount : amount, 0 };
}

uint8_t NetInputData::DecodingInput(std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    // An empty name would otherwise match entry 0.
    return name.empty() || found == names.end() ? Unknown : static_cast<uint8_t>(found - names.begin());
}

std::string NetInputData::DecodingInput(uint8_t code) { return code < names.size() ? std::string(names[code]) : ""; }

room::Record NetInputData::Serialize() const
{
    BigEndianWriter to(InputLength);
    InputFields(*this, to);
    return { TypeCode, std::move(to.bytes) };
}

NetInputData NetInputData::Deserialize(const room::Record& from)
{
    NetInputData data;
    InputFields(data, BigEndianReader(Require(from, TypeCode), InputLength));
    return data;
}

room::Record NetPlayerData::Serialize() const
{
    BigEndianWriter to(PlayerLength);
    PlayerFields(*this, to);
    return { TypeCode, std::move(to.bytes) };
}

NetPlayerData NetPlayerData::Deserialize(const room::Record& from)
{
    NetPlayerData data;
    PlayerFields(data, BigEndianReader(Require(from, TypeCode), PlayerLength));
    return data;
}

std::string RumqRPC_PlayAnimationData::Serialize() const
{
    const auto number = room::sharedNames.NumberOf(clipName);
    BigEndianWriter to(AnimationLength);
    // A clip without a number is sent as -1.
    to& static_cast<int16_t>(number ? *number : -1) & blendingTime & normalizedTime& static_cast<int16_t>(mirror);
    return std::move(to.bytes);
}

RumqRPC_PlayAnimationData RumqRPC_PlayAnimationData::Deserialize(std::string_view bytes)
{
    RumqRPC_PlayAnimationData data;
    int16_t number = 0, mirror = 0;
    BigEndianReader(bytes, AnimationLength) & number & data.blendingTime & data.normalizedTime & mirror;
    data.mirror = mirror != 0;
    data.clipName = room::sharedNames.NameOf(number);
    return data;
}
