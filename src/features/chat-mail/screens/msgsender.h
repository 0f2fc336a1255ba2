#pragma once

#include "data/ports/chat.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatNameHandler;
class TabController;

/// A line of the compact box: a name that can be clicked, and the text.
class MsgPanel : public UIDataController<ChatData> {
private:
    void UpdateUI() override;

    Ref<ChatNameHandler> name;
    Ref<Label> txtMsg;
};

/// A small chat for any corner: the world and the news, and a line to write. Left alone it fades; a handle changes its height.
/// `<MsgSender name="ChatBox" at="bottom left"/>`
class MsgSender : public Box {
public:
    /// Replaces words that nobody should read.
    static std::string Masked(std::string text, const std::vector<std::string>& words, std::string_view mask);

    std::vector<std::string> wordList;
    std::string wordOfReplace = "***";
    bool canDisappear = true;
    float disappearTime = 5, minAlpha = 0.15f; // seconds without a touch; how much stays
    float senderMinHeight = 150, senderMaxHeight = 400;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void OnClickTab(int32_t tab);
    void OnSendClick();
    void OnResize(Touch touch);
    void ActivateMsgSender() { timer = 0; }

    Ref<class ChatList> world_, system_;
    Ref<TabController> tabs;
    Ref<Input> input;
    Ref<Widget> handle;
    float timer = 0;
};
