#include "features/shop/server/realmoney.h"

#include "data/base/dbhandle.h"
#include "data/player/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"
#include "servers/unclaimed.h"

// Requests for purchases with real money, for VIP levels, and for the monthly and the permanent card. The money comes from a purse that the
// server fills day by day.

namespace {

using server::Player;

constexpr int64_t day = 86'400, monthDays = 30;
constexpr const char *monthDaily = "spar:100,action:60", *extremeDaily = "spar:60,i_1218:2", *extremeFirst = "spar:980,i_1219:10";
constexpr int32_t monthFirst = 300;

enum Kind : int64_t { MonthCard = 0, Pearls = 1, ExtremeCard = 4, Starter = 5 };

struct Offer {
    int64_t type;
    server::Words name, info;
    double dollars;
    int32_t spar, first, always; // the pearls, the additional pearls with the first purchase, and those with each further one
};
const std::array<Offer, 9> offers {
    Offer { Pearls, { "A handful of pearls", "一把明珠" }, {}, 0.99, 60, 60, 0 },
    Offer { Pearls, { "A pouch of pearls", "一袋明珠" }, {}, 4.99, 300, 300, 30 },
    Offer { Pearls, { "A basket of pearls", "一篮明珠" }, {}, 9.99, 680, 680, 80 },
    Offer { Pearls, { "A chest of pearls", "一箱明珠" }, {}, 19.99, 1280, 1280, 260 },
    Offer { Pearls, { "A hoard of pearls", "成堆的明珠" }, {}, 49.99, 3280, 3280, 720 },
    Offer { Pearls, { "A ship's hold", "满舱明珠" }, {}, 99.99, 6480, 6480, 1600 },
    Offer { MonthCard, { "Monthly card", "月卡" }, { "Pearls and stamina every day for 30 days.", "连续30天，每天领取明珠和体力。" }, 4.99,
        monthFirst, 0, 0 },
    Offer { ExtremeCard, { "Permanent card", "永久卡" },
        { "Pearls and two Harbour Tickets every day, for good.", "永久有效，每天领取明珠和2张港口召唤券。" }, 14.99, 980, 0, 0 },
    Offer { Starter, { "A first catch", "初次收获" }, {}, 0.99, 120, 0, 0 },
};

/// Returns the offers with texts in the language of the current request.
json::array Offers()
{
    json::array rows;
    for (const Offer& offer : offers) {
        const auto id = int64_t(rows.size()) + 1;
        json::object row { { "id", id }, { "picid", "1" }, { "price", offer.dollars }, { "symbol", "$" }, { "zoneid", 0 },
            { "channelid", 0 }, { "fpid", fmt::format("pearls.{}.{}", offer.type, offer.spar) }, { "type", offer.type },
            { "name", server::Say(offer.name) }, { "spar", offer.spar }, { "award", "" }, { "prize", offer.always },
            { "firtPrize", offer.first > 0 ? std::to_string(offer.first) : "" }, { "info", server::Say(offer.info) }, { "isShow", 1 },
            { "vip", 0 }, { "status", 0 }, { "showPos", false }, { "currency", "USD" }, { "property", "" }, { "sort", id } };
        rows.push_back(std::move(row));
    }
    return rows;
}
/// Sends the offers at each login, in the language that the client has then.
const server::Greeting prices([](Player& player, json::object& reply) {
    player.Rows("base_charge") = Offers();
    reply["base_charge"] = Offers();
});

// ---- The purse ----

/// Returns the purse that pays for the player's purchases: the cents in it, which the client shows, and the last day that has added some.
/// If there is none yet, it begins with some money.
json::object& PurseOf(Player& player)
{
    json::object& purse = player.Record("user_purse");
    if (purse.empty())
        purse = { { "cents", player.HasHeadStart() ? 5000 : 500 }, { "day", player.DayZero() } };
    return purse;
}
const server::Share begun("purse", [](Player& player) { PurseOf(player); });

/// Adds a dollar to the purse for each day, also for those of the player's absence: a hundred at most, because the machine's clock may have
/// been wrong by years.
const server::Daily filled("purse", [](Player& player) {
    constexpr int64_t mostDays = 100;
    json::object& purse = PurseOf(player);
    const int64_t days = std::min((player.DayZero() - values::LongIn(purse, "day")) / day, mostDays);
    purse["cents"] = values::LongIn(purse, "cents") + days * 100;
    purse["day"] = player.DayZero();
});

/// Pays a price from the player's purse. Refuses if it doesn't hold enough.
void PayFromPurse(Player& player, double dollars)
{
    json::object& purse = PurseOf(player);
    const int64_t cents = std::llround(100 * dollars), held = values::LongIn(purse, "cents");
    if (cents > held)
        throw server::Refusal({ "This costs ${:.2f}, but your purse holds ${:.2f}. The harbour adds a dollar each day.",
                                  "此商品售价{:.2f}美元，而你的钱袋里只有{:.2f}美元。港口每天放入1美元。" },
            "err", dollars, double(held) / 100);
    purse["cents"] = held - cents;
}

// ---- VIP levels and cards ----

/// Returns the VIP level of a player who has bought this number of pearls.
int64_t LevelFor(int64_t charged)
{
    int64_t lv = 0;
    for (const auto& row : DBH().SelectDB<Base_vip>("base_vip", "needspar <= ?", "lv", { charged }))
        lv = row->lv;
    return lv;
}

/// Returns a text with `count` flags, such as "1,1,0". The first `set` of them are 1.
std::string Flags(size_t count, size_t set)
{
    std::string text;
    for (size_t i = 0; i < count; ++i)
        text += std::string(i == 0 ? "" : ",") + (i < set ? "1" : "0");
    return text;
}

/// Creates the records of purchases and VIP levels for a new player. Players who begin with a VIP level can claim its prize.
const server::Share recharge("recharge", [](Player& player) {
    constexpr size_t levels = 15; // with more of them, existing players need longer lists, too
    const auto reached = static_cast<size_t>(player.Has("vip"));
    player.Record("user_vip") = { { "id", 1 }, { "uid", player.Uid() }, { "isGet", Flags(levels, reached > 0 ? reached - 1 : 0) },
        { "buy_gift", Flags(levels, 0) }, { "dailyGet", false } };
    player.Rows("base_charge") = Offers();
    const auto row = DBH().SelectFirstDB<Base_vip>("base_vip", "lv = ?", {}, { int64_t(reached) });
    json::object& user = player.Record("user");
    user["spartotal"] = row ? row->needspar : 0;
    user["totalCharge"] = player.HasHeadStart() ? 60 : 0;
    user["chargenum"] = Flags(9, player.HasHeadStart() ? 1 : 0);
    user["getFirst"] = 0;
    player.Record("user_charge_card")
        = { { "id", 1 }, { "uid", player.Uid() }, { "isBuy", false }, { "buyTime", 0 }, { "isGet", false }, { "daysNum", 0 },
              { "isBuyExtreme", false }, { "isGetExtreme", false }, { "buyExtremeTime", 0 }, { "todayLogin", 0 }, { "mcard_num", 0 } };
});

/// Gives players of versions before 2027-01-01, in which the VIP levels took more pearls, the level that theirs reach now.
const server::Share vipLevels("viplevels", server::After { "recharge" },
    [](Player& player) { player.Record("user")["vip"] = std::max(player.Has("vip"), LevelFor(player.Has("spartotal"))); });

/// Returns for how many days the monthly card is still valid.
int64_t DaysLeft(Player& player)
{
    const json::value& end = player.Notes("cards")["end"];
    const int64_t left = end.is_int64() ? end.as_int64() - player.DayZero() : 0;
    return std::max<int64_t>(0, left / day);
}

/// Sends the daily awards of the cards that the player hasn't claimed. He gets them for days of absence too, since he has paid for them,
/// but for two months at most. If others play in this world meanwhile, this runs each day, and he finds the letters of as many days.
void SendForgotten(Player& player)
{
    json::object& notes = player.Notes("cards");
    const json::value last = std::exchange(notes["day"], player.DayZero()), end = notes["end"];
    if (!last.is_int64())
        return;
    const json::object& card = player.Record("user_charge_card");
    const int64_t days = std::min((player.DayZero() - last.as_int64()) / day, 2 * monthDays);
    const int64_t monthlyDays = end.is_int64() ? std::min(days, (end.as_int64() - last.as_int64()) / day) : 0;
    std::vector<std::string> awards;
    // If the player has claimed the award of the first of these days, the loop begins with the second.
    for (int64_t i = card.at("isGet") == true; i < monthlyDays; ++i)
        awards.emplace_back(monthDaily);
    for (int64_t i = card.at("isGetExtreme") == true; i < days && card.at("isBuyExtreme") == true; ++i)
        awards.emplace_back(extremeDaily);
    server::SendUnclaimed(player, { "Monthly and permanent card", "月卡与永久卡" }, values::Join(awards));
}

/// Runs each day: sends the awards that the player hasn't claimed, and allows to claim those of the new day.
const server::Daily cards("recharge", [](Player& player) {
    SendForgotten(player);
    json::object& card = player.Record("user_charge_card");
    card["daysNum"] = DaysLeft(player);
    card["isBuy"] = card["daysNum"] != 0;
    card["isGet"] = false;
    card["isGetExtreme"] = false;
    player.Record("user_vip")["dailyGet"] = false;
});

/// Marks an offer as bought. Returns the number of additional pearls.
int64_t Mark(Player& player, const json::object& offer)
{
    const auto place = static_cast<size_t>(offer.at("sort").to_number<int64_t>()) - 1;
    json::object& user = player.Record("user");
    std::vector<std::string> bought = values::SplitAll(user["chargenum"].as_string());
    bought.resize(std::max(bought.size(), place + 1), "0");
    const bool isFirst = std::exchange(bought[place], std::to_string(values::ParseInt(bought[place]) + 1)) == "0";
    user["chargenum"] = values::Join(bought);
    const std::string first(offer.at("firtPrize").as_string());
    return isFirst && !first.empty() ? values::ParseInt(first) : offer.at("prize").to_number<int64_t>();
}

/// Gives the player what he has paid for.
json::object Credit(Player& player, int64_t id)
{
    const json::object offer = player.Row("base_charge", id);
    const int64_t type = offer.at("type").to_number<int64_t>(), spar = offer.at("spar").to_number<int64_t>();
    json::object& card = player.Record("user_charge_card");
    if (type == ExtremeCard ? card["isBuyExtreme"] == true : type == Starter && player.Has("totalCharge") != 0)
        throw server::Refusal({ "You can buy this only once.", "仅限购买一次" });
    const int64_t extra = Mark(player, offer);
    std::string awards = fmt::format("spar:{}", spar + extra);
    player.Notes("cards")["day"] = player.DayZero();
    if (type == MonthCard) {
        player.Notes("cards")["end"] = player.DayZero() + (DaysLeft(player) + monthDays) * day;
        card["isBuy"] = true;
        card["buyTime"] = player.Now();
        card["daysNum"] = DaysLeft(player);
    } else if (type == ExtremeCard) {
        card["isBuyExtreme"] = true;
        card["buyExtremeTime"] = player.Now();
        awards = extremeFirst;
    }
    awards = player.Give(awards);
    server::PayWithMoney(player, offers.at(size_t(offer.at("sort").to_number<int64_t>()) - 1).dollars, spar);
    return { { "addWards", awards } };
}

/// Returns what the screen of the two cards shows: their awards, and whether the monthly card is for sale.
json::object Cards(const Player& player)
{
    const json::object& card = player.Record("user_charge_card");
    const bool isOwned = card.at("isBuyExtreme") == true, isLit = card.at("daysNum") != 0;
    return { { "firstaward", isLit ? "" : fmt::format("spar:{}", monthFirst) }, { "dailyaward", monthDaily }, { "showbuybt", !isLit },
        { "firstExtremAward", isOwned ? "" : extremeFirst }, { "dailyExtremAward", extremeDaily } };
}

json::object BuyCard(Player& player, const json::object& params)
{
    json::object reply = Credit(player, params.at("id").to_number<int64_t>());
    for (auto& [key, value] : Cards(player))
        reply[key] = value;
    return reply;
}

/// Gives the daily pearls of a monthly card (type 0) or of the permanent one.
json::object CollectCard(Player& player, const json::object& params)
{
    const bool isMonth = params.at("type").to_number<int64_t>() == 0;
    json::object& card = player.Record("user_charge_card");
    const char* taken = isMonth ? "isGet" : "isGetExtreme";
    if (card[taken] == true || (isMonth ? card["daysNum"] == 0 : card["isBuyExtreme"] != true))
        throw server::Refusal({ "There is nothing to collect today.", "今日没有可领取的内容" });
    card[taken] = true;
    json::object reply = Cards(player);
    reply["addWards"] = player.Give(isMonth ? monthDaily : extremeDaily);
    return reply;
}

/// Marks a prize of a VIP level as claimed in a list of the player's record. Throws a Refusal if that was done before or the player hasn't
/// reached the level.
void Mark(Player& player, const char* list, int64_t lv)
{
    json::object& record = player.Record("user_vip");
    std::vector<std::string> levels = values::SplitAll(record[list].as_string());
    if (lv < 1 || lv > std::ssize(levels) || lv > player.Has("vip") || levels[lv - 1] != "0")
        throw server::Refusal({ "Your VIP level doesn't allow this, or you have it already.", "VIP等级不足，或已领取" });
    levels[lv - 1] = "1";
    record[list] = values::Join(levels);
}

Ptr<Base_vip_power> PowerOf(int64_t lv)
{
    const auto row = DBH().SelectFirstDB<Base_vip_power>("base_vip_power", "lv = ?", {}, { lv });
    if (!row)
        throw server::Refusal({ "There is no such VIP level.", "没有这个VIP等级" });
    return row;
}

const server::Answers answers {
    { "Recharge.RechargeRMB", "id number",
        [](Player& player, const json::object& params) { return Credit(player, params.at("id").to_number<int64_t>()); } },
    { "Recharge.RechargeMonthCard", "id number", BuyCard },
    { "Recharge.RechargeExtremeCard", "id number", BuyCard },
    // Does nothing: with a publisher's SDK, this request credits paid orders, but this server has no connection to a publisher.
    { "Recharge.execute", "", [](Player&, const json::object&) -> json::object { return {}; } },
    { "Recharge.showMCardAward", "", [](Player& player, const json::object&) { return Cards(player); } },
    { "Recharge.GetCardAwards", "type number", CollectCard },
    { "Recharge.GetFirstChargeAwards", "",
        [](Player& player, const json::object&) -> json::object {
            json::object& user = player.Record("user");
            if (user["getFirst"] != 0 || user["totalCharge"] == 0)
                throw server::Refusal({ "This gift isn't yours to claim.", "无法领取该礼物" });
            user["getFirst"] = 1;
            return { { "firstChargeAward", player.Give(server::firstGift) } };
        } },
    { "Vip.GetVipPrize", "pIndex number",
        [](Player& player, const json::object& params) -> json::object {
            const auto lv = params.at("pIndex").to_number<int64_t>();
            Mark(player, "isGet", lv);
            return { { "addWards", player.Give(PowerOf(lv)->award) } };
        } },
    { "Vip.giftBuy", "vipgift number",
        [](Player& player, const json::object& params) -> json::object {
            const auto lv = params.at("vipgift").to_number<int64_t>();
            Mark(player, "buy_gift", lv);
            player.Take(PowerOf(lv)->price);
            return { { "addWards", player.Give(PowerOf(lv)->gift) } };
        } },
    { "Vip.GetTodayPrizse", "",
        [](Player& player, const json::object&) -> json::object {
            json::object& record = player.Record("user_vip");
            if (record["dailyGet"] == true)
                throw server::Refusal({ "You have today's reward already.", "今日奖励已领取" });
            record["dailyGet"] = true;
            player.Give(PowerOf(player.Has("vip"))->award2);
            return {};
        } },
};

}

/// Pays for a purchase from the player's purse. Counts its pearls for the VIP level, the gift for the first recharge and the events.
void server::PayWithMoney(Player& player, double dollars, int64_t spar)
{
    PayFromPurse(player, dollars);
    json::object& user = player.Record("user");
    // At least 1, because the gift for the first recharge can only be claimed if this isn't 0.
    user["totalCharge"] = user["totalCharge"].to_number<int64_t>() + std::max<int64_t>(1, std::llround(dollars));
    user["spartotal"] = user["spartotal"].to_number<int64_t>() + spar;
    user["vip"] = std::max(user["vip"].to_number<int64_t>(), LevelFor(user["spartotal"].to_number<int64_t>()));
    player.Did("recharge", spar);
}
