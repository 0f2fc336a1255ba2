#include "testing/diary.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/heroes/port.h"
#include "data/unlocks/rows.h"
#include "net/socketcontroller.h"

namespace {

constexpr auto account = "raised";

/// Returns the names of what the levels in this range unlock: features of the game, and the first stage of each chapter.
std::vector<std::string> Opened(int64_t after, int64_t until)
{
    std::vector<std::string> opened;
    const auto add = [&](int64_t lv, const std::string& name) {
        if (lv > after && lv <= until && std::ranges::find(opened, name) == opened.end())
            opened.push_back(name);
    };
    for (const auto& row : Rows<Base_openFunc>().All())
        if (row->enterType == 1)
            add(row->lv, row->name);
    for (const auto& row : Rows<Base_copy>().All())
        if (row->IsFirstOfChapter() && row->part > 0)
            add(row->openLv, row->name);
    return opened;
}

}

Diary::Diary(Client& client, bool hasFights)
    : client_(client)
    , player_(client.game.Find(account))
    , life_(client.game, player_)
{
    client.game.Ask(player_, "Main.test", { { "roleId", 1001 }, { "name", "Anna" } });
    player_.Record("user")["teachID"] = 17;
    begin_ = player_.DayZero();
    life_.power = [this] { return PowerOf(player_); };
    if (hasFights)
        life_.play = [this](const std::vector<std::string>& fights) { return tour::Rehearse(player_.All(), fights).get(); };
}

int64_t Diary::PowerOf(const server::Player& player)
{
    json::object all = player.All();
    DataPort::Reset();
    SocketController::before(all);
    return DataPort::pet->GetFightNumFormation(FormationType::NORMAL);
}

Diary::Day Diary::Live()
{
    constexpr double hour = 3600;
    const int64_t level = days_ == 0 ? 0 : player_.Has("lv"), fights = life_.Fights();
    Day day;
    for (const double visit : { 12.5, 18.5, 21.5 }) {
        client_.world.clock.WallNow(double(begin_) + hour * (24 * double(days_) + visit));
        life_.Visit();
    }
    ++days_;
    day.level = player_.Has("lv");
    day.power = PowerOf(player_);
    day.gold = player_.Has("gold");
    day.pearls = player_.Has("spar");
    day.stamina = player_.Has("action");
    day.fights = life_.Fights() - fights;
    day.opened = Opened(level, day.level);
    for (const auto& [fight, last] : life_.Attempts()) {
        if (last.isWon && lost_.erase(fight) > 0)
            day.won.push_back(fight);
        else if (!last.isWon && lost_.insert(fight).second)
            day.lost.push_back(fight);
    }
    return day;
}
