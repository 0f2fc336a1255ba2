#include "features/pvp/model/ladderrecord.h"

#include "platform/values/members.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

namespace {

bool IsNumber(std::string_view text) { return values::FindNumber<int32_t>(text).has_value(); }

}

std::optional<LadderFightRecordVo> LadderFightRecordVo::Read(const json::object& row)
{
    const auto number = [&row](std::string_view key) {
        const std::string text = values::TextIn(row, key);
        return text.empty() ? 0 : values::ParseLong(text);
    };
    LadderFightRecordVo record;
    record.uid = number("uid");
    record.time = number("time");
    const auto dress = values::SplitAll(values::TextIn(row, "dressid")); // "0,111": the second number is the costume
    if (dress.size() > 1 && IsNumber(dress[1]))
        record.dressId = values::ParseInt(dress[1]);
    return record.ParseContent(values::TextIn(row, "content")) ? std::optional(record) : std::nullopt;
}

/// Reads a text such as "1,1001,Rival,30,5000,2,15,0,18". The name may contain commas itself, so the fields before and after it are read
/// first, and the name is what remains between them.
bool LadderFightRecordVo::ParseContent(const std::string& text)
{
    const std::vector<std::string> fields = values::SplitAll(text);
    constexpr size_t head = 2, tail = 5; // the number of fields before and after the name; one more, the rank before the fight, may follow
    const auto areNumbers = [&fields](size_t last) {
        return fields.size() > head + last && std::ranges::all_of(fields.end() - std::ptrdiff_t(last), fields.end(), IsNumber);
    };
    if (!areNumbers(tail) || !IsNumber(fields[0]) || !IsNumber(fields[1]))
        return false;
    const size_t count = areNumbers(tail + 1) ? tail + 1 : tail;
    const size_t first = fields.size() - count;
    const auto number = [&](size_t index) { return values::ParseInt(fields[first + index]); };
    name = fmt::format("{}", fmt::join(fields.begin() + head, fields.begin() + std::ptrdiff_t(first), ","));
    isWon = fields[0] == "1";
    pid = values::ParseInt(fields[1]);
    lv = number(0);
    fight = number(1);
    grow = number(2);
    rank = number(3);
    isRaids = number(4) != 0;
    fightBeforeRank = count > tail ? number(5) : -1;
    return true;
}

LadderFightRecordVo::Change LadderFightRecordVo::RankChange() const
{
    if (fightBeforeRank == -1)
        return Change::Unknown;
    return rank > fightBeforeRank ? Change::Down : rank < fightBeforeRank ? Change::Up : Change::Level;
}

int32_t LadderFightRecordVo::DaysAgo(int64_t time, int64_t dayZero)
{
    constexpr int64_t day = 86400;
    return time >= dayZero ? 0 : int32_t((dayZero - time + day - 1) / day);
}
