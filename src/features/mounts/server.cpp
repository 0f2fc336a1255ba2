#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/mounts/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

constexpr int64_t hatching = 600; // seconds until an egg hatches

/// Returns the row of a mount. Refuses the request if players can't have this mount.
Ptr<Base_ride> RowOf(int64_t rid)
{
    const auto row = DBH().GetBaseData<Base_ride>(static_cast<int32_t>(rid));
    if (!row || row->isShow != 1)
        throw server::Refusal({ "There is no such mount.", "没有这匹坐骑" });
    return row;
}

/// Returns the row with the costs and effects of a step in a mount's growth, or null after the last step.
Ptr<Base_ride_exp> Step(int64_t grow) { return DBH().SelectFirstDB<Base_ride_exp>("base_ride_exp", "grow=?", {}, { grow }); }

/// Creates the record of a mount. Level 0 means that it is still an egg.
json::object Mount(int32_t rid, int32_t lv, bool isRidden, int64_t hatchTime = 0)
{
    const auto step = Step(lv);
    const int32_t star = step ? step->star : 0;
    return { { "rid", rid }, { "exp", 0 }, { "grade", step ? step->grade : 1 }, { "grow", lv }, { "star", star }, { "starAdd", star },
        { "equip", isRidden ? 1 : 0 }, { "equipTower", isRidden }, { "isUsed", isRidden }, { "lv", lv }, { "status", true },
        { "hatchTime", hatchTime }, { "revival", 1 } };
}

/// Puts the souls that aren't used into the free places of the player's mounts. A soul is an item that improves a mount.
void SettleSouls(Player& player)
{
    json::array& souls = player.Rows("user_ride_beast");
    for (const json::value& ride : player.Rows("user_ride")) {
        const std::vector<int32_t> grades = values::Numbers(RowOf(ride.at("rid").to_number<int64_t>())->beast);
        for (int64_t place = 1; place <= std::ssize(grades); ++place) {
            const auto isThere = [&](const json::value& soul) { return soul.at("rid") == ride.at("rid") && soul.at("pos") == place; };
            if (ride.at("lv") == 0 || ride.at("status") == false || ride.at("grade").to_number<int64_t>() < grades[place - 1]
                || std::ranges::any_of(souls, isThere))
                continue;
            const auto free = std::ranges::find_if(souls, [](const json::value& soul) { return soul.at("pos") == 0; });
            if (free == souls.end())
                return;
            free->as_object()["rid"] = ride.at("rid");
            free->as_object()["pos"] = place;
        }
    }
}

/// Souls, which have the award code "rb".
const server::Goods souls(
    "rb",
    [](const Player& player, int32_t bid) -> int64_t {
        return std::ranges::count_if(player.Rows("user_ride_beast"), [bid](const json::value& soul) { return soul.at("bid") == bid; });
    },
    [](Player& player, int32_t bid, int64_t change) {
        for (; change > 0; --change)
            player.Add("user_ride_beast", { { "bid", bid }, { "lv", 1 }, { "exp", 0 }, { "rid", 0 }, { "pos", 0 } });
        SettleSouls(player);
    });
/// Returns whether the player has this mount or the form that it grows into.
bool HasMount(const Player& player, int64_t rid)
{
    const auto row = DBH().GetBaseData<Base_ride>(static_cast<int32_t>(rid));
    return player.HasRow("user_ride", rid, "rid") || (row && row->nextId != 0 && player.HasRow("user_ride", row->nextId, "rid"));
}

/// Returns the food that a player gets instead of pieces for which he has no use.
std::string Fodder(int64_t pieces) { return fmt::format("food:{}", 50 * pieces); }

/// The pieces of mounts, which have the award code "rf".
const server::Goods chips("rf", "user_ride_chip", "rfid", "num", nullptr,
    [](const Player& player, int32_t rid, int64_t count) { return HasMount(player, rid) ? Fodder(count) : ""; });
/// With each mount the player gets a soul.
const server::Goods rides(
    "r", [](const Player& player, int32_t rid) -> int64_t { return HasMount(player, rid); },
    [](Player& player, int32_t rid, int64_t change) {
        if (change <= 0)
            return;
        const auto row = RowOf(rid);
        const bool isEgg = row->isHatch == 1;
        player.Add("user_ride", Mount(rid, isEgg ? 0 : 1, /*isRidden=*/false, isEgg ? player.Now() + hatching : 0));
        player.Give(row->groupId % 2 == 1 ? "rb_1:1" : "rb_2:1"); // one of the two kinds of souls, which depends on the mount
        // Pieces of this mount are useless from now on, so they become food.
        if (const int64_t left = player.Has(fmt::format("rf_{}", rid)); left > 0) {
            const std::string pieces = fmt::format("rf_{}:{}", rid, left);
            player.Take(pieces);
            player.Give(pieces);
        }
    },
    [](const Player& player, int32_t rid, int64_t) { return HasMount(player, rid) ? Fodder(RowOf(rid)->synnum) : ""; });

/// Players who begin with some progress have three mounts, one of which is still an egg.
const server::Share mounts("mounts", [](Player& player) {
    if (!player.HasHeadStart())
        return;
    player.Record("user")["food"] = 30'000;
    player.Add("user_ride", Mount(/*rid=*/11, /*lv=*/18, /*isRidden=*/true));
    player.Add("user_ride", Mount(/*rid=*/21, /*lv=*/0, /*isRidden=*/false, player.Now() + hatching));
    player.Add("user_ride", Mount(/*rid=*/31, /*lv=*/4, /*isRidden=*/false));
    for (const int32_t rid : { 11, 21, 31 })
        player.Add("user_ride_chip", { { "rfid", rid }, { "num", 12 } });
    for (const int32_t bid : { 1, 2 }) // one is used by the mount, the other stays in the bag
        player.Add(
            "user_ride_beast", { { "bid", bid }, { "lv", 1 }, { "exp", 0 }, { "rid", bid == 1 ? 11 : 0 }, { "pos", bid == 1 ? 1 : 0 } });
});

/// Returns the player's record of a mount. Refuses the request if it is still an egg.
json::object& Owned(Player& player, int64_t rid)
{
    json::object& ride = player.Row("user_ride", rid, "rid");
    if (ride.at("lv") == 0)
        throw server::Refusal({ "It hasn't hatched yet.", "尚未孵化" });
    return ride;
}

/// Feeds a mount once. Four times give a level. Returns whether the mount has reached a new one.
bool Feed(Player& player, int64_t rid)
{
    const json::object& ride = Owned(player, rid);
    const auto row = RowOf(rid);
    const auto step = Step(values::Int(ride.at("grow")) + 1);
    if (!step)
        throw server::Refusal({ "It can't grow any further.", "已满级" });
    if (player.Has("lv") < step->rolelv)
        throw server::Refusal({ "Your level is too low.", "等级不足" });
    if (values::Int(ride.at("lv")) >= row->lvMax)
        throw server::Refusal({ "It must take a new form first.", "请先进阶" });
    player.Take(step->cost);
    json::object& fed = Owned(player, rid); // read again, as Take may have moved the data
    const int32_t exp = values::Int(fed.at("exp")) + (step->exp + 3) / 4;
    const bool isGrown = exp >= step->exp;
    fed["exp"] = isGrown ? 0 : exp;
    if (isGrown) {
        fed["grow"] = step->grow;
        fed["lv"] = step->lv;
        fed["star"] = step->star;
        fed["starAdd"] = step->star;
        fed["grade"] = step->grade;
        SettleSouls(player);
    }
    return isGrown;
}

/// Feeds a mount until it has reached the next level or there is no more food.
json::object FeedUp(Player& player, const json::object& params)
{
    const int64_t rid = params.at("rid").to_number<int64_t>();
    bool isGrown = Feed(player, rid);
    while (!isGrown) {
        try {
            isGrown = Feed(player, rid);
        } catch (const server::Refusal&) {
            break; // the player has run out of food, but what was fed before counts
        }
    }
    return {};
}

/// Lets the main role ride a mount, or walk if `rid` is an empty text.
void Ride(Player& player, const json::value& rid)
{
    const bool isNone = rid.is_string() && rid.as_string().empty();
    const int64_t wanted = isNone ? 0 : values::ParsedInt(rid);
    if (!isNone)
        Owned(player, wanted);
    for (json::value& each : player.Rows("user_ride")) {
        const bool isRidden = each.at("rid") == wanted;
        each.as_object()["equip"] = isRidden ? 1 : 0;
        each.as_object()["isUsed"] = isRidden;
    }
}

/// Refuses the request if the player already has this mount, or a later form of it.
void RefuseSecond(const Player& player, int64_t rid)
{
    if (HasMount(player, rid))
        throw server::Refusal({ "This mount is yours already.", "已拥有该坐骑" });
}

/// Gives the player a mount. Returns the award that replaces its remaining pieces, or an empty text.
std::string GiveMount(Player& player, int64_t rid)
{
    const int64_t before = player.Has("food");
    player.Give(fmt::format("r_{}:1", rid));
    const int64_t food = player.Has("food") - before;
    return food > 0 ? fmt::format("food:{}", food) : "";
}

/// Sells a mount for its price in the table.
json::object Buy(Player& player, const json::object& params)
{
    const int64_t rid = params.at("rid").to_number<int64_t>();
    const auto row = RowOf(rid);
    RefuseSecond(player, rid);
    if (row->cost.empty() || row->exId != 0) // with an `exId`, it isn't sold, but grows out of that mount
        throw server::Refusal({ "It is not for sale.", "该物品不出售" });
    player.Take(row->cost);
    return { { "addWards", GiveMount(player, rid) } };
}

/// Lets a mount grow into its next form, which takes over its level, its rider and its souls. The player also keeps the old form and can
/// still ride it.
json::object TakeForm(Player& player, const json::object& params)
{
    const int64_t rid = params.at("rid").to_number<int64_t>();
    const auto row = RowOf(rid);
    if (values::Int(Owned(player, rid).at("lv")) < row->lvMax || row->nextId == 0)
        throw server::Refusal({ "It can't take a new form yet.", "尚无法进阶" });
    RefuseSecond(player, row->nextId);
    player.Take(row->upcost);
    json::object& old = Owned(player, rid);
    json::object form = old;
    form.erase("id");
    form["rid"] = row->nextId;
    old["status"] = old["isUsed"] = old["equipTower"] = false;
    old["equip"] = 0;
    player.Add("user_ride", std::move(form));
    for (json::value& soul : player.Rows("user_ride_beast"))
        if (soul.at("rid") == rid)
            soul.as_object()["rid"] = row->nextId;
    return {};
}

/// Turns eggs into mounts of level 1, if their time has come.
json::object Hatch(Player& player, const json::object& params)
{
    constexpr int64_t ahead = 1; // seconds that are tolerated, because the client's clock may be ahead
    for (const int32_t rid : values::Numbers(values::Text(params.at("rid")))) {
        json::object& egg = player.Row("user_ride", rid, "rid");
        if (egg.at("lv") != 0 || egg.at("hatchTime").to_number<int64_t>() > player.Now() + ahead)
            throw server::Refusal({ "It isn't ready to hatch.", "尚未到孵化时间" });
        const json::value id = egg.at("id"), uid = egg.at("uid");
        egg = Mount(rid, /*lv=*/1, /*isRidden=*/false);
        egg["id"] = id;
        egg["uid"] = uid;
    }
    SettleSouls(player);
    return {};
}

const server::Answers answers {
    { "Ride.rideSynthetic", "rid number",
        [](Player& player, const json::object& params) -> json::object {
            const auto rid = params.at("rid").to_number<int32_t>();
            RefuseSecond(player, rid);
            player.Take(fmt::format("rf_{}:{}", rid, RowOf(rid)->synnum));
            const std::string food = GiveMount(player, rid);
            const std::string all = fmt::format("r_{}:1{}{}", rid, food.empty() ? "" : ",", food);
            return { { "addWards", all }, { "show_awards", food } }; // the stable has a window for the mount itself
        } },
    { "Ride.LvUp", "rid user_ride.rid",
        [](Player& player, const json::object& params) -> json::object {
            Feed(player, params.at("rid").to_number<int64_t>());
            return {};
        } },
    { "Ride.cLvUp", "rid user_ride.rid", FeedUp },
    { "Ride.RankUp", "rid user_ride.rid", TakeForm },
    { "Ride.Buy", "rid number", Buy },
    { "Ride.EquipRide", "rid ids",
        [](Player& player, const json::object& params) -> json::object {
            Ride(player, params.at("rid"));
            return {};
        } },
    { "Ride.hatchEnd", "rid ids", Hatch },
};

}
