#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "features/shop/screens/draws/equipdraw.h"
#include "features/shop/screens/draws/treasuredraw.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

namespace {

/// The possible arguments of the screen.
enum Draw : int32_t { Chests, Free, Equipment = 4, StarParts };

}

/// The screen with all kinds of draws. It starts with the chests; another page has the draws that cost tickets. The button for the free
/// draw on the main screen opens it with `Free`.
class ChouCard : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnAfterShow() override { ShowTitleBackground(false); }
    void OnBeforeHide() override { ShowTitleBackground(true); }
    Any LeftWith() const override { return int32_t(tickets->Shown() ? Equipment : Chests); }
    static void ShowTitleBackground(bool isShown);
    void DrawFree();
    void OnCallEquip();
    void OnCloseTickets();
    void OnClickScore() { MainController::OpenUI("CardShop"); }
    void OnClickCollection() { MainController::OpenUI("CardDraw"); }

    Ref<LotteryDrawCardV2> treasures;
    Ref<LotteryDrawCard> tickets;
};
DESCRIBE(ChouCard, treasures, tickets, OnCallEquip, OnCloseTickets, OnClickScore, OnClickCollection)

/// Shows or hides the background of the title bar. It is hidden here, because the chests' picture continues behind the bar.
void ChouCard::ShowTitleBackground(bool isShown)
{
    if (const auto bar = MainTop::instances())
        bar->TopBgHandle(isShown);
}

/// Opens the page that the caller asked for: the chests, a free draw, or the draw of equipment and star parts.
void ChouCard::OnBeforeShow()
{
    Teach::StepNext("DrawCardStart");
    const Any data = GetPinelineData();
    const int32_t* kind = data.Value<int32_t>();
    treasures->Shown(true);
    tickets->Shown(false);
    if (!kind || *kind == Chests) {
        treasures->lotteryType = LotteryType::Common;
        treasures->OnClickReturnMain();
    } else if (*kind == Free) {
        DrawFree();
    } else if (*kind == Equipment || *kind == StarParts) {
        OnCallEquip();
    }
}

/// Requests the free draw, and shows its awards. Until the reply, the other chests are invisible.
void ChouCard::DrawFree()
{
    treasures->OnClickReturnMain();
    treasures->alpha = 0;
    WeakTip::onClickBtnNext(object, "OpenFreeBox"); // an event that tutorials may wait for
    Request("BoxFree.open")
        .Send(
            *this,
            [](ChouCard& screen, const json::object& reply) {
                screen.treasures->alpha = 1;
                if (const json::value* awards = reply.if_contains("awards"))
                    screen.treasures->ShowFree(values::TextForm(*awards));
            },
            [](ChouCard& screen) { screen.treasures->alpha = 1; });
}

/// Opens the page with the draws that cost tickets.
void ChouCard::OnCallEquip()
{
    treasures->Shown(false);
    tickets->Shown(true);
    tickets->OnClickReturnMain();
}

void ChouCard::OnCloseTickets()
{
    tickets->Shown(false);
    treasures->Shown(true);
    treasures->OnClickReturnMain();
}
