#include "features/guild/screens/war/guildfightcalls.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/room/rooms.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/common/widgets/memberwatch.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

#include <spdlog/spdlog.h>

DESCRIBE(GuildFightRankCell, imgRank, guildIcon, txtName, txtPoint)
DESCRIBE(GuildFightFriendCell, player, btn, OnClickCall)
DESCRIBE(GuildFightCallFriend, tabCtrl, viewRankObj, viewRank, viewFriend, rankMyCell, OnClickTab, FollowPoints)

using M::Language;

namespace {

std::string Points(int32_t points) { return Language::DebugGet(18416, { " " + std::to_string(points) }); } // "Points:{0}"

}

// ---- The ranking of the guilds ----

void GuildFightRankCell::UpdateUI()
{
    const auto& guild = Data()->guildCityRank;
    imgRank->Show(Data()->rank);
    if (!guild)
        return;
    guildIcon->setData(guild->iconID, guild->iconBorder, guild->iconBG);
    txtName->text = Escaped(guild->name);
    txtPoint->text = Points(guild->point);
}

void GuildFightRankCell::ShowOwn(const Ptr<GuildFightRankCell_VO>& own)
{
    const auto& guild = DataPort::guild->userGuild;
    const int32_t points = own && own->guildCityRank ? own->guildCityRank->point : 0, rank = own ? own->rank : 0;
    imgRank->Show(points > 0 || (rank >= 1 && rank <= 3) ? rank : 0);
    if (guild) {
        guildIcon->setData(guild->iconid, guild->border, guild->bg);
        txtName->text = Escaped(guild->name);
    }
    txtPoint->text = Points(points);
}

// ---- The members who can be invited ----

GuildFightFriendCell_VO::GuildFightFriendCell_VO(const json::object& member)
    : uid(values::IntIn(member, "uid"))
    , status(values::IntIn(member, "status"))
    , lv(values::IntIn(member, "lv", 1))
    , name(values::TextIn(member, "name"))
    , dressid(values::IntIn(member, "dressid"))
    , roleid(values::IntIn(member, "roleId"))
    , fight(values::IntIn(member, "fight"))
{
}

void GuildFightFriendCell::UpdateUI()
{
    const GuildFightFriendCell_VO& member = *Data();
    const bool canBeCalled = member.status != 0;
    const Rooms& rooms = world.Get<Rooms>();
    const std::string user = std::to_string(member.uid);
    player->Show({ .name = member.name,
        .lv = member.lv,
        .power = member.fight,
        .roleId = member.roleid,
        .dressId = member.dressid,
        .note = rooms.Has(user) ? Language::DebugGet("rooms/inroom")
            : canBeCalled       ? Language::DebugGet(101) + std::to_string(member.fight) // "Power "
                                : Language::DebugGet(18547) }); // "Unavailable"
    btn->Shown(canBeCalled && rooms.HasPlaceFor(user));
}

/// Invites the member into the player's room.
void GuildFightFriendCell::OnClickCall()
{
    const room::Room* room = world.Get<Rooms>().Current();
    if (!Data() || Data()->status == 0 || !room)
        return TipPort::ViewSys(Language::DebugGet(18525)); // "This player can't be invited right now."
    spdlog::debug("{}", room->name);
    Request("GuildFight.inviteFight", { { "invite_uid", Data()->uid }, { "city", Data()->city }, { "room_id", room->name } })
        .Send(*this, [](GuildFightFriendCell&) { TipPort::ViewSys(Language::DebugGet(18526)); }); // "Your invitation has been sent."
}

// ---- The panel with both ----

void GuildFightCallFriend::OnCreate()
{
    Column::OnCreate();
    object->Add<MemberWatch>()->changed.Add(*this, &GuildFightCallFriend::ShowMembers);
    Repeat(1, 1, "FollowPoints");
}

/// Shows the guilds in a city, and the members who can be invited to it.
void GuildFightCallFriend::SetData(const json::object& reply, Ptr<Base_guild_fight> city)
{
    idict = reply;
    baseCity = std::move(city);
    tabCtrl->Shown(baseCity->type > 1); // in cities where each player fights alone, there is nobody to invite
    if (baseCity->type == 1)
        tabCtrl->OnSwitchTab(0);
    std::vector<Ptr<User_guild_fight_city>> guilds;
    if (const json::array* rows = values::ListIn(idict, "user_guild_fight_city_list"))
        for (const json::value& each : *rows)
            guilds.push_back(NewRecord<User_guild_fight_city>(each));
    AddRankList(guilds);
    viewRank->BeginAt(0);
    AddFriendList();
}

/// Shows the ranking of the guilds in this city, and the place of the player's guild.
void GuildFightCallFriend::AddRankList(const std::vector<Ptr<User_guild_fight_city>>& guilds)
{
    std::vector<Ptr<GuildFightRankCell_VO>> listRank;
    myRankVO = nullptr;
    points_ = 0;
    for (const auto& guild : guilds) {
        listRank.push_back(New<GuildFightRankCell_VO>(GuildFightRankCell_VO { guild, int32_t(listRank.size()) + 1 }));
        points_ += guild->point;
        if (guild->gid == DataPort::user->data->gid)
            myRankVO = listRank.back();
    }
    viewRank->Rows(listRank);
    rankMyCell->ShowOwn(myRankVO);
}

/// Updates the ranking if the guilds have won points since it was shown.
void GuildFightCallFriend::FollowPoints()
{
    auto guilds = baseCity ? DataPort::guildFight->getUserCity(baseCity->id) : std::vector<Ptr<User_guild_fight_city>>();
    int64_t points = 0;
    for (const auto& guild : guilds)
        points += guild->point;
    if (points <= points_)
        return;
    std::ranges::stable_sort(guilds, std::greater(), [](const auto& guild) { return guild->point; });
    AddRankList(guilds);
}

/// Lists the members who can be invited, from the reply to "GuildFight.readyFight".
void GuildFightCallFriend::AddFriendList()
{
    const json::array* members = values::ListIn(idict, "user_guild_fight_guild_list");
    if (!members)
        return;
    std::vector<Ptr<GuildFightFriendCell_VO>> listFriend;
    for (const json::value& each : *members) {
        listFriend.push_back(New<GuildFightFriendCell_VO>(each.as_object()));
        listFriend.back()->city = baseCity->id;
    }
    viewFriend->Rows(listFriend);
    viewFriend->BeginAt(0);
}

void GuildFightCallFriend::OnClickTab(int32_t tab)
{
    viewRankObj->Shown(tab == 0);
    viewFriend->Shown(tab == 1);
}
