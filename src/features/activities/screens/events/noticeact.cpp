#include "features/activities/screens/events/noticeact.h"

#include "core/gameconfig.h"
#include "data/activities/records.h"
#include "data/activities/signport.h"
#include "data/base/dataport.h"
#include "data/social/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "features/activities/model/noticeactport.h"
#include "net/request.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/sceneutils.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(NoticeAct_Controller, isShow, pic, txtTitle, txtInfo, txtPage, leftBtn, rightBtn, openBtn, codeBtn, OnClickLeft, OnClickRight,
    OnClickOpen, OnClickKnow, OnClickClose, OnClickCode)

using M::Language;

namespace {

constexpr int32_t signTab = 3; // the tab of the sign-in in the activity hall

size_t Idx = 0; // index of the notice that is shown
bool isFirst = true; // true until the player closes this screen for the first time since the login

const bool forgets = DataPort::OfAccount([] {
    Idx = 0;
    isFirst = true;
});

/// The view that the button of a notice opens, with the argument for it.
struct Target {
    std::string_view func;
    const char* view;
    Any data;
};

/// Returns the screen and tab that a notice with this keyword opens, or null if the keyword is unknown.
const Target* FindTarget(std::string_view func)
{
    static const std::array<Target, 11> targets {
        // A number is the index of a tab in the activity hall; a text names an event in the screen of the running events.
        Target { "LimitShop", "ActivityYY", "limitShop" },
        { "SignNew", "Activity", signTab },
        { "TurnDisc", "ActivityYY", "TurnDisc" },
        { "OneYuan", "ActivityYY", "snatch" },
        { "NewRank", "Activity", int32_t(11) },
        { "Sign", "SignMthPanel", {} },
        { "Lucky", "ActivityYY", "luckyGame" },
        { "Bank", "Activity", int32_t(2) },
        { "Puzzle", "Activity", int32_t(10) },
        { "Charge", "Charge", {} },
        { "NewHappy", "ActivityCrazy", {} },
    };
    const auto* found = std::ranges::find(targets, func, &Target::func);
    return found == targets.end() ? nullptr : found;
}

const std::vector<Ptr<Base_noticeAct>>& Notices() { return DataPort::noticeAct->listData; }

void Enable(Button& button, bool isOn)
{
    button.grey = !isOn;
    button.touch = isOn ? Touchable::On : Touchable::Off;
}

}

bool NoticeAct_Controller::IsOpen_NoticeAct() { return DataPort::noticeAct && !Notices().empty(); }

void NoticeAct_Controller::OnBeforeShow()
{
    const auto& user = DataPort::noticeAct->userData;
    isShow->On(user && user->isAuto == 1);
    // With "Skip the news next time", the player needn't go through all notices.
    if (isShow->On())
        isFirst = false;
    codeBtn->Shown(GameConfig::canCDKey());
    ShowNotice();
}

/// Shows the current notice, or the first one if the list has become shorter since the last time.
void NoticeAct_Controller::ShowNotice()
{
    const size_t count = Notices().size();
    Idx = Idx < count ? Idx : 0;
    Enable(*leftBtn, count > 1 && (!isFirst || Idx > 0));
    Enable(*rightBtn, count > 1 && (!isFirst || Idx + 1 < count));
    Enable(*openBtn, count > 0);
    if (count == 0)
        return;
    const Base_noticeAct& notice = *Notices()[Idx];
    pic->src = "notice/" + notice.pic;
    pic->Shown(true);
    txtTitle->text = Language::DebugGet("activities/news" + notice.func);
    txtInfo->text = Language::DebugGet("activities/about" + notice.func);
    txtPage->text = fmt::format("{}/{}", Idx + 1, count);
}

/// Turns to another notice. When the screen opens for the first time, the notices end on both sides; later the last is followed by the
/// first.
void NoticeAct_Controller::Turn(int32_t by)
{
    const auto count = int32_t(Notices().size());
    const int32_t next = int32_t(Idx) + by;
    if (count == 0 || (isFirst && (next < 0 || next >= count)))
        return;
    Idx = size_t((next + count) % count);
    ShowNotice();
}

/// The button "OK": the first time after a login, this leads to the next notice. After the last one, and at any other time, it closes the
/// screen.
void NoticeAct_Controller::OnClickKnow()
{
    if (isFirst && Idx + 1 < Notices().size())
        return Turn(1);
    OnClickClose();
}

/// Opens the activity that the current notice advertises.
void NoticeAct_Controller::OnClickOpen()
{
    const Target* target = Idx < Notices().size() ? FindTarget(Notices()[Idx]->func) : nullptr;
    if (!target || !OpenFunc::IsOpen(target->view, target->data, /*isOpenTip=*/true))
        return;
    SavePreference();
    isFirst = false;
    Leave();
    MainController::OpenUI(target->view, { .data = target->data });
}

/// Closes the screen. The first time after the login, continues with a sign-in that is due.
void NoticeAct_Controller::OnClickClose()
{
    SavePreference();
    Leave();
    if (!std::exchange(isFirst, false))
        return;
    if (DataPort::sign->HasSignBuyServerOrDay(Port_sign::Week))
        MainController::OpenUI("Activity", { .data = signTab });
    else if (DataPort::sign->HasSignBuyMth() && OpenFunc::IsOpen("SignMthPanel"))
        MainController::OpenUI("SignMthPanel");
}

/// Opens the page on which players enter gift codes.
void NoticeAct_Controller::OnClickCode() { SystemOpen::SelectType("ConversionCode", UIController::CanvasFront()); }

/// Sends the player's setting. The screen may close before the reply comes.
void NoticeAct_Controller::SavePreference()
{
    const auto& user = DataPort::noticeAct->userData;
    if (isShow->On() != (user && user->isAuto == 1))
        Request("NoticeAct.updateNoticeAct", { { "isAuto", int32_t(isShow->On()) } }).Quietly().Finishes().Send(*this);
}

void NoticeAct_Controller::Leave()
{
    Idx = 0;
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
}
