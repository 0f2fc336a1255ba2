#pragma once

#include "boot/account/accountforms.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A view of the login screen. The back key opens the view `leadsTo`, or does nothing if that is empty.
class CoverBack : public UIViewController<> {
public:
    std::string leadsTo; // if empty, the back key does nothing

private:
    void OnBackKey() override;
};

/// The account forms of the login screen: for a new account with a name or a phone number, for a forgotten password, and for connecting a
/// phone number to an account.
class CoverForms : public AccountForms {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 54; } // "The network isn't responding. Check…"
    std::pair<std::string, std::string> CountDown() const override { return { TextOf(62), TextOf(63) }; } // " s", "Send again"
    PhoneWords PhoneSays() const override;
    FormWords Says() const override;
    Ask IsThere() const override { return SDK::CheckUserName2; }
    void SendCodeToNew(const std::string& mobile) override;

    void OnClickRegister();
    void OnClickForgot();
    void OnClickBound();
    void OnClickBackToLogin();
    void OnClickRegisterTab(int32_t tabIndex);
    /// Changes from the registration with a phone number to the one with an account name.
    void OnClickRegester2Skip();

    void OnClickAccountRegisterAll();
    void OnClickAccountRegister();
    void OnClickAccountRegister2();
    void OnClickBoundMobile();
    void OnClickSendVarificationCodeBoundMobile() { SendCodeToBind(*boundMobile, btnCodeBound); }
    void OnInputCheckBoundMobile() { CheckMobile(boundMobile, PhoneSays().mobile); }
    void OnInputCheckBoundMobileToken() { CheckToken(boundToken, boundMobile, PhoneSays().token); }
    void Registered(const std::string& account, const std::string& password, const std::string& uid, const std::string& key);
    void ForgetForms();
    void OnPasswordReset(const std::string& account, const std::string& password) override { Changed(account, password, 66); } // "Changed."
    void Changed(const std::string& account, const std::string& password, int32_t text);

    Ref<Tabs> registerTabController;
    Ref<Widget> panelRegister, panelRegister2;
    Ref<FormField> boundMobile, boundToken;
    Ref<CodeButton> btnCodeBound;
    std::string forgotten_; // the account for which the form for a forgotten password was last opened
};
