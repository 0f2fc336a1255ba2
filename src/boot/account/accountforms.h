#pragma once

#include "boot/account/accountform.h"

/// A form with a phone number and the verification code that was sent to it.
class PhoneForm : public AccountForm {
protected:
    struct PhoneWords {
        Words mobile, token;
        int32_t wrongNumber = 0, codeSent = 0; // numbers of texts
    };
    virtual PhoneWords PhoneSays() const = 0;

    /// Sends a code to `to` with the request `ask`, then starts the button's countdown and shows the text `sent`.
    void SendCode(Ref<CodeButton> button, decltype(SDK::SendCode)& ask, const std::string& to, int32_t sent);
    /// Called when no code could be sent.
    virtual void NotSent(const json::object& failure) { Refused(failure); }
    /// Returns the unit that the button shows after the seconds, and its text after the countdown.
    virtual std::pair<std::string, std::string> CountDown() const = 0;

    void CheckMobile(Ref<FormField> field, const Words& words);
    /// Checks the code that was sent to the number or account in the field `sentTo`.
    void CheckToken(Ref<FormField> field, Ref<FormField> sentTo, const Words& words, decltype(SDK::CheckToken2)& check = SDK::CheckToken2);
    /// Sends a code to the number in the field.
    void SendCodeToBind(const FormField& mobile, Ref<CodeButton> button);
};

/// Forms for a new account with a name or a phone number, and for a forgotten password. The login screen and the game both have them;
/// derived classes define what happens when a form is submitted, and the texts.
class AccountForms : public PhoneForm {
protected:
    struct FormWords {
        Words account, password, repeated, email, mobile, token, forgetAccount, forgetPassword;
        /// The numbers of texts about mistakes and codes.
        int32_t noEmail = 0, shortName = 0, shortPassword = 0, notRepeated = 0, wrongCode = 0, codeMailed = 0, codeToPhone = 0;
        int32_t agreeFirst = 0;
    };
    virtual FormWords Says() const = 0;
    /// Returns a check whether an account with a name exists.
    virtual Ask IsThere() const = 0;
    /// Returns the number of the text about the first mistake in the form for an account by name, or 0 if there is none.
    int32_t MistakeInRegister() const;
    virtual void SendCodeToNew(const std::string& mobile);
    /// Called when a forgotten password was replaced by this new one.
    virtual void OnPasswordReset(const std::string& account, const std::string& password) = 0;

    Ref<Toggle> toggleAgree;
    Ref<FormField> registerAccount, registerPassword, registerPassword2, registerEmail;
    Ref<FormField> register2Mobile, register2Token, register2Password, register2Password2; // for an account with a phone number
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
