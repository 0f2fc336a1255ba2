#pragma once

#include "data/ports/chat.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/common/widgets/rowguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatList;
class List;
class RedNodeController;

/// Somebody with whom the player has talked.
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

/// The private chats: the partners, and what was said with the chosen one. The game itself comes first.
class ChatPrivateController : public Box {
public:
    void IsPrivateChoose(bool isChosen);
    /// Sorts the partners and shows the open conversation again.
    void UpdateUI();
    /// The uid of the open one's partner, or nothing.
    const std::string& Channel() const { return channel_; }
    void Close(const std::string& channel);

    /// Sent when the player has read or closed a conversation.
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

    std::vector<Ptr<ChatUserPrivateData>> talks_; // as shown
    std::string channel_;
    bool isChoose = false;
};
