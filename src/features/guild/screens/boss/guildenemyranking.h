#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Guild_IconCell;
class RankMark;
class TabController;
struct User_guild_boss;

/// A row in one of the two rankings of damage.
struct GuildEnemyRank {
    enum Kind : int32_t { OfGuilds = 1, OfMembers = 2 }; // the values of "type" in base_prize_rank

    Ptr<User_guild_boss> row;
    Kind type = OfMembers;
};

/// A place in a ranking with its name, the damage, and the prizes.
class GuildEnemyCell : public UIDataController<GuildEnemyRank> {
private:
    void UpdateUI() override;

    Ref<RankMark> ranking;
    Ref<Guild_IconCell> guildcell;
    Ref<Label> txt_name, txt_guild_name, txt_hurt;
    Ref<CellItemList> awards;
    Ref<Widget> txt_noawards;
};

/// Two rankings of damage to the guild bosses: the members of the player's guild, and all guilds.
class GuildEnemyRanking : public Column {
public:
    void SetData();
    /// Requests the ranking of the members (tab 0) or of all guilds (tab 1).
    void OnClickSelectTab(int32_t tab);

private:
    void MemberRank();
    void GuildRank();
    void Fill(GuildEnemyRank::Kind type);

    Ref<TabController> tabs;
    Ref<List> Content;
    Ref<GuildEnemyCell> MyGuildEnemyCell;
    int32_t myRank = 0;
    int64_t guildHurt = 0;
};
