#include "platform/values/numbers.h"
#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/heroes/rows.h"
#include "data/mounts/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

namespace {

using server::Player;

constexpr int64_t day = 86'400;

Ptr<Base_dress> RowOf(int64_t did)
{
    const auto row = DBH().GetBaseData<Base_dress>(static_cast<int32_t>(did));
    if (!row || row->isopen != 1)
        throw server::Refusal({ "There is no such costume.", "没有这件时装" });
    return row;
}

int32_t SexOf(const Player& player)
{
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(player.Has("roleId")));
    return role ? role->sex : 1;
}

int64_t Count(const Player& player, int32_t did) { return player.HasRow("user_dress", did, "did"); }

/// Gives the player a costume. If he already has it for a limited time, that time is extended.
void Give(Player& player, int32_t did, bool isWorn = false)
{
    const auto row = RowOf(did);
    const int64_t ends = row->IsForGood() ? -1 : player.Now() + row->expirydays * day;
    if (!Count(player, did)) {
        player.Add("user_dress",
            { { "did", did }, { "equip", isWorn ? 1 : 0 }, { "validtime", ends }, { "isgain", true }, { "isequip", isWorn } });
        return;
    }
    json::object& old = player.Row("user_dress", did, "did");
    if (ends != -1)
        old["validtime"] = std::max(old.at("validtime").to_number<int64_t>(), player.Now()) + row->expirydays * day;
}

/// Returns the family under which pieces of a costume are counted. Each family is for one sex, so pieces for the other sex become pieces of
/// the corresponding costume for the player's own.
int32_t Family(const Player& player, int32_t did)
{
    const auto row = RowOf(did);
    const auto own = DBH().SelectFirstDB<Base_dress>(
        "base_dress", "suitId = ? and part = ? and sex = ? and expirydays = -1", {}, { row->suitId, row->part, SexOf(player) });
    return values::ParseInt((own ? own : row)->head);
}

/// Returns the corresponding costume for the sex of the player's main role, because an award may name the one for the other sex.
int32_t Fitting(const Player& player, int32_t did)
{
    const auto row = RowOf(did);
    const auto own = DBH().SelectFirstDB<Base_dress>("base_dress", "suitId = ? and part = ? and sex = ? and expirydays = ?", {},
        { row->suitId, row->part, SexOf(player), row->expirydays });
    return own ? own->id : did;
}

const auto countOne = [](const Player& player, int32_t did) { return Count(player, Fitting(player, did)); };
const auto giveOne = [](Player& player, int32_t did, int64_t change) {
    if (change > 0)
        Give(player, Fitting(player, did));
};
/// Returns what a player gets instead of a costume that he has permanently: as many chips as its pieces would give.
std::string InsteadOf(const Player& player, int32_t did, int64_t)
{
    constexpr int32_t piecesOfCostume = 20;
    const auto row = RowOf(did);
    return row->IsForGood() && countOne(player, did) > 0 ? fmt::format("chip:{}", piecesOfCostume * row->resolve_pieces) : "";
}
/// Both codes of awards stand for a single costume.
const server::Goods parts("d", countOne, giveOne, InsteadOf), suits("ds", countOne, giveOne, InsteadOf);
/// Pieces of costumes, which are counted by family.
const server::Goods pieces(
    "df",
    [](const Player& player, int32_t did) -> int64_t {
        const int32_t family = Family(player, did);
        return player.HasRow("user_dress_pieces", family, "did")
            ? player.Row("user_dress_pieces", family, "did").at("num").to_number<int64_t>()
            : 0;
    },
    [](Player& player, int32_t did, int64_t change) {
        const int32_t family = Family(player, did);
        json::object& row = player.HasRow("user_dress_pieces", family, "did")
            ? player.Row("user_dress_pieces", family, "did")
            : player.Add("user_dress_pieces", { { "did", family }, { "num", 0 } });
        row["num"] = row.at("num").to_number<int64_t>() + change;
    });

/// Gives the player the costume of a suit for one part of the body, and puts it on.
void GiveSuitPart(Player& player, int32_t suit, int32_t part)
{
    if (const auto row = DBH().SelectFirstDB<Base_dress>(
            "base_dress", "suitId = ? and part = ? and sex = ? and expirydays = -1", {}, { suit, part, SexOf(player) }))
        Give(player, row->id, /*isWorn=*/true);
}

/// Accounts that begin with some progress have a complete suit.
const server::Share costumes("dress", [](Player& player) {
    if (!player.HasHeadStart() || player.IsResident())
        return;
    const json::value* number = player.Notes("known").if_contains("number");
    const int64_t suit = 1 + (number ? number->as_int64() % 3 : 0); // one of three, so that several such accounts look different
    for (const int32_t part : { 1, 2, 3, 4 })
        GiveSuitPart(player, static_cast<int32_t>(suit), part);
});

/// Dresses the residents, who are played by the server, in different costumes, none of which is the complete suit of new players. The name
/// differs from that of the function above, so that residents of older saved worlds get new costumes, too.
const server::Share outfits("outfits", [](Player& player) {
    if (!player.IsResident())
        return;
    constexpr std::array<int32_t, 3> suits[] { { 0, 2, 0 }, { 2, 2, 0 }, { 0, 3, 0 }, { 0, 1, 2 }, { 3, 1, 0 }, { 2, 2, 2 }, { 3, 3, 0 },
        { 0, 2, 3 }, { 1, 1, 0 }, { 0, 1, 3 }, { 3, 3, 3 } }; // the suits from which the head, the body and the back are taken; 0 is none
    player.Rows("user_dress").clear();
    const auto& worn = suits[size_t(player.Uid()) % std::size(suits)];
    for (size_t i = 0; i < worn.size(); ++i)
        GiveSuitPart(player, worn[i], static_cast<int32_t>(i) + 1);
});

/// Returns the record of a costume that the player has. Refuses the request if it has expired.
json::object& Owned(Player& player, int64_t did)
{
    json::object& dress = player.Row("user_dress", did, "did");
    const int64_t ends = dress.at("validtime").to_number<int64_t>();
    if (ends != -1 && ends <= player.Now())
        throw server::Refusal({ "This costume has expired.", "该时装已过期" });
    return dress;
}

/// Takes off the costumes of the main role of this sex: those for one part of the body, or all if `part` is 0. The main role of the other
/// sex isn't changed.
void TakeOff(Player& player, int32_t sex, int32_t part = 0)
{
    for (json::value& each : player.Rows("user_dress"))
        if (const auto row = RowOf(each.at("did").to_number<int64_t>()); row->sex == sex && (part == 0 || row->part == part))
            each.as_object()["isequip"] = false;
}

/// Puts a costume on, in place of the one for the same part of the body.
void Wear(Player& player, int64_t did)
{
    Owned(player, did);
    const auto row = RowOf(did);
    TakeOff(player, row->sex, row->part);
    Owned(player, did)["isequip"] = true;
}

/// Sells a costume to a player who wants to keep a look but doesn't have all of it.
void Buy(Player& player, int32_t did)
{
    const auto row = RowOf(did);
    if (row->gain_buy == "-1" || row->isPokedex != 0 || player.Has("vip") < row->vip)
        throw server::Refusal({ "It is not for sale.", "该物品不出售" });
    player.Take(row->gain_buy);
    Give(player, did);
}

/// Saves a look: the main role wears exactly these costumes, and rides the mount if the request names one. What the player doesn't have is
/// bought.
json::object WearLook(Player& player, const json::object& params)
{
    const auto named = [&](std::string_view key) { return values::Numbers(values::TextIn(params, key)); };
    if (params.contains("did"))
        TakeOff(player, SexOf(player));
    for (const int32_t did : named("did")) {
        if (!Count(player, did))
            Buy(player, did);
        Wear(player, did);
    }
    for (const int32_t rid : named("rid")) {
        if (!player.HasRow("user_ride", rid, "rid")) {
            const auto row = DBH().GetBaseData<Base_ride>(rid);
            if (!row || row->cost.empty() || row->isHatch != 0)
                throw server::Refusal({ "This mount is not for sale.", "该坐骑不出售" });
            player.Take(row->cost);
            player.Give(fmt::format("r_{}:1", rid));
        }
        if (player.Row("user_ride", rid, "rid")["lv"] == 0)
            throw server::Refusal({ "It hasn't hatched yet.", "尚未孵化" });
        for (json::value& each : player.Rows("user_ride")) {
            const bool isRidden = each.at("rid") == rid;
            each.as_object()["equip"] = isRidden ? 1 : 0;
            each.as_object()["isUsed"] = isRidden;
        }
        player.Did("ride");
    }
    return {};
}

const server::Answers answers { { "Dress.EquipDressAndRide", "did? ids, rid? ids", WearLook } };

}
