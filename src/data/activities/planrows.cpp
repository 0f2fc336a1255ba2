/*
 * Describes how plans, their offers, prizes and prices are read: most from server rows, the snatch
 * prizes from lines of text, and the last three types from tables.
 */
#include "data/activities/planrows.h"

#include "data/base/keys.h"
#include "data/base/table.h"
#include "game/singleton.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

RECORD(Base_plan)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, name, property, prize);
    KEYS(ParsedInt, o, type);
    KEYS(TextForm, time_s, time_e);
    KEYS(ParsedInt, notime);
    KEYS(TextForm, info);
    KEYS(ParsedInt, status, pic, btn);
    KEYS(Bool, red);
}

bool Base_plan::IsOpen() const
{
    const int64_t now = Singleton::Instance()->curServerTime();
    // Both limits are exclusive: a plan from 100 to 200 is open from 101 to 199. The times are
    // kept as text and parsed at each call.
    return now > values::ParseLong(time_s) && now < values::ParseLong(time_e);
}

RECORD(Base_planShop)
{
    REQUIRED(Int, id, type, step, cur, max, originalPrice, curPrice, vip);
    REQUIRED(Text, content, awards);
}

DESCRIBE(Base_planSnatch, id, award, price, max, vip)

Base_planSnatch::Base_planSnatch(std::string_view line)
{
    const std::vector<std::string> parts = values::Split(line, '#');
    // The last field is read first, with a checked access. A line with fewer than five fields
    // therefore throws here, before the unchecked accesses below.
    vip = values::ParseInt(parts.at(4));
    id = values::ParseInt(parts[0]);
    award = parts[1];
    price = values::ParseInt(parts[2]);
    max = values::ParseInt(parts[3]);
}

namespace {

/// Reads the amount from a price such as "gold:300" or "300".
int32_t CostOf(const json::value& cost)
{
    const std::vector<std::string> parts = values::Split(values::TextForm(cost), ':');
    // The comparison serves as the index: "gold:300" has two parts, so part 1 gives 300, while
    // "300" has one, so part 0 is read.
    return values::ParseInt(parts.at(parts.size() > 1));
}

}

RECORD(Base_plan_betting)
{
    KEYS(ParsedInt, num);
    KEYS(CostOf, cost);
}

RECORD(Base_plan_egg)
{
    KEYS(Int, id, days, quality, type);
    // In rows of type 2 and 3, cost1 names the item that is sold; EggGameData collects it.
    KEYS(Text, award1, award2, cost1, cost2);
    KEYS(Int, pid);
}

// User_plan_egg_item::BaseData looks up these rows by its eid.
TABLE("base_plan_egg_item", Base_plan_egg_item, id, name, type, quality, info, price, source, urlPic)

TABLE("base_plan_treasure", Base_plan_treasure, num, cost, obtain)

TABLE("base_point_exchange", Base_point_exchange, id, type, num, exchange)
