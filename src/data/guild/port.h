#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/guild/rows.h"

class GuildBossPrizeData;
struct GuildBossRanks;
struct User_guild;
struct User_guild_apply;
struct User_guild_boss;
struct User_guild_log;
struct User_guild_member;

/// The player's guild with its members, and records of other guilds.
class Port_Guild : public Port {
public:
    template <class T> using List = std::vector<Ptr<T>>;

    Port_Guild();

    /// Loads the player's guild. An empty object means that the player is in none.
    void LoadUserGuild(const json::value& value);
    void LoadUserMember(const json::value& value);
    void LoadGuildList(const json::value& value);
    void LoadUserApply(const json::value& value);
    void LoadUserGuildLog(const json::value& value);
    void LoadUserGuildBoss(const json::value& value);
    void LoadUserGuildBossList(const json::value& value);
    void LoadGuildBossPrize(const json::value& config);

    Ptr<User_guild_member> GetMyMember() const;
    /// Returns the members of the player's guild. As long as the player's own record is missing, returns all members of any guild.
    List<User_guild_member> GetDataAllUserMember() const;
    const List<User_guild_boss>& GetUserGuildBossList() const { return userGuildBossList; }
    const List<User_guild_log>& GetUserGuildLog() const { return UserGuildLog; }
    /// Returns the player's application to a guild, or null.
    Ptr<User_guild_apply> GetMyApplyBuyGID(int32_t gid) const;
    Ptr<User_guild_apply> GetApplyBuyGIDAndUID(int32_t gid, int32_t uid) const;

    /// Returns the pictures for one part of the emblem: the picture, the border or the field.
    List<Base_guildIcon> GetBaseGuildIcon(int32_t type);
    Ptr<Base_guild_active> GetActiveByType(std::string_view type);
    void changeIcon(int32_t icon) { onChangedIcon(icon); }

    void DeleteMyApply() { UserApply.Clear(); }
    /// Removes the records of all members except the player's own.
    void DeleteMenberOther();
    /// Removes the guild's data after the player has left it.
    void DeleteGuild();
    /// Called when the player was expelled: removes the guild's data and tells the player.
    void LoadOutGuild();
    /// Closes the screens of the guild, and others that may show something of it, such as the chat and the shop.
    void CloseGuildPanel();

    /// Returns 0 if the player is in a guild, 1 if in none, 2 after leaving one less than a day ago, and 3 if guilds aren't unlocked yet.
    int32_t IsOutGuild() const;
    /// Returns whether the guild has enough sign-ins for a box that the player hasn't opened yet.
    bool IsCanGetGuildSignBox();
    /// Returns whether the player has signed in at the guild today.
    bool IsChectSignComplete() const;
    /// Whether somebody has applied to join the guild.
    void SetHaveMemberApply(bool have) { isHaveApply = have; }
    bool IsGuildHaveMemberApply() const { return isHaveApply; }
    /// Whether the leader or an elder has reminded the player of the guild's boss, and the player hasn't fought it today.
    bool IsRemindedOfBoss() const;
    static float GetInSpireAddd() { return 0.1f; }

    /// Whether the player has sent a request to leave the guild.
    bool isLeaving = false;
    /// The tab with which the screen of the members opens if the caller names none: 1 members, 2 activities, any other number information.
    int32_t GuildMemberType = 0;

    Signal<int32_t> onChangedIcon;
    Signal<> onValueChangedMember, onChangedUserGuild;

    RecordList<User_guild_member> UserMember; // the key is the player's uid
    List<User_guild_log> UserGuildLog;
    RecordList<User_guild_apply> UserApply; // the player's own applications; the key is the guild's id
    Ptr<User_guild> userGuild;
    Ptr<User_guild_boss> userGuildBoss;
    Ptr<GuildBossPrizeData> guildBossPrizeData;
    Ptr<GuildBossRanks> rankData; // never null
    List<User_guild_boss> userGuildBossList;
    RecordList<User_guild> userGuildList;

    CachedTable<Base_guild_active> listActive { "base_guild_active" };
    CachedTable<Base_guildIcon> BaseGuildIconArray { "base_guild_icon" };

private:
    CachedTable<Base_guild_sign> signs_ { "base_guild_sign" };
    bool isHaveApply = false;
};
