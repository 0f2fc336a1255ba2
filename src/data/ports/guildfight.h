#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

#include <optional>

struct GuildFightInvite_VO;
struct User_guild_fight_city;
struct User_guild_fight_period;
struct User_guild_fight_ranking;

/// The war of the guilds over cities, and invitations to its rooms.
class Port_GuildFight : public Port {
public:
    Port_GuildFight();

    void LoadGuildPeriod(const json::value& value);
    void LoadGuildRankList(const json::value& value);
    void LoadGuildCityList(const json::value& value);
    void LoadRadioData(const json::object& push);
    void InviteGuildFight(const json::object& push);

    const Ptr<User_guild_fight_period>& Period() const { return guildPeriod; }
    Ptr<User_guild_fight_ranking> getMyGuildRank() const;
    std::vector<Ptr<User_guild_fight_city>> getUserCity(int32_t city) const;

    /// Asks the player about an invitation that waits. `declined` also comes when there is no place to ask.
    void tipGuildFight(std::function<void()> declined = {});
    /// Called once a second in town: asks about an invitation that came during a battle or on the page of the team boss.
    void AskPending();
    bool IsCandToGuildFight(bool isTip) const;
    /// Leads to the room of an invitation: through the map of the war, if that is open, or by opening it.
    static void OpenInvitation(Ptr<GuildFightInvite_VO> invitation);

    Signal<> onValueChangedRadio, onValueChangedPeriod;
    Ptr<User_guild_fight_period> guildPeriod;
    std::optional<json::object> dictGuildFight; // the invitation that waits
    RecordList<User_guild_fight_ranking> listRankCurrs; // by guild
    std::vector<Ptr<User_guild_fight_city>> listCity;
    /// The name of the room in which the player's team gathers. Its opponents don't hear it: somebody could open a room under that name
    /// while the team is away.
    std::string teamRoom;

private:
    void Accept(const json::object& invitation);

    double invitedAt_ = 0;
};
