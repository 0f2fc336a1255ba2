#include "coverforms.h"

#include "cover.h"
#include "data/tables/languagecoverdata.h"
#include "features/options/options.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/tipport.h"
#include "ui/framework/uiviewswitcher.h"

DESCRIBE(CoverForms, registerTabController, panelRegister, panelRegister2, toggleAgree, registerAccount, registerPassword, registerPassword2,
    registerEmail, register2Mobile, register2Token, register2Password, register2Password2, forgetAccount, forgetToken, forgetPassword,
    forgetPassword2, boundMobile, boundToken, btnCode2, btnCodeMail, btnCodePhone, btnCodeBound, OnClickRegister, OnClickForgot, OnClickBound,
    OnClickBackToLogin, OnClickRegisterTab, OnClickOpenDeclare, OnClickAccountRegisterAll, OnClickSubmitResetPwd, OnClickBoundMobile,
    OnClickSendVarificationCode, OnClickSendVarificationCode2, OnClickSendVarificationCode3, OnClickSendVarificationCodeBoundMobile,
    OnInputCheckRegisterAccount, OnInputCheckRegisterPassword, OnInputCheckRegisterPassword2, OnInputCheckRegisterEmail,
    OnInputCheckRegister2Account, OnInputCheckRegister2Password, OnInputCheckRegister2Password2, OnInputCheckRegister2Token,
    OnInputCheckForgetPwdAccount, OnInputCheckForgetPwdCode, OnInputCheckForgetPwdPassword, OnInputCheckForgetPwdPassword2,
    OnInputCheckBoundMobile, OnInputCheckBoundMobileToken)

DESCRIBE(CoverBack, leadsTo)

void CoverBack::OnBackKey()
{
    if (!leadsTo.empty())
        UIViewSwitcher::SetState(leadsTo, ViewState::Show);
}

std::string CoverForms::TextOf(int32_t id) const { return LanguageCoverData::GetCover(id); }

// ---- From one form to another ----

void CoverForms::OnClickRegister() { UIViewSwitcher::SetState("Account.Register", ViewState::Show); }
void CoverForms::OnClickForgot() { UIViewSwitcher::SetState("Account.Forgot", ViewState::Show); }
void CoverForms::OnClickBound() { UIViewSwitcher::SetState("Account.Bound", ViewState::Show); }
void CoverForms::OnClickBackToLogin() { UIViewSwitcher::SetState("Account.Select", ViewState::Show); }

void CoverForms::OnClickRegisterTab(int32_t tabIndex)
{
    panelRegister->Shown(tabIndex != 1);
    panelRegister2->Shown(tabIndex == 1);
}

// ---- New accounts ----

void CoverForms::OnClickAccountRegisterAll() { registerTabController->Chosen() == 1 ? OnClickAccountRegister2() : OnClickAccountRegister(); }

void CoverForms::OnClickAccountRegister()
{
    const std::string account = registerAccount->Text(), password = registerPassword->Text();
    const int32_t wrong = !Has(account, 4) ? 49 : !Has(password, 6) ? 50 : password != registerPassword2->Text() ? 56 : !toggleAgree->On() ? 52 : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::Register(*this, account, password, "", [=, self = Ref<CoverForms>(*this)](const auto& uid, const auto& key) {
        VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_SignUp);
        self->Registered(account, password, uid, key);
    }, [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

void CoverForms::OnClickAccountRegister2()
{
    const std::string mobile = register2Mobile->Text(), password = register2Password->Text(), token = register2Token->Text();
    const int32_t wrong = !IsMobile(mobile)           ? 74
        : !Has(password, 6)                           ? 50
        : password != register2Password2->Text()      ? 56
        : !Has(token, 4, 4)                           ? 65
        : !toggleAgree->On()                          ? 52
                                                      : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::Register2(*this, mobile, password, token, [=, self = Ref<CoverForms>(*this)](const auto& uid, const auto& key) {
        self->Registered(mobile, password, uid, key);
    }, [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

void CoverForms::Registered(const std::string& account, const std::string& password, const std::string& uid, const std::string& key)
{
    UIViewSwitcher::SetState("Account.Register", ViewState::Hide);
    Cover::instance()->EnterNew(account, password, uid, key);
}

// ---- Passwords and phones ----

void CoverForms::OnClickSubmitResetPwd()
{
    const std::string account = forgetAccount->Text(), password = forgetPassword->Text();
    const int32_t wrong = !Has(account, 4)          ? 49
        : !Has(forgetToken->Text(), 4, 4)           ? 65
        : !Has(password, 6)                         ? 50
        : password != forgetPassword2->Text()       ? 56
                                                    : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::ResetPassword(*this, account, forgetToken->Text(), password, [=, self = Ref<CoverForms>(*this)] {
        self->Changed(account, password, 66);
    }, [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

void CoverForms::OnClickBoundMobile()
{
    const std::string account = SDK::currentAccount(), password = SDK::currentPassword(), mobile = boundMobile->Text();
    const int32_t wrong = account.empty() || password.empty() ? 75 : !IsMobile(mobile) ? 74 : !Has(boundToken->Text(), 4, 4) ? 65 : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::BoundMobile(*this, account, password, mobile, boundToken->Text(), [=, self = Ref<CoverForms>(*this)] {
        self->Changed(mobile, password, 76);
    }, [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Wherever this device keeps the old password, it keeps the new one now.
void CoverForms::Changed(const std::string& account, const std::string& password, int32_t text)
{
    SDK::changeHistory(account, password);
    Options::pwInit = password;
    Cover::instance()->ShowLogin(account, password);
    TipPort::ViewSys(TextOf(text));
    OnClickBackToLogin();
}

// ---- Codes ----

void CoverForms::OnClickSendVarificationCode()
{
    if (!Has(forgetAccount->Text(), 4))
        return TipPort::ViewSys(TextOf(49));
    SendCode(btnCodeMail, SDK::SendCode, forgetAccount->Text(), 60);
}

void CoverForms::OnClickSendVarificationCode3() { SendCode(btnCodePhone, SDK::SendCode3, forgetAccount->Text(), 61); }

/// Only a number that is still free gets one.
void CoverForms::OnClickSendVarificationCode2()
{
    const std::string mobile = register2Mobile->Text();
    if (!IsMobile(mobile))
        return TipPort::ViewSys(TextOf(71));
    SDK::CheckMobile(*this, mobile, [self = Ref<CoverForms>(*this), mobile] {
        self->SendCode(self->btnCode2, SDK::SendCode2, mobile, 73);
    }, [self = Ref<CoverForms>(*this)](const json::object& failure) { TipPort::ViewSys(self->WhyNot(failure)); });
}

void CoverForms::OnClickSendVarificationCodeBoundMobile()
{
    if (!IsMobile(boundMobile->Text()))
        return TipPort::ViewSys(TextOf(71));
    SendCode(btnCodeBound, SDK::SendCode2, boundMobile->Text(), 73);
}

// ---- Fields ----

void CoverForms::OnInputCheckRegisterAccount()
{
    Check({ .field = registerAccount, .isRight = Has(registerAccount->Text(), 4), .fails = Tip(42), .ask = SDK::CheckUserName });
}

void CoverForms::OnInputCheckRegisterPassword()
{
    Check({ .field = registerPassword, .isRight = Has(registerPassword->Text(), 6), .fails = Tip(55) });
}

void CoverForms::OnInputCheckRegisterPassword2()
{
    Check({ .field = registerPassword2, .isRight = registerPassword->Text() == registerPassword2->Text(), .fails = Red(56), .passes = Plain(0) });
}

/// It may stay empty.
void CoverForms::OnInputCheckRegisterEmail()
{
    if (registerEmail->Text().empty()) {
        registerEmail->Show(FormField::Mark::None);
        return registerEmail->Remind(TextOf(57));
    }
    Check({ .field = registerEmail, .isRight = IsEmail(registerEmail->Text()), .fails = Red(58), .passes = Plain(59), .ask = SDK::CheckMail, .refused = As::Red });
}

void CoverForms::OnInputCheckRegister2Account()
{
    Check({ .field = register2Mobile, .isRight = IsMobile(register2Mobile->Text()), .fails = Tip(71), .ask = SDK::CheckMobile, .clears = register2Mobile });
}

void CoverForms::OnInputCheckRegister2Password()
{
    Check({ .field = register2Password, .isRight = Has(register2Password->Text(), 6), .fails = Tip(55) });
}

void CoverForms::OnInputCheckRegister2Password2()
{
    Check({ .field = register2Password2, .isRight = register2Password->Text() == register2Password2->Text(), .fails = Red(56), .passes = Plain(0) });
}

void CoverForms::OnInputCheckRegister2Token()
{
    Check({ .field = register2Token, .isRight = Has(register2Token->Text(), 4, 4), .fails = Tip(65),
        .ask = [mobile = register2Mobile->Text()](Component& asks, const std::string& token, SDK::Done success, SDK::Failed fail) {
            SDK::CheckToken2(asks, mobile, token, std::move(success), std::move(fail));
        }, .clears = register2Mobile });
}

void CoverForms::OnInputCheckForgetPwdAccount()
{
    Check({ .field = forgetAccount, .isRight = Has(forgetAccount->Text(), 4, 12), .fails = Tip(67), .passes = Tip(68), .ask = SDK::CheckUserName2 });
}

void CoverForms::OnInputCheckForgetPwdCode()
{
    Check({ .field = forgetToken, .isRight = Has(forgetToken->Text(), 4, 4), .fails = Tip(65),
        .ask = [account = forgetAccount->Text()](Component& asks, const std::string& token, SDK::Done success, SDK::Failed fail) {
            SDK::CheckToken(asks, account, token, std::move(success), std::move(fail));
        }, .clears = forgetAccount });
}

void CoverForms::OnInputCheckForgetPwdPassword()
{
    Check({ .field = forgetPassword, .isRight = Has(forgetPassword->Text(), 6), .fails = Red(55), .passes = Plain(43) });
}

void CoverForms::OnInputCheckForgetPwdPassword2()
{
    Check({ .field = forgetPassword2, .isRight = forgetPassword->Text() == forgetPassword2->Text(), .fails = Red(56), .passes = Plain(0) });
}

void CoverForms::OnInputCheckBoundMobile()
{
    Check({ .field = boundMobile, .isRight = IsMobile(boundMobile->Text()), .fails = Red(71), .passes = Plain(72), .ask = SDK::CheckMobile, .refused = As::Red, .clears = boundMobile });
}

void CoverForms::OnInputCheckBoundMobileToken()
{
    Check({ .field = boundToken, .isRight = Has(boundToken->Text(), 4, 4), .fails = Red(65), .passes = Plain(69),
        .ask = [mobile = boundMobile->Text()](Component& asks, const std::string& token, SDK::Done success, SDK::Failed fail) {
            SDK::CheckToken2(asks, mobile, token, std::move(success), std::move(fail));
        }, .refused = As::Red, .clears = boundMobile });
}
