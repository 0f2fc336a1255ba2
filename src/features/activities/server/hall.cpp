#include "features/activities/server/calendar.h"
#include "features/activities/server/plans.h"
#include "features/activities/server/savings.h"

#include "data/activities/rows.h"
#include "data/base/dbhandle.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/unclaimed.h"

#include <cmath>

// The server's part of the activity hall for new players: the list of activities, the prizes for pearls bought or spent, the suppers and
// the bank.

namespace {

using server::Player;

constexpr int64_t day = 86'400;

Ptr<Base_activity> ActivityOf(ActivityType type)
{
    return DBH().SelectFirstDB<Base_activity>("base_activity", "id = ?", {}, { int64_t(type) });
}

// ---- The list of activities ----

/// Returns a time as text in the server's time zone, in the format of the tables.
std::string WallText(const Player& player, int64_t stamp)
{
    const DateTime at = DateTime::FromSeconds(stamp + player.TimeZone());
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", at.year, at.month, at.day, at.hour, at.minute, at.second);
}

/// Sets a player's count of pearls back to 0 for a new season. Prizes that were reached but not claimed are sent by letter.
void BeginSum(Player& player, json::object& record)
{
    std::vector<std::string> prizes;
    const std::vector<std::string> claimed = values::Split(record["gets"].as_string());
    for (const auto& step : DBH().SelectDB<Base_activitySum>("base_activity_sum", "aid = ?", "sum", { record["aid"].to_number<int64_t>() }))
        if (record["sum"].to_number<int64_t>() >= step->sum && std::ranges::find(claimed, std::to_string(step->id)) == claimed.end())
            prizes.push_back(step->awards);
    const auto activity = ActivityOf(ActivityType(record["aid"].to_number<int32_t>()));
    server::SendUnclaimed(player, { activity->name.c_str(), activity->name.c_str() }, values::Join(prizes));
    record["sum"] = 0;
    record["gets"] = "";
}

/// Updates the player's list of activities. All of them end with the season (see calendar.h).
void Renew(Player& player)
{
    const int64_t end = server::SeasonEnd(player);
    json::array rows;
    for (const auto& row : DBH().SelectDB<Base_activity>("base_activity", "", "id"))
        rows.push_back(json::object { { "id", row->id }, { "sort", row->sort }, { "group", row->group }, { "name", row->name },
            { "openType", true }, { "days", server::LastDayOf(player) }, { "property", row->property },
            { "time_s", WallText(player, end - server::seasonDays * day) }, { "time_e", WallText(player, end) } });
    if (player.Rows("base_activity") != rows)
        player.Rows("base_activity") = std::move(rows);
    if (!server::HasSeasonBegun(player, "hall"))
        return;
    for (json::value& sum : player.Rows("user_activity"))
        BeginSum(player, sum.as_object());
}

const server::Share hall("hall", Renew);
const server::Daily newDay("hall", Renew);

// ---- Pearls bought, and pearls spent ----

/// Adds pearls to the sum of those that the player has bought (`aid` 1) or spent (2) this season.
void Count(Player& player, int32_t aid, int64_t pearls)
{
    if (!player.HasRow("user_activity", aid, "aid"))
        player.Add("user_activity", { { "aid", aid }, { "gets", "" }, { "sum", 0 } });
    json::value& sum = player.Row("user_activity", aid, "aid")["sum"];
    sum = sum.to_number<int64_t>() + pearls;
}

const server::Watch recharges("recharge", [](Player& player, const server::Deed& deed) { Count(player, 1, deed.count); });
const server::Watch spending("spend spar", [](Player& player, const server::Deed& deed) { Count(player, 2, deed.count); });

/// Claims the prize of a step. "gets" lists the ids of the steps that were claimed before.
json::object ClaimSum(Player& player, const json::object& params)
{
    json::object& record = player.Row("user_activity", params.at("id").to_number<int64_t>());
    const auto step = DBH().SelectFirstDB<Base_activitySum>(
        "base_activity_sum", "id = ? and aid = ?", {}, { params.at("otherid").to_number<int64_t>(), record["aid"].to_number<int64_t>() });
    std::vector<std::string> claimed = values::Split(record["gets"].as_string());
    const std::string id = step ? std::to_string(step->id) : "";
    if (!step || record["sum"].to_number<int64_t>() < step->sum || std::ranges::find(claimed, id) != claimed.end())
        throw server::Refusal({ "There is nothing to collect here.", "没有可领取的奖励" });
    claimed.push_back(id);
    record["gets"] = values::Join(claimed);
    return { { "addWards", player.Give(step->awards) } };
}

// ---- Suppers: stamina at certain hours, and afterwards for pearls ----

enum Supper : int64_t { Open = 0, Missed = 1, Eaten = 2, Closed = 3 };

/// Returns the state of each supper at this time of day.
std::vector<std::string> Suppers(Player& player)
{
    const auto activity = ActivityOf(ActivityType::Action);
    const json::object& settings = activity->propertyDataSeven().as_object();
    json::object& record = player.Record("user_activity_action");
    std::vector<std::string> status = values::Split(record["status"].as_string());
    const bool isToday = record["lastTime"].to_number<int64_t>() >= player.DayZero();
    const size_t count = settings.size() - 1; // one member isn't a supper but the price
    status.resize(count, "3");
    for (size_t i = 0; i < count; ++i) {
        const json::object& supper = settings.at(std::to_string(i)).as_object();
        const int64_t now = player.TimeOfDay();
        const int64_t state = now < values::ParsedInt(supper.at("timeS")) ? Closed
            : now < values::ParsedInt(supper.at("timeE"))                 ? Open
                                                                          : Missed;
        // A meal that was eaten ("2") stays so until the next day.
        if (!isToday || status[i] != "2")
            status[i] = std::to_string(state);
    }
    record["status"] = values::Join(status);
    record["lastTime"] = player.Now();
    return status;
}

/// Gives the player the prize of a meal. One that was missed has a price.
json::object Eat(Player& player, const json::object& params, Supper wanted)
{
    std::vector<std::string> status = Suppers(player);
    const auto index = size_t(params.at("id").to_number<int64_t>());
    if (index >= status.size() || status[index] != std::to_string(wanted))
        throw server::Refusal({ "It isn't mealtime yet.", "未到开饭时间" });
    const auto activity = ActivityOf(ActivityType::Action);
    const json::object& settings = activity->propertyDataSeven().as_object();
    if (wanted == Missed)
        player.Take(settings.at("cost").as_string());
    status[index] = "2";
    player.Record("user_activity_action")["status"] = values::Join(status);
    return { { "addWards", player.Give(settings.at(std::to_string(index)).at("awards").as_string()) } };
}

/// Updates the suppers when a new day begins. Otherwise their red dot would depend on yesterday's states.
const server::Daily kitchen("suppers", [](Player& player) {
    if (!player.IsResident())
        Suppers(player);
});

// ---- The bank ----

struct Deposit {
    explicit Deposit(const json::value& settings)
        : least(values::ParsedInt(settings.at("minSpar")))
        , most(values::ParsedInt(settings.at("maxSpar")))
        , rates(values::Split(values::TextForm(settings.at("getSpar"))))
    {
    }
    /// The small summand compensates that a rate such as 0.29 is a little less in binary.
    int64_t Interest(size_t index, int64_t deposit) const { return int64_t(values::ParseDouble(rates.at(index)) * double(deposit) + 1e-6); }

    int32_t least, most;
    std::vector<std::string> rates;
};

/// Returns the bank's current limits and rates, for a deposit of one night or of seven days.
Deposit Terms(bool isOnce)
{
    const auto activity = ActivityOf(ActivityType::Bank);
    return Deposit(isOnce ? activity->propertyDataOnce() : activity->propertyDataSeven());
}

/// Returns the bank's current limits, with the interest rates that were valid when the player made the current deposit.
Deposit Promised(const Player& player, bool isOnce)
{
    Deposit terms = Terms(isOnce);
    const std::vector<std::string> rates = values::Split(values::TextIn(player.Notes("bank"), "rates"));
    if (rates.size() == terms.rates.size()) // deposits from versions before 2026-12-29 have no rates
        terms.rates = rates;
    return terms;
}

/// Returns the player's deposits, after updating which of the seven days can be claimed: one more after each midnight.
json::object& Bank(Player& player)
{
    json::object& bank = player.Record("user_activity_bank");
    if (bank.empty())
        bank = { { "id", 1 }, { "uid", player.Uid() }, { "onceDeposit", 0 }, { "onceAward", 0 }, { "deposit", 0 }, { "income", 0 },
            { "awards", values::Zeros(7) }, { "status", values::Zeros(7) }, { "firstTime", 0 }, { "isReturn", false } };
    if (bank["deposit"] == 0)
        return bank;
    std::vector<std::string> status = values::Split(bank["status"].as_string());
    const int64_t passed = (player.DayZero() - bank["firstTime"].to_number<int64_t>() + day - 1) / day;
    for (size_t i = 0; i < status.size(); ++i)
        if (status[i] == "0" && int64_t(i) < passed) // the day has come, so its interest can be collected ("1")
            status[i] = "1";
    bank["status"] = values::Join(status);
    return bank;
}

/// Called when the player has added pearls to a deposit of seven days: days that were claimed before can be claimed again, for the interest
/// on the added pearls. So the total doesn't depend on when the pearls were added.
void PayAgain(json::object& bank, const Deposit& terms, int64_t before)
{
    const auto now = bank["deposit"].to_number<int64_t>();
    std::vector<std::string> status = values::Split(bank["status"].as_string()), awards = values::Split(bank["awards"].as_string());
    for (size_t i = 0; i < status.size(); ++i)
        if (awards[i] != "0") {
            // minus the pearls that the day has already paid
            const int64_t open
                = status[i] == "1" ? values::ParseLong(awards[i]) - terms.Interest(i, before) : -values::ParseLong(awards[i]);
            awards[i] = std::to_string(terms.Interest(i, now) + open);
            status[i] = "1"; // can be claimed
        }
    bank["status"] = values::Join(status);
    bank["awards"] = values::Join(awards);
}

/// Deposits pearls for one night (type 0) or for several days. Only a deposit for several days can be increased later.
json::object Save(Player& player, const json::object& params)
{
    const bool isOnce = params.at("type").to_number<int64_t>() == 0;
    const int64_t pearls = values::ParsedInt(params.at("addSpar"));
    const Deposit terms = Terms(isOnce);
    const char* name = isOnce ? "onceDeposit" : "deposit";
    json::object& bank = Bank(player);
    const auto before = bank[name].to_number<int64_t>();
    if (bank[isOnce ? "deposit" : "onceDeposit"] != 0 || (isOnce && before != 0))
        throw server::Refusal({ "The bank already keeps a deposit of yours.", "银行已有你的存款" });
    if (pearls < terms.least || before + pearls > terms.most)
        throw server::Refusal({ "The bank doesn't take that much.", "存款金额不符合要求" });
    server::PutAside(player, pearls);
    json::object& saved = Bank(player);
    if (before == 0) {
        saved["firstTime"] = player.Now();
        player.Notes("bank")["rates"] = values::Join(terms.rates);
    }
    saved[name] = before + pearls;
    if (!isOnce)
        PayAgain(saved, Promised(player, /*isOnce=*/false), before);
    return { { "user_activity_bank", saved } };
}

/// Pays back the deposit for one night, with its interest.
json::object PayOnce(Player& player)
{
    json::object& bank = Bank(player);
    const auto deposit = bank["onceDeposit"].to_number<int64_t>();
    if (deposit == 0 || bank["firstTime"].to_number<int64_t>() >= player.DayZero())
        throw server::Refusal({ "The bank pays you tomorrow.", "明日方可领取" });
    bank["onceDeposit"] = 0;
    bank["firstTime"] = 0;
    return { { "addWards",
        player.Give(fmt::format("spar:{}", deposit + Promised(player, /*isOnce=*/true).Interest(/*index=*/0, deposit))) } };
}

/// Pays one day of a deposit. "awards" holds the pearls still to pay if the day was reopened by PayAgain, and after the payment all that
/// the day has paid. After the last day the deposit ends.
json::object PayDay(Player& player, size_t index)
{
    json::object& bank = Bank(player);
    std::vector<std::string> status = values::Split(bank["status"].as_string()), awards = values::Split(bank["awards"].as_string());
    if (index >= status.size() || status[index] != "1")
        throw server::Refusal({ "The bank doesn't pay you today.", "尚未到领取日" });
    const int64_t all = Promised(player, /*isOnce=*/false).Interest(index, bank["deposit"].to_number<int64_t>());
    const int64_t pearls = awards[index] == "0" ? all : values::ParseLong(awards[index]);
    status[index] = "2"; // claimed
    awards[index] = std::to_string(all);
    const bool isOver = size_t(std::ranges::count(status, "2")) == status.size();
    bank["status"] = isOver ? values::Zeros(7) : values::Join(status);
    bank["awards"] = isOver ? values::Zeros(7) : values::Join(awards);
    if (isOver) {
        bank["deposit"] = 0;
        bank["firstTime"] = 0;
    }
    return { { "addWards", player.Give(fmt::format("spar:{}", pearls)) } };
}

const server::Answers answers {
    { "Activity.getData", "",
        [](Player& player, const json::object&) -> json::object { return { { "user_activity", player.Rows("user_activity") } }; } },
    { "Activity.getAwards", "id user_activity, otherid number", ClaimSum },
    { "Activity.getActionData", "",
        [](Player& player, const json::object&) -> json::object {
            Suppers(player);
            return { { "user_activity_action", player.Record("user_activity_action") } };
        } },
    { "Activity.getActionAwards", "id number", [](Player& player, const json::object& params) { return Eat(player, params, Open); } },
    { "Activity.repick", "id number", [](Player& player, const json::object& params) { return Eat(player, params, Missed); } },
    { "Activity_bank.Init", "",
        [](Player& player, const json::object&) -> json::object { return { { "user_activity_bank", Bank(player) } }; } },
    { "Activity_bank.Desposit", "type 0-1, addSpar number", Save },
    { "Activity_bank.GetAward", "type 0-1, day? number",
        [](Player& player, const json::object& params) {
            const bool isOnce = params.at("type").to_number<int64_t>() == 0;
            return isOnce ? PayOnce(player) : PayDay(player, size_t(params.at("day").to_number<int64_t>()));
        } },
};

}
