#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

#include <optional>

struct GuildFightInvite_VO;
struct User_guild_fight_city;
struct User_guild_fight_period;
struct User_guild_fight_ranking;

/// The war of the guilds over cities, and invitations to its team rooms.
class Port_GuildFight : public Port {
public:
    Port_GuildFight();

    void LoadGuildPeriod(const json::value& value);
    void LoadGuildRankList(const json::value& value);
    /// Loads the results of the cities. An array replaces all of them; a single object is added, or replaces its older version.
    void LoadGuildCityList(const json::value& value);
    /// Tells the open screens that something has happened in the war.
    void LoadRadioData(const json::object& push);
    /// Called when a member invites the player to a team. Stores the invitation, and asks the player if possible. Ignores it while the
    /// page of a city is open, or if a stranger's invitation would replace a friend's.
    void InviteGuildFight(const json::object& push);

    const Ptr<User_guild_fight_period>& Period() const { return guildPeriod; }
    /// Returns the rank of the player's guild in the present war, or null.
    Ptr<User_guild_fight_ranking> getMyGuildRank() const;
    /// Returns the guilds that fight for a city in the present round, with their points.
    std::vector<Ptr<User_guild_fight_city>> getUserCity(int32_t city) const;

    /// Asks the player whether to accept the waiting invitation. `declined` is also called if there is no main screen, or if the player is
    /// in no guild. It isn't called if the invitation has to wait.
    void tipGuildFight(std::function<void()> declined = {});
    /// Called once a second in the town. Shows an invitation that arrived during a battle or while the page of the team boss was open,
    /// unless it has expired.
    void AskPending();
    /// Returns whether the player belongs to a guild. If not, `isTip` shows a notice.
    bool IsCandToGuildFight(bool isTip) const;
    /// Opens the room of an invitation, on the map of the war if that is open, or else by opening the map first.
    static void OpenInvitation(Ptr<GuildFightInvite_VO> invitation);

    Signal<> onValueChangedRadio, onValueChangedPeriod;
    Signal<Any> onInvitationAccepted; // sent to the map of the war, which opens the city of this GuildFightInvite_VO
    Ptr<User_guild_fight_period> guildPeriod;
    std::optional<json::object> dictGuildFight; // the invitation that the player hasn't seen yet
    RecordList<User_guild_fight_ranking> listRankCurrs; // the key is the guild's id
    std::vector<Ptr<User_guild_fight_city>> listCity;
    /// The name of the room in which the player's team gathers. It is kept secret from opponents: one of them could open a room with that
    /// name while the team is fighting.
    std::string teamRoom;

private:
    void Accept(const json::object& invitation);

    double invitedAt_ = 0; // when the waiting invitation came
};
