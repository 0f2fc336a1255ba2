#include "features/activities/server/calendar.h"

#include "servers/game.h"

namespace server {

constexpr int64_t day = 86'400;

DateTime Date(const Player& player) { return DateTime::FromSeconds(player.Now() + player.TimeZone()); }

int32_t DateNumber(const Player& player)
{
    const DateTime date = Date(player);
    return date.year * 10'000 + date.month * 100 + date.day;
}

int32_t DayOf(Player& player)
{
    const json::value* created = player.Record("user").if_contains("createtime");
    const int64_t made = created ? created->to_number<int64_t>() : player.Now();
    return int32_t(1 + std::max<int64_t>(0, player.DayZero() - made + day - 1) / day);
}

int32_t LastDayOf(Player& player) { return ((DayOf(player) - 1) / seasonDays + 1) * seasonDays; }

int64_t SeasonEnd(Player& player) { return player.DayZero() + int64_t(LastDayOf(player) - DayOf(player) + 1) * day; }

bool HasSeasonBegun(Player& player, const char* feature)
{
    json::object& seasons = player.Notes("seasons");
    const int64_t season = LastDayOf(player);
    const bool isNew = !seasons.contains(feature) || seasons.at(feature) != season;
    seasons[feature] = season;
    return isNew;
}

}
