#include "data/activities/signport.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

// Costumes with a limited duration: the player gets a warning before they expire, and they are taken off afterwards.

namespace {

constexpr int32_t day = 86'400;

/// Returns the names of the main role's costumes that expire within a day or have already expired.
std::string EndingCostumes()
{
    const auto role = DataPort::user->Role();
    const int32_t now = Singleton::Instance()->curServerTime();
    std::string names;
    for (const auto& dress : DataPort::dress->GetUserDresses()) {
        const auto row = dress->BaseDress();
        if (dress->isgain && row && !row->IsForGood() && role && row->sex == role->BasePet()->sex && dress->validtime - now < day)
            names += row->name + "  ";
    }
    return names;
}

/// Shows the warning once a day, after the first login.
void WarnOfEndingCostumes()
{
    const std::string names = EndingCostumes();
    if (names.empty() || !std::exchange(DataPort::user->GetUser()->firstLoginDay, false))
        return;
    using M::Language;
    TipPort::ViewAnswerVO({ .title = Language::DebugGet(5008), // "Notice"
        .content = Language::DebugGet(19025) + "\n<color=gold>" + names + "</color>", // "These costumes have expired, or…"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(19026), // "View"
        .cancelBtnName = Language::DebugGet(19027), // "Later"
        .onEnter = [] { MainController::OpenUI("DressUp"); } });
}

/// Warns when the player arrives in the main screen. If today's sign-in is still due, its screen opens then, and the warning follows when
/// that screen closes.
const bool expiry = MainController::OnArrival("CostumeExpiry", [] {
    if (!DataPort::sign->HasSignBuyMth())
        WarnOfEndingCostumes();
}) && MainController::OnSwitching([](const std::string& viewName, bool isClosing) {
    const bool isSignIn = viewName == UIViewName::SIGN || viewName == UIViewName::SIGN_MTH_PANEL || viewName == UIViewName::PANELSIGN;
    if (isClosing && isSignIn && !TeachStepManage::IsTeach())
        WarnOfEndingCostumes();
});

}

/// Checks every few seconds whether a worn costume has expired. It stops when there is none with a limited duration.
class CostumeClock : public Component {
public:
    void Look();

private:
    void OnStart() override
    {
        DataPort::dress->onValueChanged.Add(*this, &CostumeClock::Begin);
        Begin();
    }
    void Begin();
    void OnDropped();

    bool isAsking_ = false;
};
DESCRIBE(CostumeClock, Look)

namespace {

const bool clock_ = MainController::OnArrival("CostumeClock", [] { MainController::instance()->object->Add<CostumeClock>(); });

}

void CostumeClock::Begin()
{
    CancelLater("Look");
    Repeat(0, 5, "Look");
}

/// Looks whether a worn costume has expired, and if so tells the server.
void CostumeClock::Look()
{
    Ptr<User_dress> next; // the worn costume that expires first
    for (const auto& dress : DataPort::dress->GetUserDresses())
        if (dress->isequip && dress->validtime != -1 && (!next || dress->validtime < next->validtime))
            next = dress;
    if (!next)
        return CancelLater("Look");
    if (isAsking_ || Singleton::Instance()->curServerTime() < next->validtime)
        return;
    isAsking_ = true;
    Request("Dress.drop", { { "did", next->did } }).Quietly().Send(*this, &CostumeClock::OnDropped, [](CostumeClock& clock) {
        clock.isAsking_ = false;
    });
}

/// Called when the server has taken the expired costume off.
void CostumeClock::OnDropped()
{
    isAsking_ = false;
    TipPort::ViewSys(M::Language::DebugGet(19028)); // "A costume has expired."
    DataPort::redMessage->UpdateMessageByName("hero");
}
