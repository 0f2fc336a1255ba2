#include "features/social/screens/tipuserinfoedge.h"

#include "battle/modes/room/roombattle.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "features/social/screens/playerinfoview.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/cameraplayerinfo.h"

DESCRIBE(TipUserInfoEdge, model, player, txt_guild_name, obj_main, btn_lookinfo, btn_hideinfo, btn_SendInfo, btn_Friend, btn_HidePlayer,
    btn_SendGift, OnClickLookInfo, OnClickInfoHide, OnClickSendInfo, OnClickDelectFriend, OnClickHidePlayer, OnClickSendGift)

using M::Language;

namespace {

int32_t NumberOf(const json::object& row, std::string_view key)
{
    const json::value* value = row.if_contains(key);
    return value && !value->is_null() ? values::ParsedInt(*value) : 0;
}

std::string TextOf(const json::object& row, std::string_view key)
{
    const json::value* value = row.if_contains(key);
    return value && !value->is_null() ? values::TextForm(*value) : "";
}

/// Returns the main hero with costume and weapon. The other heroes are read only when the player opens their screen.
Ptr<User_pet> RoleOf(const json::object& player)
{
    const json::value* pets = player.if_contains("pets");
    if (!pets || !pets->is_array() || pets->get_array().empty())
        return nullptr;
    json::object alone { { "pets", json::array { pets->get_array().front() } } };
    for (const char* key : { "dresses", "equips" })
        if (const json::value* things = player.if_contains(key))
            alone[key] = *things;
    const auto heroes = OtherHeroes::GetUserPetsFromJson(alone);
    return heroes.empty() ? nullptr : heroes.front();
}

}

void TipUserInfoEdge::OnBeforeShow()
{
    const Any data = GetPinelineData();
    if (const auto* given = data.Value<json::value>(); given && given->is_object()) {
        json = given->get_object();
        SetData();
    }
}

void TipUserInfoEdge::OnDestroy() { CameraPlayerInfo::isClick = true; } // enables taps on the players in town again

/// Shows what is known of the player already, and requests the rest.
void TipUserInfoEdge::SetData()
{
    uid_ = TextOf(json, "uid");
    role_ = RoleOf(json);
    coat_ = 0;
    if (role_)
        for (const auto& dress : role_->UserDresses())
            if (const auto row = dress->BaseDress(); dress->isequip && row && row->IsForBody())
                coat_ = row->id;
    model->Data(role_);
    player->Show({ .name = TextOf(json, "name"),
        .lv = NumberOf(json, "lv"),
        .power = NumberOf(json, "fight"),
        .roleId = role_ ? role_->pid : 0,
        .dressId = coat_,
        .vip = NumberOf(json, "vip") });
    txt_guild_name->text = "";
    obj_main->Shown(false);
    DataPort::social->Get(WhileThere(*this, &TipUserInfoEdge::OnSocial));
    Request("Oplayer.OplayerData", { { "ouid", uid_ } }).Send(*this, &TipUserInfoEdge::OnDetails);
}

/// Updates the buttons, since the player may have been befriended or blocked while the card is open.
void TipUserInfoEdge::OnSocial()
{
    btn_Friend->text = Language::DebugGet(DataPort::social->IsFriend(uid_) ? 13068 : 13089); // "Unfriend", "Befriend"
    ShowBlack(DataPort::social->CheckInBlack(uid_));
}

/// Greys out the buttons if the player is blocked. They can still be pressed, and then show the reason.
void TipUserInfoEdge::ShowBlack(bool isBlack)
{
    IsBackFriens = isBlack;
    btn_Friend->grey = btn_SendInfo->grey = btn_HidePlayer->grey = isBlack;
    btn_HidePlayer->text = Language::DebugGet(isBlack ? "social/unblock" : "social/block");
}

/// Shows the player's guild, and whether the player's heroes may be seen.
void TipUserInfoEdge::OnDetails(const json::object& reply)
{
    details_ = reply;
    flower = NumberOf(reply, "flower");
    const std::string guild = TextOf(reply, "guildName");
    const int32_t duty = NumberOf(reply, "guildDuty");
    txt_guild_name->text = guild.empty() ? Language::DebugGet(19085) // "Belongs to no guild"
                                         : Language::DebugGet(13090) + Escaped(guild) + "·" // "Guild: "
            + Language::DebugGet(duty == 0 ? 19042 // "Member"
                    : duty == 1            ? 19043 // "Elder"
                                           : 19044); // "Leader"
    const bool isOpen = NumberOf(reply, "personalData") == 1;
    btn_lookinfo->Shown(isOpen);
    btn_hideinfo->Shown(!isOpen);
    btn_hideinfo->grey = true;
    obj_main->Shown(true);
}

/// Returns whether the player is blocked. If so, a message says that.
bool TipUserInfoEdge::IsOutOfReach() const
{
    if (IsBackFriens)
        TipPort::ViewSys(Language::DebugGet(13040)); // "This player is blocked."
    return IsBackFriens;
}

void TipUserInfoEdge::OnClickInfoHide() { TipPort::ViewSys(Language::DebugGet(19086)); } // "This player keeps their heroes secret."

void TipUserInfoEdge::OnClickSendInfo()
{
    if (IsOutOfReach() || uid_.empty())
        return;
    DataPort::chat->AddPrivateChat(uid_, /*onOpened=*/ {}, /*onClosed=*/ {});
    OnBackKey(); // The card would cover the chat.
}

/// Ends the friendship after a confirmation. If the players aren't friends, sends a friend request instead.
void TipUserInfoEdge::OnClickDelectFriend()
{
    if (IsOutOfReach())
        return;
    if (!DataPort::social->IsFriend(uid_))
        return DataPort::social->MakeFriendAskFor(uid_, [] { TipPort::ViewSys(Language::DebugGet(13031)); }); // "Your friend request has…"
    TipPort::ViewAnswer(Language::DebugGet(13069), [uid = uid_, shown = WhileThere(*this, &TipUserInfoEdge::OnSocial)] { // "End this…"
        DataPort::social->DelFriend(uid, [shown](const std::string&) { shown(); });
    });
}

/// Blocks the player or ends that, after a question.
void TipUserInfoEdge::OnClickHidePlayer()
{
    TipPort::ViewAnswer(Language::DebugGet(IsBackFriens ? 31004 : 31003), // "Let this player talk to…", "Block this player? The…"
        [uid = uid_, isBlack = IsBackFriens, shown = WhileThere(*this, &TipUserInfoEdge::OnSocial)] {
            isBlack ? DataPort::social->RemoveBlack(uid, shown) : DataPort::social->AddBlack(uid, shown);
        });
}

/// Opens the window for sending flowers to the player.
void TipUserInfoEdge::OnClickSendGift()
{
    if (RoomBattle::KeepsPlayer())
        return;
    const auto receiver = New<SocialFriendInfo>();
    receiver->uid = values::ParseInt(uid_);
    receiver->name = TextOf(json, "name");
    receiver->fight = NumberOf(json, "fight");
    receiver->lv = NumberOf(json, "lv");
    receiver->flower = flower;
    receiver->status = 1;
    receiver->iconId = role_ ? role_->pid : 0;
    const auto coat = coat_ ? DataPort::dress->ListBaseDress.Find(coat_) : nullptr;
    receiver->dressid = coat ? coat->head : "";
    if (MainController::Reopen(UIViewName::SOCIALSENDFLOWER, { .data = receiver }))
        OnBackKey();
}

/// Adds the heroes of the line-up to `known`, the player's data, if they are missing there.
void TipUserInfoEdge::AddLineUp(json::object& known) const
{
    json::value& pets = known["pets"];
    const json::value* lineUp = details_.if_contains("adventureFormationList");
    if (!pets.is_array() || !lineUp || !lineUp->is_array())
        return;
    for (const json::value& hero : lineUp->get_array())
        if (std::ranges::none_of(pets.get_array(),
                [&](const json::value& each) { return NumberOf(each.as_object(), "pid") == NumberOf(hero.as_object(), "pid"); }))
            pets.get_array().push_back(hero);
}

/// Opens the details of the other player's heroes in place of this panel and the chat.
void TipUserInfoEdge::OnClickLookInfo()
{
    if (RoomBattle::KeepsPlayer())
        return;
    json::object known = json;
    if (const json::value* parts = details_.if_contains("petSatr"))
        known["petStar"] = *parts;
    AddLineUp(known);
    const auto heroes = OtherHeroes::GetUserPetsFromJson(known);
    if (heroes.empty())
        return;
    const auto vo = New<PlayerInfoViewVo>();
    vo->uPet = heroes.front();
    vo->uPet->setUserName(TextOf(json, "name"));
    vo->uid = values::ParseInt(uid_);
    vo->guildName = txt_guild_name->text;
    PetPort::Heroes left = heroes; // those who have no place in the line-up yet, as each can stand there only once
    for (const int32_t pid : values::Numbers(TextOf(details_, "adventureFormation"))) {
        const auto found = std::ranges::find_if(left, [pid](const auto& hero) { return hero->pid == pid; });
        vo->u_troops.push_back(found == left.end() ? nullptr : *found);
        if (found != left.end())
            left.erase(found);
    }
    MainController::Reopen(UIViewName::PLAYERINFOVIEW, { .data = vo });
    MainController::CloseUI(UIViewName::CHAT);
    OnBackKey();
}
