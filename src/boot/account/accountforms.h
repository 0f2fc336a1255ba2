#pragma once

#include "boot/account/accountform.h"

/// A phone number, and the code that was sent there.
class PhoneForm : public AccountForm {
protected:
    struct PhoneWords {
        Words mobile, token;
        int32_t wrongNumber = 0, codeSent = 0;
    };
    virtual PhoneWords PhoneSays() const = 0;

    /// Sends a code to `to` by the request `ask`, then starts the button's countdown and shows the text `sent`.
    void SendCode(Ref<CodeButton> button, decltype(SDK::SendCode)& ask, const std::string& to, int32_t sent);
    /// Called when no code could be sent.
    virtual void NotSent(const json::object& failure) { Refused(failure); }
    /// What stands behind the seconds on the button, and what follows them.
    virtual std::pair<std::string, std::string> CountDown() const = 0;

    void CheckMobile(Ref<FormField> field, const Words& words);
    /// The code that this number or this account got.
    void CheckToken(Ref<FormField> field, Ref<FormField> sentTo, const Words& words, decltype(SDK::CheckToken2)& check = SDK::CheckToken2);
    /// Sends a code to the number in the field.
    void SendCodeToBind(const FormField& mobile, Ref<CodeButton> button);
};

/// An account by name or by phone, and a forgotten password: on the login screen as in the game. What is done with a
/// form is up to the screens; they also have their own words.
class AccountForms : public PhoneForm {
protected:
    struct FormWords {
        Words account, password, repeated, email, mobile, token, forgetAccount, forgetPassword;
        int32_t noEmail = 0, shortName = 0, shortPassword = 0, notRepeated = 0, wrongCode = 0, codeMailed = 0, codeToPhone = 0;
        int32_t agreeFirst = 0;
    };
    virtual FormWords Says() const = 0;
    /// Whether there is an account of a name.
    virtual Ask IsThere() const = 0;
    /// Returns the text about the first mistake in the form for an account by name, or 0 if there is none.
    int32_t MistakeInRegister() const;
    virtual void SendCodeToNew(const std::string& mobile);
    /// Called when a forgotten password was replaced by this one.
    virtual void OnPasswordReset(const std::string& account, const std::string& password) = 0;

    Ref<Toggle> toggleAgree;
    Ref<FormField> registerAccount, registerPassword, registerPassword2, registerEmail;
    Ref<FormField> register2Mobile, register2Token, register2Password, register2Password2;
    Ref<FormField> forgetAccount, forgetToken, forgetPassword, forgetPassword2;
    Ref<CodeButton> btnCode2, btnCodeMail, btnCodePhone;

private:
    void OnClickOpenDeclare();
    void OnClickSendVarificationCode();
    void OnClickSendVarificationCode2();
    void OnClickSendVarificationCode3();
    void OnClickSubmitResetPwd();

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
};
