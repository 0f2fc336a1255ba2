#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Guild_IconCell;
class RankMark;
struct Base_guild_fight_award;
struct User_guild_fight_ranking;

/// A place of the war, with what it earns and the guild that has it.
struct GuildFightRankAward_VO {
    GuildFightRankAward_VO(int32_t rank, Ptr<User_guild_fight_ranking> userRank, Ptr<Base_guild_fight_award> baseAward);
    /// Reads the emblem of the guild from its row.
    void setJsonIcon(const json::object& row);

    int32_t rank;
    Ptr<Base_guild_fight_award> baseAward;
    Ptr<User_guild_fight_ranking> userRank;
    int32_t iconID = 0, iconBorder = 0, iconBG = 0;
};

class GuildFightRankAwardCell : public UIDataController<GuildFightRankAward_VO> {
public:
    /// The own guild's row. Null for a guild without a place.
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

/// The ranking of the guild war, and what each place earns.
class GuildFightRank : public UIViewController<> {
private:
    void OnCreate() override;
    void updateUI(const json::object& reply);

    Ref<List> tbView;
    Ref<GuildFightRankAwardCell> cellMy;
};
