#pragma once

#include "data/ports/chat.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <deque>

/// Says something to everybody, with a horn if `isHorn`; without one, a few seconds have to lie between two lines. Refusals are told
/// to the player; `ended` always runs.
void SendToWorld(const std::string& msg, bool isHorn, std::function<void(bool hasArrived)> ended);
/// Tells the player why a chat has refused a line, if the reply's "ChatErr" is known.
void TellChatErr(const json::object& reply);

/// Lines that fly over the chat from right to left, the longer the faster.
class ChatFly : public Box {
public:
    void sendChatFly(const std::string& msg);
    /// Returns the speed of a line, in points for each thirtieth of a second.
    static float getFontSpeed(std::string_view msg);

private:
    void OnFrame() override;
    float getFontSize() const;

    struct Flying {
        Ref<Label> line;
        float speed = 0;
    };
    std::vector<Flying> ShowCells;
    std::vector<Ref<Label>> unShowCells;
};

/// The newest line of the world on the main screen. It scrolls by line after line and goes; a horn isn't interrupted.
class ChatWorldScroll : public Box {
private:
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void SetHorn(const std::string& name, const std::string& msg);
    void Show(const std::string& name, const std::string& msg, bool isHorn);

    Ref<Label> txtName, txtContent;
    Ref<Widget> window; // shows one line of the text
    double next_ = 0; // when the next line comes
    Ptr<ChatData> newest_; // said since the last frame
    int32_t scrollNum = 0; // the line that shows
    float positionY = 0;
    bool isHorn = false, isShown_ = false;
};

/// A horn, with which one line reaches everybody in golden letters.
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
