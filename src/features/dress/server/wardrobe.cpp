#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/heroes/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// Requests by the page for costumes in the main role's window.

namespace {

using server::Player;
using server::Refusal;

Ptr<Base_dress> RowOf(const json::object& params)
{
    const auto row = DBH().GetBaseData<Base_dress>(values::ParsedInt(params.at("did")));
    return row ? row : throw Refusal({ "There is no such costume.", "没有这件时装" });
}

/// Gives the player a costume, or renews an expired one. Some costumes expire after a few days.
json::object Gain(Player& player, const Base_dress& row)
{
    if (!player.HasRow("user_dress", row.id, "did"))
        player.Give(fmt::format("d_{}:1", row.id));
    json::object& dress = player.Row("user_dress", row.id, "did");
    dress["isgain"] = true;
    dress["validtime"] = row.IsForGood() ? -1 : player.Now() + row.expirydays * 86'400;
    player.Did("costume", 1, row.id);
    return { { "user_dresss", { { "did", row.id }, { "isshow", 1 } } } }; // marks the costume as new until the next login
}

/// Puts a costume on, and takes off what the same main role wore on that part of the body.
json::object PutOn(Player& player, const json::object& params)
{
    const auto row = RowOf(params);
    const json::value ends = player.Row("user_dress", row->id, "did").at("validtime");
    if (ends != -1 && ends.as_int64() <= player.Now())
        throw Refusal({ "This costume has expired.", "该时装已过期" });
    for (json::value& each : player.Rows("user_dress")) {
        json::object& dress = each.as_object();
        const auto other = DBH().GetBaseData<Base_dress>(dress.at("did").to_number<int32_t>());
        if (other && other->part == row->part && other->sex == row->sex)
            dress["isequip"] = other->id == row->id;
    }
    return {};
}

json::object TakeOff(Player& player, const json::object& params)
{
    player.Row("user_dress", RowOf(params)->id, "did")["isequip"] = false;
    return {};
}

/// Sells a costume for its price in the table.
json::object Buy(Player& player, const json::object& params)
{
    const auto row = RowOf(params);
    if (row->gain_buy == "-1" || row->gain_buy.empty())
        throw Refusal({ "This costume isn't for sale.", "该时装不出售" });
    if (player.Has("vip") < row->vip)
        throw Refusal({ "This costume needs VIP {}.", "VIP{}开放" }, "err1", row->vip);
    player.Take(row->gain_buy);
    return Gain(player, *row);
}

/// Sells a costume for chips.
json::object Exchange(Player& player, const json::object& params)
{
    const auto row = RowOf(params);
    if (row->gain_exchange == -1)
        throw Refusal({ "The tailor doesn't take chips for this one.", "该时装无法用时装券兑换" });
    player.Take(fmt::format("chip:{}", row->gain_exchange));
    return Gain(player, *row);
}

/// Makes a costume of its pieces.
json::object Merge(Player& player, const json::object& params)
{
    const auto row = RowOf(params);
    if (row->gain_merge == -1)
        throw Refusal({ "This costume can't be made of fragments.", "该时装无法用碎片合成" });
    const std::string pieces = fmt::format("df_{}", row->head);
    if (player.Has(pieces) < row->gain_merge)
        throw Refusal({ "Some fragments are missing.", "碎片不足" });
    player.Take(fmt::format("{}:{}", pieces, row->gain_merge));
    return Gain(player, *row);
}

/// Turns all pieces of a costume into chips, also if it is for the other sex.
json::object TakeApart(Player& player, const json::object& params)
{
    const auto row = RowOf(params);
    const bool isThere = player.HasRow("user_dress_pieces", row->id, "did");
    json::value none = 0, &num = isThere ? player.Row("user_dress_pieces", row->id, "did")["num"] : none;
    const auto pieces = std::exchange(num, 0).to_number<int64_t>();
    if (pieces < 1)
        throw Refusal({ "You have none of these fragments.", "没有该碎片" });
    return { { "addWards", player.Give(fmt::format("chip:{}", pieces * row->resolve_pieces)) } };
}

/// Removes those of the named costumes that have expired, and returns their ids.
json::object Delete(Player& player, const json::object& params)
{
    std::vector<std::string> gone;
    for (const std::string& did : values::Split(values::TextForm(params.at("did")))) {
        if (!player.HasRow("user_dress", std::stoll(did), "did"))
            continue; // an earlier request has removed it
        const json::object& dress = player.Row("user_dress", std::stoll(did), "did");
        if (dress.at("validtime") == -1 || dress.at("validtime").as_int64() > player.Now() || dress.at("isequip") == true)
            continue;
        player.Remove("user_dress", std::stoll(did), "did");
        gone.push_back(did);
    }
    return { { "did", values::Join(gone) } };
}

/// The chips and the pieces of costumes of accounts that begin with some progress.
const server::Share sample("wardrobe", [](Player& player) {
    if (!player.HasHeadStart())
        return;
    player.Record("user")["chip"] = 90;
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(player.Has("roleId")));
    const bool isFemale = role && role->sex == 2;
    player.Give(isFemale ? "df_202:26,df_212:8,df_312:12" : "df_201:26,df_211:8,df_311:12");
});

const server::Answers answers { { "Dress.equip", "did number", PutOn }, { "Dress.drop", "did number", TakeOff },
    { "Dress.buy", "did number", Buy }, { "Dress.exchange", "did number", Exchange }, { "Dress.merge", "did number", Merge },
    { "Dress.resolve_pieces", "did number", TakeApart }, { "Dress.delete", "did ids", Delete } };

}
