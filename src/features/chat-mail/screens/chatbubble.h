#pragma once

#include "data/chat-mail/chatsender.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_teamboss;

/// Follows the link of a chat line: to a boss, a room, or a page of the screen about friends. A player who is busy with another team or
/// guild fight only gets a notice.
void FollowChatLink(const ChatData& line);
/// Returns the team boss to whose room the line invites, or null.
Ptr<Base_teamboss> InvitesTo(const ChatData& line);
/// Closes the chat, so that it doesn't cover the screen that a link has opened.
void CloseChat();
/// Returns whether a line can be shown. Invitations to team bosses are hidden if the sender's level is so low that the sender's team
/// consists of robots.
bool IsShowMsg(std::string_view sender, int32_t jump);

/// A line of a chat, with its sender, time and text.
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

/// The lines of one channel. It is redrawn a few times a second at most, however many lines arrive, and contains only the latest ones. The
/// lines are bubbles, unless `cell` names another template: `<ChatList id="worldChannel" cell="MsgPanel"/>`
class ChatList : public List {
public:
    /// Replaces the content by these lines, and shows the end of the list.
    void Fill(const std::vector<Ptr<ChatData>>& lines);
    /// Adds a line to the list, unless its sender is blocked. Nothing is sent to the server.
    void SendMsg(Ptr<ChatData> line);
    /// Scrolls to the latest line, even if the player is looking at older ones.
    void GoToBottom();
    /// Removes the lines of blocked players.
    void RemoveBlackChat();

    int32_t most = 20; // the number of lines that remain while the player doesn't look at older ones
    /// Emitted when the player begins to scroll.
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
    bool isChanged_ = false, isFollowing_ = true; // `isFollowing_`: the next redraw scrolls to the latest line
    double drawn_ = 0; // when the list was redrawn last
};
