#include "features/activities/server/calendar.h"
#include "features/activities/server/plans.h"

#include "data/activities/rows.h"
#include "data/base/cachedtable.h"
#include "data/base/dbhandle.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/levels.h"
#include "servers/unclaimed.h"

// The three sign-ins: the first week of a season, the days of the week, and the month with its boxes. The days of a month are signed in
// order, whatever the date is. Players can sign missed days later, and then claim their prizes.

namespace {

using server::Player;
using Rows = std::vector<Ptr<Base_sign>>;

enum Kind : int64_t { FirstWeek = 0, Weekdays = 1, Boxes = 3, Doubled = 4 };

Rows RowsOf(Kind kind) { return DBH().SelectDB<Base_sign>("base_sign", "type = ?", "day", { int64_t(kind) }); }

Rows RowsOfMonth(int64_t month) { return DBH().SelectDB<Base_sign>("base_sign_month", "month = ?", "day", { month }); }
Rows MonthOf(const Player& player) { return RowsOfMonth(server::Date(player).month); }

/// Returns a list that the record stores as one text.
std::vector<std::string> List(json::object& sign, const char* name) { return values::SplitAll(sign[name].as_string()); }

/// Returns the award of a pair such as "spar:20,1" (award, VIP level) if the player has reached that VIP level, or an empty text.
std::string ForVip(const Player& player, std::string_view pair)
{
    const bool isReached = !pair.empty() && player.Has("vip") >= values::ParseInt(values::Entry(pair, 1));
    return isReached ? std::string(values::Entry(pair, 0)) : "";
}

/// Joins two award texts, each of which may be empty.
std::string Join(const std::string& awards, const std::string& more)
{
    return awards.empty() || more.empty() ? awards + more : awards + "," + more;
}

/// Returns an award text with twice the count of each award.
std::string Twice(const std::string& awards)
{
    std::string doubled;
    for (const std::string& award : values::Split(awards)) {
        const size_t colon = award.find(':');
        const int64_t count = colon == award.npos ? 1 : values::ParseLong(award.substr(colon + 1));
        doubled = doubled.empty() ? doubled : doubled + ",";
        doubled += fmt::format("{}:{}", award.substr(0, colon), 2 * count);
    }
    return doubled;
}

/// Returns a reply with awards that the client also shows.
json::object Given(const std::string& awards) { return { { "addWards", awards }, { "show_awards", awards } }; }

/// Returns how many days of a calendar are signed.
size_t SignedIn(const std::vector<std::string>& status) { return status.size() - size_t(std::ranges::count(status, "0")); }

/// Returns the prize of a day, or the better one that the player's VIP level brings.
std::string PrizeOf(const Player& player, const Base_sign& row)
{
    const std::string better = ForVip(player, row.property);
    return better.empty() ? row.prize : better;
}

// ---- When a new week, month or season begins ----

/// At the end of a month, sends the prizes that weren't claimed: those of days that were signed later, and the boxes.
void SendMonth(Player& player, json::object& sign, int64_t month)
{
    const std::vector<std::string> status = List(sign, "statusMonth"), opened = List(sign, "addUpStatus");
    const Rows days = RowsOfMonth(month), boxes = RowsOf(Boxes);
    std::string prizes;
    for (size_t i = 0; i < std::min(days.size(), status.size()); ++i)
        if (status[i] == "3") // signed in, but the prize wasn't collected
            prizes = Join(prizes, PrizeOf(player, *days[i]));
    for (size_t i = 0; i < std::min(boxes.size(), opened.size()); ++i)
        if (opened[i] == "0" && int32_t(SignedIn(status)) >= boxes[i]->day) // 0: still closed
            prizes = Join(prizes, boxes[i]->prize);
    server::SendUnclaimed(player, { "Monthly check-in", "每月签到" }, prizes);
}

/// Begins a new calendar if the month has changed since the last call.
void BeginMonth(Player& player, json::object& sign)
{
    const int64_t month = server::DateNumber(player) / 100, last = values::LongIn(player.Notes("signs"), "month");
    if (last == month)
        return;
    if (last != 0)
        SendMonth(player, sign, last % 100);
    player.Notes("signs")["month"] = month;
    sign["statusMonth"] = values::Zeros(MonthOf(player).size());
    sign["addUpStatus"] = values::Zeros(RowsOf(Boxes).size());
    sign["signNum"] = 0;
}

/// Clears the days of the week if a new week has begun since the last call.
void BeginWeek(Player& player, json::object& sign)
{
    const int64_t monday = player.DayZero() - (server::Date(player).DayOfWeek() + 6) % 7 * 86'400;
    json::object& notes = player.Notes("signs");
    if (notes.contains("week") && notes.at("week") == monday)
        return;
    notes["week"] = monday;
    sign["statusDays"] = values::Zeros(7);
}

/// Returns the additional awards of a day for which the player has reached the VIP level since the last call, and marks them as given.
std::string NewExtras(Player& player, const Base_sign& row, size_t index)
{
    std::vector<std::string> given = values::SplitAll(player.Notes("signs")["extras"].as_string());
    std::string awards;
    int32_t open = 0;
    for (const std::string& extra : values::Split(row.property, '|'))
        if (const std::string award = ForVip(player, extra); !award.empty() && ++open > values::ParseInt(given[index]))
            awards = Join(awards, award);
    given[index] = std::to_string(open);
    player.Notes("signs")["extras"] = values::Join(given);
    return awards;
}

/// Clears the calendar of the first week for a new season, and sends the player the additional prizes that weren't collected.
void BeginSeason(Player& player, json::object& sign)
{
    const std::vector<std::string> status = List(sign, "statusWeek");
    const Rows rows = RowsOf(FirstWeek);
    std::string prizes;
    for (size_t i = 0; i < std::min(rows.size(), status.size()); ++i)
        if (status[i] != "0")
            prizes = Join(prizes, NewExtras(player, *rows[i], i));
    server::SendUnclaimed(player, { "First Week", "首周签到" }, prizes);
    sign["statusWeek"] = values::Zeros(7);
    player.Notes("signs")["extras"] = values::Zeros(7);
}

/// Returns the player's record of all sign-ins. If a new month, week or season has begun, its calendar is cleared first.
json::object& Sign(Player& player)
{
    json::object& sign = player.Record("user_sign");
    if (sign.empty())
        sign = { { "id", 1 }, { "uid", player.Uid() }, { "statusWeek", values::Zeros(7) }, { "weekTime", 0 },
            { "statusDays", values::Zeros(7) }, { "statusMonth", "" }, { "signNum", 0 }, { "addUpStatus", "" }, { "daysTime", 0 },
            { "todaytime", 0 } };
    BeginMonth(player, sign);
    BeginWeek(player, sign);
    if (server::HasSeasonBegun(player, "signs"))
        BeginSeason(player, sign);
    return sign;
}

/// Creates the records. For accounts that begin with some progress, the earlier days of this month are signed.
const server::Share signs("signs", [](Player& player) {
    json::object& sign = Sign(player);
    if (!player.HasHeadStart())
        return;
    const DateTime today = server::Date(player);
    std::vector<std::string> month = List(sign, "statusMonth");
    // the tables may have no prizes for the last days of a month
    const size_t passed = std::min(size_t(std::max(0, today.day - 2)), month.size());
    std::fill_n(month.begin(), passed, "1");
    sign["statusMonth"] = values::Join(month);
});

const server::Daily newDay("signs", [](Player& player) { Sign(player); });

// ---- The first week: seven days in order, with additional awards for VIP levels ----

/// Marks the signed days whose additional awards can be claimed, because the player has reached their VIP level since.
void MarkExtras(Player& player, json::object& sign)
{
    std::vector<std::string> status = List(sign, "statusWeek"), given = values::SplitAll(player.Notes("signs")["extras"].as_string());
    const Rows rows = RowsOf(FirstWeek);
    for (size_t i = 0; i < std::min(rows.size(), status.size()); ++i) {
        const std::vector<std::string> extras = values::Split(rows[i]->property, '|');
        const auto open = std::ranges::count_if(extras, [&](const std::string& each) { return !ForVip(player, each).empty(); });
        if (status[i] != "0")
            status[i] = open > values::ParseInt(given[i]) ? "3" : "1"; // 3: an additional prize can be collected
    }
    sign["statusWeek"] = values::Join(status);
}

/// Buying pearls can raise the VIP level. The marks must be updated at once, because the client hides this sign-in when nothing is left to
/// claim.
const server::Watch recharges("recharge", [](Player& player, const server::Deed&) { MarkExtras(player, Sign(player)); });

/// Gives additional prizes that are due for earlier days. If there are none, signs in for the next day.
json::object SignWeek(Player& player, const json::object&)
{
    json::object& sign = Sign(player);
    MarkExtras(player, sign);
    std::vector<std::string> status = List(sign, "statusWeek");
    const Rows rows = RowsOf(FirstWeek);
    std::string awards;
    for (size_t i = 0; i < status.size(); ++i)
        if (status[i] == "3")
            awards = Join(awards, NewExtras(player, *rows[i], i));
    if (awards.empty()) {
        const auto next = size_t(std::ranges::find(status, "0") - status.begin());
        if (next >= status.size() || sign["weekTime"] == server::DateNumber(player))
            throw server::Refusal({ "There is no check-in left today.", "今日没有可签到的内容" });
        status[next] = "1";
        sign["statusWeek"] = values::Join(status);
        sign["weekTime"] = server::DateNumber(player);
        awards = Join(rows[next]->prize, NewExtras(player, *rows[next], next));
    }
    MarkExtras(player, player.Record("user_sign"));
    return Given(player.Give(awards));
}

// ---- The days of the week ----

/// Signs in for today in the calendar of the days of the week. Some sign-ins of a week give twice the prize.
json::object SignDay(Player& player, const json::object&)
{
    json::object& sign = Sign(player);
    const int32_t today = server::DateNumber(player);
    if (sign["todaytime"] == today)
        throw server::Refusal({ "You have already checked in today.", "今日已签到" });
    const auto index = size_t((server::Date(player).DayOfWeek() + 6) % 7); // Monday is 0
    std::vector<std::string> status = List(sign, "statusDays");
    const size_t signedDays = SignedIn(status);
    status[index] = "1";
    sign["statusDays"] = values::Join(status);
    sign["todaytime"] = today;
    const std::string prize = PrizeOf(player, *RowsOf(Weekdays).at(index));
    const bool isDoubled
        = std::ranges::any_of(RowsOf(Doubled), [next = int32_t(signedDays) + 1](const auto& each) { return each->day == next; });
    return Given(player.Give(isDoubled ? Twice(prize) : prize));
}

// ---- The month ----

/// Takes the price of signing in for a missed day. Refuses if no day was missed, or too many were made up for this month.
void PayForMissed(Player& player, const json::object& sign, size_t signedDays)
{
    const auto used = sign.at("signNum").to_number<int64_t>();
    const bool hasSignedToday = sign.at("daysTime") == server::DateNumber(player);
    // as long as the player can still check in today, one of the open days is today
    if (server::Date(player).day - int32_t(signedDays) < (hasSignedToday ? 1 : 2))
        throw server::Refusal({ "You haven't missed a day.", "没有漏签的日子" });
    server::RequireRight(player, &Base_vip::signNum, used, { "You can't check in late any more this month.", "本月补签次数已用完" });
    const auto prices = DBH().SelectDB<Base_sign_price>("base_sign_price", "", "num");
    const auto price = std::ranges::find(prices, used + 1, [](const auto& each) { return int64_t(each->num); });
    player.Take(fmt::format("spar:{}", price == prices.end() ? prices.back()->spar : (*price)->spar));
}

/// Signs in for today, or with "addSign" for a missed day, whose prize can be collected afterwards.
json::object SignMonth(Player& player, const json::object& params)
{
    const bool isMissed = params.contains("addSign") && params.at("addSign") == true;
    std::vector<std::string> status = List(Sign(player), "statusMonth");
    const size_t next = SignedIn(status);
    if (isMissed)
        PayForMissed(player, player.Record("user_sign"), next);
    json::object& sign = player.Record("user_sign");
    const int32_t today = server::DateNumber(player);
    if (next >= status.size() || (!isMissed && sign["daysTime"] == today))
        throw server::Refusal({ "You have already checked in today.", "今日已签到" });
    status[next] = isMissed ? "3" : "1";
    sign["statusMonth"] = values::Join(status);
    if (isMissed) {
        sign["signNum"] = sign["signNum"].to_number<int64_t>() + 1;
        return {};
    }
    sign["daysTime"] = today;
    return Given(player.Give(PrizeOf(player, *MonthOf(player).at(next))));
}

/// Claims the prizes of days that were signed later.
json::object FetchMissed(Player& player, const json::object&)
{
    std::vector<std::string> status = List(Sign(player), "statusMonth");
    std::string awards;
    for (size_t i = 0; i < status.size(); ++i)
        if (status[i] == "3") {
            awards = Join(awards, PrizeOf(player, *MonthOf(player).at(i)));
            status[i] = "4"; // signed later, and claimed
        }
    if (awards.empty())
        throw server::Refusal({ "There is nothing to collect.", "没有可领取的奖励" });
    player.Record("user_sign")["statusMonth"] = values::Join(status);
    return Given(player.Give(awards));
}

/// Opens a box for a number of signed days. In the record, "0" is a closed box and "1" an opened one.
json::object OpenBox(Player& player, const json::object& params)
{
    json::object& sign = Sign(player);
    std::vector<std::string> boxes = List(sign, "addUpStatus");
    const auto index = size_t(params.at("index").to_number<int64_t>());
    const Rows rows = RowsOf(Boxes);
    if (index >= std::min(boxes.size(), rows.size()) || boxes[index] != "0"
        || int32_t(SignedIn(List(sign, "statusMonth"))) < rows[index]->day)
        throw server::Refusal({ "This chest can't be opened.", "该宝箱无法开启" });
    boxes[index] = "1";
    sign["addUpStatus"] = values::Join(boxes);
    return Given(player.Give(rows[index]->prize));
}

const server::PlanKind month { PlanType::P6_DaySign, { .days = 30, .name = { "Monthly check-in", "每月签到" } } };

const server::Answers answers {
    { "Sign.resetData", "",
        [](Player& player, const json::object&) -> json::object {
            MarkExtras(player, Sign(player));
            return { { "user_sign", player.Record("user_sign") } };
        } },
    { "Sign.signWeek", "", SignWeek },
    { "Sign.signDays", "", SignDay },
    { "Sign.signMonthDays", "addSign? flag", SignMonth },
    { "Sign.suppleSignMonth", "", FetchMissed },
    { "Sign.GetAddupAward", "index number", OpenBox },
};

}
