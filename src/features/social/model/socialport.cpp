#include "features/social/model/socialport.h"

#include "data/ports/chat.h"
#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/records/social.h"
#include "data/tables/language.h"
#include "features/chat-mail/model/noteport.h"
#include "ui/common/getway/tipgoto.h"

static const bool known = DataPort::social.Register() && Loads("user_social", DataPort::social, &SocialBLL::LoadUserSocial)
    && OnReplyKey("user_social_black", [](const json::value& list, auto&) { DataPort::social->PostGetBlackFriendCb(list); })
    && OnReplyKey("socialBlack", [](const json::value&, const json::object& reply) { DataPort::social->LoadBlackChat(reply); })
    && OnBroadcast("flower999", [](const json::object& push) { DataPort::social->CreateFlower999Tip(push); });

SocialBLL::SocialBLL()
    : BlackFriendsChat(&User_social_blackChat::fid)
{
}

void SocialBLL::LoadUserSocial(const json::value& value)
{
    Refresh(uSocial, value);
    onValueChanged(uSocial);
}

void SocialBLL::LoadBlackChat(const json::object& reply)
{
    const json::value* list = reply.if_contains("socialBlack");
    if (!list)
        return;
    ForEachRow(*list, [this](const json::object& row) {
        if (row.contains("remove"))
            BlackFriendsChat.Remove(BlackFriendsChat.IdOf(row));
        else
            BlackFriendsChat.Load(row);
    });
    DataPort::chat->RemoveUIDChatBlack();
    onValueChangedBlack();
}

void SocialBLL::PostGetBlackFriendCb(const json::value& value, std::function<void()> answer)
{
    BlackFriends.clear();
    ForEachRow(value, [this](const json::object& row) { BlackFriends.push_back(NewRecord<User_social_black>(row)); });
    if (answer)
        answer();
}

int32_t SocialBLL::GetSocialNoticeNum() const
{
    const auto gifts = std::min<int64_t>(std::ssize(Action_Notice), uSocial ? std::max(uSocial->send_action, 0) : 0);
    const auto requests = std::ranges::count_if(ActionNoticeApply, [](const auto& request) { return !request->isGive; });
    return static_cast<int32_t>(std::ssize(MakeFriend_Notice) + gifts + requests);
}

bool SocialBLL::CheckInBlack(std::string_view fid) const
{
    return AnyOf(BlackFriends, [&](const User_social_black& black) { return std::to_string(black.fid) == fid; });
}

void SocialBLL::CreateFlower999Tip(const json::object& push)
{
    const auto name = [&](const char* key) { return push.contains(key) ? values::TextForm(push.at(key)) : ""; };
    DataPort::note->AddNote(push.at("activeCodeInfo"));
    const auto news = New<TipGotoData>();
    news->info = M::Language::DebugGet(13085, { "<color=#FFF36EFF>" + name("acceptName"), name("giveName") + "</color>" });
    news->closeTime = 5;
    news->isShowBtn = false;
    news->tipGotoType = TipGotoType::Flower999;
    TipGoto::Show(news);
}
