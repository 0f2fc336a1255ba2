#include "boot/account/accountforms.h"

#include "core/gamevo.h"
#include "core/languagecoverdata.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(AccountForms, toggleAgree, registerAccount, registerPassword, registerPassword2, registerEmail, register2Mobile, register2Token,
    register2Password, register2Password2, forgetAccount, forgetToken, forgetPassword, forgetPassword2, btnCode2, btnCodeMail, btnCodePhone,
    OnClickOpenDeclare, OnClickSendVarificationCode, OnClickSendVarificationCode2, OnClickSendVarificationCode3, OnClickSubmitResetPwd,
    OnInputCheckRegisterAccount, OnInputCheckRegisterPassword, OnInputCheckRegisterPassword2, OnInputCheckRegisterEmail,
    OnInputCheckRegister2Account, OnInputCheckRegister2Password, OnInputCheckRegister2Password2, OnInputCheckRegister2Token,
    OnInputCheckForgetPwdAccount, OnInputCheckForgetPwdCode, OnInputCheckForgetPwdPassword, OnInputCheckForgetPwdPassword2)

/// Opens the terms of service in a browser. If there is none, a dialog shows their address.
void AccountForms::OnClickOpenDeclare()
{
    if (!SDK::OpenDeclare())
        TipPort::ViewDialogTop(GameVO::URL_DECLARE());
}

int32_t AccountForms::MistakeInRegister() const
{
    const FormWords says = Says();
    return !Has(registerAccount->Text(), 4)                     ? says.shortName
        : !Has(registerPassword->Text(), 6)                     ? says.shortPassword
        : registerPassword->Text() != registerPassword2->Text() ? says.notRepeated
        : IsNoEmail(registerEmail->Text())                      ? says.email.fails.text
        : !toggleAgree->On()                                    ? says.agreeFirst
                                                                : 0;
}

// ---- Phone numbers ----

void PhoneForm::SendCode(Ref<CodeButton> button, decltype(SDK::SendCode)& ask, const std::string& to, int32_t sent)
{
    constexpr int32_t codeIsHere = 198, codeIsWithHost = 204; // numbers of texts
    ask(
        *this, to,
        [self = Ref<PhoneForm>(*this), button, sent](const SDK::SentCode& code) {
            const auto [unit, again] = self->CountDown();
            button->Wait(unit, again);
            if (code.isWithHost)
                TipPort::ViewDialogTop(LanguageCoverData::GetCover(codeIsWithHost));
            else if (!code.text.empty())
                TipPort::ViewDialogTop(LanguageCoverData::GetCover(codeIsHere, { code.text }));
            else
                TipPort::ViewSys(self->TextOf(sent));
        },
        [self = Ref<PhoneForm>(*this)](const json::object& failure) { self->NotSent(failure); });
}

void PhoneForm::SendCodeToBind(const FormField& mobile, Ref<CodeButton> button)
{
    if (!IsMobile(mobile.Text()))
        return TipPort::ViewSys(TextOf(PhoneSays().wrongNumber));
    SendCode(button, SDK::SendCode2, mobile.Text(), PhoneSays().codeSent);
}

void PhoneForm::CheckMobile(Ref<FormField> field, const Words& words)
{
    Check({ .field = field,
        .isRight = IsMobile(field->Text()),
        .fails = words.fails,
        .passes = words.passes,
        .ask = SDK::CheckMobile,
        .refused = words.refused,
        .clears = field });
}

void PhoneForm::CheckToken(Ref<FormField> field, Ref<FormField> sentTo, const Words& words, decltype(SDK::CheckToken2)& check)
{
    Check({ .field = field,
        .isRight = Has(field->Text(), 4, 4),
        .fails = words.fails,
        .passes = words.passes,
        .ask = [to = sentTo->Text(), &check](Component& asks, const std::string& token, SDK::Done success,
                   SDK::Failed fail) { check(asks, to, token, std::move(success), std::move(fail)); },
        .refused = words.refused,
        .clears = sentTo });
}

// ---- Forgotten passwords ----

/// Replaces a forgotten password, if the verification code is right.
void AccountForms::OnClickSubmitResetPwd()
{
    const std::string account = forgetAccount->Text(), password = forgetPassword->Text();
    const FormWords says = Says();
    const int32_t wrong = !Has(account, 4)    ? says.shortName
        : !Has(forgetToken->Text(), 4, 4)     ? says.wrongCode
        : !Has(password, 6)                   ? says.shortPassword
        : password != forgetPassword2->Text() ? says.notRepeated
                                              : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::ResetPassword(
        *this, account, forgetToken->Text(), password, [=, self = Ref<AccountForms>(*this)] { self->OnPasswordReset(account, password); },
        [self = Ref<AccountForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

// ---- Verification codes ----

/// Sends a code for a forgotten password to the account's e-mail address.
void AccountForms::OnClickSendVarificationCode()
{
    if (!Has(forgetAccount->Text(), 4))
        return TipPort::ViewSys(TextOf(Says().shortName));
    SendCode(btnCodeMail, SDK::SendCode, forgetAccount->Text(), Says().codeMailed);
}

/// Sends a code for a forgotten password to the account's phone.
void AccountForms::OnClickSendVarificationCode3() { SendCode(btnCodePhone, SDK::SendCode3, forgetAccount->Text(), Says().codeToPhone); }

/// Sends a code to the phone number for a new account.
void AccountForms::OnClickSendVarificationCode2()
{
    if (!IsMobile(register2Mobile->Text()))
        return TipPort::ViewSys(TextOf(PhoneSays().wrongNumber));
    SendCodeToNew(register2Mobile->Text());
}

void AccountForms::SendCodeToNew(const std::string& mobile) { SendCode(btnCode2, SDK::SendCode2, mobile, PhoneSays().codeSent); }

// ---- Fields ----

void AccountForms::OnInputCheckRegisterAccount()
{
    const Words words = Says().account;
    Check({ .field = registerAccount,
        .isRight = Has(registerAccount->Text(), 4),
        .fails = words.fails,
        .passes = words.passes,
        .ask = SDK::CheckUserName,
        .refused = words.refused });
}

/// Checks the e-mail address, which may stay empty.
void AccountForms::OnInputCheckRegisterEmail()
{
    const Words words = Says().email;
    if (registerEmail->Text().empty()) {
        registerEmail->Show(FormField::Mark::None);
        return registerEmail->Remind(TextOf(Says().noEmail));
    }
    Check({ .field = registerEmail,
        .isRight = IsEmail(registerEmail->Text()),
        .fails = words.fails,
        .passes = words.passes,
        .ask = SDK::CheckMail,
        .refused = words.refused,
        .clears = registerEmail });
}

/// Checks whether the account exists whose password was forgotten.
void AccountForms::OnInputCheckForgetPwdAccount()
{
    const Words words = Says().forgetAccount;
    Check({ .field = forgetAccount,
        .isRight = Has(forgetAccount->Text(), 4, 12),
        .fails = words.fails,
        .passes = words.passes,
        .ask = IsThere(),
        .refused = words.refused });
}

void AccountForms::OnInputCheckRegisterPassword() { CheckPassword(registerPassword, Says().password); }
void AccountForms::OnInputCheckRegister2Password() { CheckPassword(register2Password, Says().password); }
void AccountForms::OnInputCheckForgetPwdPassword() { CheckPassword(forgetPassword, Says().forgetPassword); }
void AccountForms::OnInputCheckRegisterPassword2() { CheckRepeated(registerPassword2, registerPassword, Says().repeated); }
void AccountForms::OnInputCheckRegister2Password2() { CheckRepeated(register2Password2, register2Password, Says().repeated); }
void AccountForms::OnInputCheckForgetPwdPassword2() { CheckRepeated(forgetPassword2, forgetPassword, Says().repeated); }
void AccountForms::OnInputCheckRegister2Account() { CheckMobile(register2Mobile, Says().mobile); }
void AccountForms::OnInputCheckRegister2Token() { CheckToken(register2Token, register2Mobile, Says().token); }
void AccountForms::OnInputCheckForgetPwdCode() { CheckToken(forgetToken, forgetAccount, Says().token, SDK::CheckToken); }
