#pragma once

#include "features/guild/model/guildwar.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class Guild_IconCell;
class PlayerRow;
class RankMark;
class TabController;
struct User_guild_fight_city;

/// A guild's place in a city.
struct GuildFightRankCell_VO {
    Ptr<User_guild_fight_city> guildCityRank;
    int32_t rank = 0;
};

class GuildFightRankCell : public UIDataController<GuildFightRankCell_VO> {
public:
    /// The own guild's row, which shows even without a place.
    void ShowOwn(const Ptr<GuildFightRankCell_VO>& own);

private:
    void UpdateUI() override;

    Ref<RankMark> imgRank;
    Ref<Guild_IconCell> guildIcon;
    Ref<Label> txtName, txtPoint;
};

/// A member of the guild who may be called into the room.
struct GuildFightFriendCell_VO {
    explicit GuildFightFriendCell_VO(const json::object& member);

    int32_t uid = 0, status = 0; // status 0: can't be called now
    int32_t lv = 1;
    std::string name;
    int32_t dressid = 0, roleid = 0, fight = 0;
    int32_t city = 0; // of the room
};

class GuildFightFriendCell : public UIDataController<GuildFightFriendCell_VO> {
private:
    void UpdateUI() override;
    void OnClickCall();

    Ref<PlayerRow> player;
    Ref<Button> btn;
};

/// Beside a team that gathers: who holds the city, and whom to call.
class GuildFightCallFriend : public Column, public GuildFightCalls {
public:
    void SetData(const json::object& reply, Ptr<Base_guild_fight> city) override;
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
    int64_t points_ = 0; // that the ranking shows, of all guilds
};
