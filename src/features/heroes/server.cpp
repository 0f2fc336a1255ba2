#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

/// Level 0: the player only collects its cards. Those in the line-up fight together.
json::object Hero(int32_t pid, int32_t lv, int32_t position)
{
    return { { "pid", pid }, { "lv", lv }, { "grow", lv / 10 }, { "upgrade", lv / 20 }, { "blood", 100 }, { "rune", "0,0,0,0,0,0" },
        { "card", 0 }, { "position", position }, { "positionTower", position }, { "revival", 0 }, { "exp", 0 }, { "property", "" },
        { "tactics", "" }, { "equiplv", 0 } };
}

void AddHero(Player& player, int32_t pid, int32_t lv, int32_t position)
{
    json::object hero = Hero(pid, lv, position);
    hero["card"] = 12;
    if (position == 1)
        hero["id"] = 1; // the main role
    player.Add("user_pet", std::move(hero));
}

const server::Goods cards("pf", "user_pet", "pid", "card", [](int32_t pid) { return Hero(pid, 0, 0); });
const server::Goods heroGoods(
    "p",
    [](Player& player, int32_t pid) -> int64_t {
        return player.HasRow("user_pet", pid, "pid") && player.Row("user_pet", pid, "pid")["lv"] != 0;
    },
    [](Player& player, int32_t pid, int64_t change) {
        // Who is there already comes as cards.
        player.Give(fmt::format("pf_{}:{}", pid, player.Has(fmt::format("p_{}", pid)) ? 10 * change : 0));
        json::value& lv = player.Row("user_pet", pid, "pid")["lv"];
        lv = std::max<int64_t>(1, lv.as_int64());
    });

const server::Share heroes("heroes", [](Player& player) {
    const auto roleId = static_cast<int32_t>(player.Has("roleId"));
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    AddHero(player, roleId, lv, 1);
    std::string lineup = std::to_string(roleId);
    // The new ones begin with one friend, the others have met nearly everybody.
    int32_t position = 2;
    for (const auto& row : DBH().SelectDB<Base_pet>("base_pet", "lead = 0 and isShow = 1", "id")) {
        if (position > (player.IsKnown() ? 11 : 2))
            break;
        const bool isPlaced = position <= 4;
        AddHero(player, row->id, std::max(1, lv - position), isPlaced ? position : 0);
        if (isPlaced)
            lineup += "," + std::to_string(row->id);
        ++position;
    }
    for (const char* formation : { "adventureFormation", "challengeFormation", "rankingFormation", "towerFormation" })
        player.Record("user")[formation] = lineup;
    player.Record("user_fetters") = { { "uid", player.Uid() }, { "fid", "1,2,3,4" }, { "lv", player.IsKnown() ? "1,2,0,0" : "0,0,0,0" } };
});

/// Takes another main role along, or plays one that is there.
json::object ExchangeRole(Player& player, const json::object& wish)
{
    const auto pid = wish.at("pid").to_number<int32_t>();
    json::value& owned = player.Record("user")["haverole"];
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    if (!row || !row->lead)
        throw server::Refusal("Nobody of that name wants to join you.");
    if (values::NamesId(owned.as_string(), pid)) {
        player.Record("user")["roleId"] = pid;
        return {};
    }
    owned = fmt::format("{},{}", std::string_view(owned.as_string()), pid);
    player.Add("user_pet", Hero(pid, 1, 0));
    return {};
}

const server::Answers answers {
    { "Pet.exchangeRole", ExchangeRole },
    { "Composite.SynthesisPet",
        [](Player& player, const json::object& wish) -> json::object {
            const auto pid = wish.at("pid").to_number<int32_t>();
            const auto row = DBH().GetBaseData<Base_pet>(pid);
            if (!row || player.Has(fmt::format("p_{}", pid)))
                throw server::Refusal("That hero can't be summoned.");
            player.Take(fmt::format("pf_{}:{}", pid, row->need));
            return { { "addWards", player.Give(fmt::format("p_{}:1", pid)) } };
        } },
};

}
