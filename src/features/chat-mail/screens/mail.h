#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RedNodeController;
struct User_mail;

/// A mail in the list.
class MailItem : public UIDataController<User_mail> {
private:
    void UpdateUI() override;
    void setTxtInfo();

    Ref<Label> txt_Title, txt_Time;
    Ref<Image> seal;
    Ref<RedNodeController> redController;
};

/// The screen with the player's mails: the list, and the text of the open one next to it.
class MailScreen : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnNews();
    void initUI();
    void resetMail();
    void updateTime();
    void ShowDetail();
    void ShowButtons();
    void OnPick(int32_t row);
    void OnRead();

    void OnclickGetBtn();
    void Del();
    void OnClickUrl();
    void OneKeyGet();
    void OnClickOneKeyDelete();
    void OneKeyDelete();

    Ref<List> list;
    Ref<ScrollView> scroll;
    Ref<Widget> noMail, detail, imgIsGet;
    Ref<Label> txt_Title, txt_Content, txt_Time;
    Ref<CellItemList> itemCells;
    Ref<Button> Btn_GetMail, Btn_Del, Btn_Jump, btn_AllGet, btn_AllDelect;

    std::vector<Ptr<User_mail>> mails_; // the mails in the order of the list
    Ptr<User_mail> open_;
    int32_t shown_ = 0; // the id of the mail whose text was shown last
    Pace pace_;
};
