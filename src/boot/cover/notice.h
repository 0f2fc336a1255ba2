#pragma once

#include "data/base/port.h"
#include "data/social/rows.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Stores the announcement of the game server.
class NoticePort : public Port {
public:
    void Load(const json::value& notice);
    Ptr<Base_notice> baseNotice;
};

/// Shows the announcement. A check box decides whether it opens by itself again today.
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

/// A part of an announcement. Announcements have tags in square brackets, and text sizes for another screen.
class NoticeCell : public Column {
public:
    /// Shows a text with the announcement's tags, such as [b] and [color=#FF0000]. Underlines are removed.
    void Show(const std::string& val, bool title);
    /// Adds a picture at this distance from the left edge, and returns its height.
    float CreateImage(const std::string& picture, float left);
    /// Underlines a text over this width.
    static void CreatLine(Ref<Label> text, float width, float leftSize);

    /// Converts text sizes for this screen: 24px becomes 45px. Only sizes with two digits are converted.
    static std::string GetNumFromString(std::string data);
    /// Returns the length of the first number at or after the index. The first character of the text is never counted.
    static int32_t GetSize(std::string_view data, int32_t index);
    /// Returns how often the text contains the word.
    static int32_t StyleRoundByKeyWord(std::string_view data, std::string_view keyWord);

private:
    Ref<Label> m_Text;
};

/// A single message with a button. `func` is called when it is closed.
class NoticeTip : public Component {
public:
    static std::function<void()> func;
    void setInfo(const std::string& str) { infoText->text = str; }

private:
    void onClickClose();
    Ref<Label> infoText;
};

/// The button on the login screen that opens the announcement. The login sets `isShowNotes`, which means that the announcement opens by
/// itself.
class NoticeBtn : public Component {
public:
    static inline bool isShowNotes = false;

    /// Opens the announcement if `isShowNotes` is set.
    void OpenOnce();

private:
    void OnStart() override { OpenOnce(); }
};
