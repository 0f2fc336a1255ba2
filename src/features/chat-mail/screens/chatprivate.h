#pragma once

#include "data/chat-mail/chatport.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/common/widgets/rowguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatList;
class List;
class RedNodeController;

/// A row with another player with whom the player has a conversation.
class ChatPrivateIconCell : public UIDataController<ChatUserPrivateData> {
private:
    void UpdateUI() override;
    void OnClickClose();

    Ref<PlayerRow> player;
    Ref<Label> nofri;
    Ref<Button> btnClose;
    Ref<RedNodeController> rnode;
    RowGuard guard_;
};

/// The page with the private chats: the list of conversations, and the lines of the chosen one. Messages of the game itself come first in
/// the list.
class ChatPrivateController : public Box {
public:
    /// Shows or hides the page with the private chats.
    void IsPrivateChoose(bool isChosen);
    /// Lists the conversations, and updates the open one. The messages of the game itself come first, then the conversations with
    /// unread lines. Blocked players are left out.
    void UpdateUI();
    /// Returns the id of the other player in the open conversation, or an empty text.
    const std::string& Channel() const { return channel_; }
    void Close(const std::string& channel);

    /// Emitted when the player has read or closed a conversation.
    Signal<> onRead;

private:
    void OnPick(int32_t row);
    void OnClickAddFriend();
    void OnClickOpenFriend();
    void Select(const std::string& channel);
    void TakeNewOnes();
    void ChoosePartner();
    void UpdateChatContent();
    Ptr<ChatUserPrivateData> Open() const;

    Ref<List> chatPrivateIcon;
    Ref<ChatList> content;
    Ref<Widget> ChatPrivatePanel, nobody;
    Ref<Button> btnAddFriend;

    std::vector<Ptr<ChatUserPrivateData>> talks_; // the conversations in the order of the list
    std::string channel_;
    bool isChoose = false;
};
