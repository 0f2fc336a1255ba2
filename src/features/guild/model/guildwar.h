#pragma once

#include "platform/any.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_guild_fight;
struct User_guild_fight_city;
struct User_guild_fight_room;

/// One city on the map of the guild war, with whoever holds it in the present bout.
class GuildFightMapCell_VO {
public:
    enum class State : int8_t { Past, Current, Locked };

    /// `openCityID` is the `openSort` of the city that is fought for; `status` the phase of the war.
    GuildFightMapCell_VO(Ptr<Base_guild_fight> row, int32_t status, int32_t openCityID);

    State CityState() const;
    /// The text that tells why nobody can enter now, or 0.
    int32_t Refusal() const;

    Ptr<Base_guild_fight> dataBase;
    int32_t openCitySortID, status; // the map keeps the phase up to date
    Ptr<User_guild_fight_city> cityFirst, cityMy; // the guild with the most points, and the player's; null without points
    Any openOrder; // an invitation that the city's window carries out
};

// The window of a city, "GuildFightPanelRoom", has two parts that know the room service. They are templates of these names, whose
// components implement the interfaces. The window creates the first, which creates the second:

/// "GuildFightRoomView": the city's rooms.
class GuildFightRooms {
public:
    virtual ~GuildFightRooms() = default;
    virtual void SetData(Ptr<GuildFightMapCell_VO> city) = 0;
    /// Switches to another city while the window stays open.
    virtual void SwapData(Ptr<GuildFightMapCell_VO> city) = 0;
    virtual void jjoinRoom(const std::string& room) = 0;

    std::string autoJoinName; // a room that is joined as soon as the list is in its lobby
};

/// "GuildFightMatching": the team that gathers in a room.
class GuildFightTeam {
public:
    virtual ~GuildFightTeam() = default;
    virtual void exit() = 0;
};

// What those two contain:

/// A row of the list whose cells are "GuildFightRoomCellV2".
struct GuildFightRoomRow {
    Ptr<User_guild_fight_room> room;
    Ptr<GuildFightMapCell_VO> city;
    Ref<GuildFightRooms> view; // is asked to join
};

/// "GuildFightPlayerIcon": the place of one player in a team.
class GuildFightPlace {
public:
    virtual ~GuildFightPlace() = default;
    /// Head picture, level, hero id, user id, name, fight power, hero pid, grow, upgrade.
    virtual void setData(const std::vector<std::string>& player, bool isMaster) = 0;
    virtual void setNull() = 0;
};

/// "GuildFightCallFriend": the guilds of the city, and the members who can be called into the room.
class GuildFightCalls {
public:
    virtual ~GuildFightCalls() = default;
    /// `reply` is the answer to "GuildFight.readyFight".
    virtual void SetData(const json::object& reply, Ptr<Base_guild_fight> city) = 0;
};

/// The map of the war while it is open.
class GuildFightMap {
public:
    virtual ~GuildFightMap() = default;
    /// Null while it is closed.
    static Ref<GuildFightMap>& instance();

    virtual void SetTopRectShowHide(bool isShow) = 0;
    /// Hides the map behind a city's window. The time that is left still shows.
    virtual void SetContentShowHide(bool isShow) = 0;
    /// Carries out an order: leads an invited player to the city's window.
    virtual void JumpFunc(const Any& order) = 0;
    virtual const std::vector<Ptr<GuildFightMapCell_VO>>& ListGuildCity() const = 0;
};
