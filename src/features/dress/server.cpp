#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/dresses.h"
#include "data/tables/heroes.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

constexpr int64_t day = 86'400;

Ptr<Base_dress> RowOf(int64_t did)
{
    const auto row = DBH().GetBaseData<Base_dress>(static_cast<int32_t>(did));
    if (!row || row->isopen != 1)
        throw server::Refusal("There is no such costume.");
    return row;
}
Ptr<Base_dress> RowOf(const json::object& wish) { return RowOf(wish.at("did").to_number<int64_t>()); }

int32_t SexOf(Player& player)
{
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(player.Has("roleId")));
    return role ? role->sex : 1;
}

int64_t Count(Player& player, int32_t did) { return player.HasRow("user_dress", did, "did"); }

/// Gives a costume, or more days with one that ends.
void Give(Player& player, int32_t did, bool isWorn = false)
{
    const auto row = RowOf(did);
    const int64_t ends = row->expirydays == -1 ? -1 : player.Now() + row->expirydays * day;
    if (!Count(player, did)) {
        player.Add("user_dress",
            { { "did", did }, { "equip", isWorn ? 1 : 0 }, { "validtime", ends }, { "isgain", true }, { "isequip", isWorn } });
        return;
    }
    json::object& old = player.Row("user_dress", did, "did");
    if (ends != -1)
        old["validtime"] = std::max(old.at("validtime").to_number<int64_t>(), player.Now()) + row->expirydays * day;
}

/// Pieces are kept by family, and a family fits one sex: the other role's pieces become the player's own.
int32_t Family(Player& player, int32_t did)
{
    const auto row = RowOf(did);
    const auto own = DBH().SelectFirstDB<Base_dress>(
        "base_dress", "suitId = ? and part = ? and sex = ? and expirydays = -1", {}, { row->suitId, row->part, SexOf(player) });
    return values::ParseInt((own ? own : row)->head);
}

const auto giveOne = [](Player& player, int32_t did, int64_t change) {
    if (change > 0)
        Give(player, did);
};
const server::Goods parts("d", Count, giveOne), suits("ds", Count, giveOne);
const server::Goods pieces(
    "df",
    [](Player& player, int32_t did) -> int64_t {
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

const server::Share costumes("dress", [](Player& player) {
    if (!player.IsKnown())
        return;
    for (const auto& row : DBH().SelectDB<Base_dress>("base_dress", "suitId = 1 and expirydays = -1 and sex = ?", "id", { SexOf(player) }))
        Give(player, row->id, true);
    player.Give("df_211:24,df_201:6,df_331:3");
    player.Record("user")["chip"] = 60;
});

json::object& Owned(Player& player, int64_t did)
{
    json::object& dress = player.Row("user_dress", did, "did");
    const int64_t ends = dress.at("validtime").to_number<int64_t>();
    if (ends != -1 && ends <= player.Now())
        throw server::Refusal("This costume has ended.");
    return dress;
}

void TakeOff(Player& player, int32_t part)
{
    for (json::value& each : player.Rows("user_dress"))
        if (part == 0 || RowOf(each.at("did").to_number<int64_t>())->part == part) {
            each.as_object()["isequip"] = false;
        }
}

void Wear(Player& player, int64_t did)
{
    Owned(player, did);
    TakeOff(player, RowOf(did)->part);
    Owned(player, did)["isequip"] = true;
}

void MustBeNew(Player& player, const Base_dress& row)
{
    if (row.expirydays == -1 && Count(player, row.id))
        throw server::Refusal("You have this costume for ever.");
    if (row.sex != SexOf(player))
        throw server::Refusal("It doesn't fit.");
}

json::object Buy(Player& player, const json::object& wish)
{
    const auto row = RowOf(wish);
    MustBeNew(player, *row);
    if (row->gain_buy == "-1" || (row->vip > 0 && player.Has("vip") < row->vip))
        throw server::Refusal("It is not for sale.");
    player.Take(row->gain_buy);
    Give(player, row->id);
    return {};
}

json::object Merge(Player& player, const json::object& wish)
{
    const auto row = RowOf(wish);
    MustBeNew(player, *row);
    if (row->gain_merge == -1)
        throw server::Refusal("It can't be made of pieces.");
    player.Take(fmt::format("df_{}:{}", row->id, row->gain_merge));
    Give(player, row->id);
    return {};
}

json::object Exchange(Player& player, const json::object& wish)
{
    const auto row = RowOf(wish);
    MustBeNew(player, *row);
    if (row->gain_exchange == -1)
        throw server::Refusal("It can't be had for chips.");
    player.Take(fmt::format("chip:{}", row->gain_exchange));
    Give(player, row->id);
    return {};
}

json::object Resolve(Player& player, const json::object& wish)
{
    const auto row = RowOf(wish);
    const int64_t held = player.Has(fmt::format("df_{}", row->id));
    player.Take(fmt::format("df_{}:{}", row->id, std::max<int64_t>(1, held)));
    return { { "addWards", player.Give(fmt::format("chip:{}", held * row->resolve_pieces)) } };
}

/// Wears exactly these costumes, buys those that the player lacks, and rides the mount if one is named.
json::object WearLook(Player& player, const json::object& wish)
{
    const auto named = [&](std::string_view key) {
        return wish.contains(key) ? values::Numbers(values::TextForm(wish.at(key))) : std::vector<int32_t>();
    };
    if (wish.contains("did"))
        TakeOff(player, 0);
    for (const int32_t did : named("did")) {
        if (!Count(player, did))
            Buy(player, { { "did", did } });
        Wear(player, did);
    }
    for (const int32_t rid : named("rid"))
        for (json::value& each : player.Rows("user_ride"))
            each.as_object()["equip"] = each.at("rid") == rid ? 1 : 0;
    return {};
}

json::object Delete(Player& player, const json::object& wish)
{
    for (const int32_t did : values::Numbers(values::TextForm(wish.at("did")))) {
        const int64_t ends = player.Row("user_dress", did, "did").at("validtime").to_number<int64_t>();
        if (ends == -1 || ends > player.Now())
            throw server::Refusal("This costume hasn't ended.");
        player.Remove("user_dress", did, "did");
    }
    return { { "did", wish.at("did") } };
}

const server::Answers answers {
    { "Dress.equip",
        [](Player& player, const json::object& wish) -> json::object {
            Wear(player, RowOf(wish)->id);
            return {};
        } },
    { "Dress.drop",
        [](Player& player, const json::object& wish) -> json::object {
            player.Row("user_dress", RowOf(wish)->id, "did")["isequip"] = false;
            return {};
        } },
    { "Dress.buy", Buy },
    { "Dress.merge", Merge },
    { "Dress.exchange", Exchange },
    { "Dress.resolve_pieces", Resolve },
    { "Dress.EquipDressAndRide", WearLook },
    { "Dress.delete", Delete },
};

}
