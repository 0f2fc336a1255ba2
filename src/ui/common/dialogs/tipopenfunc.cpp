#include "ui/common/dialogs/tipopenfunc.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/rows.h"
#include "net/socketserver.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/awards/power.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/dialogs/tipevaluate.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

DESCRIBE(TipOpenFunc, icon, icon2, textName, textName2, textInfo, textInfo2, txtGoOn, titleObj, objTipOpen, objNormal, medal, halo, words,
    burst, ring, AnimPlayComp, OnClickClose)

namespace {

const bool forgets = DataPort::OfAccount([] {
    TipOpenFunc::isShowPower = true;
    TipOpenFunc::lvUpCallBack = nullptr;
});

}

void TipOpenFunc::OnCreate()
{
    UIViewController::OnCreate();
    attention_ = world.Get<Attention>().Take(*this); // hides other guides until this window is gone, for whatever reason
}

void TipOpenFunc::OnDestroy() { isShowPower = true; }

/// Shows the features that were unlocked. If that fails, closes the window, as the player couldn't leave an empty one.
void TipOpenFunc::UpdateUI()
{
    const bool isAnnouncing = std::exchange(isOpen_, Data()->isOpen) && isOpen_;
    if (!isAnnouncing)
        list.clear();
    list.insert(list.end(), Data()->list.begin(), Data()->list.end());
    if (isAnnouncing)
        return; // they are shown after the present ones
    try {
        showBtn();
    } catch (const std::exception& error) {
        const int32_t level = DataPort::user && DataPort::user->data ? DataPort::user->data->lv : 0;
        // The text says that announcing a new feature has failed again.
        SocketServer::ReportErr(fmt::format("功能开启又出问题了:lv{} {}", level, error.what()));
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
        CB_Close(isShowPower);
    }
}

/// Shows the next feature of the list, or closes the window after the last one.
void TipOpenFunc::showBtn()
{
    if (list.empty())
        return UIViewSwitcher::SetState(object->name, ViewState::Hide);
    const auto row = list.front();
    list.erase(list.begin());
    if (!row->ico.empty())
        SetIcon(row->ico);
    textName->text = textName2->text = row->name2;
    textInfo->text = textInfo2->text = row->info;
    objTipOpen->Shown(Data()->isOpen);
    objNormal->Shown(!Data()->isOpen);
    if (Data()->isOpen)
        Announce();
}

void TipOpenFunc::SetIcon(const std::string& name)
{
    AssetBundleTrack::GetSetImageSprite(icon, "icon/func", name);
    AssetBundleTrack::GetSetImageSprite(icon2, "icon/func", name);
}

/// Animates the medal of a new feature: it falls spinning into its light, and then the feature's name appears.
void TipOpenFunc::Announce()
{
    isCanClick = false;
    txtGoOn->alpha = words->alpha = 0;
    Tweens& tweens = world.tweens;
    titleObj->scale = { 0.2f, 1 };
    tweens.To(*titleObj, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
    halo->scale = glm::vec2(0);
    tweens.To(*halo, &Widget::scale, glm::vec2(1), 0.5).Delay(0.45).With(Ease::BackOut);
    medal->alpha = 0;
    medal->scale = glm::vec2(0.1f, 3);
    medal->shift = { 0, -260 };
    tweens.To(*medal, &Widget::alpha, 1.f, 0.1).Delay(0.1);
    tweens.To(*medal, &Widget::shift, glm::vec2(0), 0.4).Delay(0.1).With(Ease::QuadIn);
    tweens
        .Value(*medal, 0, 1, 0.4,
            [medal = medal](float share) {
                medal->scale = { std::abs(std::cos((1 - share) * 9.42f)), 1 + 0.6f * (1 - share) }; // spins like a coin
            })
        .Delay(0.1)
        .With(Ease::Linear)
        .Then(*this, [this] {
            medal->scale = { 1.25f, 0.75f };
            world.tweens.To(*medal, &Widget::scale, glm::vec2(1), 0.7).With(Ease::ElasticOut);
            burst->Burst(70);
            ring->Burst(3);
        });
    words->shift = { 0, 30 };
    tweens.To(*words, &Widget::shift, glm::vec2(0), 0.35).Delay(0.65).With(Ease::QuadOut);
    tweens.To(*words, &Widget::alpha, 1.f, 0.35).Delay(0.65).Then(*this, &TipOpenFunc::AnimPlayComp);
    world.Get<audio::Mixer>().Play("FunctionOpens");
}

/// Called when the animation is over. From now on, a click shows the next feature, or closes the window after the last one.
void TipOpenFunc::AnimPlayComp()
{
    isCanClick = true;
    world.tweens.To(*txtGoOn, &Widget::alpha, 1.f, 0.3);
}

void TipOpenFunc::OnClickClose()
{
    if (!Data()->isOpen)
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
    else if (std::exchange(isCanClick, false))
        moveToEnd();
}

/// Shows the next feature or, after the last one, closes the window and continues with the other news.
void TipOpenFunc::moveToEnd()
{
    if (!list.empty())
        return showBtn();
    DataPort::redV2->UpdateAll();
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (UpDatePower::powerOld() < User_pet::UserFightPower())
        TipPort::ViewPowerUp();
    TipEvaluate::Show([isShowPower = isShowPower] { CB_Close(isShowPower); });
}

/// Continues what waited for this window to close. It is static, as the window may have been destroyed by then.
void TipOpenFunc::CB_Close(bool isPowerNext)
{
    if (const auto waiting = std::exchange(lvUpCallBack, nullptr))
        waiting();
    if (isPowerNext)
        TipPowerUpV2::goOnPlay();
    DataPort::redMessage->UpdateMessageByName("all");
    WeakTip::onClickBtnNext({}, "TipOpenFunc");
    Teach::ShowHideFinger(true); // the pointing finger of lessons, which a talk before this window may have hidden
}
