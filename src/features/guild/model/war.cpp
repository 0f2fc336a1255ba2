#include "features/guild/model/war.h"

#include "data/base/dataport.h"
#include "data/guild/rows.h"
#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"

using Phase = User_guild_fight_period::Phase;

GuildFightMapCell_VO::GuildFightMapCell_VO(Ptr<Base_guild_fight> row, int32_t status, int32_t openCityID)
    : dataBase(std::move(row))
    , openCitySortID(openCityID)
    , status(status)
{
    const auto guilds = DataPort::guildFight->getUserCity(dataBase->id);
    if (guilds.empty())
        return;
    cityFirst = *std::ranges::max_element(guilds, {}, [](const auto& guild) { return guild->point; });
    const int32_t own = DataPort::user->data ? DataPort::user->data->gid : 0;
    const auto my = std::ranges::find_if(guilds, [own](const auto& guild) { return guild->gid == own; });
    cityMy = my == guilds.end() ? nullptr : *my;
}

GuildFightMapCell_VO::State GuildFightMapCell_VO::CityState() const
{
    const int32_t sort = dataBase->openSort;
    return sort < openCitySortID ? State::Past : sort > openCitySortID ? State::Locked : State::Current;
}

int32_t GuildFightMapCell_VO::Refusal() const
{
    constexpr int32_t notOpen = 18536, isTaken = 18537, isFree = 18538, isCounting = 18539;
    switch (CityState()) {
    case State::Locked: return notOpen;
    case State::Past: return cityFirst ? isTaken : isFree;
    case State::Current: break;
    }
    return status == Phase::Over || status == Phase::Waiting ? notOpen : status == Phase::Counting ? isCounting : 0;
}

Ref<GuildFightMap>& GuildFightMap::instance()
{
    static Ref<GuildFightMap> open;
    return open;
}
