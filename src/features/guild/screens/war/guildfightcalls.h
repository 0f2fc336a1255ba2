#pragma once

#include "features/guild/model/war.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class Guild_IconCell;
class PlayerRow;
class RankMark;
class TabController;
struct User_guild_fight_city;

/// A guild's place in the ranking of a city.
struct GuildFightRankCell_VO {
    Ptr<User_guild_fight_city> guildCityRank;
    int32_t rank = 0;
};

class GuildFightRankCell : public UIDataController<GuildFightRankCell_VO> {
public:
    /// Shows the player's guild, even if it has no place.
    void ShowOwn(const Ptr<GuildFightRankCell_VO>& own);

private:
    void UpdateUI() override;

    Ref<RankMark> imgRank;
    Ref<Guild_IconCell> guildIcon;
    Ref<Label> txtName, txtPoint;
};

/// A member of the guild whom the player may invite into the room.
struct GuildFightFriendCell_VO {
    explicit GuildFightFriendCell_VO(const json::object& member);

    int32_t uid = 0, status = 0; // status 0: the member can't be invited now
    int32_t lv = 1;
    std::string name;
    int32_t dressid = 0, roleid = 0, fight = 0;
    int32_t city = 0; // the city of the room
};

class GuildFightFriendCell : public UIDataController<GuildFightFriendCell_VO> {
private:
    void UpdateUI() override;
    void OnClickCall();

    Ref<PlayerRow> player;
    Ref<Button> btn;
};

/// A panel beside a waiting team. Its tabs show the ranking of the guilds in this city, and the members whom the player can invite.
class GuildFightCallFriend : public Column {
public:
    /// `reply` is the answer to "GuildFight.readyFight".
    void SetData(const json::object& reply, Ptr<Base_guild_fight> city);
    void OnClickTab(int32_t tab);

private:
    void OnCreate() override;
    void ShowMembers() { viewFriend->Refresh(); }
    void AddRankList(const std::vector<Ptr<User_guild_fight_city>>& guilds);
    void FollowPoints();
    void AddFriendList();

    json::object idict;
    Ptr<Base_guild_fight> baseCity;
    Ptr<GuildFightRankCell_VO> myRankVO;
    Ref<TabController> tabCtrl;
    Ref<Widget> viewRankObj;
    Ref<List> viewRank, viewFriend;
    Ref<GuildFightRankCell> rankMyCell;
    int64_t points_ = 0; // the sum of all guilds' points in the ranking that is shown
};
