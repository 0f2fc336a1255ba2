#include "features/chat-mail/screens/chatnametip.h"

#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/social/playertips.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(ChatNameHandler)
DESCRIBE(ChatNameTip, nameTxt, fight, icon, pets, onClickSend, onClickFriend)

using M::Language;

void ChatNameHandler::OnClick(const Touch&)
{
    if (uid != std::to_string(DataPort::user->Uid()))
        TipPort::ViewTipMenu(New<TipMenuData>(TipMenuData { .uid = uid, .positionTranform = *this, .isLeftPivot = false }));
}

void ChatNameTip::UpdateUI() { Request("Chat.GetChatPlayerData", { { "ouid", data } }).Send(*this, &ChatNameTip::ShowData); }

void ChatNameTip::ShowData(const json::object& player)
{
    if (player.contains("noPlayer") || !player.contains("pets"))
        return;
    nameTxt->text = Escaped(values::TextForm(player.at("name")));
    fight->text = Language::DebugGet(101) + values::TextForm(player.at("fight")); // "Power "
    const auto heroes = OtherHeroes::GetUserPetsFromJson(player);
    if (!heroes.empty())
        icon->Show(heroes.front());
    for (size_t i = 0; i < pets.size(); ++i) {
        pets[i]->Shown(i < heroes.size());
        if (i < heroes.size())
            pets[i]->Show(heroes[i]);
    }
}

/// Opens a private chat with a friend. For a stranger, shows a message that the players have to become friends first.
void ChatNameTip::onClickSend()
{
    DataPort::social->chkIsFriend(values::ParseInt(data), [uid = data](bool isFriend) {
        if (isFriend)
            DataPort::chat->AddPrivateChat(uid, /*onOpened=*/ {}, /*onClosed=*/ {});
        else
            TipPort::ViewSys(Language::DebugGet("chat/nofriend"));
    });
    OnBackKey();
}

void ChatNameTip::onClickFriend()
{
    DataPort::social->MakeFriendAskFor(data, [] { TipPort::ViewSys(Language::DebugGet(13031)); }); // "Your friend request has been sent."
    OnBackKey();
}
