#pragma once

#include "data/chat-mail/chatport.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <deque>

/// Sends a line to the world chat, with `isHorn` as an announcement that costs a horn. Other lines need a pause of some seconds between
/// them. If the line is refused, the player sees the reason. `ended` is always called.
void SendToWorld(const std::string& msg, bool isHorn, std::function<void(bool hasArrived)> ended);
/// Shows why the server has refused a chat line, if the reply contains a known value of "ChatErr".
void TellChatErr(const json::object& reply);

/// Chat lines that fly across the screen from right to left. Longer ones are faster.
class ChatFly : public Box {
public:
    /// Shows a message, unless too many others are flying.
    void sendChatFly(const std::string& msg);
    /// Returns the speed of a line, in points per thirtieth of a second.
    static float getFontSpeed(std::string_view msg);

private:
    void OnFrame() override;
    float getFontSize() const;

    struct Flying {
        Ref<Label> line;
        float speed = 0;
    };
    std::vector<Flying> ShowCells; // the lines that are flying now
    std::vector<Ref<Label>> unShowCells; // hidden labels that can be used again
};

/// Shows the latest line of the world chat on the main screen. A longer text scrolls through line by line, and then disappears. Other lines
/// can't interrupt an announcement with a horn.
class ChatWorldScroll : public Box {
private:
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void SetHorn(const std::string& name, const std::string& msg);
    void Show(const std::string& name, const std::string& msg, bool isHorn);

    Ref<Label> txtName, txtContent;
    Ref<Widget> window; // the window's height is one line of the text
    double next_ = 0; // when the next part of the text is shown
    Ptr<ChatData> newest_; // the latest chat line since the last frame, or null
    int32_t scrollNum = 0; // the index of the visible line of the text
    float positionY = 0;
    bool isHorn = false, isShown_ = false;
};

/// The window in which the player writes an announcement. It costs a horn, and all players see it in golden letters.
class ChatWorldTalk : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override { count->text = std::to_string(Horns()); }
    void refreshTextNum();
    void Buy();
    void Send();
    int32_t Horns() const;

    Ref<Label> count, curFontNum;
    Ref<Input> info;
    Ref<Button> btnSend;
    Sending sending_;
};
