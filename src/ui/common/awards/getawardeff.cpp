#include "ui/common/awards/getawardeff.h"

#include "data/equipment/rows.h"
#include "data/mounts/rows.h"
#include "data/tutorials/teachstepmanage.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/persons/ridemodel.h"
#include "ui/common/things/showmodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(GetAwardEff, stage, light, glow, rays, words, thing, cell, tr_equip, modelRide, txtName, txtGoOn, gathering, burst, ring, dust,
    Reveal, OnClickClose)

/// While the screen is open, further awards join its queue, and the screen isn't opened again.
static const bool joins = MainController::OnOpening(
    "GetAwardEff", [](std::string&, OpenOptions& options) { return !GetAwardEff::Join(options.data.Record<GetAwardEffVo>()); });

bool GetAwardEff::Join(Ptr<GetAwardEffVo> next)
{
    const auto shown = next ? UIViewManager::FindPanel("GetAwardEff") : nullptr;
    const auto show = shown && !UIViewManager::instance().IsLeaving(*shown) ? shown->object->Find<GetAwardEff>() : nullptr;
    if (show)
        show->next_.push_back(std::move(next));
    return bool(show);
}

/// Shows the weapon alone, without a hero who holds it. Better weapons shine more.
void GetAwardEff::ShowWeapon(const Base_equip& row)
{
    const std::string model = std::to_string(row.urlswf);
    ShowModel(tr_equip, "dressui/" + model, model, [quality = row.quality](const Ref<GameObject>& made) {
        const auto body = made->Find<stage::Body>();
        body->look = fmt::format("{} quality={}", body->look.text, quality);
    });
}

void GetAwardEff::UpdateUI()
{
    const bool isMount = Data()->type == 2; // 1 is a weapon, 0 other equipment
    const auto shown = isMount ? New<CommonCellData>(Any(Data()->base_Ride), 1) : New<CommonCellData>(Any(Data()->base_Equip), 1);
    // Weapons without a career can't be held by any hero, so they are shown as an icon.
    const bool isWeapon = Data()->type == 1 && Data()->base_Equip->career != 0;
    shown->hideNum = true;
    cell->Shown(!isMount && !isWeapon);
    cell->Data(shown);
    tr_equip->Shown(isWeapon);
    modelRide->Shown(isMount);
    if (isWeapon)
        ShowWeapon(*Data()->base_Equip);
    modelRide->Data(Data()->base_Ride);

    const std::string color = fmt::format("q{}", std::clamp(shown->quality, 0, 6));
    const theme::Color tint = theme::Mix(theme::Color::Read(color), {}, 0.2f);
    txtName->text = shown->name;
    txtName->color = "white " + color + "*1.3";
    for (const Ref<Widget>& part : { glow, rays, Ref<Widget>(gathering), Ref<Widget>(burst), Ref<Widget>(ring), Ref<Widget>(dust) })
        part->tint = tint;
    rays->Shown(shown->quality >= 3);
    attention_ = world.Get<Attention>().Take(*this);
    Gather(isMount || isWeapon ? 0.5 : 1);
}

/// Shows how light gathers where the award will appear.
void GetAwardEff::Gather(double seconds)
{
    isShown_ = false;
    cell->touch = Touchable::Through;
    world.tweens.Kill(*thing);
    dust->rate = 0;
    thing->alpha = words->alpha = txtGoOn->alpha = 0;
    light->scale = glm::vec2(0.1f);
    world.tweens.To(*light, &Widget::scale, glm::vec2(0.35f), seconds).With(Ease::QuadIn);
    gathering->rate = 9;
    world.Get<audio::Mixer>().Play("LightGathers");
    Later(seconds, "Reveal");
}

/// Lets the award appear in a burst of light. From now on, a click shows the next award, or closes the screen after the last one.
void GetAwardEff::Reveal()
{
    // during lessons, a tap on the cell does that, too, instead of opening its tip
    cell->touch = TeachStepManage::IsTeach() ? Touchable::Through : Touchable::On;
    gathering->rate = 0;
    burst->Burst(110);
    ring->Burst(3);
    dust->rate = 14;
    Tweens& tweens = world.tweens;
    tweens.To(*light, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
    thing->alpha = 1;
    thing->scale = glm::vec2(0.2f);
    tweens.To(*thing, &Widget::scale, glm::vec2(1), 0.8).With(Ease::ElasticOut);
    tweens.To(*thing, &Widget::shift, glm::vec2(0, -12), 1.6).Delay(0.8).With(Ease::SineInOut).ThereAndBack();
    words->shift = { 0, 40 };
    tweens.To(*words, &Widget::shift, glm::vec2(0), 0.4).Delay(0.3).With(Ease::BackOut);
    tweens.To(*words, &Widget::alpha, 1.f, 0.3).Delay(0.3);
    tweens.To(*txtGoOn, &Widget::alpha, 1.f, 0.4).Delay(0.9);
    world.Get<audio::Mixer>().Play("AwardFine");
    isShown_ = true;
}

/// Shows the next award in the queue, or closes the screen after the last one.
void GetAwardEff::OnClickClose()
{
    if (!std::exchange(isShown_, false))
        return;
    if (next_.empty())
        return MainController::CloseUI(object->name);
    const auto next = next_.front();
    next_.pop_front();
    Data(next);
}
