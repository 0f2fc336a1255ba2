#include "features/guild/screens/boss/guildenemyranking.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/guild/model/guildboss.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(GuildEnemyCell, ranking, guildcell, txt_name, txt_guild_name, txt_hurt, awards, txt_noawards)
DESCRIBE(GuildEnemyRanking, tabs, Content, MyGuildEnemyCell, OnClickSelectTab)

void GuildEnemyCell::UpdateUI()
{
    const User_guild_boss& row = *Data()->row;
    ranking->Show(row.rank);
    txt_name->text = Escaped(row.name);
    txt_hurt->text = std::to_string(row.count);
    txt_guild_name->text = Escaped(row.gname);
    txt_guild_name->Shown(!row.gname.empty());
    guildcell->Shown(Data()->type == GuildEnemyRank::OfGuilds);
    guildcell->setData(row.iconid, row.border, row.bg);
    const auto band = Rows<Base_prize_rank>().First(
        [&](const Base_prize_rank& each) { return each.s <= row.rank && each.e >= row.rank && each.type == Data()->type; });
    awards->Shown(bool(band));
    awards->setData(band ? band->award : "");
    txt_noawards->Shown(!band);
}

void GuildEnemyRanking::SetData() { tabs->OnSwitchTab(0); }

void GuildEnemyRanking::OnClickSelectTab(int32_t tab)
{
    Request("GuildBoss.GetRank", { { "type", tab } }).Send(*this, [tab](GuildEnemyRanking& panel, const json::object& reply) {
        if (panel.tabs->Chosen() != tab)
            return;
        panel.guildHurt = values::LongIn(reply, "guildHurt");
        panel.myRank = GuildBoss::PlaceIn(reply, tab == 0 ? "rank1" : "rank2");
        tab == 0 ? panel.MemberRank() : panel.GuildRank();
    });
}

/// Shows the ranking of the members, with the player's own place.
void GuildEnemyRanking::MemberRank()
{
    const auto own = New<User_guild_boss>();
    own->name = DataPort::user->data->name;
    own->rank = myRank;
    own->count = DataPort::guild->userGuildBoss ? DataPort::guild->userGuildBoss->count : 0;
    MyGuildEnemyCell->Data(New<GuildEnemyRank>(GuildEnemyRank { own, GuildEnemyRank::OfMembers }));
    Fill(GuildEnemyRank::OfMembers);
}

/// Shows the ranking of all guilds, with the place of the player's guild.
void GuildEnemyRanking::GuildRank()
{
    const auto own = New<User_guild_boss>();
    own->name = DataPort::user->data->name;
    own->rank = myRank;
    own->count = guildHurt;
    if (const auto& guild = DataPort::guild->userGuild) {
        own->gname = guild->name;
        own->iconid = guild->iconid;
        own->border = guild->border;
        own->bg = guild->bg;
    }
    MyGuildEnemyCell->Data(New<GuildEnemyRank>(GuildEnemyRank { own, GuildEnemyRank::OfGuilds }));
    Fill(GuildEnemyRank::OfGuilds);
}

/// Lists the rows that the server has sent for this ranking.
void GuildEnemyRanking::Fill(GuildEnemyRank::Kind type)
{
    MyGuildEnemyCell->Shown(true);
    std::vector<Ptr<GuildEnemyRank>> rows;
    for (const auto& row : DataPort::guild->GetUserGuildBossList()) {
        if (row->rank != 0) // 0 means that the row has no place yet
            rows.push_back(New<GuildEnemyRank>(GuildEnemyRank { row, type }));
    }
    Content->Rows(rows);
    Content->BeginAt(0);
}
