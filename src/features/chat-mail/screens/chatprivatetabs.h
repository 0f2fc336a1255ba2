#pragma once

#include "data/chat-mail/chatport.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatList;
class List;

/// A conversation, as the tabs show it.
struct ChatPrivateNameVo {
    std::string channel; // the other player's id
    Ptr<ChatUserData> data;
};

class ChatPrivateName : public UIDataController<ChatPrivateNameVo> {
private:
    void UpdateUI() override;

    Ref<Image> icon;
    Ref<Label> nameText, vip;
    Ref<Widget> newMsg;
};

/// The private chats in a window of their own, with a tab for each conversation: `MainController::OpenUI("ChatPrivate")`. While the window
/// is open, it fills the chat port's tables of conversations.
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

    std::string channel_; // the id of the other player in the open conversation
    Sending sending_;
};
