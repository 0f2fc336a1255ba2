#pragma once

#include "boot/account/optionssession.h"
#include "features/options/screens/optionsacandidea.h"
#include "features/options/screens/optionsaccount.h"
#include "ui/common/widgets/switch.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The settings window, with pages for the player's profile, sound and picture, and the account.
class Options : public UIViewController<>, public OptionsSession {
public:
    /// Logs the player out and returns to the start scene.
    static void LeaveGame();

    /// Closes an open form first, and returns to the buttons that open it.
    void OnBackKey() override;

private:
    void OnStart() override;
    void OnFrame() override;
    void SetInfo();
    std::string LevelText();

    void onClickMySetting() { ShowPage(panelMySetting); }
    void onClickGameSetting() { ShowPage(panelGameSetting); }
    void OnShowChangePwdView() { Show(OptionsAccount::Form::Password); }
    void OnShowRegister() { Show(OptionsAccount::Form::Visitor); }
    void OnClickActivityCode() { Show(OptionsAcAndIdea::Panel::Code); }
    void OnClickIdea() { Show(OptionsAcAndIdea::Panel::Idea); }
    void OnClickFaceBook() { Show(OptionsAcAndIdea::Panel::Community); }
    void ShowPage(Ref<Widget> page);
    void Show(OptionsAccount::Form form);
    void Show(OptionsAcAndIdea::Panel panel);

    void setQQURL();
    void ShowContacts(const std::string& lines);
    void OnChangedPlayerInfo(bool on);
    void onChangHDR(bool on);
    void OnClickSharpness();
    void ShowHDR();

    void OnResetName();
    void ChangeLanguage();
    void OnClickUserBtn();
    void OnClickCallService();
    void OnLogout();
    void OnClickCloseGame();
    void clickBGClose();
    void onClickClose();

    Ref<Label> txt_name, txt_Lv, txt_server, txt_Id, txt_OpenID;
    Ref<Bar> barExp;
    Ref<Tabs> tabBtns;
    Ref<Widget> panelMySetting, panelGameSetting;
    Ref<OptionsAccount> account;
    Ref<OptionsAcAndIdea> optionsAcAndIdea;
    Ref<Button> btnSecure, btnActiv, btnKeFu, btnZhangHu, btnFaceBook;
    Ref<Switch> toggleHDR, togglePlayerInfo;
    Ref<Column> urlCont;
    Ref<Row> cellInfoParent;
};
