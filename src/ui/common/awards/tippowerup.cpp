#include "ui/common/awards/tippowerup.h"

#include "data/heroes/records.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/awards/power.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/views/uiviewmanager.h"

#include <fmt/format.h>

DESCRIBE(TipPowerUpV2, txt_powerTotal, band, flame, light, sparks, burst, Arrive, EventHide)

namespace {

constexpr double before = 1.3, after = 1.3; // seconds to read the gain, and then the sum
constexpr int32_t small = 100; // gains up to this one are counted in half the time

Ref<TipPowerUpV2> instance;

/// Returns whether a screen that celebrates something is open. Such a screen calls goOnPlay when it closes.
bool MustWait()
{
    return std::ranges::any_of(std::array { "TipTeamLvUp", UIViewName::TIP_OPEN_FUNC, UIViewName::CARDCOLLECTIONEFF, "HeroRisingStarUp" },
        [](const char* view) { return UIViewManager::HasPanelActiv(view); });
}

}

void TipPowerUpV2::ShowTip(Ref<GameObject> parent)
{
    if (User_pet::UserFightPower() == UpDatePower::powerOld())
        return; // the power hasn't changed since the last tip
    if (instance)
        instance->object->Destroy();
    TipLoader::Make("TipPowerUpV2", parent, [](Ref<GameObject> made) {
        if (User_pet::UserFightPower() == UpDatePower::powerOld())
            return made->Destroy();
        instance = made->Find<TipPowerUpV2>();
        instance->setData();
        MustWait() ? wait() : instance->Play();
    });
}

void TipPowerUpV2::wait()
{
    if (instance)
        instance->object->Active(false);
}

bool TipPowerUpV2::IsShown() { return instance && instance->object->Active(); }

void TipPowerUpV2::goOnPlay()
{
    if (!instance || instance->object->Active())
        return;
    instance->object->Active(true);
    instance->Play();
}

/// Sets the gain that the tip shows. It stays the same while the tip has to wait, even if the power grows further.
void TipPowerUpV2::setData()
{
    const int32_t power = User_pet::UserFightPower();
    powerOld = UpDatePower::powerOld();
    powerAdd = power - powerOld;
    UpDatePower::powerOld(power);
    Say(powerAdd);
}

/// Keeps the tip beside what the title bar shows: the filters for heroes begin further left than the currencies.
void TipPowerUpV2::OnFrame()
{
    const auto bars = MainBarShowHide::instance();
    x = bars && bars->HasSorting() ? 735 : 600;
}

/// Writes the total and, behind it, the part of the gain that hasn't been added yet.
void TipPowerUpV2::Say(int32_t left)
{
    const int32_t sum = powerOld + powerAdd - left;
    txt_powerTotal->text = fmt::format("{}<color=jade> + {}</color>", sum, left);
}

/// Stops the animations, so that a hidden tip starts from the beginning when it is shown again.
void TipPowerUpV2::OnDisable()
{
    for (const Ref<Widget>& part : { Ref<Widget>(*this), band, flame, light, Ref<Widget>(txt_powerTotal) })
        if (part)
            world.tweens.Kill(*part);
    CancelLater("EventHide");
    if (sparks)
        sparks->rate = 0;
}

void TipPowerUpV2::Play()
{
    Say(powerAdd);
    shift = { 0, 0 };
    txt_powerTotal->scale = glm::vec2(1);
    light->alpha = 0;
    band->scale = { 0.1f, 0.6f };
    world.tweens.To(*band, &Widget::scale, glm::vec2(1), 0.35).With(Ease::BackOut);
    flame->scale = glm::vec2(3);
    world.tweens.To(*flame, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BounceOut);
    alpha = 0;
    world.tweens.To(*this, &Widget::alpha, 1.f, 0.15);

    audio::Mixer& mixer = world.Get<audio::Mixer>();
    mixer.Play("PowerGrows", { .delay = 0.6 });
    mixer.Play("PowerCounts", { .delay = before });
    const double counting = powerAdd <= small ? 0.5 : 1;
    world.tweens
        .Value(*this, float(powerAdd), 0, counting,
            [this](float left) {
                sparks->rate = 60;
                Say(int32_t(left));
            })
        .Delay(before)
        .With(Ease::QuadInOut)
        .Then(*this, &TipPowerUpV2::Arrive);
}

/// Called when the whole gain has been added to the total. Shows light effects, and lets the tip rise and disappear.
void TipPowerUpV2::Arrive()
{
    sparks->rate = 0;
    burst->Burst(40);
    txt_powerTotal->scale = glm::vec2(1.35f);
    world.tweens.To(*txt_powerTotal, &Widget::scale, glm::vec2(1), 0.6).With(Ease::ElasticOut);
    light->alpha = 1;
    world.tweens.To(*light, &Widget::alpha, 0.f, 0.9);
    world.tweens.To(*this, &Widget::shift, glm::vec2(0, -50), 0.4).Delay(after - 0.4).With(Ease::QuadIn);
    world.tweens.To(*this, &Widget::alpha, 0.f, 0.4).Delay(after - 0.4);
    Later(after, "EventHide");
}

void TipPowerUpV2::EventHide() { object->Destroy(); }
