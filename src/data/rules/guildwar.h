#pragma once

#include "platform/any.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_guild_fight;
struct User_guild_fight_city;
struct User_guild_fight_room;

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

// The window of a city, "GuildFightPanelRoom", contains two templates that communicate with the room server. Their components implement the
// following interfaces. The window creates the first template, which creates the second.

/// "GuildFightRoomView": the list of the city's rooms.
class GuildFightRooms {
public:
    virtual ~GuildFightRooms() = default;
    virtual void SetData(Ptr<GuildFightMapCell_VO> city) = 0;
    /// Switches to another city while the window stays open.
    virtual void SwapData(Ptr<GuildFightMapCell_VO> city) = 0;
    virtual void jjoinRoom(const std::string& room) = 0;

    std::string autoJoinName; // name of a room to join as soon as the connection to the list of rooms is there
};

/// "GuildFightMatching": the team in a room, before the fight.
class GuildFightTeam {
public:
    virtual ~GuildFightTeam() = default;
    virtual void exit() = 0;
};

// Parts of these two templates:

/// A row of the list of rooms. The template of its cells is "GuildFightRoomCellV2".
struct GuildFightRoomRow {
    Ptr<User_guild_fight_room> room;
    Ptr<GuildFightMapCell_VO> city;
    Ref<GuildFightRooms> view; // the list, whose jjoinRoom() is called when the player presses the row
};

/// "GuildFightPlayerIcon": the place for one player in a team.
class GuildFightPlace {
public:
    virtual ~GuildFightPlace() = default;
    /// `player` contains: portrait, level, hero id, user id, name, power, hero pid, grow, upgrade.
    virtual void setData(const std::vector<std::string>& player, bool isMaster) = 0;
    virtual void setNull() = 0;
};

/// "GuildFightCallFriend": the guilds that fight for the city, and the members whom the player can invite into the room.
class GuildFightCalls {
public:
    virtual ~GuildFightCalls() = default;
    /// `reply` is the answer to "GuildFight.readyFight".
    virtual void SetData(const json::object& reply, Ptr<Base_guild_fight> city) = 0;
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
    /// Handles an invitation that the player has accepted: opens the window of its city.
    virtual void JumpFunc(const Any& order) = 0;
    virtual const std::vector<Ptr<GuildFightMapCell_VO>>& ListGuildCity() const = 0;
};
