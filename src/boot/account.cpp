#include "account.h"

#include "core/globaldata.h"
#include "core/prefs.h"
#include "data/tables/language.h"
#include "features/options/options.h"
#include "ui/common/tipport.h"
#include "ui/framework/maincontroller.h"

DESCRIBE(Account, tabController, tabName, tabPassword, panelName, panelPassword, panelMobile, panelForgot, mobileBoundedHide, mobileBoundedShow,
    accountBoundedHide, txtStatus, toggleAgree, registerAccount, registerPassword, registerPassword2, registerEmail, register2Mobile, register2Token,
    register2Password, register2Password2, changeOld, changeNew, changeNew2, forgetAccount, forgetToken, forgetPassword, forgetPassword2,
    boundMobile, boundToken, btnCode2, btnCodeMail, btnCodePhone, btnCodeBound, OnTab, OnClickAccountRegister, OnClickAccountRegister2,
    OnClickAccountRegister22, OnChangePwd, OnClickOpenDeclare, OnClickClose, OnClickSendVarificationCode, OnClickSendVarificationCode2,
    OnClickSendVarificationCode3, OnClickSendVarificationCodeBoundMobile, OnInputCheckRegisterAccount, OnInputCheckRegisterPassword,
    OnInputCheckRegisterPassword2, OnInputCheckRegisterEmail, OnInputCheckRegister2Account, OnInputCheckRegister2Password,
    OnInputCheckRegister2Password2, OnInputCheckRegister2Token, OnInputCheckForgetPwdAccount, OnInputCheckForgetPwdCode,
    OnInputCheckForgetPwdPassword, OnInputCheckForgetPwdPassword2, OnInputCheckBoundMobile, OnInputCheckBoundMobileToken, OnChangeOldWd,
    OnChangeNewWd, OnChangeNewEntWd)

std::string Account::TextOf(int32_t id) const { return M::Language::DebugGet(id); }

void Account::OnStart() { updateUI(); }

void Account::OnClickClose() { MainController::CloseUI(object->name); }

void Account::OnTab(int32_t tab)
{
    panelMobile->Shown(tab == 0);
    panelName->Shown(tab == 1);
    panelPassword->Shown(tab == 2);
    panelForgot->Shown(tab == 3);
}

/// What the account service knows of this account decides what can be done.
void Account::updateUI()
{
    const bool hasMobile = !SDK::mobile.empty() && SDK::mobile != "0", isGuest = SDK::isVisitor;
    mobileBoundedHide->Shown(!hasMobile);
    mobileBoundedShow->Shown(hasMobile);
    register2Mobile->Text(hasMobile ? SDK::mobile : register2Mobile->Text());
    register2Mobile->Locked(hasMobile);
    hasMobile ? register2Mobile->Warn(TextOf(38060)) : register2Mobile->Remind(TextOf(38061));

    tabName->Shown(isGuest);
    tabPassword->Shown(!isGuest);
    tabController->Chosen(0);
    OnTab(0);
    txtStatus->text = TextOf(isGuest ? 38027 : 38062);
    accountBoundedHide->Shown(isGuest);
    register2Password->Shown(isGuest);
    register2Password2->Shown(isGuest);
    registerAccount->Text(isGuest ? "" : SDK::username);
    for (const auto& field : { registerAccount, registerPassword, registerPassword2 })
        field->Locked(!isGuest);
    isGuest ? registerAccount->Remind(TextOf(38064)) : registerAccount->Warn(TextOf(38063));

    // The service gives accounts without an address one of its own.
    const bool hasEmail = !SDK::email.empty() && !SDK::email.ends_with(GlobalData::I()->accountDomain);
    registerEmail->Text(hasEmail ? SDK::email : "");
    registerEmail->Locked(hasEmail);
    hasEmail ? registerEmail->Warn(TextOf(38065)) : registerEmail->Remind(TextOf(38066));
}

// ---- What can be done ----

void Account::Said(int32_t text)
{
    TipPort::ViewSys(TextOf(text));
    updateUI();
}

void Account::OnClickAccountRegister()
{
    const std::string name = registerAccount->Text(), password = registerPassword->Text();
    const int32_t wrong = SDK::currentAccount().empty() || SDK::currentPassword().empty() ? 38067
        : !Has(name, 4)                                                                   ? 38068
        : !Has(password, 6)                                                               ? 38069
        : password != registerPassword2->Text()                                           ? 38046
        : !toggleAgree->On()                                                              ? 38047
                                                                                          : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::ChangeName(*this, { SDK::currentAccount(), SDK::currentPassword(), name, password, registerEmail->Text() }, [=, self = Ref<Account>(*this)] {
        SDK::addHistory(name, password);
        Options::pwInit = password;
        self->Said(38044);
    }, [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

void Account::OnClickAccountRegister2()
{
    const std::string mobile = register2Mobile->Text(), password = SDK::currentPassword();
    const int32_t wrong = !IsMobile(mobile)                              ? 38070
        : !Has(password, 6)                                              ? 38069
        : !Has(register2Token->Text(), 4, 4)                             ? 38071
        : !toggleAgree->On()                                             ? 38047
        : register2Password->Text() != register2Password2->Text()        ? 38046
                                                                         : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::BoundMobile(*this, SDK::currentAccount(), password, mobile, register2Token->Text(), [=, self = Ref<Account>(*this)] {
        Options::pwInit = password;
        self->Said(38072);
    }, [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

void Account::OnClickAccountRegister22()
{
    const std::string mobile = register2Mobile->Text();
    const int32_t wrong = !IsMobile(mobile) ? 38070 : !Has(register2Token->Text(), 4, 4) ? 38071 : !toggleAgree->On() ? 38047 : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::UnBoundMobile(*this, mobile, register2Token->Text(), [self = Ref<Account>(*this)] { self->Said(38087); },
        [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Wherever this device keeps the old password, it keeps the new one then.
void Account::OnChangePwd()
{
    const std::string password = changeNew->Text();
    if (!Has(changeOld->Text(), 6) || !Has(password, 6))
        return TipPort::ViewSys(M::Language::Get(Has(changeOld->Text(), 6) ? 38042 : 38041, { "6" }));
    if (password != changeNew2->Text())
        return TipPort::ViewSys(TextOf(38086));
    SDK::ChangePassword(*this, changeOld->Text(), password, [password, self = Ref<Account>(*this)] {
        SDK::changeHistory(SDK::account, password);
        Options::pwInit = password;
        TipPort::ViewSys(self->TextOf(38044));
    }, [self = Ref<Account>(*this)](const json::object& failure) { self->Refused(failure); });
}

// ---- Codes ----

void Account::OnClickSendVarificationCode()
{
    if (!Has(forgetAccount->Text(), 4))
        return TipPort::ViewSys(TextOf(38068));
    SendCode(btnCodeMail, SDK::SendCode, forgetAccount->Text(), 38076);
}

void Account::OnClickSendVarificationCode3() { SendCode(btnCodePhone, SDK::SendCode3, forgetAccount->Text(), 38077); }

void Account::OnClickSendVarificationCode2()
{
    if (!IsMobile(register2Mobile->Text()))
        return TipPort::ViewSys(TextOf(38082));
    SendCode(btnCode2, SDK::SendCode2, register2Mobile->Text(), 38089);
}

void Account::OnClickSendVarificationCodeBoundMobile()
{
    if (!IsMobile(boundMobile->Text()))
        return TipPort::ViewSys(TextOf(38082));
    SendCode(btnCodeBound, SDK::SendCode2, boundMobile->Text(), 38089);
}

// ---- Fields ----

void Account::CheckPassword(Ref<FormField> field, int32_t wrong, int32_t right)
{
    Check({ .field = field, .isRight = Has(field->Text(), 6), .fails = Red(wrong), .passes = Plain(right) });
}

void Account::CheckRepeated(Ref<FormField> field, Ref<FormField> first, int32_t wrong)
{
    Check({ .field = field, .isRight = field->Text() == first->Text(), .fails = Red(wrong), .passes = Plain(0) });
}

void Account::CheckMobile(Ref<FormField> field)
{
    Check({ .field = field, .isRight = IsMobile(field->Text()), .fails = Red(38082), .passes = Plain(38083), .ask = SDK::CheckMobile, .refused = As::Red });
}

void Account::CheckToken(Ref<FormField> field, Ref<FormField> mobile)
{
    Check({ .field = field, .isRight = Has(field->Text(), 4, 4), .fails = Red(38071), .passes = Plain(38080),
        .ask = [number = mobile->Text()](Component& asks, const std::string& token, SDK::Done success, SDK::Failed fail) {
            SDK::CheckToken2(asks, number, token, std::move(success), std::move(fail));
        }, .refused = As::Red, .clears = mobile });
}

void Account::OnInputCheckRegisterAccount()
{
    Check({ .field = registerAccount, .isRight = Has(registerAccount->Text(), 4), .fails = Red(38073), .passes = Plain(38049), .ask = SDK::CheckUserName, .refused = As::Red });
}

void Account::OnInputCheckRegisterEmail()
{
    if (registerEmail->Text().empty()) {
        registerEmail->Show(FormField::Mark::None);
        return registerEmail->Remind(TextOf(38075));
    }
    Check({ .field = registerEmail, .isRight = IsEmail(registerEmail->Text()), .fails = Red(38052), .passes = Plain(38053), .ask = SDK::CheckMail, .refused = As::Red });
}

/// Here a free name is the wrong one: there is no such account. The service says "taken" with the code 1009.
void Account::OnInputCheckForgetPwdAccount()
{
    const auto ask = [](Component& asks, const std::string& name, SDK::Done success, SDK::Failed fail) {
        SDK::CheckUserName(asks, name, [fail] { fail({ { "err", M::Language::DebugGet(38078) } }); }, [success, fail](const json::object& failure) {
            const json::value* code = failure.if_contains("code");
            code && *code == 1009 ? success() : fail(failure);
        });
    };
    Check({ .field = forgetAccount, .isRight = Has(forgetAccount->Text(), 4, 12), .fails = Red(38079), .passes = Plain(38079), .ask = ask, .refused = As::Red });
}

void Account::OnInputCheckForgetPwdCode()
{
    Check({ .field = forgetToken, .isRight = Has(forgetToken->Text(), 4, 4), .fails = Red(38071), .passes = Plain(38080),
        .ask = [name = forgetAccount->Text()](Component& asks, const std::string& token, SDK::Done success, SDK::Failed fail) {
            SDK::CheckToken(asks, name, token, std::move(success), std::move(fail));
        }, .refused = As::Red, .clears = forgetAccount });
}

void Account::OnInputCheckRegisterPassword() { CheckPassword(registerPassword, 38074); }
void Account::OnInputCheckRegister2Password() { CheckPassword(register2Password, 38074); }
void Account::OnInputCheckForgetPwdPassword() { CheckPassword(forgetPassword, 38074, 38081); }
void Account::OnChangeOldWd() { CheckPassword(changeOld, 38084); }
void Account::OnChangeNewWd() { CheckPassword(changeNew, 38085); }
void Account::OnInputCheckRegisterPassword2() { CheckRepeated(registerPassword2, registerPassword, 38043); }
void Account::OnInputCheckRegister2Password2() { CheckRepeated(register2Password2, register2Password, 38043); }
void Account::OnInputCheckForgetPwdPassword2() { CheckRepeated(forgetPassword2, forgetPassword, 38043); }
void Account::OnChangeNewEntWd() { CheckRepeated(changeNew2, changeNew, 38086); }
void Account::OnInputCheckRegister2Account() { CheckMobile(register2Mobile); }
void Account::OnInputCheckBoundMobile() { CheckMobile(boundMobile); }
void Account::OnInputCheckRegister2Token() { CheckToken(register2Token, register2Mobile); }
void Account::OnInputCheckBoundMobileToken() { CheckToken(boundToken, boundMobile); }
