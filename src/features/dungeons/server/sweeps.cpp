#include "servers/greeting.h"

#include "data/dungeons/sweepcosts.h"
#include "platform/values/members.h"

// Requests for feathers, which are needed to sweep stages. The player gets some over time and can buy more.

namespace {

using server::Player;

constexpr const char* feather = "i_1045";
constexpr int64_t pause = 3600, stock = 5; // the player gets a feather each hour (3600 seconds) while he has fewer than 5

/// Gives the player the feathers that are due since the last call, and stores when the next one is.
void Recover(Player& player)
{
    int64_t due = values::LongIn(player.Notes("sweeps"), "due");
    for (; due > 0 && due <= player.Now() && player.Has(feather) < stock; due += pause)
        player.Give(fmt::format("{}:1", feather));
    if (player.Has(feather) >= stock)
        due = 0;
    else if (due == 0)
        due = player.Now() + pause;
    player.Notes("sweeps")["due"] = due;
    const int64_t held = player.Has(feather);
    json::object& raids = player.Record("user_raids");
    raids["raidsNum"] = held;
    raids["recoveryET"] = due;
}

/// Sells feathers.
json::object Buy(Player& player, const json::object&)
{
    const int64_t done = values::LongIn(player.Record("user_raids"), "addRaidsNum");
    player.Take(fmt::format("spar:{}", PriceOfFeathers(done)));
    player.Give(fmt::format("{}:{}", feather, FeathersForSale));
    player.Record("user_raids")["addRaidsNum"] = done + 1;
    Recover(player);
    return { { "user_raids", player.Record("user_raids") } };
}

const server::Share sweeps("sweeps", [](Player& player) {
    if (!player.IsResident())
        player.Record("user_raids") = { { "id", 1 }, { "uid", player.Uid() }, { "raidsNum", 0 }, { "recoveryET", 0 }, { "addRaidsNum", 0 },
            { "todayLogin", player.DayZero() } };
});

const server::Daily newDay("sweeps", [](Player& player) {
    if (!player.IsResident())
        player.Record("user_raids")["addRaidsNum"] = 0;
});

const server::InTime recovery(Recover); // called before and after each request

const server::Answers answers {
    { "Raids.AddRaidsNum", "", Buy },
    { "Raids.RecoveryRaids", "",
        [](Player& player, const json::object&) -> json::object { return { { "user_raids", player.Record("user_raids") } }; } },
};

}
