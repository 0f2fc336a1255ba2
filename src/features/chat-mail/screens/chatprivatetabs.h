#pragma once

#include "data/ports/chat.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatList;
class List;

/// A partner of the private chats, as a tab shows one.
struct ChatPrivateNameVo {
    std::string channel; // the partner's uid
    Ptr<ChatUserData> data;
};

class ChatPrivateName : public UIDataController<ChatPrivateNameVo> {
private:
    void UpdateUI() override;

    Ref<Image> icon;
    Ref<Label> nameText, vip;
    Ref<Widget> newMsg;
};

/// The private chats with a tab for each partner, as a window of its own: `MainController::OpenUI("ChatPrivate")`. While it is open, it
/// keeps the chat port's tables by channel.
class ChatPrivate : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void TakeAll(const json::object& reply);
    void OnReceivedChat(std::string type, json::object message);

    void ShowTabs();
    void SetNoChat();
    void IsUserChoose(int32_t tab);
    void Choose(const std::string& channel);
    void ShowLines();

    void SendPrivate();
    void removeChannel();
    void deleteFriend();
    void OnClickFriend();

    Ref<List> IconList;
    Ref<ChatList> content;
    Ref<Input> input;
    Ref<Widget> chat, addFriend, inputRow;
    Ref<Button> btnDelete;

    std::string channel_; // the open one
    Sending sending_;
};
