#pragma once

#include "accountform.h"

/// The account of a player who is in the game: a guest gives it a name, others bind or release a phone and change the
/// password.
class Account : public AccountForm {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 38050; }
    std::pair<std::string, std::string> CountDown() const override { return { " " + TextOf(38088), TextOf(38033) }; }

    void OnStart() override;
    void updateUI();
    void OnTab(int32_t tab);

    void OnClickAccountRegister();
    void OnClickAccountRegister2();
    void OnClickAccountRegister22();
    void OnChangePwd();
    void Said(int32_t text);
    void OnClickOpenDeclare() { SDK::OpenDeclare(); }
    void OnClickClose();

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
    void OnChangeOldWd();
    void OnChangeNewWd();
    void OnChangeNewEntWd();

    void CheckPassword(Ref<FormField> field, int32_t wrong, int32_t right = 0);
    void CheckRepeated(Ref<FormField> field, Ref<FormField> first, int32_t wrong);
    void CheckMobile(Ref<FormField> field);
    void CheckToken(Ref<FormField> field, Ref<FormField> mobile);

    Ref<Tabs> tabController;
    Ref<Widget> tabName, tabPassword, panelName, panelPassword, panelMobile, panelForgot;
    Ref<Widget> mobileBoundedHide, mobileBoundedShow, accountBoundedHide;
    Ref<Label> txtStatus;
    Ref<Toggle> toggleAgree;
    Ref<FormField> registerAccount, registerPassword, registerPassword2, registerEmail;
    Ref<FormField> register2Mobile, register2Token, register2Password, register2Password2;
    Ref<FormField> changeOld, changeNew, changeNew2;
    Ref<FormField> forgetAccount, forgetToken, forgetPassword, forgetPassword2;
    Ref<FormField> boundMobile, boundToken;
    Ref<CodeButton> btnCode2, btnCodeMail, btnCodePhone, btnCodeBound;
};

/// A small window that binds a phone to the account that is logged in.
class BoundMobile : public AccountForm {
private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 54; }
    std::pair<std::string, std::string> CountDown() const override { return { " 秒", "发送验证码" }; }

    void OnClickBoundMobile();
    void OnClickSendVarificationCodeBoundMobile();
    void OnInputCheckBoundMobile();
    void OnInputCheckBoundMobileToken();
    void OnClickCloseUI();

    Ref<FormField> boundMobile, boundToken;
    Ref<CodeButton> btnCodeBound;
};
