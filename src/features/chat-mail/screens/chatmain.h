#pragma once

#include "data/chat-mail/chatport.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A line in the strip, in the colour of its channel.
class ChatMainBubble : public UIDataController<ChatAllMsgData> {
private:
    void UpdateUI() override;
    void OnClickJump();

    Ref<Label> txtLine;
    Ref<Widget> txtJumpCell;
};

/// The strip on the main screen with the latest lines of all channels. A tap opens the chat.
class ChatMain : public Component {
public:
    /// Shows or hides the strip. It is hidden while another widget shows the chat.
    static void ShowStrip(bool isShown);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void SendMsg(ChatMsgType kind, const Ptr<ChatData>& line);
    void RemoveBlackChat();
    void BeginWithWholeLine();
    void OnClickChat();

    Ref<List> chatContent;
    Ref<Widget> hint; // shown as long as there are no lines

    std::vector<Ptr<ChatAllMsgData>> lines_;
    bool isChanged_ = false;
    bool isNew_ = false; // whether the lines were just passed to the list, which knows their heights after the next layout
    double drawn_ = 0;
};
