#pragma once

#include "data/ports/port.h"
#include "data/tables/social.h"
#include "platform/ui/widgets.h"
#include "ui/framework/uiviewcontroller.h"

/// The announcement of the game server.
class NoticePort : public Port {
public:
    void Load(const json::value& notice);
    Ptr<Base_notice> baseNotice;
};

/// Shows it. A tick decides whether it opens by itself again today.
class Notice : public UIViewController<> {
public:
    static void Open();
    /// From the announcements' own brackets to the tags of labels.
    static std::string Rich(std::string text);

private:
    void OnBeforeShow() override;
    void onClickHide();

    Ref<Label> titleText, txtContent;
    Ref<Toggle> showToggle;
};

/// The button on the login screen. The login decides whether the notice opens by itself.
class NoticeBtn : public Component {
public:
    static inline bool isShowNotes = false;

private:
    void OnStart() override;
};
