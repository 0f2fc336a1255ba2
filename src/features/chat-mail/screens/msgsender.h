#pragma once

#include "data/chat-mail/chatport.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatFly;
class ChatNameHandler;
class TabController;

/// A line of the compact chat, with the sender's name, which can be clicked, and the text.
class MsgPanel : public UIDataController<ChatData> {
private:
    void UpdateUI() override;

    Ref<ChatNameHandler> name;
    Ref<Label> txtMsg;
};

/// A small chat for screens on which players wait for each other. It shows the world chat and the system's messages, and has an input.
/// Folded, it shows only the latest lines; a tap opens it. While it exists, the main screen's chat strip is hidden. The open chat fades out
/// when it isn't used. Its height can be changed with a handle. `<MsgSender at="bottom left" x="78" y="12"/>`
class MsgSender : public Box {
public:
    /// Replaces each of the `words` in a text by `mask`.
    static std::string Masked(std::string text, const std::vector<std::string>& words, std::string_view mask);

    std::vector<std::string> wordList;
    std::string wordOfReplace = "***";
    bool canDisappear = true;
    // After `disappearTime` seconds without a touch, the chat fades out to the opacity `minAlpha`.
    float disappearTime = 5, minAlpha = 0.15f;
    float senderMinHeight = 190, senderMaxHeight = 400;
    float openWidth = 420, openHeight = 270;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void OnClickTab(int32_t tab);
    void Fold(bool isFolded);
    void ControllerChatUI();
    void OnSendClick();
    void OnInputExpressionClick();
    void OnClickFace(const std::string& code);
    void onClickWorldTalk();
    void OnClickChat();
    void OnResize(Touch touch);
    void OnPressEnded(Ref<Widget> pressed, bool isStillOn);
    void ActivateMsgSender() { timer = 0; } // keeps the chat from fading out for a while

    Ref<class ChatList> world_, system_;
    Ref<TabController> tabs;
    Ref<Input> input;
    Ref<Widget> body, handle, control, inputRow, btnEnter, hint, expressionPanel, newWorld, newSys, btnFaces;
    Ref<Grid> faces;
    Ref<Toggle> KeyChatFly;
    Ref<ChatFly> chatFly;
    Ref<Button> btnSend;
    Sending sending_;
    float timer = 0;
    bool isClose = false;
    layout::Size foldedW_, foldedH_;
};
