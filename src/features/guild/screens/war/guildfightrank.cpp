#include "features/guild/screens/war/guildfightrank.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/common/widgets/playerrow.h"

DESCRIBE(GuildFightRankAwardCell, imgRank, icon, txtName, txtPoint, itemlist, noAwardTip)
DESCRIBE(GuildFightRank, tbView, cellMy)

using M::Language;

namespace {

/// Returns the award for a place in the guild war, or null if there is none.
Ptr<Base_guild_fight_award> getBaseBuyRank(int32_t rank)
{
    return Rows<Base_guild_fight_award>().First([rank](const auto& band) { return band.minlv <= rank && rank <= band.maxlv; });
}

}

GuildFightRankAward_VO::GuildFightRankAward_VO(int32_t rank, Ptr<User_guild_fight_ranking> userRank, Ptr<Base_guild_fight_award> baseAward)
    : rank(rank)
    , baseAward(std::move(baseAward))
    , userRank(std::move(userRank))
{
}

void GuildFightRankAward_VO::setJsonIcon(const json::object& row)
{
    iconID = values::IntIn(row, "iconid");
    iconBorder = values::IntIn(row, "border");
    iconBG = values::IntIn(row, "bg");
}

// ---- A place ----

/// Shows a place with its award. If `place` is null, there is none.
void GuildFightRankAwardCell::ShowPlace(const GuildFightRankAward_VO* place)
{
    imgRank->Show(place ? place->rank : 0);
    const auto band = place ? place->baseAward : nullptr;
    itemlist->Shown(bool(band));
    itemlist->setData(band ? band->award : "");
    noAwardTip->Shown(!band);
}

void GuildFightRankAwardCell::ShowGuild(const std::string& name, int32_t point, bool hasPoints)
{
    txtName->text = Escaped(name);
    txtPoint->Shown(hasPoints);
    txtPoint->text = Language::DebugGet(13533, { point }); // "Points: {0}"
}

void GuildFightRankAwardCell::UpdateUI()
{
    const GuildFightRankAward_VO& place = *Data();
    ShowPlace(&place);
    icon->Shown(bool(place.userRank));
    icon->setData(place.iconID, place.iconBorder, place.iconBG);
    if (place.userRank)
        ShowGuild(place.userRank->name, place.userRank->point, /*hasPoints=*/true);
    else
        ShowGuild(Language::DebugGet(16032), 0, /*hasPoints=*/false); // "Nobody yet"
}

void GuildFightRankAwardCell::ShowOwn(const Ptr<GuildFightRankAward_VO>& own)
{
    ShowPlace(own.get());
    if (const auto& guild = DataPort::guild->userGuild) {
        icon->setData(guild->iconid, guild->border, guild->bg);
        ShowGuild(guild->name, own && own->userRank ? own->userRank->point : 0, own && own->userRank);
    }
}

// ---- The ranking ----

void GuildFightRank::OnCreate()
{
    UIViewController::OnCreate();
    cellMy->ShowOwn(nullptr);
    cellMy->alpha = 0; // until the reply comes, as the guild may have a place; it keeps its room below the list
    Request("GuildFight.rank").Send(*this, &GuildFightRank::updateUI);
}

/// Lists all places that have a prize, also those that no guild has reached.
void GuildFightRank::updateUI(const json::object& reply)
{
    int32_t last = 0;
    for (const auto& band : Rows<Base_guild_fight_award>().All())
        last = std::max(last, band->maxlv);
    std::vector<Ptr<GuildFightRankAward_VO>> places;
    for (int32_t rank = 1; rank <= last; ++rank)
        places.push_back(New<GuildFightRankAward_VO>(rank, nullptr, getBaseBuyRank(rank)));
    const auto fill = [](GuildFightRankAward_VO& place, const json::value& row) {
        place.userRank = NewRecord<User_guild_fight_ranking>(row);
        place.setJsonIcon(row.as_object());
    };
    // The reply contains the guilds in the order of their places, so their "rank" isn't read.
    if (const json::array* guilds = values::ListIn(reply, "user_guild_fight_ranking_list"))
        for (size_t i = 0; i < std::min(places.size(), guilds->size()); ++i)
            fill(*places[i], (*guilds)[i]);
    if (const json::array* own = values::ListIn(reply, "user_guild_fight_ranking"); own && !own->empty()) {
        const int32_t rank = NewRecord<User_guild_fight_ranking>(own->front())->rank;
        const auto place = New<GuildFightRankAward_VO>(rank, nullptr, getBaseBuyRank(rank));
        fill(*place, own->front());
        cellMy->ShowOwn(place);
    }
    cellMy->alpha = 1;
    tbView->Rows(places);
}
