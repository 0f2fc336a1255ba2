#include "features/guild/screens/war/guildfightroom.h"

#include "data/base/dataport.h"
#include "data/guild/guildjump.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/guild/screens/war/guildfightmatching.h"
#include "features/guild/screens/war/guildfightroomview.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/formation.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/playericons.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

#include <spdlog/spdlog.h>

DESCRIBE(GuildFightRoomCellV2, _PleyerIconCell, txtNum, txtNames, JoinBtn, Join)
DESCRIBE(GuildFightPlayerIcon, card, btncClick, OnClickPlayer)
DESCRIBE(GuildFightPanelRoom, imgCity, txtName, txtInfo1, txtInfo2, txtPVP, txtPoint, rooms, arrows, onClickLeft, onClickRight,
    onClickBackRoom, ShowPoints)

using M::Language;

// ---- A room in the list ----

/// Shows a room with its players, and whether others can join it.
void GuildFightRoomCellV2::UpdateUI()
{
    const User_guild_fight_room& room = *Data()->room;
    const auto players = int32_t(room.uids.size()), size = Data()->city->dataBase->type;
    spdlog::debug("{}", players);
    txtNum->text = Language::DebugGet(18515, { fmt::format("{}/{}", players, size) }); // "Players: {0}"
    // whether a place in this room is kept for the player, who has lost the connection
    const bool isMine = std::ranges::find(room.uids, std::to_string(DataPort::user->Uid())) != room.uids.end();
    const bool isFull = players >= size, isClosed = !isMine && (isFull || room.status == 1); // 1: the room is looking for opponents
    JoinBtn->text = Language::DebugGet(!isClosed ? 14035 : isFull ? 18517 : 18516); // "Join", "Full", "Matching"
    JoinBtn->grey = isClosed;
    JoinBtn->touch = isClosed ? Touchable::Off : Touchable::On;
    for (size_t i = 0; i < _PleyerIconCell.size(); ++i) {
        _PleyerIconCell[i]->Shown(int32_t(i) < std::max(players, size));
        if (int32_t(i) < players)
            _PleyerIconCell[i]->SetData(Data()->room, i);
        else
            _PleyerIconCell[i]->SetNull();
    }
    txtNames->text = Escaped(values::Join(room.names, ", "));
}

void GuildFightRoomCellV2::Join()
{
    if (Data() && Data()->view)
        Data()->view->jjoinRoom(Data()->room->room_id);
}

// ---- A member of a team ----

/// Shows a member of the team. The team's leader gets a button to remove the others. The fields of `player` are the picture, the level, the
/// hero, the player's id, name and power, and the hero's kind, growth and tier.
void GuildFightPlayerIcon::setData(const std::vector<std::string>& player, bool isMaster)
{
    // the fields come from another player's machine and may contain anything
    const auto number = [&player](size_t index) { return index < player.size() ? std::atoi(player[index].c_str()) : 0; };
    const auto vo = New<FormationPVPCard_VO>();
    vo->lv = number(1);
    heroid = number(2);
    uid = number(3);
    vo->userName = player.size() > 4 ? Escaped(player[4]) : "";
    vo->fight = number(5);
    vo->pid = number(6);
    vo->grow = number(7);
    vo->upgrade = number(8);
    const bool isOwn = uid == DataPort::user->Uid();
    vo->showClose = isMaster && !isOwn;
    btncClick->touch = isOwn ? Touchable::Through : Touchable::On;
    card->close.Remove(*this, &GuildFightPlayerIcon::SendAway);
    card->close.Add(*this, &GuildFightPlayerIcon::SendAway);
    card->Data(vo);
}

/// Shows an empty place.
void GuildFightPlayerIcon::setNull()
{
    uid = heroid = 0;
    btncClick->touch = Touchable::Through;
    card->Data(nullptr);
}

/// Removes this member from the room, if the player is its leader.
void GuildFightPlayerIcon::SendAway()
{
    Rooms& rooms = world.Get<Rooms>();
    const auto& members = rooms.Members();
    const auto member = std::ranges::find(members, std::to_string(uid), [](const Ptr<room::Player>& each) { return each->user; });
    if (rooms.IsMaster() && member != members.end())
        rooms.Remove(**member);
}

void GuildFightPlayerIcon::OnClickPlayer()
{
    if (uid != 0)
        TipPort::ViewUserInfoCity(std::to_string(uid));
}

// ---- The window of a city ----

void GuildFightPanelRoom::OnCreate()
{
    UIViewController::OnCreate();
    roomView = templates.Make<GuildFightRoomView>("GuildFightRoomView", *rooms);
    pipei = roomView->Team();
}

void GuildFightPanelRoom::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    if (!Data())
        return;
    ShowMap(false);
    CancelLater("ShowPoints");
    Repeat(1, 1, "ShowPoints");
    if (const auto map = GuildFightMap::instance())
        listCityVo = map->ListGuildCity();
    const auto shown = std::ranges::find(listCityVo, Data()->dataBase->id, [](const auto& city) { return city->dataBase->id; });
    if (shown != listCityVo.end())
        currIndex = int32_t(shown - listCityVo.begin());
    roomView->SetData(Data());
}

/// Shows the city. If an invitation has opened this window, the player joins the room that it names.
void GuildFightPanelRoom::UpdateUI()
{
    const Base_guild_fight& city = *Data()->dataBase;
    txtPVP->text = fmt::format("{0}v{0}", city.type);
    txtPoint->text = Language::DebugGet(18506, { city.seize }); // "Points for this city: {0}"
    imgCity->src = fmt::format("guild/city{}", std::clamp(city.type, 1, 3));
    txtName->text = city.name;
    ShowPoints();
    const Any order = std::exchange(Data()->openOrder, {});
    if (const auto invitation = order.Record<GuildFightInvite_VO>(); invitation)
        roomView->autoJoinName = invitation->room_id;
}

/// Shows the points of the leading guild in this city, and those of the player's guild.
void GuildFightPanelRoom::ShowPoints()
{
    if (!Data())
        return;
    const auto& holder = Data()->cityFirst;
    // "{0} holds it with {1} points.", "Nobody holds it"
    txtInfo1->text = holder ? Language::DebugGet(18507, { Escaped(holder->name), holder->point }) : Language::DebugGet(18508);
    txtInfo2->text = Data()->cityMy ? Language::DebugGet(18509, { Data()->cityMy->point }) : ""; // "Your guild: {0} points"
}

/// Shows or hides the map of the war, which lies behind this window.
void GuildFightPanelRoom::ShowMap(bool isShown)
{
    if (const auto map = GuildFightMap::instance())
        map->SetContentShowHide(isShown);
}

/// Shows the arrows to the other cities, unless the player is in a room: a team stays in its city.
void GuildFightPanelRoom::OnFrame()
{
    const bool canChange = !world.Get<Rooms>().IsInRoom() && listCityVo.size() > 1;
    for (const Ref<Widget>& arrow : arrows)
        arrow->Shown(canChange);
}

/// Shows the next or the previous city.
void GuildFightPanelRoom::Page(int32_t step)
{
    const int32_t next = currIndex + step;
    if (next < 0 || next >= int32_t(listCityVo.size()))
        return;
    currIndex = next;
    Data(listCityVo[size_t(next)]);
    roomView->SwapData(Data());
}

void GuildFightPanelRoom::onClickBackRoom()
{
    // null if the list of rooms, which creates the team's page when it is first shown, came later than OnCreate
    if (!pipei || !world.Get<Rooms>().IsInRoom())
        return MainController::CloseUI(object->name);
    pipei->exit();
    if (const Ref<MainTopBtn> bar = MainTopBtn::instance())
        for (const char* view : { "GuildFightPanelRoom", "TipPiPei" })
            bar->Remove(view);
}
