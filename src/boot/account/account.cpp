#include "boot/account/account.h"

#include "boot/account/optionssession.h"
#include "core/globaldata.h"
#include "data/texts/language.h"
#include "platform/values/convert.h"
#include "platform/values/utf8.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(Account, tabController, tabName, tabPassword, panelName, panelPassword, panelMobile, panelForgot, mobileBoundedHide,
    mobileBoundedShow, accountBoundedHide, txtStatus, changeOld, changeNew, changeNew2, OnTab, OnClickAccountRegister,
    OnClickAccountRegister2, OnClickAccountRegister22, OnChangePwd, OnClickClose, OnChangeOldWd, OnChangeNewWd, OnChangeNewEntWd)

namespace {

enum Texts : int32_t {
    NoText = 0,
    Guest = 38027,
    OldPasswordTooShort = 38041,
    NewPasswordTooShort = 38042,
    RepeatedDiffers = 38043,
    Succeeded = 38044,
    PasswordsDiffer = 38046,
    AgreeFirst = 38047,
    NameIsFree = 38049,
    NotAnEmail = 38052,
    AddressIsFine = 38053,
    NumberIsBound = 38060,
    BindANumber = 38061,
    HasAName = 38062,
    NameIsFixed = 38063,
    NameRule = 38064,
    EmailIsBound = 38065,
    EmailIsOptional = 38066,
    LogInFirst = 38067,
    NameTooShort = 38068,
    PasswordTooShort = 38069,
    NotANumber = 38070,
    CodeTooShort = 38071,
    PhoneIsBound = 38072,
    AtLeastFour = 38073,
    AtLeastSix = 38074,
    EmailIsForRecovery = 38075,
    CodeIsMailed = 38076,
    CodeIsSent = 38077,
    FourToTwelve = 38079,
    CodeIsRight = 38080,
    PasswordRule = 38081,
    WrongNumber = 38082,
    NumberIsFine = 38083,
    OldNeedsSix = 38084,
    NewNeedsSix = 38085,
    NewPasswordsDiffer = 38086,
    PhoneIsReleased = 38087,
    CodeIsSentToPhone = 38089
};

}

std::string Account::TextOf(int32_t id) const { return M::Language::DebugGet(id); }

void Account::OnStart() { updateUI(); }

void Account::OnClickClose() { MainController::CloseUI(object->name); }

void Account::OnTab(int32_t tab)
{
    panelMobile->Shown(tab == 0);
    panelName->Shown(tab == 1);
    panelPassword->Shown(tab == 2);
    panelForgot->Shown(tab == 3);
    toggleAgree->Parent()->Shown(tab < 2); // a password is changed without consent to the terms
}

/// Shows the parts of the screen that fit the account: whether it is a guest's, and whether it has a phone number and an address.
void Account::updateUI()
{
    const bool hasMobile = !SDK::mobile.empty() && SDK::mobile != "0", isGuest = SDK::isVisitor;
    mobileBoundedHide->Shown(!hasMobile);
    mobileBoundedShow->Shown(hasMobile);
    register2Mobile->Text(hasMobile ? SDK::mobile : register2Mobile->Text());
    register2Mobile->Locked(hasMobile);
    register2Mobile->Settle(hasMobile, TextOf(hasMobile ? NumberIsBound : BindANumber));

    tabName->Shown(isGuest);
    tabPassword->Shown(!isGuest);
    tabController->Chosen(0);
    OnTab(0);
    txtStatus->text = TextOf(isGuest ? Guest : HasAName);
    accountBoundedHide->Shown(isGuest);
    register2Password->Shown(isGuest);
    register2Password2->Shown(isGuest);
    registerAccount->Text(isGuest ? "" : SDK::username);
    for (const auto& field : { registerAccount, registerPassword, registerPassword2 })
        field->Locked(!isGuest);
    registerAccount->Settle(!isGuest, TextOf(isGuest ? NameRule : NameIsFixed));

    // The account service gives accounts without an e-mail address a generated one, which isn't shown.
    const bool hasEmail = !SDK::email.empty() && !SDK::email.ends_with(GlobalData::I()->accountDomain);
    registerEmail->Text(hasEmail ? SDK::email : "");
    registerEmail->Locked(hasEmail);
    registerEmail->Settle(hasEmail, TextOf(hasEmail ? EmailIsBound : EmailIsOptional));
}

// ---- Actions ----

/// Shows a message after a change of the account, and updates the screen.
void Account::Said(int32_t text)
{
    TipPort::ViewSys(TextOf(text));
    updateUI();
}

/// Gives a guest's account a name and a password of its own.
void Account::OnClickAccountRegister()
{
    const std::string name = registerAccount->Text(), password = registerPassword->Text();
    const int32_t wrong = SDK::currentAccount().empty() || SDK::currentPassword().empty() ? LogInFirst : MistakeInRegister();
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::ChangeName(
        *this, { SDK::currentAccount(), SDK::currentPassword(), name, password, registerEmail->Text() },
        [=, visitor = SDK::currentAccount(), self = Ref<Account>(*this)] {
            SDK::removeHistory(visitor); // the guest's old name is no longer valid
            SDK::addHistory(name, password);
            OptionsSession::pwInit = password;
            self->Said(Succeeded);
        },
        [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Links a phone number to the account. A guest also chooses a password.
void Account::OnClickAccountRegister2()
{
    const std::string mobile = register2Mobile->Text(), old = SDK::currentPassword();
    const std::string password = SDK::isVisitor ? register2Password->Text() : old;
    const int32_t wrong = !IsMobile(mobile)                        ? NotANumber
        : !Has(password, 6)                                        ? PasswordTooShort
        : !Has(register2Token->Text(), 4, 4)                       ? CodeTooShort
        : !toggleAgree->On()                                       ? AgreeFirst
        : SDK::isVisitor && password != register2Password2->Text() ? PasswordsDiffer
                                                                   : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    if (SDK::isVisitor && values::IsComposed(password)) // the service would refuse it only after it has linked the number
        return Refused({ { "code", "1015" } }); // the code for a password with characters of an input method
    SDK::BoundMobile(
        *this, SDK::currentAccount(), old, mobile, register2Token->Text(),
        [=, self = Ref<Account>(*this)] { self->OnBound(old, password); },
        [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Called when a phone number was connected to the account. A guest's account had a generated password, which is now replaced by the one
/// that the player has chosen.
void Account::OnBound(const std::string& old, const std::string& password)
{
    OptionsSession::pwInit = old;
    if (password == old)
        return Said(PhoneIsBound);
    SDK::removeHistory(SDK::username); // the guest's old name; from now on the phone number is the name of the account
    SDK::ChangePassword(
        *this, old, password,
        [password, self = Ref<Account>(*this)] {
            SDK::changeHistory(SDK::currentAccount(), password);
            OptionsSession::pwInit = password;
            self->Said(PhoneIsBound);
        },
        [self = Ref<Account>(*this)](const json::object& failure) {
            self->updateUI();
            self->Refused(failure);
        });
}

/// Separates the phone number from the account.
void Account::OnClickAccountRegister22()
{
    const std::string mobile = register2Mobile->Text();
    const int32_t wrong = !IsMobile(mobile)  ? NotANumber
        : !Has(register2Token->Text(), 4, 4) ? CodeTooShort
        : !toggleAgree->On()                 ? AgreeFirst
                                             : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::UnBoundMobile(
        *this, mobile, register2Token->Text(), [self = Ref<Account>(*this)] { self->Said(PhoneIsReleased); },
        [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Changes the password at the account service, and then wherever this device has stored it.
void Account::OnChangePwd()
{
    const std::string password = changeNew->Text();
    if (!Has(changeOld->Text(), 6) || !Has(password, 6))
        return TipPort::ViewSys(M::Language::Get(Has(changeOld->Text(), 6) ? NewPasswordTooShort : OldPasswordTooShort, { "6" }));
    if (password != changeNew2->Text())
        return TipPort::ViewSys(TextOf(NewPasswordsDiffer));
    SDK::ChangePassword(
        *this, changeOld->Text(), password,
        [password, self = Ref<Account>(*this)] {
            SDK::changeHistory(SDK::currentAccount(), password);
            OptionsSession::pwInit = password;
            TipPort::ViewSys(self->TextOf(Succeeded));
        },
        [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Stores the new password. The player can also have reset that of another account than the current one.
void Account::OnPasswordReset(const std::string& account, const std::string& password)
{
    SDK::changeHistory(account, password);
    if (SDK::currentPassword() == password)
        OptionsSession::pwInit = password;
    TipPort::ViewSys(TextOf(Succeeded));
}

// ---- Fields ----

/// Returns a check whether an account with a name exists.
AccountForm::Ask Account::IsThere() const
{
    // CheckUserName succeeds for a name that is free. Here that is a failure, because the account must exist; the code 1009 means that it
    // does.
    return [](Component& asks, const std::string& name, SDK::Done success, SDK::Failed fail) {
        SDK::CheckUserName(
            asks, name, [fail] { fail({ { "err", M::Language::DebugGet(38078) } }); }, // "There is no such account."
            [success, fail](const json::object& failure) {
                const json::value* code = failure.if_contains("code");
                code&& values::TextForm(*code) == "1009" ? success() : fail(failure);
            });
    };
}

/// Returns the messages about the fields for a phone number and its verification code.
PhoneForm::PhoneWords Account::PhoneSays() const
{
    return { .mobile = { Red(WrongNumber), Plain(NumberIsFine) },
        .token = { Red(CodeTooShort), Plain(CodeIsRight) },
        .wrongNumber = WrongNumber,
        .codeSent = CodeIsSentToPhone };
}

/// Returns the messages about all fields of the forms.
AccountForms::FormWords Account::Says() const
{
    return { .account = { Red(AtLeastFour), Plain(NameIsFree) },
        .password = { Red(AtLeastSix), Plain(NoText) },
        .repeated = { Red(RepeatedDiffers), Plain(NoText) },
        .email = { Red(NotAnEmail), Plain(AddressIsFine) },
        .mobile = PhoneSays().mobile,
        .token = PhoneSays().token,
        .forgetAccount = { Red(FourToTwelve), Plain(FourToTwelve) },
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

void Account::OnChangeOldWd() { CheckPassword(changeOld, { Red(OldNeedsSix), Plain(NoText) }); }
void Account::OnChangeNewWd() { CheckPassword(changeNew, { Red(NewNeedsSix), Plain(NoText) }); }
void Account::OnChangeNewEntWd() { CheckRepeated(changeNew2, changeNew, { Red(NewPasswordsDiffer), Plain(NoText) }); }
