#include "features/options/optionsaccount.h"

#include "boot/sdk.h"
#include "data/tables/language.h"
#include "features/options/options.h"
#include "platform/regex/regex.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/tipport.h"

using M::Language;

DESCRIBE(OptionsAccount, closed, Close, conChangePwd, conRegisterVisitor, inputsChgPwd, inputsRegister, errorsChgPwd, registerChecks,
    registerReminders, togIsAgree, OnChangeOldWd, OnChangeNewWd, OnChangeNewEntWd, OnChangePwd, OnInputCheckRegisterAccount,
    OnInputCheckRegisterPassword, OnInputCheckRegisterPassword2, OnInputCheckRegisterEmail, OnClickRegisterVisitor)

namespace {

constexpr size_t LeastName = 4, LeastPassword = 6;

bool IsShort(const Ref<Input>& input, size_t least) { return values::Utf16Length(input->text) < least; }
std::string TooShort(int32_t id, size_t least) { return Language::DebugGet(id, { std::to_string(least) }); }
void Tip(const std::string& text) { TipPort::ViewSys(text); }

std::string ReasonOf(const json::object& failure)
{
    const json::value* reason = failure.if_contains("err");
    return reason ? values::TextForm(*reason) : Language::DebugGet(8033);
}

}

void OptionsAccount::Show(Form form)
{
    conChangePwd->Shown(form == Form::Password);
    conRegisterVisitor->Shown(form == Form::Visitor);
    for (const auto& inputs : { inputsChgPwd, inputsRegister })
        for (const Ref<Input>& input : inputs)
            input->text.clear();
    for (const auto& images : { errorsChgPwd, registerChecks })
        for (const Ref<Image>& image : images)
            image->Shown(false);
}

void OptionsAccount::Close() { closed(); }

// A new password.

void OptionsAccount::OnChangeOldWd() { errorsChgPwd[0]->Shown(IsShort(inputsChgPwd[0], LeastPassword)); }
void OptionsAccount::OnChangeNewWd() { errorsChgPwd[1]->Shown(IsShort(inputsChgPwd[1], LeastPassword)); }
void OptionsAccount::OnChangeNewEntWd()
{
    errorsChgPwd[2]->Shown(inputsChgPwd[2]->text != inputsChgPwd[1]->text || IsShort(inputsChgPwd[2], LeastPassword));
}

void OptionsAccount::OnChangePwd()
{
    const auto& [old, fresh, again] = std::tie(inputsChgPwd[0], inputsChgPwd[1], inputsChgPwd[2]);
    if (IsShort(old, LeastPassword))
        return Tip(TooShort(8024, LeastPassword));
    if (IsShort(fresh, LeastPassword))
        return Tip(TooShort(8025, LeastPassword));
    if (fresh->text != again->text)
        return Tip(Language::DebugGet(8026));
    SDK::ChangePassword(*this, old->text, fresh->text, [self = Keep(this), password = fresh->text] { self->Changed(password); },
        [](const json::object& failure) { Tip(SDK::Code2Msg(failure)); });
}

void OptionsAccount::Changed(const std::string& password)
{
    SDK::changeHistory(SDK::currentAccount(), password);
    Options::pwInit = password;
    Close();
    Tip(Language::DebugGet(8027));
}

// An account for a visitor.

void OptionsAccount::ViewCheck(size_t row, Check check, const std::string& reminder)
{
    static constexpr std::array pictures { "", "ui/check", "ui/close", "ui/gear" };
    registerChecks[row]->Shown(check != Check::None);
    registerChecks[row]->src = pictures[size_t(check)];
    registerReminders[row]->text = check == Check::Wrong ? fmt::format("<color=red>{}</color>", reminder) : reminder;
}

void OptionsAccount::OnInputCheckRegisterAccount()
{
    if (IsShort(inputsRegister[0], LeastName))
        return ViewCheck(0, Check::Wrong, Language::DebugGet(8031));
    ViewCheck(0, Check::Asking);
    const Keep<OptionsAccount> self(this);
    SDK::CheckUserName(*this, inputsRegister[0]->text, [self] { self->ViewCheck(0, Check::Correct, Language::DebugGet(8032)); },
        [self](const json::object& failure) { self->ViewCheck(0, Check::Wrong, ReasonOf(failure)); });
}

void OptionsAccount::OnInputCheckRegisterPassword()
{
    const bool isShort = IsShort(inputsRegister[1], LeastPassword);
    ViewCheck(1, isShort ? Check::Wrong : Check::Correct, isShort ? TooShort(8034, LeastPassword) : "");
}

void OptionsAccount::OnInputCheckRegisterPassword2()
{
    const bool differs = inputsRegister[2]->text != inputsRegister[1]->text;
    ViewCheck(2, differs ? Check::Wrong : Check::Correct, differs ? Language::DebugGet(8035) : "");
}

void OptionsAccount::OnInputCheckRegisterEmail()
{
    static const regex::Pattern address(R"(^\s*([A-Za-z0-9_-]+(\.\w+)*@(\w+\.)+\w{2,5})\s*$)");
    const std::string& email = inputsRegister[3]->text;
    if (email.empty())
        return ViewCheck(3, Check::None);
    if (!address.In(email))
        return ViewCheck(3, Check::Wrong, Language::DebugGet(8036));
    ViewCheck(3, Check::Asking);
    const Keep<OptionsAccount> self(this);
    SDK::CheckMail(*this, email, [self] { self->ViewCheck(3, Check::Correct, Language::DebugGet(8037)); },
        [self](const json::object& failure) { self->ViewCheck(3, Check::Wrong, ReasonOf(failure)); });
}

void OptionsAccount::OnClickRegisterVisitor()
{
    const std::string &name = inputsRegister[0]->text, &password = inputsRegister[1]->text, &email = inputsRegister[3]->text;
    if (IsShort(inputsRegister[0], LeastName))
        return Tip(TooShort(8024, LeastName));
    if (IsShort(inputsRegister[1], LeastPassword))
        return Tip(TooShort(8025, LeastPassword));
    if (password != inputsRegister[2]->text)
        return Tip(Language::DebugGet(8029));
    if (!togIsAgree->On())
        return Tip(Language::DebugGet(8030));
    SDK::ChangeName(*this, { SDK::currentAccount(), SDK::currentPassword(), name, password, email },
        [self = Keep(this), name, password] {
            SDK::addHistory(name, password);
            self->Changed(password);
        },
        [](const json::object& failure) { Tip(SDK::Code2Msg(failure)); });
}
