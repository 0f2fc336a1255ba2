#include "features/social/screens/tipuserinfo.h"

#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <fmt/format.h>

DESCRIBE(SocialInfoRole)
DESCRIBE(TipUserInfoCity, nameTxt, BtnChatPrivate, BtnAddFriends, BtnSendFlower, OnClickUserInfo, OnClickChatPrivate, OnClickAddFriends,
    OnClickSendFlower)
DESCRIBE(TipUserInfo, icon, pets, nameTxt, fight, addFriend, makeFriendAskFor)

using M::Language;

void SocialInfoRole::Data(Any shown)
{
    const auto content = New<CommonCellData>(std::move(shown));
    content->hideLv = true;
    content->lv = content->quality = 0;
    if (cell_)
        cell_->Data(content);
    else
        cell_ = CommonCell::Create(*this, content);
}

// ---- The small window in town ----

/// Hides the small window when another screen opens.
static const bool hidesBehindOthers = MainController::OnSwitching([](const std::string& viewName, bool isClosing) {
    if (!isClosing && viewName != UIViewName::TIP_USERINFOCITY)
        TipUserInfoCity::CheckTipUserInfoCity();
});

void TipUserInfoCity::CheckTipUserInfoCity()
{
    if (const auto shown = UIViewManager::FindPanel(UIViewName::TIP_USERINFOCITY))
        MainController::CloseUI(UIViewName::TIP_USERINFOCITY);
}

void TipUserInfoCity::UpdateUI()
{
    constexpr double shownFor = 3;
    until_ = world.clock.Now() + shownFor;
    // "Lv. "
    nameTxt->text = fmt::format("{}{} {} <color=#00D4FFFF>{}{}</color>", Language::DebugGet(13513), Escaped(data->lv), Escaped(data->name),
        Language::DebugGet(16), Escaped(data->vip)); // "VIP "
    const bool isBlack = data->uid.empty() || DataPort::social->CheckInBlack(data->uid);
    BtnChatPrivate->Shown(!isBlack);
    BtnSendFlower->Shown(!isBlack);
    BtnAddFriends->Shown(!isBlack && !DataPort::social->IsFriend(data->uid));
}

void TipUserInfoCity::OnFrame()
{
    if (until_ > 0 && world.clock.Now() >= until_) {
        until_ = 0;
        OnBackKey();
    }
}

void TipUserInfoCity::OnClickUserInfo()
{
    TipPort::ViewUserInfoCity(data->uid);
    OnBackKey();
}

void TipUserInfoCity::OnClickChatPrivate() { DataPort::chat->AddPrivateChat(data->uid, /*onOpened=*/ {}, /*onClosed=*/ {}); }

void TipUserInfoCity::OnClickAddFriends()
{
    DataPort::social->MakeFriendAskFor(data->uid, [] {
        TipPort::ViewSys(Language::DebugGet(13031)); // "Your friend request has been sent."
        CheckTipUserInfoCity();
    });
}

void TipUserInfoCity::OnClickSendFlower()
{
    DataPort::social->SendFlowerPerson(data->uid, [] { CheckTipUserInfoCity(); });
}

// ---- The window with heroes ----

void TipUserInfo::UpdateUI()
{
    addFriend->Shown(false);
    if (data->data)
        ShowData(*data->data);
    else
        Request("Chat.GetChatPlayerData", { { "ouid", data->uid } }).Send(*this, &TipUserInfo::ShowData);
}

/// Shows a player's name, power and heroes. If the server doesn't know the player, the window shows what its caller has passed.
void TipUserInfo::ShowData(const json::object& player)
{
    const std::string nobody = Language::DebugGet(19004); // "Unknown"
    const bool isThere = !player.contains("noPlayer");
    const auto text = [&](const char* key) { return values::TextIn(player, key, nobody); };
    nameTxt->text = Escaped(isThere ? text("name") : data->name.empty() ? nobody : data->name);
    fight->text = Language::DebugGet(101) + (data->fight != -1 ? std::to_string(data->fight) : isThere ? text("fight") : nobody); // "Power"
    const auto heroes = isThere && player.contains("pets") ? OtherHeroes::GetUserPetsFromJson(player) : PetPort::Heroes();
    addFriend->Shown(isThere && !DataPort::social->IsFriend(data->uid) && !DataPort::social->CheckInBlack(data->uid));
    for (size_t i = 0; i < pets.size(); ++i) {
        pets[i]->Shown(i < heroes.size());
        if (i < heroes.size())
            pets[i]->Data(heroes[i]);
    }
    const auto face = New<CommonCellData>(heroes.empty() ? Any() : Any(heroes.front()));
    face->hideLv = face->hideNum = true;
    face->quality = 0;
    if (heroes.empty()) {
        face->urlPicBundle = "icon/head";
        face->urlPic = data->urlPic.empty() ? "face" : data->urlPic;
    }
    icon->Data(face);
}

void TipUserInfo::makeFriendAskFor()
{
    DataPort::social->MakeFriendAskFor(data->uid, [] { TipPort::ViewSys(Language::DebugGet(126)); }); // "Your friend request has been…"
}
