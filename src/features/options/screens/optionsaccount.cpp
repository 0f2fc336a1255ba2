#include "features/options/screens/optionsaccount.h"

#include "data/texts/language.h"
#include "features/options/screens/options.h"
#include "ui/common/notices/tipport.h"

using M::Language;

DESCRIBE(OptionsAccount, closed, Close, conChangePwd, conRegisterVisitor, changeOld, changeNew, changeNew2, registerAccount,
    registerPassword, registerPassword2, registerEmail, togIsAgree, OnChangeOldWd, OnChangeNewWd, OnChangeNewEntWd, OnChangePwd,
    OnInputCheckRegisterAccount, OnInputCheckRegisterPassword, OnInputCheckRegisterPassword2, OnInputCheckRegisterEmail,
    OnClickRegisterVisitor)

namespace {

constexpr size_t leastName = 4, leastPassword = 6;

std::string TooShort(int32_t id, size_t least) { return Language::DebugGet(id, { std::to_string(least) }); }

}

/// Returns a text of the form. The only number in these texts is the shortest length of a password.
std::string OptionsAccount::TextOf(int32_t id) const { return TooShort(id, leastPassword); }

void OptionsAccount::Show(Form form)
{
    conChangePwd->Shown(form == Form::Password);
    conRegisterVisitor->Shown(form == Form::Visitor);
    for (const auto& field : { changeOld, changeNew, changeNew2, registerAccount, registerPassword, registerPassword2, registerEmail })
        field->Clear();
}

// The form for a new password

/// Checks the old password that the player has typed.
void OptionsAccount::OnChangeOldWd()
{
    CheckPassword(changeOld, { Red(8024), Plain(0) }); // "At least {0} characters."
    if (Has(changeOld->Text(), leastPassword) && !Options::pwInit.empty() && changeOld->Text() != Options::pwInit)
        changeOld->Warn(SDK::Code2Msg("1016")); // the same message that the account service would send
}

// "The new password needs at least {0} characters."
void OptionsAccount::OnChangeNewWd() { CheckPassword(changeNew, { Red(8025), Plain(0) }); }

/// Checks the repetition of the new password.
void OptionsAccount::OnChangeNewEntWd()
{
    if (Has(changeNew2->Text(), leastPassword))
        CheckRepeated(changeNew2, changeNew, { Red(8026), Plain(0) }); // "The two new passwords differ."
    else
        CheckPassword(changeNew2, { Red(8025), Plain(0) }); // "The new password needs at least {0} characters."
}

void OptionsAccount::OnChangePwd()
{
    const std::string old = changeOld->Text(), password = changeNew->Text();
    if (!Has(old, leastPassword))
        return TipPort::ViewSys(TooShort(8024, leastPassword)); // "At least {0} characters."
    if (!Has(password, leastPassword))
        return TipPort::ViewSys(TooShort(8025, leastPassword)); // "The new password needs at least {0} characters."
    if (password != changeNew2->Text())
        return TipPort::ViewSys(Language::DebugGet(8026)); // "The two new passwords differ."
    SDK::ChangePassword(
        *this, old, password,
        [self = Keep(this), password] {
            SDK::changeHistory(SDK::currentAccount(), password);
            self->Changed(password);
        },
        [self = Keep(this)](const json::object& failure) { self->Refused(failure); });
}

void OptionsAccount::Changed(const std::string& password)
{
    Options::pwInit = password;
    Close();
    TipPort::ViewSys(Language::DebugGet(8027)); // "Changed."
}

// The form for a visitor who registers an account

void OptionsAccount::OnInputCheckRegisterAccount()
{
    Check({ .field = registerAccount,
        .isRight = Has(registerAccount->Text(), leastName),
        .fails = Red(8031), // "An account name needs at least 4 characters."
        .passes = Plain(8032), // "This name is available."
        .ask = SDK::CheckUserName,
        .refused = As::Red });
}

// "A password needs at least {0} characters."
void OptionsAccount::OnInputCheckRegisterPassword() { CheckPassword(registerPassword, { Red(8034), Plain(0) }); }
// "The two passwords differ."
void OptionsAccount::OnInputCheckRegisterPassword2() { CheckRepeated(registerPassword2, registerPassword, { Red(8035), Plain(0) }); }

/// Checks the e-mail address, which may be empty.
void OptionsAccount::OnInputCheckRegisterEmail()
{
    if (registerEmail->Text().empty())
        return registerEmail->Clear();
    Check({ .field = registerEmail,
        .isRight = IsEmail(registerEmail->Text()),
        .fails = Red(8036), // "This isn't a valid e-mail address."
        .passes = Plain(8037), // "This address can be used."
        .ask = SDK::CheckMail,
        .refused = As::Red });
}

/// Turns a visitor's account into one with a name and a password of the player's choice.
void OptionsAccount::OnClickRegisterVisitor()
{
    const std::string name = registerAccount->Text(), password = registerPassword->Text();
    if (!Has(name, leastName))
        return TipPort::ViewSys(TooShort(8024, leastName)); // "At least {0} characters."
    if (!Has(password, leastPassword))
        return TipPort::ViewSys(TooShort(8025, leastPassword)); // "The new password needs at least {0} characters."
    if (password != registerPassword2->Text())
        return TipPort::ViewSys(Language::DebugGet(8029)); // "The two passwords differ."
    if (IsNoEmail(registerEmail->Text()))
        return TipPort::ViewSys(Language::DebugGet(8036)); // "This isn't a valid e-mail address."
    if (!togIsAgree->On())
        return TipPort::ViewSys(Language::DebugGet(8030)); // "Please agree to the terms first."
    SDK::ChangeName(
        *this, { SDK::currentAccount(), SDK::currentPassword(), name, password, registerEmail->Text() },
        [self = Keep(this), name, password, visitor = SDK::currentAccount()] {
            SDK::removeHistory(visitor); // the visitor's account has a new name now
            SDK::addHistory(name, password);
            self->Changed(password);
        },
        [self = Keep(this)](const json::object& failure) { self->Refused(failure); });
}
