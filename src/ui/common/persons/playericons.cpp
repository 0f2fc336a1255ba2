#include "ui/common/persons/playericons.h"

#include "data/base/dataport.h"
#include "data/guild/warrecords.h"
#include "data/player/port.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "platform/ui/richtext.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/beside.h"

#include <fmt/format.h>

DESCRIBE(PleyerIconCell, _Icon, txtLV, btnCloss)
DESCRIBE(PleyerIconCellV2, _Icon, txtLV)
DESCRIBE(PlayerInfoPanel, PlayerName, PlayerIcon, BtnAddFriend, Closs, OnClickAddFriend, OnClickSendFlower)

using M::Language;

void PleyerIconCell::setData(const std::vector<std::string>& member, bool isMaster)
{
    if (member.size() < 5)
        return setNull();
    _Icon->src = "icon/head/" + member[0];
    txtLV->text = Escaped(member[1]); // escaped, as it comes from another player's client
    txtLV->Shown(true);
    heroid = std::atoi(member[2].c_str());
    uid = std::atoi(member[3].c_str());
    playername = member[4];
    btnCloss->Shown(isMaster);
    touch = uid == DataPort::user->Uid() ? Touchable::Off : Touchable::On;
}

void PleyerIconCell::setNull()
{
    uid = heroid = 0;
    playername.clear();
    _Icon->src = "ui/plus";
    txtLV->Shown(false);
    btnCloss->Shown(false);
    touch = Touchable::Off;
}

void PleyerIconCellV2::SetData(const Ptr<User_guild_fight_room>& room, size_t seat)
{
    if (!room || seat >= room->icons.size() || seat >= room->lvs.size())
        return SetNull();
    _Icon->src = "icon/head/" + room->icons[seat];
    txtLV->text = Escaped(room->lvs[seat]);
    txtLV->Shown(true);
}

void PleyerIconCellV2::SetNull()
{
    _Icon->src = "ui/plus";
    txtLV->Shown(false);
}

void PlayerInfoPanel::SetInfo(
    const std::string& lv, const std::string& playername, int32_t uid, const std::string& playericon, const Ref<Widget>& beside)
{
    if (std::exchange(TargetUid, std::to_string(uid)) == std::to_string(uid) && Shown())
        return Closs(); // a second click on the same player closes the panel
    PlayerName->text = Escaped(fmt::format("[{}]{}", lv, playername));
    PlayerIcon->src = "icon/head/" + playericon;
    const bool isFriend = DataPort::social->IsFriend(TargetUid), isBlack = DataPort::social->CheckInBlack(TargetUid);
    BtnAddFriend->text = Language::DebugGet(isFriend ? 18513 : isBlack ? 18514 : 14007); // "Friend", "Blocked", "Befriend"
    BtnAddFriend->touch = isFriend || isBlack ? Touchable::Off : Touchable::On;
    BtnAddFriend->grey = isFriend || isBlack;
    Shown(true);
    PutBeside(*this, beside, /*isToTheRight=*/true);
}

void PlayerInfoPanel::OnClickAddFriend()
{
    DataPort::social->MakeFriendAskFor(TargetUid, [] { TipPort::ViewSys(Language::DebugGet(13031)); }); // "Your friend request has been…"
    Closs();
}

void PlayerInfoPanel::OnClickSendFlower()
{
    Closs();
    DataPort::social->SendFlowerPerson(TargetUid);
}
