#include "boot/cover/coverforms.h"

#include "boot/account/optionssession.h"
#include "boot/cover/cover.h"
#include "core/languagecoverdata.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(CoverForms, registerTabController, panelRegister, panelRegister2, OnClickRegister, OnClickForgot, OnClickBound, OnClickBackToLogin,
    OnClickRegisterTab, OnClickRegester2Skip, OnClickAccountRegisterAll, OnClickBoundMobile, boundMobile, boundToken, btnCodeBound,
    OnClickSendVarificationCodeBoundMobile, OnInputCheckBoundMobile, OnInputCheckBoundMobileToken)
DESCRIBE(CoverBack, leadsTo)

namespace {

enum Texts : int32_t {
    NoText = 0,
    NameRule = 42,
    PasswordRule = 43,
    NameTooShort = 49,
    PasswordTooShort = 50,
    AgreeFirst = 52,
    AtLeastSix = 55,
    PasswordsDiffer = 56,
    EmailIsForRecovery = 57,
    NotAnEmail = 58,
    AddressIsFine = 59,
    CodeIsMailed = 60,
    CodeIsSent = 61,
    CodeTooShort = 65,
    EnterAccount = 67,
    AccountFound = 68,
    CodeIsRight = 69,
    EnterNumber = 71,
    NumberIsFine = 72,
    CodeIsSentToPhone = 73,
    NotANumber = 74,
    LogInFirst = 75,
    PhoneIsBound = 76
};

}

void CoverBack::OnBackKey()
{
    if (!leadsTo.empty())
        UIViewSwitcher::SetState(leadsTo, ViewState::Show);
}

std::string CoverForms::TextOf(int32_t id) const { return LanguageCoverData::GetCover(id); }

// ---- Changing between forms ----

void CoverForms::OnClickRegister() { UIViewSwitcher::SetState("Account.Register", ViewState::Show); }

/// Opens the form for a forgotten password, with the account from the login form.
void CoverForms::OnClickForgot()
{
    if (const std::string typed = Cover::instance()->TypedAccount();
        std::exchange(forgotten_, typed) != typed || forgetAccount->Text().empty())
        forgetAccount->Text(typed);
    UIViewSwitcher::SetState("Account.Forgot", ViewState::Show);
}

/// Opens the form for a phone number. It is for the account that is in the login form.
void CoverForms::OnClickBound()
{
    SDK::makeCurrent(Cover::instance()->TypedAccount(), Cover::instance()->TypedPassword());
    UIViewSwitcher::SetState("Account.Bound", ViewState::Show);
}
void CoverForms::OnClickBackToLogin() { UIViewSwitcher::SetState("Account.Select", ViewState::Show); }

void CoverForms::OnClickRegisterTab(int32_t tabIndex)
{
    panelRegister->Shown(tabIndex != 1);
    panelRegister2->Shown(tabIndex == 1);
}

void CoverForms::OnClickRegester2Skip()
{
    UIViewSwitcher::SetState("Account.Register", ViewState::Show);
    registerTabController->Chosen(0);
}

// ---- New accounts ----

void CoverForms::OnClickAccountRegisterAll()
{
    registerTabController->Chosen() == 1 ? OnClickAccountRegister2() : OnClickAccountRegister();
}

/// Creates an account with a name.
void CoverForms::OnClickAccountRegister()
{
    const std::string account = registerAccount->Text(), password = registerPassword->Text();
    if (const int32_t wrong = MistakeInRegister())
        return TipPort::ViewSys(TextOf(wrong));
    SDK::Register(
        *this, account, password, registerEmail->Text(),
        [=, self = Ref<CoverForms>(*this)](const auto& uid, const auto& key) {
            VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_SignUp);
            self->Registered(account, password, uid, key);
        },
        [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Creates an account with a phone number.
void CoverForms::OnClickAccountRegister2()
{
    const std::string mobile = register2Mobile->Text(), password = register2Password->Text(), token = register2Token->Text();
    const int32_t wrong = !IsMobile(mobile)      ? NotANumber
        : !Has(password, 6)                      ? PasswordTooShort
        : password != register2Password2->Text() ? PasswordsDiffer
        : !Has(token, 4, 4)                      ? CodeTooShort
        : !toggleAgree->On()                     ? AgreeFirst
                                                 : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::Register2(
        *this, mobile, password, token,
        [=, self = Ref<CoverForms>(*this)](const auto& uid, const auto& key) { self->Registered(mobile, password, uid, key); },
        [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Logs in with the account that was just created.
void CoverForms::Registered(const std::string& account, const std::string& password, const std::string& uid, const std::string& key)
{
    ForgetForms();
    UIViewSwitcher::SetState("Account.Register", ViewState::Hide);
    Cover::instance()->EnterNew(account, password, uid, key);
}

/// Clears all fields, so that the next player doesn't see their content.
void CoverForms::ForgetForms()
{
    for (const Ref<FormField>& field : object->FindAll<FormField>(Look::Everywhere))
        field->Clear();
    toggleAgree->On(false);
}

// ---- Passwords and phone numbers ----

/// Connects the phone number to the account from the login form.
void CoverForms::OnClickBoundMobile()
{
    const std::string account = SDK::currentAccount(), password = SDK::currentPassword(), mobile = boundMobile->Text();
    const int32_t wrong = account.empty() || password.empty() ? LogInFirst
        : !IsMobile(mobile)                                   ? NotANumber
        : !Has(boundToken->Text(), 4, 4)                      ? CodeTooShort
                                                              : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::BoundMobile(
        *this, account, password, mobile, boundToken->Text(),
        [=, self = Ref<CoverForms>(*this)] { self->Changed(mobile, password, PhoneIsBound); },
        [self = Ref<CoverForms>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Called when a password was changed or a phone number connected: stores the login on this device, and shows the text with this number.
void CoverForms::Changed(const std::string& account, const std::string& password, int32_t text)
{
    ForgetForms();
    SDK::changeHistory(account, password);
    OptionsSession::pwInit = password;
    Cover::instance()->FillAccounts(); // the list now also contains the connected phone number
    SDK::makeCurrent(account, password); // this account is now in the login form, and other forms use it as well
    Cover::instance()->ShowLogin(account, password);
    TipPort::ViewSys(TextOf(text));
    OnClickBackToLogin();
}

// ---- Verification codes and fields ----

/// Sends a code to a phone number, unless another account already uses it.
void CoverForms::SendCodeToNew(const std::string& mobile)
{
    SDK::CheckMobile(
        *this, mobile, [self = Ref<CoverForms>(*this), mobile] { self->AccountForms::SendCodeToNew(mobile); },
        [self = Ref<CoverForms>(*this)](const json::object& failure) { TipPort::ViewSys(self->WhyNot(failure)); });
}

/// Returns the messages about the fields for a phone number and its verification code.
PhoneForm::PhoneWords CoverForms::PhoneSays() const
{
    return { .mobile = { Red(EnterNumber), Plain(NumberIsFine) },
        .token = { Red(CodeTooShort), Plain(CodeIsRight) },
        .wrongNumber = EnterNumber,
        .codeSent = CodeIsSentToPhone };
}

/// Returns the messages about all fields of the forms.
AccountForms::FormWords CoverForms::Says() const
{
    return { .account = { Tip(NameRule), {}, As::Tip },
        .password = { Tip(AtLeastSix) },
        .repeated = { Red(PasswordsDiffer), Plain(NoText) },
        .email = { Red(NotAnEmail), Plain(AddressIsFine) },
        .mobile = { Tip(EnterNumber), {}, As::Tip },
        .token = { Tip(CodeTooShort), {}, As::Tip },
        .forgetAccount = { Tip(EnterAccount), Tip(AccountFound), As::Tip },
        .forgetPassword = { Red(AtLeastSix), Plain(PasswordRule) },
        .noEmail = EmailIsForRecovery,
        .shortName = NameTooShort,
        .shortPassword = PasswordTooShort,
        .notRepeated = PasswordsDiffer,
        .wrongCode = CodeTooShort,
        .codeMailed = CodeIsMailed,
        .codeToPhone = CodeIsSent,
        .agreeFirst = AgreeFirst };
}
