#pragma once

#include "platform/room/rooms.h"

struct Base_guild_fight;

/// One search of a guild's team for another guild's team: who takes part, which rooms are suitable, and which players have left before a
/// battle.
///
/// The team's owner looks for a room in which another guild waits, or opens one; the others follow the owner. Such a room has these keys:
/// "C0" and "C1" are the user ids of both teams' owners (0 until the second team comes), "C2" the city, "C3" the guild of the first team.
class GuildFightSearch {
public:
    struct Team {
        std::vector<std::string> users; // user ids of all who search together
        int32_t owner = 0;
        bool isOwn = false; // whether this client's player is the owner
    };
    GuildFightSearch(Ptr<Base_guild_fight> city, int32_t guild, room::Lobby lobby, Team team);

    const Team& Who() const { return team_; }
    bool IsAlone() const { return team_.users.size() < 2; }
    bool IsOfTeam(const room::Player& player) const;
    /// Returns whether another member of the team is in the room.
    bool HasCompany(const Rooms& rooms) const;
    /// Returns whether the whole team, or enough of it for a battle, is in the room.
    bool IsTogether(const Rooms& rooms) const;
    /// Returns whether this team and one of another guild are complete in the room. Players who have often left before a battle don't
    /// count, nor does a stranger of a third team, so the battle can't begin too early.
    bool IsComplete(const Rooms& rooms) const;
    /// Returns whether the room only pretends to be the team's: anybody may create a room with the owner's id, but then the owner isn't in
    /// it.
    bool IsMisled(const Rooms& rooms) const;

    room::Wanted Wanted() const;
    /// Returns the options and keys for a new room, which reserves places for the team and the battle server.
    room::Plan NewRoom() const;
    /// Returns the seconds to wait after no room was found. The owner tries once more after a random delay, since two owners who begin at
    /// the same moment would otherwise each open a room and wait in it. After the second try, returns nothing: the owner should open a
    /// room.
    std::optional<double> NextTry(World& world);

    /// Returns whether the player has left before a battle so often that the place should go to others. This holds for some minutes, also
    /// for later searches, as a cheat could otherwise end each of them.
    static bool HasLetDown(const room::Player& player);
    /// Notes that the player left, or was removed, before a battle. If the battle server did that, HasLetDown() is true at once, or else
    /// only after several times.
    static void LetDown(const room::Player& player, bool byServer);
    /// Returns whether so many players have left before a battle lately that they may all be accounts of one cheat.
    static bool IsLetDownByMany();
    /// Returns whether the search should continue with residents as opponents, because other players have often blocked the place or left
    /// before the battle.
    bool WantsResidents() const { return idlers.size() > 1 || IsLetDownByMany(); }
    /// Returns how many seconds players of another guild may wait for the rest of their team.
    double Patience() const { return idlers.empty() ? 20 : 8; }
    /// Notes that a player of another guild blocked the place without a complete team. The next ones get the full time again.
    void EndIdling(const room::Player& player)
    {
        idleFor = 0;
        idlers.insert(player.user);
    }
    static constexpr int32_t ForResidents = -1; // value of the room's key C1 that reserves the place of the other team for residents

    int32_t waited = 0; // seconds that both teams have waited for a battle server
    double idleFor = 0; // seconds that players of another guild have waited for the rest of their team
    std::set<std::string> idlers; // users who have blocked the place of the other team
    bool isCalledOff = false; // the player has cancelled the search; teammates are notified as soon as they are in the room

private:
    Ptr<Base_guild_fight> city_;
    int32_t guild_;
    room::Lobby lobby_;
    Team team_;
    double pause_ = 1;
    bool hasLookedAgain_ = false;
};
