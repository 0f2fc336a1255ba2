#include "boot/account/account.h"

#include "boot/account/optionssession.h"
#include "core/languagecoverdata.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(BoundMobile, OnClickBoundMobile, OnClickCloseUI, boundMobile, boundToken, btnCodeBound, OnClickSendVarificationCodeBoundMobile,
    OnInputCheckBoundMobile, OnInputCheckBoundMobileToken)

namespace {

enum Words : int32_t { LogInFirst = 1, WrongNumber, EnterCode, EnterNumber, NetworkFailed = 54, IsFree, CodeIsRight, IsBound, CodeSent };

}

std::string BoundMobile::TextOf(int32_t id) const { return M::Language::DebugGet(fmt::format("phone/{}", id)); }

std::pair<std::string, std::string> BoundMobile::CountDown() const
{
    return { " " + M::Language::DebugGet(38088), LanguageCoverData::GetCover(34) }; // "s"
}

void BoundMobile::OnClickCloseUI() { MainController::CloseUI(UIViewName::BOUND_MOBILE); }

/// Connects the phone number to the account that is logged in.
void BoundMobile::OnClickBoundMobile()
{
    const std::string password = SDK::currentPassword(), mobile = boundMobile->Text();
    const int32_t wrong = SDK::currentAccount().empty() || password.empty() ? LogInFirst
        : !IsMobile(mobile)                                                 ? WrongNumber
        : !Has(boundToken->Text(), 4, 4)                                    ? EnterCode
                                                                            : 0;
    if (wrong)
        return TipPort::ViewSys(TextOf(wrong));
    SDK::BoundMobile(
        *this, SDK::currentAccount(), password, mobile, boundToken->Text(),
        [password, self = Ref<BoundMobile>(*this)] {
            OptionsSession::pwInit = password;
            TipPort::ViewSys(self->TextOf(IsBound));
        },
        [self = Ref<BoundMobile>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Shows the service's reason in a dialog, which stays until the player closes it.
void BoundMobile::NotSent(const json::object& failure) { TipPort::ViewDialog(SDK::Code2Msg(failure)); }

/// Returns the messages about the fields for a phone number and its verification code.
PhoneForm::PhoneWords BoundMobile::PhoneSays() const
{
    return { .mobile = { Red(EnterNumber), Plain(IsFree) },
        .token = { Red(EnterCode), Plain(CodeIsRight) },
        .wrongNumber = EnterNumber,
        .codeSent = CodeSent };
}
