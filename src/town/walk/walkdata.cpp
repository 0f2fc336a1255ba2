/*
 * Translates a player's record to and from text fields separated by "|", and decides when a change
 * is large enough to report. The two directions use different layouts: Encode begins with the
 * room, Decode expects the player's id first. Incoming numbers pass through Number, whose
 * exceptions Decode catches and logs.
 */
#include "town/walk/walkdata.h"

#include "core/log.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>
#include <glm/common.hpp>

#include <charconv>
#include <cmath>

namespace Quorl2::Walk::Net {

namespace {

/// Writes a number with at most one decimal.
std::string Short(float value)
{
    const float rounded = std::round(value * 10) / 10;
    // A small negative value such as -0.04 rounds to negative zero, which would be written as
    // "-0".
    return fmt::format("{}", rounded == 0 ? 0 : rounded);
}

std::string Short(const glm::vec3& value) { return fmt::format("{}|{}|{}", Short(value.x), Short(value.y), Short(value.z)); }

/// Reads a coordinate, an angle or a speed. Throws if it is invalid or much too large.
float Number(const std::string& text)
{
    const float value = ::values::ParseFloat(text);
    // NaN and infinity are refused too, so they can't spread into positions.
    if (!std::isfinite(value) || std::abs(value) > 1e5f)
        throw std::runtime_error("no place: " + text);
    return value;
}

glm::vec3 Point(const std::vector<std::string>& fields, size_t first)
{
    return { Number(fields.at(first)), Number(fields.at(first + 1)), Number(fields.at(first + 2)) };
}

}

std::string WalkData::Encode(int32_t room, std::string_view ownRide, std::string_view looks, std::string_view model) const
{
    return fmt::format("{}|{}|{}|{}|{}|{}|{}", room, Short(position), ownRide, looks, model, Short(rotation), Short(moveSpeed));
}

bool WalkData::IsOutLimit(const WalkData& other) const
{
    const glm::vec3 apart = glm::abs(position - other.position);
    // Speed is compared exactly, so starting or stopping counts at once, even without a change of
    // place.
    return moveSpeed != other.moveSpeed || apart.x > 0.5f || apart.y > 0.25f || apart.z > 0.5f;
}

void WalkData::InitWithData(const WalkData& other)
{
    position = other.position;
    velocity = other.velocity;
    moveSpeed = other.moveSpeed;
    ride = other.ride;
    dress = other.dress;
}

WalkData WalkData::Decode(std::string_view text)
{
    const std::vector<std::string> fields = ::values::SplitAll(text, '|');
    WalkData data;
    try {
        ::values::ParseLong(fields.at(0)); // throws if the text isn't a player's id
        // A command such as "3000|C2" has no town or position, so it must return before those
        // fields are read.
        if (fields.size() > 1 && fields[1].starts_with('C')) {
            data.uid = fields[0];
            data.cmd = fields[1];
            return data;
        }
        data.town = int32_t(::values::ParseInt(fields.at(1)));
        data.position = Point(fields, 2);
        int32_t ride = 0;
        const std::string& mount = fields.at(5);
        // Only leading digits count: "5x" gives "5", while an empty field gives no mount.
        const bool isRide = std::from_chars(mount.data(), mount.data() + mount.size(), ride).ec == std::errc();
        data.ride = isRide ? std::to_string(ride) : "";
        data.dress = fields.at(6);
        if (fields.size() > 7)
            data.pet = fields[7] == "1" ? "Male" : fields[7] == "2" ? "Girl" : "";
        // The three angles fill fields 8 to 10, so they are read only when all are there.
        if (fields.size() > 10)
            data.rotation = Point(fields, 8);
        if (fields.size() > 11)
            data.moveSpeed = Number(fields[11]);
        std::string* const later[] { &data.name, &data.title, &data.lv, &data.vip };
        for (size_t i = 0; i < std::size(later) && 12 + i < fields.size(); ++i)
            *later[i] = fields[12 + i];
        // Set last, so that an exception in any earlier field leaves it empty. RemoteRoles::Take
        // relies on this to drop the record, which may be half filled.
        data.uid = fields[0];
    } catch (const std::exception& error) {
        spdlog::warn("WALK CMD DECODE ERROR :{}", error.what());
    }
    return data;
}

}
