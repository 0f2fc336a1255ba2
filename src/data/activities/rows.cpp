/*
 * Maps the rows of the activity tables to structs and derives values from their text columns. The
 * JSON in `property` is parsed on first use and then kept, so repeated queries cost little, but
 * whoever changes the text must also drop the parsed copy. `Base_activity` does most of the work
 * here: it also counts its remaining days and converts its times.
 */
#include "data/activities/rows.h"

#include "data/base/dataport.h"
#include "data/base/derive.h"
#include "data/base/keys.h"
#include "data/base/table.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/func.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using namespace tables;

RECORD(Base_activity)
{
    KEYS(Int, id, sort, group);
    KEYS(Text, name, entrance, time_show, time_s, time_e, time_close, is_activity_sum);
    KEYS(Int, sum_start, days);
    KEYS(Text, property);
    KEYS(Bool, openType);
}
ROWS("base_activity", Base_activity)

/// Reads the two groups of settings from the column `property`, if it isn't empty.
const Base_activity::Settings& Base_activity::Parsed() const
{
    return parsed_([this] {
        const json::object data = ObjectOf(property);
        // An empty column gives two null values. A column with content must have both keys, as
        // `at` throws for a missing one.
        return data.empty() ? Settings() : Settings { data.at("0"), data.at("1") };
    });
}

// With 7 days, day 3 gives 4, day 7 gives 0 and still belongs to the activity, and day 8 gives -1,
// which `IsEnd` takes as over. If `openType` is set, the user must be loaded, because the count
// starts from the account's creation.
int32_t Base_activity::HowDay() const { return days - (openType ? DataPort::user->GetUser()->CreateDay() : DataPort::openServerTime); }

void Base_activity::Update(const json::object& row)
{
    // A copy, because null texts are taken out before the row is applied.
    json::object known = row;
    for (const Field& column : Class::Of<Base_activity>().fields) {
        const json::value* value = known.if_contains(column.name);
        // Text columns alone are filtered; a null in a number column goes on to `Fill`.
        if (value && value->is_null() && column.type->type == typeid(std::string))
            known.stable_erase(known.find(column.name));
    }
    Fill(known);
    // `property` may have changed, and without this `Parsed` would go on returning the settings of
    // the old text.
    parsed_.Forget();
}

int64_t Base_activity::changeTimer(std::string_view text)
{
    DateTime time;
    char rest = 0;
    // The last `%c` catches anything after the seconds: a proper time gives 6, one with a trailing
    // letter gives 7 and is rejected. Blanks at either end are accepted, while an empty text fails
    // the count as well. The copy into a string supplies the terminating zero that `sscanf` needs.
    const int read = std::sscanf(std::string(text).c_str(), " %d-%d-%d %d:%d:%d %c", &time.year, &time.month, &time.day, &time.hour,
        &time.minute, &time.second, &rest);
    if (read != 6 || DateTime::FromSeconds(time.Seconds()) != time) // a date such as 30 February is converted to another day
        throw std::invalid_argument(fmt::format("'{}' is no time", text));
    return Func::ConvertDateTime2Long(time);
}

DESCRIBE(Base_actionGet, property)

const json::object& Base_actionGet::propertyData() const
{
    // Parsed at the first call and kept; later calls return the same object.
    return data_([this] { return ObjectOf(property); });
}

RECORD(Base_activityShop)
{
    REQUIRED(Int, id, type, step, cur, max, originalPrice, curPrice, vip);
    REQUIRED(Text, content, awards);
}

TABLE("base_activity_snatch", Base_activitySnatch, id, award, price, max, vip)

TABLE("base_activity_sum", Base_activitySum, id, aid, sum, awards)

TABLE("base_activity_treasure", Base_activityTreasure, num, cost, obtain)

DESCRIBE(Base_ExchangeActivity, pid, left, right, times, index)

DESCRIBE(Base_ExchangeData, id, left, right, num)

RECORD(Base_seven)
{
    KEYS(ParsedInt, id, days, paging);
    KEYS(TextForm, name);
    KEYS(ParsedInt, type);
    KEYS(TextForm, info);
    KEYS(ParsedInt, pid);
    KEYS(ParsedBool, istoday);
    KEYS(TextForm, property);
}

RECORD(Base_seven_type)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, name, example);
}

// One description serves two tables, so a changed column here affects the monthly rows too.
TABLE("base_sign", Base_sign, id, name, day, month, type, prize, property)
ROWS("base_sign_month", Base_sign)

TABLE("base_sign_price", Base_sign_price, id, num, spar)

TABLE("base_puzzle", Base_puzzle, id, type, open, param, allnum, award, sort)

TABLE("base_wish", Base_wish, id, name, time, need, goldmin, goldmax, sparmin, sparmax, award, ratio, speedup)

TABLE("base_buyback", Base_buyback, id, type, content, award, cost)

std::string Base_buyback::moneyType() const { return values::Split(cost, ':').at(0); }
// "spar:50" gives 50. A cost without a colon has no second part, and `at` throws.
int32_t Base_buyback::money() const { return values::ParseInt(values::Split(cost, ':').at(1)); }
