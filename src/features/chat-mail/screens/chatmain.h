#pragma once

#include "data/ports/chat.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A line in the strip: who, what, and the colour of its channel.
class ChatMainBubble : public UIDataController<ChatAllMsgData> {
private:
    void UpdateUI() override;
    void OnClickJump();

    Ref<Label> txtLine;
    Ref<Widget> txtJumpCell;
};

/// The strip on the main screen with the newest lines of all channels. A tap opens the chat.
class ChatMain : public Component {
public:
    /// Shows or hides the strip. It is hidden while another chat is open.
    static void ShowStrip(bool isShown);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void SendMsg(ChatMsgType kind, const Ptr<ChatData>& line);
    void RemoveBlackChat();
    void OnClickChat();

    Ref<List> chatContent;
    Ref<Widget> hint; // before anybody has said anything

    std::vector<Ptr<ChatAllMsgData>> lines_;
    bool isChanged_ = false;
    double drawn_ = 0;
};
