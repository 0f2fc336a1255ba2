#include "ui/common/getway/tipgoto.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "game/uiviewname.h"
#include "platform/world.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <deque>

DESCRIBE(TipGoto, strip, txtInfo, imgIcon, flower, btnGoto, OnClickGoto)

namespace {

constexpr double apart = 1; // seconds between two pieces of news

std::deque<Ptr<TipGotoData>> waiting;
Ptr<TipGotoData> treasure; // the treasure news that was visible when the notice bar was hidden
double treasureEnds = 0;
bool isHidden = false;
const bool forgets = DataPort::OfAccount([] {
    waiting.clear();
    treasure = nullptr;
    isHidden = false;
});

/// Opens the news behind all open windows, as it must not cover what the player is doing.
void Open(Ptr<TipGotoData> news)
{
    OpenTip(UIViewName::TIP_GOTO, std::move(news), UIController::Canvas(), [](Ref<GameObject> window) { window->transform->Index(0); });
}

Ptr<TipGotoData> TakeNext()
{
    const auto next = waiting.front();
    waiting.pop_front();
    return next;
}

}

void TipGoto::Show(Ptr<TipGotoData> news)
{
    if (isHidden || !news)
        return;
    if (news->tipGotoType == TipGotoType::Flower999 && IsTipStanding(UIViewName::TIP_GOTO)) {
        constexpr size_t most = 5; // the most news about flowers that wait, as somebody may send flowers for hours and under many names
        const auto isSame = [&news](const auto& other) { return other->info == news->info; };
        if (waiting.size() < most && std::ranges::none_of(waiting, isSame))
            waiting.push_back(std::move(news));
    } else
        Open(std::move(news));
}

void TipGoto::SetShowHide(bool isShown)
{
    isHidden = !isShown;
    const bool isStanding = IsTipStanding(UIViewName::TIP_GOTO);
    if (isShown)
        return isStanding ? void() : ShowAgain();
    if (isStanding)
        UIViewManager::FindPanel(UIViewName::TIP_GOTO)->object->Find<TipGoto>()->KeepTreasure();
    UIViewSwitcher::SetState(UIViewName::TIP_GOTO, ViewState::Hide);
}

/// Remembers the treasure news that are visible now, so that they can reappear with the notice bar.
void TipGoto::KeepTreasure()
{
    treasure = data && data->tipGotoType == TipGotoType::GulfTreasure ? data : nullptr;
    treasureEnds = until_;
}

/// Shows the next waiting news, or else the treasure that was hidden with the bar, if its time isn't over and the hunt is still open.
void TipGoto::ShowAgain()
{
    const auto kept = std::exchange(treasure, nullptr);
    const double left = treasureEnds - TheWorld().clock.Now();
    if (!waiting.empty())
        return Open(TakeNext());
    if (!kept || left <= 0 || !UIViewManager::HasPanelActiv(UIViewName::GULFTREASURE))
        return;
    const auto rest = New<TipGotoData>(*kept);
    rest->closeTime = int32_t(std::ceil(left));
    Open(rest);
}

void TipGoto::UpdateUI()
{
    const bool isFlower = data->tipGotoType == TipGotoType::Flower999;
    txtInfo->text = data->info;
    flower->Shown(isFlower);
    imgIcon->Shown(!isFlower && !data->sprIcon.empty());
    imgIcon->src = data->sprIcon;
    btnGoto->Shown(data->isShowBtn);
    strip->Shown(true);
    strip->shift.x = 700;
    world.tweens.To(*strip, &Widget::shift, glm::vec2(0), 0.5).With(Ease::CubicOut);
    until_ = world.clock.Now() + data->closeTime;
}

void TipGoto::OnFrame()
{
    if (flower->Shown()) { // lets the flower swing and pulsate
        const double time = world.clock.Now();
        flower->turn = 18 * float(std::sin(time * 2.6));
        flower->scale = glm::vec2(1 + 0.12f * float(std::sin(time * 4)));
    }
    if (data && world.clock.Now() >= until_)
        End();
}

/// Hides the news for a moment, then shows the next ones, or closes the window if there are none.
void TipGoto::End()
{
    if (strip->Shown() && !waiting.empty()) {
        strip->Shown(false);
        until_ = world.clock.Now() + apart;
    } else if (!waiting.empty()) {
        Data(TakeNext());
    } else {
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
    }
}

void TipGoto::OnClickGoto()
{
    if (data->tipGotoType == TipGotoType::GulfTreasure)
        UISceneLoader::CreateWithMain("scene_gulftreasure", [](auto) { MainController::PlayBGSound(); }, "GulfTreasure");
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
}
