#pragma once

#include "boot/account/accountforms.h"

/// The account screen in the game. A guest can choose a name for the account here; other players can connect or disconnect a phone number
/// and change the password.
class Account : public AccountForms {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 38050; } // "The check failed. Please try again."
    // "s", "Send again"
    std::pair<std::string, std::string> CountDown() const override { return { " " + TextOf(38088), TextOf(38033) }; }
    PhoneWords PhoneSays() const override;
    FormWords Says() const override;
    Ask IsThere() const override;
    void OnPasswordReset(const std::string& account, const std::string& password) override;

    void OnStart() override;
    void updateUI();
    void OnTab(int32_t tab);

    void OnClickAccountRegister();
    void OnClickAccountRegister2();
    void OnBound(const std::string& old, const std::string& password);
    void OnClickAccountRegister22();
    void OnChangePwd();
    void Said(int32_t text);
    void OnClickClose();

    void OnChangeOldWd();
    void OnChangeNewWd();
    void OnChangeNewEntWd();

    Ref<Tabs> tabController;
    Ref<Widget> tabName, tabPassword, panelName, panelPassword, panelMobile, panelForgot;
    Ref<Widget> mobileBoundedHide, mobileBoundedShow, accountBoundedHide;
    Ref<Label> txtStatus;
    Ref<FormField> changeOld, changeNew, changeNew2;
};

/// A small window that binds a phone to the account that is logged in.
class BoundMobile : public PhoneForm {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 54; }
    std::pair<std::string, std::string> CountDown() const override;
    PhoneWords PhoneSays() const override;
    void NotSent(const json::object& failure) override;

    void OnClickBoundMobile();
    void OnClickCloseUI();
    void OnClickSendVarificationCodeBoundMobile() { SendCodeToBind(*boundMobile, btnCodeBound); }
    void OnInputCheckBoundMobile() { CheckMobile(boundMobile, PhoneSays().mobile); }
    void OnInputCheckBoundMobileToken() { CheckToken(boundToken, boundMobile, PhoneSays().token); }

    Ref<FormField> boundMobile, boundToken;
    Ref<CodeButton> btnCodeBound;
};
