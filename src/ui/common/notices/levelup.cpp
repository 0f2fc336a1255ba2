#include "ui/common/notices/levelup.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/unlocks/rows.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "sdk/records.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/awards/power.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/dialogs/tipevaluate.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/uiviewswitcher.h"
#include "ui/mainscreen/mainbuttons.h"

#include <fmt/format.h>

DESCRIBE(Tip_TeamLvUp, txt_lvOld, txt_lvNew, txt_newAction, txtGoOn, light, titleBand, medal, panel, next, cellParent, burst, ring, paper,
    Ready, OnClose)

namespace {

constexpr const char* name = "TipTeamLvUp";

/// Levels that were gained in a fight or while the player was away are celebrated on arrival in town.
const bool registered = MainController::OnArrival("LevelUp", [] { Tip_TeamLvUp::CheckOldLvUp(); });

User& Player() { return *DataPort::user->data; }

/// Returns the features that open with the levels after `from`, up to the player's level, in the order of the table.
std::vector<Ptr<Base_openFunc>> OpenedSince(int32_t from)
{
    std::vector<Ptr<Base_openFunc>> opened;
    for (const auto& row : Rows<Base_openFunc>().All())
        if (row->openType == Base_openFunc::ByLevel && row->lv > from && row->lv <= Player().lv)
            opened.push_back(row);
    return opened;
}

/// Returns the id of the feature whose guide starts after this level-up. If there is none, returns the guide stored in the player's record.
int32_t GuideAfter(int32_t level)
{
    const int32_t guided = WeakTip::getWeakID(level, Player().lv);
    return guided == -1 ? Player().weakID : guided;
}

/// Shows what new missions have brought the player in advance. While screens announce the new level, this waits until the last one closes.
void TellAdvance(const json::object& reply)
{
    const auto isOpen = [](const char* view) { return UIViewManager::FindStanding(view) != nullptr; };
    if (!isOpen(name) && !isOpen(UIViewName::TIP_OPEN_FUNC) && !isOpen("ActivityFirstImpulse")) // the last one is an offer in their place
        return void(TipPort::ShowAwards(reply));
    TipOpenFunc::lvUpCallBack = [reply, before = std::move(TipOpenFunc::lvUpCallBack)] {
        if (before)
            before();
        TipPort::ShowAwards(reply);
    };
}

/// Called when the server has noted the new level and the next guide. Begins that guide, unless another one is running.
void Confirmed(const json::object& reply)
{
    if (reply.contains("addWards"))
        TellAdvance(reply);
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_LvUp);
    if (Player().weakID == -1 || !MainController::instance() || WeakTip::jumpOpenFunc() != -1) // -1: no guide
        return;
    WeakTip::setVO(-1); // -1: the guide in the player's record
    WeakTip::onClickBtnNext({}, "Main");
}

/// Returns the stamina that the new levels brought. Returns 0 if the player has less than that, since their record doesn't contain it yet.
int32_t ActionSince(int32_t level)
{
    int32_t sum = 0;
    for (const auto& row : Rows<Base_exp>().All())
        if (row->lv > level && row->lv <= Player().lv)
            sum += row->addAction;
    return Player().action >= sum ? sum : 0;
}

}

bool Tip_TeamLvUp::CheckOldLvUp(std::function<void()> lvUpCallBack, bool isShowEff)
{
    if (!DataPort::user || !DataPort::user->data || Player().lv == Player().oldLv)
        return false;
    TipOpenFunc::lvUpCallBack = std::move(lvUpCallBack);
    SocketController::initLoadTip();
    toApiUpDataLV(isShowEff);
    return true;
}

bool Tip_TeamLvUp::isOpenIng() { return UIViewManager::HasPanelActiv(name); }

/// Shows the level-up screen if `isShowEff` is true. Tells the server that the player has seen the new level, and which guide begins now.
void Tip_TeamLvUp::toApiUpDataLV(bool isShowEff)
{
    const int32_t before = TipEvaluate::oldLv = Player().oldLv;
    if (isShowEff)
        TipPort::ViewTeamLvUp(before);
    SocketController::api("Main.UpOldLv", { { "weakID", GuideAfter(before) } }, &Confirmed, {}, Curtain::Hide);
}

/// Shows what the new level brings. For a second, clicks don't close the screen yet.
void Tip_TeamLvUp::UpdateUI()
{
    attention_ = world.Get<Attention>().Take(*this);
    // the next level may come while the screen is open
    from_ = view->viewState == ViewState::Show ? std::min(from_, Data()->oldLv) : Data()->oldLv;
    list = OpenedSince(from_);
    std::erase_if(list, [](const auto& row) { return row->tip() != 1; }); // those without a notice
    const int32_t gained = ActionSince(from_);
    txt_newAction->text = fmt::format("+{}", gained);
    txt_newAction->Parent()->Shown(gained > 0);
    ShowNumbers();
    ShowNext();
    isCanClick = false;
    txtGoOn->alpha = 0;
    CancelLater("Ready");
    Later(1, "Ready");
}

/// Animates the numbers: the old level falls out of the medal, and the new one jumps in.
void Tip_TeamLvUp::ShowNumbers()
{
    txt_lvOld->text = std::to_string(from_);
    txt_lvNew->text = std::to_string(Player().lv);
    Tweens& tweens = world.tweens;
    titleBand->scale = { 0.2f, 1 };
    tweens.To(*titleBand, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
    medal->scale = glm::vec2(0.2f);
    tweens.To(*medal, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
    light->scale = glm::vec2(0);
    tweens.To(*light, &Widget::scale, glm::vec2(1), 0.6).Delay(0.5).With(Ease::BackOut);
    tweens.To(*txt_lvOld, &Widget::shift, glm::vec2(0, 90), 0.25).Delay(0.45).With(Ease::QuadIn);
    tweens.To(*txt_lvOld, &Widget::alpha, 0.f, 0.25).Delay(0.45);
    txt_lvNew->alpha = 0;
    txt_lvNew->scale = glm::vec2(3);
    tweens.To(*txt_lvNew, &Widget::alpha, 1.f, 0.15).Delay(0.55);
    tweens.To(*txt_lvNew, &Widget::scale, glm::vec2(1), 0.25).Delay(0.55).With(Ease::QuadIn).Then(*this, [this] {
        medal->scale = glm::vec2(1.2f, 0.8f);
        world.tweens.To(*medal, &Widget::scale, glm::vec2(1), 0.7).With(Ease::ElasticOut);
        burst->Burst(90);
        ring->Burst(3);
        paper->Burst(60);
    });
    panel->alpha = 0;
    panel->shift = { 0, 50 };
    tweens.To(*panel, &Widget::alpha, 1.f, 0.3).Delay(0.8);
    tweens.To(*panel, &Widget::shift, glm::vec2(0), 0.35).Delay(0.8).With(Ease::BackOut);
    world.Get<audio::Mixer>().Play("MissionOK");
}

/// Shows the features that the next level unlocks, as a reason to go on playing.
void Tip_TeamLvUp::ShowNext()
{
    for (const Widget* old : std::vector(cellParent->Kids()))
        old->object->Destroy(When::Now);
    const auto coming = MainFuncTrailer::OpenListNextLv();
    next->Shown(!coming.empty());
    constexpr size_t room = 2;
    float height = 0;
    for (size_t i = 0; i < coming.size(); ++i) {
        const auto row = templates.Make<OpenFuncLvUpCell>("OpenFuncRow", *cellParent);
        row->setData(*coming[i]);
        row->w = panel->w;
        const float tall = row->Wanted().y + (i > 0 ? cellParent->gap : 0);
        height += i < room ? tall : i == room ? tall / 3 : 0; // a row that is cut off shows that there are more
    }
    cellParent->h = layout::Size(height);
}

void Tip_TeamLvUp::Ready()
{
    isCanClick = true;
    world.tweens.To(*txtGoOn, &Widget::alpha, 1.f, 0.3);
}

/// Closes the screen, and continues with the other news.
void Tip_TeamLvUp::OnClose()
{
    if (!std::exchange(isCanClick, false))
        return;
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (!list.empty())
        return TipPort::ViewOpenFunc(New<TipOpenFuncVO>(/*isOpen=*/true, list)); // the other news follow when that window closes
    if (UpDatePower::powerOld() < User_pet::UserFightPower())
        TipPort::ViewPowerUp();
    TipEvaluate::Show(&Tip_TeamLvUp::CB_CloseOther);
}

/// Continues what waited for the level-up screen to close: the tip about power, red dots, guides, and the caller's callback.
void Tip_TeamLvUp::CB_CloseOther()
{
    TipPowerUpV2::goOnPlay();
    DataPort::redMessage->UpdateMessageByName("all");
    WeakTip::onClickBtnNext({}, "TeamLvUp");
    Teach::ShowHideFinger(true); // the pointing finger of lessons
    if (const auto waiting = std::exchange(TipOpenFunc::lvUpCallBack, nullptr))
        waiting();
}
