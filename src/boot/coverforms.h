#pragma once

#include "accountform.h"
#include "ui/framework/uiviewcontroller.h"

/// What the back key does in a view of the login screen: one of them always stays.
class CoverBack : public UIViewController<> {
public:
    std::string leadsTo; // empty: nowhere

private:
    void OnBackKey() override;
};

/// The account forms of the login screen: a new account by name or by phone, a forgotten password, a phone for an account.
class CoverForms : public AccountForm {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 54; }
    std::pair<std::string, std::string> CountDown() const override { return { TextOf(62), TextOf(63) }; }

    void OnClickRegister();
    void OnClickForgot();
    void OnClickBound();
    void OnClickBackToLogin();
    void OnClickRegisterTab(int32_t tabIndex);
    void OnClickOpenDeclare() { SDK::OpenDeclare(); }

    void OnClickAccountRegisterAll();
    void OnClickAccountRegister();
    void OnClickAccountRegister2();
    void OnClickSubmitResetPwd();
    void OnClickBoundMobile();
    void Registered(const std::string& account, const std::string& password, const std::string& uid, const std::string& key);
    void Changed(const std::string& account, const std::string& password, int32_t text);

    void OnClickSendVarificationCode();
    void OnClickSendVarificationCode2();
    void OnClickSendVarificationCode3();
    void OnClickSendVarificationCodeBoundMobile();

    void OnInputCheckRegisterAccount();
    void OnInputCheckRegisterPassword();
    void OnInputCheckRegisterPassword2();
    void OnInputCheckRegisterEmail();
    void OnInputCheckRegister2Account();
    void OnInputCheckRegister2Password();
    void OnInputCheckRegister2Password2();
    void OnInputCheckRegister2Token();
    void OnInputCheckForgetPwdAccount();
    void OnInputCheckForgetPwdCode();
    void OnInputCheckForgetPwdPassword();
    void OnInputCheckForgetPwdPassword2();
    void OnInputCheckBoundMobile();
    void OnInputCheckBoundMobileToken();

    Ref<Tabs> registerTabController;
    Ref<Widget> panelRegister, panelRegister2;
    Ref<Toggle> toggleAgree;
    Ref<FormField> registerAccount, registerPassword, registerPassword2, registerEmail;
    Ref<FormField> register2Mobile, register2Token, register2Password, register2Password2;
    Ref<FormField> forgetAccount, forgetToken, forgetPassword, forgetPassword2;
    Ref<FormField> boundMobile, boundToken;
    Ref<CodeButton> btnCode2, btnCodeMail, btnCodePhone, btnCodeBound;
};
