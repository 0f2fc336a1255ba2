#pragma once

#include "platform/any.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <vector>

struct Base_guild_fight;
struct User_guild_fight_city;

/// A city on the map of the guild war, with the guilds that lead in it.
class GuildFightMapCell_VO {
public:
    enum class State : int8_t { Past, Current, Locked };

    /// `openCityID` is the `openSort` of the city that can be attacked now; `status` is the phase of the war.
    GuildFightMapCell_VO(Ptr<Base_guild_fight> row, int32_t status, int32_t openCityID);

    State CityState() const;
    /// Returns the number of the text that explains why the player can't enter the city now, or 0 if he can.
    int32_t Refusal() const;

    Ptr<Base_guild_fight> dataBase;
    int32_t openCitySortID, status; // updated by the map when the phase changes
    Ptr<User_guild_fight_city> cityFirst, cityMy; // the points of the leading guild and of the player's guild; null if there are none
    Any openOrder; // an invitation that the player has accepted; the city's window joins its room
};

/// The map of the guild war.
class GuildFightMap {
public:
    virtual ~GuildFightMap() = default;
    /// Returns the map, or null while it is closed.
    static Ref<GuildFightMap>& instance();

    /// Shows or hides the map's header, which lies in another layer than the map.
    virtual void SetTopRectShowHide(bool isShow) = 0;
    /// Hides or shows the map. It is hidden behind a city's window, but the remaining time stays visible.
    virtual void SetContentShowHide(bool isShow) = 0;
    virtual const std::vector<Ptr<GuildFightMapCell_VO>>& ListGuildCity() const = 0;
};
