/*
 * Lists the friends and guild members whom the player can invite, and sends the invitations. The
 * server's reply becomes rows that share one boss, and each cell decides from its person and the
 * current room whether to offer the button. A watch on the room's members refreshes both lists, so
 * notes and buttons follow whoever joins or leaves. A press checks the conditions again before it
 * sends the request with the room's name.
 */
#include "features/team-boss/screens/teamboss/teambosscallfriend.h"

#include "core/globaldata.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/room/rooms.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/memberwatch.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(TeamBossFriendCell, player, btn, OnClickCall)
DESCRIBE(TeamBossCallFriend, tabCtrl, viewFriend, viewGuild, OnClickTab)

using M::Language;

// Each row keeps the boss, because OnClickCall needs its minimum level and its type.
TeamBossFriendCell_VO::TeamBossFriendCell_VO(const json::object& person, Ptr<Base_teamboss> boss)
    : bvo(std::move(boss))
{
    values::Read(person, "uid", uid);
    values::Read(person, "status", status);
    values::Read(person, "fight", fight);
    values::Read(person, "lv", lv);
    values::Read(person, "dressid", dressid);
    values::Read(person, "roleId", roleid);
    values::Read(person, "name", name);
}

void TeamBossFriendCell::UpdateUI()
{
    const TeamBossFriendCell_VO& person = *Data();
    const bool isOnline = person.status != 0;
    const Rooms& rooms = world.Get<Rooms>();
    const std::string user = std::to_string(person.uid);
    // Being in the room takes precedence over being offline, so a member who has gone offline
    // still gets the note for the room.
    player->Show({ .name = person.name,
        .lv = person.lv,
        .power = person.fight,
        .roleId = person.roleid,
        .dressId = person.dressid,
        .isOnline = isOnline,
        .note = rooms.Has(user) ? Language::DebugGet("rooms/inroom")
            : isOnline          ? ""
                                : Language::DebugGet(14040) }); // "Offline"
    constexpr size_t servers = 1; // one place is reserved for the battle server
    btn->Shown(isOnline && rooms.HasPlaceFor(user, servers));
}

void TeamBossFriendCell::OnClickCall()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    // The clock counts whole seconds: after a press at 100, another at 100 is ignored and one at
    // 101 counts. The time belongs to the cell, so pressing the button in another row isn't held
    // up.
    if (now <= time) // at most one press a second
        return;
    // Stored before the checks below, so a press that they turn down counts towards the limit too.
    time = now;
    const Rooms& rooms = world.Get<Rooms>();
    const TeamBossFriendCell_VO& person = *Data();
    // The first check that applies ends the press. All of them show a message except the last, for
    // a player who isn't in a room.
    if (person.status == 0)
        return TipPort::ViewSys(Language::DebugGet(18525)); // "This player can't be invited right now."
    if (rooms.IsOffline() || GlobalData::I()->netGameTeamBoss_OfflineMode)
        // "Your invitation has been sent.", though nobody else can join a room that exists only on this client
        return TipPort::ViewSys(Language::DebugGet(18526));
    // The minimum itself is enough: with `openlv` 20, level 20 passes and level 19 is refused.
    if (person.lv < person.bvo->openlv)
        return TipPort::ViewSys(Language::DebugGet(14510)); // "Their level is too low for this boss."
    if (!rooms.IsInRoom())
        return;
    Request("TeamBoss.inviteFight", { { "invite_uid", person.uid }, { "room_id", rooms.Current()->name }, { "type", person.bvo->type } })
        .Send(*this, [](TeamBossFriendCell&) { TipPort::ViewSys(Language::DebugGet(18526)); }); // "Your invitation has been sent."
}

void TeamBossCallFriend::OnCreate() { object->Add<MemberWatch>()->changed.Add(*this, &TeamBossCallFriend::Refresh); }

void TeamBossCallFriend::OnEnable()
{
    // Chosen can be negative, and then the friends' page opens. The page is applied again whenever
    // the panel is enabled.
    OnClickTab(std::max(0, tabCtrl->Chosen()));
    Refresh();
}

void TeamBossCallFriend::Refresh()
{
    // The hidden list is refreshed as well, because OnClickTab only switches which one is visible.
    viewFriend->Refresh();
    viewGuild->Refresh();
}

void TeamBossCallFriend::OnClickTab(int32_t tab)
{
    viewFriend->Shown(tab == 0);
    viewGuild->Shown(tab != 0);
}

void TeamBossCallFriend::SetData(const Ptr<Base_teamboss>& boss, const json::object& reply)
{
    const auto fill = [&](const Ref<List>& list, std::string_view key) {
        const json::value* people = reply.if_contains(key);
        if (!people)
            return;
        std::vector<Ptr<TeamBossFriendCell_VO>> rows;
        // A value that isn't an array counts as an empty list and clears the rows, unlike a
        // missing key, which leaves them alone.
        for (const json::value& person : people->is_array() ? people->get_array() : json::array())
            rows.push_back(New<TeamBossFriendCell_VO>(person.as_object(), boss));
        list->Rows(rows);
    };
    // A `gid` of 0 means no guild. The guild's list is then left as it is, whatever the reply
    // contains.
    if (DataPort::user->data->gid != 0)
        fill(viewGuild, "user_guild_teamBoss_friends_list");
    else
        spdlog::debug("没有加入公会"); // "not in a guild"
    fill(viewFriend, "user_teamBoss_friends_list");
}
