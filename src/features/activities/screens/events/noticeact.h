#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Shows the notices of running activities, one picture at a time, with a button that leads to the activity. The first time after a login
/// the player goes through them from the first to the last, and then a sign-in opens if one is due.
class NoticeAct_Controller : public UIViewController<> {
public:
    /// Returns whether there is any notice.
    static bool IsOpen_NoticeAct();

    void OnBackKey() override { OnClickClose(); }

private:
    void OnBeforeShow() override;
    void OnClickLeft() { Turn(-1); }
    void OnClickRight() { Turn(1); }
    void OnClickOpen();
    void OnClickKnow();
    void OnClickClose();
    void OnClickCode();

    void Turn(int32_t by);
    void ShowNotice();
    void SavePreference();
    void Leave();

    Ref<Toggle> isShow;
    Ref<Image> pic;
    Ref<Label> txtTitle, txtInfo, txtPage;
    Ref<Button> leftBtn, rightBtn, openBtn, codeBtn;
};
