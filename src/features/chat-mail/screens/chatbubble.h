#pragma once

#include "features/chat-mail/model/chatsender.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_teamboss;

/// A line that invites: to a boss, to a room, or to a page of the social screen. Follows the invitation.
void FollowChatLink(const ChatData& line);
/// Returns the team boss to whose room a line invites, or null.
Ptr<Base_teamboss> InvitesTo(const ChatData& line);
/// Closes the chat, or it would cover what has opened from there.
void MakeWay();
/// Whether a line may be shown at all: nobody is invited to bosses that the player still fights with robots.
bool IsShowMsg(std::string_view sender, int32_t jump);

/// One line of a chat: who said it and when, and the text.
class ChatBubble : public UIDataController<ChatData> {
private:
    void UpdateUI() override;
    void OnClickJump();
    void OnPointerClick();

    Ref<Image> face;
    Ref<Label> txtName, txtLv, txtVip, txtTime, txtMsg;
    Ref<Widget> txtJumpCell;
    int32_t uid_ = 0;
};

/// The lines of one channel. They are added a few times a second at most, however many come, and only the newest ones stay.
/// They are bubbles, unless it names another cell: `<ChatList id="worldChannel" cell="MsgPanel"/>`
class ChatList : public List {
public:
    /// Shows these lines, from the newest on upwards.
    void Fill(const std::vector<Ptr<ChatData>>& lines);
    void SendMsg(Ptr<ChatData> line);
    /// The newest line comes into sight, even if the player looks at older ones.
    void GoToBottom();
    /// Takes away what those on the black list said.
    void RemoveBlackChat();

    int32_t most = 20; // lines of a list that follows the talk
    /// Sent when the player begins to scroll.
    Signal<> pulled;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnEnable() override;
    void OnDragBegin(const Touch& touch) override;
    void UpdateBar();
    void Redraw();
    bool IsAtBottom() const { return Offset() >= Longest() - 6; }

    std::vector<Ptr<ChatData>> lines_;
    bool isChanged_ = false, isFollowing_ = true;
    double drawn_ = 0;
};
