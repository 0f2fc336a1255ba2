#pragma once

#include "platform/room/rooms.h"

struct Base_guild_fight;

/// One search of a guild's team for another guild's: who takes part, which rooms come into question, and who has let the team down.
///
/// The team's owner looks for a room in which another guild waits, or opens one; the others follow the owner. Such a room has these keys:
/// "C0" and "C1" are the user ids of both teams' owners (0 until the second team comes), "C2" the city, "C3" the guild of the first team.
class GuildFightSearch {
public:
    struct Team {
        std::vector<std::string> users; // of all who search together
        int32_t owner = 0;
        bool isOwn = false; // this player is the owner
    };
    GuildFightSearch(Ptr<Base_guild_fight> city, int32_t guild, room::Lobby lobby, Team team);

    const Team& Who() const { return team_; }
    bool IsAlone() const { return team_.users.size() < 2; }
    bool IsOfTeam(const room::Player& player) const;
    /// Returns whether another one of the team is in the room.
    bool HasCompany(const Rooms& rooms) const;
    /// Returns whether the whole team is in the room.
    bool IsTogether(const Rooms& rooms) const;
    /// Returns whether the whole team is in the room, and another guild's, apart from those who have let the team down. Somebody else who
    /// slips in must not begin the battle before the opponents are complete.
    bool IsComplete(const Rooms& rooms) const;
    /// Returns whether this is a false room: anybody may open one under the name of the team's owner, who isn't here then.
    bool IsMisled(const Rooms& rooms) const;

    room::Wanted Wanted() const;
    /// A room of one's own, in which places are kept for the team and the battle server.
    room::Plan NewRoom() const;
    /// Seconds until the next try, after one in vain. The owner tries once more only, as two who begin at the same moment would each wait
    /// in a room of their own; then this returns nothing.
    std::optional<double> NextTry(World& world);

    /// Returns whether a player has come so often without fighting that others should get the place. That holds for some minutes, also in
    /// later searches: a cheat would end each of them.
    static bool HasLetDown(const room::Player& player);
    static void LetDown(const room::Player& player, bool byServer);
    /// Returns whether so many have done that lately that somebody may have accounts enough to end each search.
    static bool IsLetDownByMany();
    /// Returns whether others have only kept the place, or gone as the battle began, so often that called residents get it.
    bool WantsResidents() const { return idlers.size() > 1 || IsLetDownByMany(); }
    /// Seconds for which players of another guild may wait for the rest of their team.
    double Patience() const { return idlers.empty() ? 20 : 8; }
    /// Such a player has waited long enough, or has gone. The next ones have time of their own.
    void EndIdling(const room::Player& player)
    {
        idleFor = 0;
        idlers.insert(player.user);
    }
    static constexpr int32_t ForResidents = -1; // in the room's key that else names the other team

    int32_t waited = 0; // seconds for a battle server
    double idleFor = 0; // seconds for which players of another guild have waited for the rest of their team
    std::set<std::string> idlers; // users who have kept the place for nothing
    bool isCalledOff = false; // the player wants to stop; the others hear it as soon as they are in the room

private:
    Ptr<Base_guild_fight> city_;
    int32_t guild_;
    room::Lobby lobby_;
    Team team_;
    double pause_ = 1;
    bool hasLookedAgain_ = false;
};
