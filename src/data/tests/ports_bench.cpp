#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "testing/client.h"

#include <benchmark/benchmark.h>

namespace {

/// Returns the login reply of a player who has collected for years: 200 heroes and pieces of equipment, and 500 items.
json::object RichAccount(server::Game& game)
{
    server::Player& player = game.Find("known");
    player.Record("user") = { { "uid", 7 }, { "name", "Anna" }, { "lv", 80 }, { "roleId", 1001 }, { "town_roleID", 1001 },
        { "gold", 5'000'000 }, { "spar", 9000 }, { "action", 100 }, { "vip", 9 }, { "fight", 900'000 } };
    player.TakeShares();
    const auto kinds = DBH().SelectDB<Base_equip>("base_equip");
    const size_t heroes = player.Rows("user_pet").size();
    for (size_t i = player.Rows("user_equip").size(); i < 200 - heroes; ++i)
        player.Add("user_equip",
            { { "eid", kinds[i % kinds.size()]->id }, { "lv", 9 }, { "energy", 0 }, { "rank", 1 }, { "position", 0 },
                { "gem", "40101,1,0" }, { "exp", 40 }, { "growth", "1,20,0|2,30,0" }, { "growthnew", "" } });
    for (const auto& item : DBH().SelectDB<Base_item>("base_item"))
        player.Give(fmt::format("i_{}:5", item->id));
    const auto runes = DBH().SelectDB<Base_rune>("base_rune");
    for (size_t i = player.Rows("user_item").size() + player.Rows("user_rune").size(); i < 500; ++i)
        player.Add("user_rune", { { "runeId", runes[i % runes.size()]->id }, { "num", 3 } });
    return player.All();
}

struct Account {
    void Load()
    {
        json::object copy = reply;
        SocketController::before(copy);
    }

    Client client;
    json::object reply = (tables::UseSource(), RichAccount(client.game));
};

void Reset(benchmark::State& state)
{
    const Account account;
    for (auto _ : state)
        DataPort::Reset();
}
BENCHMARK(Reset)->Unit(benchmark::kMillisecond);

void RichLogin(benchmark::State& state)
{
    Account account;
    account.Load();
    for (auto _ : state) {
        state.PauseTiming();
        json::object reply = account.reply;
        state.ResumeTiming();
        SocketController::before(reply);
    }
}
BENCHMARK(RichLogin)->Unit(benchmark::kMillisecond);

/// A login for which the rows have to be read from the tables, because nothing is cached yet.
void FirstLoginAfterReset(benchmark::State& state)
{
    Account account;
    for (auto _ : state) {
        state.PauseTiming();
        DataPort::Reset();
        json::object reply = account.reply;
        state.ResumeTiming();
        SocketController::before(reply);
    }
}
BENCHMARK(FirstLoginAfterReset)->Unit(benchmark::kMillisecond);

/// Updates all red dots, as after a reply with items, and reads those of the main screen and of the list of heroes.
void RedDots(benchmark::State& state)
{
    Account account;
    account.Load();
    RedMessage::Port_RedMessageV2& dots = *DataPort::redV2;
    dots.Init();
    std::vector<std::string> paths;
    for (const char* part : { "role", "mail", "firstRecharge", "sign", "activity", "plan", "monthCard", "card", "social", "strengthen",
             "copy", "hero", "equip", "ride", "guild", "shop", "mission", "vip", "book", "petStar", "chat" })
        paths.push_back(fmt::format("root/{}", part));
    for (const auto& hero : DataPort::pet->ListBase.All())
        paths.push_back(fmt::format("root/hero/p_{}", hero->id));
    for (auto _ : state) {
        dots.UpdateAll();
        benchmark::DoNotOptimize(std::ranges::count_if(paths, [&](const std::string& path) { return dots.GetRed(path); }));
    }
    state.counters["dots"] = static_cast<double>(paths.size());
}
BENCHMARK(RedDots)->Unit(benchmark::kMicrosecond);

}
