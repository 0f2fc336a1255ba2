#pragma once

#include "data/ports/port.h"
#include "data/tables/social.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The announcement of the game server.
class NoticePort : public Port {
public:
    void Load(const json::value& notice);
    Ptr<Base_notice> baseNotice;
};

/// Shows the announcement. A tick decides whether it opens by itself again today.
class Notice : public UIViewController<> {
public:
    static void Open();
    void onClickHide();

private:
    void OnBeforeShow() override;
    void OnBackKey() override { onClickHide(); }
    void ShowNotice();
    void CreateNoticeCell(const std::string& val, bool isTitle);

    Ref<Label> titleText;
    Ref<Widget> cellParent;
    Ref<Toggle> showToggle;
};

/// A piece of an announcement. Announcements have a markup of their own, in brackets and with the sizes of another
/// screen.
class NoticeCell : public Column {
public:
    void Show(const std::string& val, bool title);
    /// Adds a picture at this distance from the left edge, and returns its height.
    float CreateImage(const std::string& picture, float left);
    /// Underlines a text over a width.
    static void CreatLine(Ref<Label> text, float width, float leftSize);

    /// Returns the text with the sizes that this screen needs: 24px become 45px. Only sizes of two digits are changed.
    static std::string GetNumFromString(std::string data);
    /// Returns the length of the first number at or after the index. The text's first character never counts.
    static int32_t GetSize(std::string_view data, int32_t index);
    static int32_t StyleRoundByKeyWord(std::string_view data, std::string_view keyWord);

private:
    Ref<Label> m_Text;
};

/// A single message with a button. Whoever opens it says what happens when it is closed.
class NoticeTip : public Component {
public:
    static std::function<void()> func;
    void setInfo(const std::string& str) { infoText->text = str; }

private:
    void onClickClose();
    Ref<Label> infoText;
};

/// The button on the login screen. The login decides whether the notice opens by itself.
class NoticeBtn : public Component {
public:
    static inline bool isShowNotes = false;

    /// Opens the notice if it shall open by itself.
    void OpenOnce();

private:
    void OnStart() override { OpenOnce(); }
};
