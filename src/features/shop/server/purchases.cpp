#include "features/shop/server/realmoney.h"
#include "servers/greeting.h"
#include "servers/levels.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/player/rows.h"
#include "features/shop/model/goldpointingmodel.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

// Requests to exchange pearls for gold and stamina, and to buy offers that are there for a limited time.

namespace {

using server::Player;

/// A time of the day at which stamina is given away, in seconds since midnight. The client gets the same times in its settings.
struct Meal {
    int64_t from, to;
};
constexpr std::array<Meal, 2> meals { Meal { 43'200, 50'400 }, Meal { 61'200, 72'000 } }; // 12:00 to 14:00, and 17:00 to 20:00
constexpr const char* meal = "action:60";

enum Status : int64_t { Open, Missed, Taken, Coming };

/// Returns for each meal of the day whether it is still to come, can be eaten now, was eaten or was missed.
std::vector<int64_t> MealsOf(Player& player)
{
    const json::value& taken = player.Notes("meals")["taken"];
    std::vector<int64_t> states;
    for (size_t i = 0; i < meals.size(); ++i) {
        const int64_t now = player.TimeOfDay();
        const bool isTaken = taken.is_int64() && ((taken.as_int64() >> i) & 1) != 0; // one bit for each meal
        states.push_back(isTaken ? Taken : now < meals[i].from ? Coming : now < meals[i].to ? Open : Missed);
    }
    return states;
}

/// Writes the state of today's meals into the player's records.
void ShowMeals(Player& player)
{
    const std::string states = values::Join(MealsOf(player));
    player.Record("user")["actGet"] = states;
    player.Record("user")["actGetTime"] = player.DayZero();
    player.Record("user_action_get") = { { "id", 1 }, { "uid", player.Uid() }, { "status", states }, { "lastTime", player.DayZero() } };
}
/// Updates the meals before and after each request, since their state depends on the time of the day.
const server::InTime kitchenClock(ShowMeals);

/// Gives the stamina of a meal that is in this state. A missed meal costs pearls.
json::object Eat(Player& player, const json::object& params, Status state)
{
    const auto index = static_cast<size_t>(params.at("id").to_number<int64_t>());
    if (index >= meals.size() || MealsOf(player)[index] != state)
        throw server::Refusal({ "There is nothing to collect now.", "现在没有可领取的内容" });
    if (state == Missed)
        player.Take(json::parse(player.Record("baseInit").at("actionPro").as_string()).at("cost").as_string());
    json::value& taken = player.Notes("meals")["taken"];
    taken = (taken.is_int64() ? taken.as_int64() : 0) | (int64_t(1) << index);
    player.Give(meal);
    return {};
}

/// Creates the records of meals and purchases for a new player.
const server::Share kitchen("stamina", [](Player& player) {
    json::object& user = player.Record("user");
    user["goldenNum"] = 0;
    user["numAddAction"] = 0;
    ShowMeals(player);
});

/// Offers two costumes together for a limited time. The offer begins when a player with the necessary level arrives in town, and is
/// repeated each week until he buys it. Players who already have one of the costumes get no offer, because they would pay for it twice.
void OfferCostumes(Player& player, json::object& reply)
{
    constexpr int64_t week = 7 * 86'400;
    const auto row = DBH().SelectFirstDB<Base_dress_discount>("base_dress_discount", "openlv <= ?", "id DESC", { player.Has("lv") });
    const int64_t ended = values::LongIn(std::as_const(player).Record("user_dress_discount"), "limittime");
    const auto isOwned = [&player](const std::string& award) { // such as "ds_101_102:1", with one costume for each sex
        return std::ranges::any_of(values::Numbers(values::Entry(award, 0, ':').substr(award.find('_') + 1), '_'),
            [&](int32_t did) { return player.HasRow("user_dress", did, "did"); });
    };
    if (!row || player.Notes("costumes").contains("bought") || ended + week > player.Now()
        || std::ranges::any_of(values::Split(row->award), isOwned))
        return;
    json::object& offer = player.Record("user_dress_discount");
    offer = { { "id", 1 }, { "uid", player.Uid() }, { "discount", row->id }, { "limittime", player.Now() + row->passTime } };
    reply["user_dress_discount"] = offer;
    reply["update_dress_discount"] = true; // lets the client open the window of the offer
}

/// Sells the player's costume offer, once.
json::object BuyCostumes(Player& player, const json::object& params)
{
    const auto row = DBH().GetBaseData<Base_dress_discount>(static_cast<int32_t>(params.at("id").to_number<int64_t>()));
    const json::object& offer = player.Record("user_dress_discount");
    const bool isOffered = row && values::LongIn(offer, "discount") == row->id && values::LongIn(offer, "limittime") > player.Now();
    if (!isOffered || player.Notes("costumes").contains("bought"))
        throw server::Refusal({ "This offer has ended.", "该优惠已结束" });
    player.Take(fmt::format("spar:{}", row->discount * row->price / 10));
    player.Notes("costumes")["bought"] = true;
    return { { "addWards", player.Give(row->award) } };
}

/// Runs each day: resets the limited purchases and the meals.
const server::Daily purchases("stamina", [](Player& player) {
    json::object& user = player.Record("user");
    user["goldenNum"] = 0;
    user["numAddAction"] = 0;
    player.Rows("user_gold_pointing").clear();
    player.Notes("meals")["taken"] = 0;
});

/// Returns the row of the player's VIP level, which contains the limits for each day.
Ptr<Base_vip> Limits(const Player& player)
{
    const auto row = server::RightsOf(player);
    if (!row)
        throw server::Refusal({ "There is no such VIP level.", "没有这个VIP等级" });
    return row;
}

/// Sells stamina. Each further purchase of a day costs more, by the table base_cost_get.
json::object BuyStamina(Player& player, const json::object&)
{
    const int64_t done = player.Has("numAddAction");
    const auto step = DBH().SelectFirstDB<Base_cost_get>("base_cost_get", "type = ? and num = ?", {}, { Base_cost_get::Stamina, done + 1 });
    if (!step || done >= Limits(player)->buyPhyT)
        throw server::Refusal({ "That's all for today.", "今日次数已用完" });
    player.Take(fmt::format("spar:{}", step->cost));
    player.Give(fmt::format("action:{}", step->get));
    player.Record("user")["numAddAction"] = done + 1;
    return {};
}

/// Exchanges pearls for gold. The gold is doubled in one of ten exchanges, and multiplied by five in one of fifty.
json::object Exchange(Player& player, const json::object& params)
{
    const auto done = static_cast<int32_t>(player.Has("goldenNum"));
    const auto count = static_cast<int32_t>(params.at("num").to_number<int64_t>());
    if (count < 1 || count > GoldPointingModel::mostAtOnce || done + count > Limits(player)->goldenTotal)
        throw server::Refusal({ "That's all for today.", "今日次数已用完" });
    int64_t gold = 0;
    for (int32_t i = done; i < done + count; ++i) {
        const int32_t luck = player.Chance().Between(0, 49), multiple = luck == 0 ? 5 : luck <= 5 ? 2 : 1;
        const int32_t spar = GoldPointingModel::getNeedSpar(i), gained = GoldPointingModel::getNeedGold(i) * multiple;
        player.Take(fmt::format("spar:{}", spar));
        player.Add("user_gold_pointing", { { "spar", spar }, { "gold", gained }, { "multiple", multiple }, { "timeStamp", player.Now() } });
        gold += gained;
    }
    player.Record("user")["goldenNum"] = done + count;
    return { { "addWards", player.Give(fmt::format("gold:{}", gold)) } };
}

// ---- Gift packs ----

/// A gift pack. If `cost` is null, it is paid with real money and contains pearls, too.
struct Pack {
    server::Words name;
    const char *cost, *awards;
    int32_t spar;
    double dollars, before;
};
const std::array<Pack, 4> packs {
    Pack { { "Moonlit gift", "月光礼包" }, "", "i_719002:1,i_1001:20", 200, 2.99, 9.99 },
    Pack { { "A sailor's chest", "水手宝箱" }, "spar:300", "i_1003:20,i_1022:50,gold:200000", 0, 2.99, 9.99 },
    Pack { { "A crate of lanterns", "一箱灯笼" }, "", "i_1219:3,i_1218:5", 120, 4.99, 15.99 },
    Pack { { "The smith's bundle", "铁匠行囊" }, "spar:200", "i_1012:100,i_1401:50,gold:150000", 0, 4.99, 15.99 },
};
constexpr size_t packsAtOnce = 2;
constexpr int64_t packSeconds = 3 * 86'400;

bool IsForMoney(const Pack& pack) { return std::string_view(pack.cost).empty(); }

/// Creates the player's record of an offer, which is available until `end`.
json::object RowOf(Player& player, int64_t gid, int64_t end)
{
    const Pack& pack = packs.at(size_t(gid - 1));
    const std::string name = server::Say(pack.name);
    const bool isForMoney = IsForMoney(pack);
    json::object row { { "uid", player.Uid() }, { "title", name }, { "name", name }, { "statue", 0 }, { "sort", gid }, { "timeEnd", end },
        { "awards", pack.awards }, { "gid", gid }, { "pic", std::to_string(1 + (gid - 1) % 2) }, { "spar", pack.spar },
        { "ggid", 30 + gid }, { "type", 1 }, { "giftProperty", "" }, { "property", "" }, { "fpid", fmt::format("gift.{}", gid) },
        { "cost", pack.cost }, { "payType", isForMoney ? 0 : 1 }, { "price", pack.dollars }, { "priceOrg", pack.before },
        { "symbol", "$" } };
    return row;
}

/// Offers two gift packs for three days, then the next two.
void RenewPacks(Player& player)
{
    json::object& notes = player.Notes("packs");
    if (values::LongIn(notes, "end") > player.Now())
        return;
    const int64_t round = values::LongIn(notes, "round"), end = player.Now() + packSeconds;
    notes["round"] = round + 1;
    notes["end"] = end;
    json::array rows;
    for (size_t i = 0; i < packsAtOnce; ++i)
        rows.push_back(RowOf(player, 1 + int64_t((size_t(round) * packsAtOnce + i) % packs.size()), end));
    player.Rows("user_charge_gift") = std::move(rows);
}
/// Offers the first gift packs to a new player. Residents, whom the server plays, never buy any.
const server::Share offered("packs", [](Player& player) {
    if (!player.IsResident())
        RenewPacks(player);
});

/// Returns the packs that the player hasn't bought yet, with texts in the language of the current request.
json::array Packs(Player& player)
{
    json::array left;
    for (const json::value& pack : player.Rows("user_charge_gift"))
        left.push_back(RowOf(player, pack.at("gid").to_number<int64_t>(), pack.at("timeEnd").to_number<int64_t>()));
    return left;
}

/// Sells a limited offer. Each player can buy it only once.
json::object BuyPack(Player& player, const json::object& params, bool isForMoney)
{
    const auto gid = params.at("gid").to_number<int64_t>();
    const int64_t end = player.Row("user_charge_gift", gid, "gid").at("timeEnd").to_number<int64_t>();
    const Pack& pack = packs.at(size_t(gid - 1));
    if (IsForMoney(pack) != isForMoney || end <= player.Now())
        throw server::Refusal({ "This offer has ended.", "该优惠已结束" });
    player.Take(pack.cost);
    const std::string awards = player.Give(isForMoney ? fmt::format("spar:{},{}", pack.spar, pack.awards) : pack.awards);
    if (isForMoney)
        server::PayWithMoney(player, pack.dollars, pack.spar);
    player.Remove("user_charge_gift", gid, "gid");
    return { { "awardsRGift", awards }, { "giftBuySuccess", 1 }, { "user_charge_gift", Packs(player) } };
}

const server::Answers answers {
    { "ActionGet.getActionData", "", [](Player&, const json::object&) -> json::object { return {}; } },
    { "ActionGet.getActionAwards", "id number", [](Player& player, const json::object& params) { return Eat(player, params, Open); } },
    { "ActionGet.repick", "id number", [](Player& player, const json::object& params) { return Eat(player, params, Missed); } },
    { "Dress.buydress", "id number", BuyCostumes },
    { "Main.addAction", "", BuyStamina },
    { "GoldPointing.GetTodayGoldPointingList", "", [](Player&, const json::object&) -> json::object { return {}; } },
    { "GoldPointing.SparExchangeGold", "num number", Exchange },
    { "RechargeGift.BuyGift", "gid number",
        [](Player& player, const json::object& params) { return BuyPack(player, params, /*isForMoney=*/false); } },
    { "RechargeGift.TestBuy", "gid number",
        [](Player& player, const json::object& params) { return BuyPack(player, params, /*isForMoney=*/true); } },
    { "RechargeGift.GetData", "",
        [](Player& player, const json::object&) -> json::object {
            RenewPacks(player);
            json::object reply { { "firstCharge", server::firstGift }, { "user_charge_gift", Packs(player) },
                { "cGift_timeEnd", values::LongIn(player.Notes("packs"), "end") } };
            OfferCostumes(player, reply);
            return reply;
        } },
};

}
