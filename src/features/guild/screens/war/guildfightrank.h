#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Guild_IconCell;
class RankMark;
struct Base_guild_fight_award;
struct User_guild_fight_ranking;

/// A place in the guild war, with its award and the guild that has reached it.
struct GuildFightRankAward_VO {
    GuildFightRankAward_VO(int32_t rank, Ptr<User_guild_fight_ranking> userRank, Ptr<Base_guild_fight_award> baseAward);
    /// Reads the guild's emblem from its row in the reply.
    void setJsonIcon(const json::object& row);

    int32_t rank;
    Ptr<Base_guild_fight_award> baseAward;
    Ptr<User_guild_fight_ranking> userRank;
    int32_t iconID = 0, iconBorder = 0, iconBG = 0;
};

class GuildFightRankAwardCell : public UIDataController<GuildFightRankAward_VO> {
public:
    /// Shows the player's guild, or that it has no place if `own` is null.
    void ShowOwn(const Ptr<GuildFightRankAward_VO>& own);

private:
    void UpdateUI() override;
    void ShowPlace(const GuildFightRankAward_VO* place);
    void ShowGuild(const std::string& name, int32_t point, bool hasPoints);

    Ref<RankMark> imgRank;
    Ref<Guild_IconCell> icon;
    Ref<Label> txtName, txtPoint;
    Ref<CellItemList> itemlist;
    Ref<Widget> noAwardTip;
};

/// The ranking of the guild war, with the award for each place.
class GuildFightRank : public UIViewController<> {
private:
    void OnCreate() override;
    void updateUI(const json::object& reply);

    Ref<List> tbView;
    Ref<GuildFightRankAwardCell> cellMy;
};
