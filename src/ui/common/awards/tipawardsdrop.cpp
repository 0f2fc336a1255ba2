#include "ui/common/awards/tipawardsdrop.h"

#include "data/gems-items/rows.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/widgets/spriteeff.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(AwardDrop, icon, cell, glow, trail, burst, Fly)
DESCRIBE(TipAwardsDrop, icons, transDroppingTarget)

namespace {

constexpr float unit = 50, gravity = 9.81f * unit;

/// The picture for a dropped currency or item, and the counters to which it flies: in the title bar and on the main screen.
struct Slot {
    const char* picture;
    std::array<const char*, 2> counters;
};
constexpr Slot slots[] {
    { "money/gold", { "goldP", "gold" } },
    { "money/spar", { "sparP", "spar" } },
    { "money/action", { "actionP", "action" } },
    { "", { "btnBag", "btnBag" } },
};
constexpr size_t gold = 0, pearls = 1, stamina = 2, anyItem = 3; // the indices in `slots`

/// Returns the index in `slots` for an item. The ids 1, 2 and 4 are those of gold, pearls and stamina.
size_t SlotOf(const Base_item& item) { return item.id == 1 ? gold : item.id == 2 ? pearls : item.id == 4 ? stamina : anyItem; }

}

// ---- One picture ----

void AwardDrop::Show(Ptr<CommonCellData> data)
{
    icon->Shown(false);
    cell->Shown(true);
    cell->Data(std::move(data));
}

void AwardDrop::Throw(const TipAwardsDropVO& how, glm::vec2 from, float ground, glm::vec2 speed, float late)
{
    shift = from;
    ground_ = ground;
    speed_ = speed * unit;
    weight_ = how.gravityScale * gravity;
    flight_ = std::max(how.flyingSpeed, 1.f) * unit;
    wait_ = 0.2f;
    rest_ = how.flyingDelay + late;
    alpha = 0;
}

void AwardDrop::OnFrame()
{
    const float seconds = world.clock.Delta();
    if (isFlying_)
        return;
    if (wait_ > 0) {
        wait_ -= seconds;
        return;
    }
    alpha = 1;
    Fall(seconds);
    rest_ -= seconds;
    if (rest_ <= 0)
        Fly();
}

/// Moves the falling picture. It bounces a few times, each time lower, and is squashed for a moment where it lands.
void AwardDrop::Fall(float seconds)
{
    speed_.y += weight_ * seconds;
    shift += speed_ * seconds;
    turn += speed_.x * seconds * 0.6f;
    scale += (glm::vec2(1) - scale) * std::min(1.f, seconds * 14);
    if (shift.y < ground_)
        return;
    shift.y = ground_;
    if (speed_.y > 8 * unit) {
        scale = { 1.3f, 0.65f };
        speed_ *= glm::vec2(0.6f, -0.42f);
    } else {
        speed_ = { 0, 0 };
        turn = 0;
    }
}

/// Lets the picture fly to its counter in a curve, faster and faster.
void AwardDrop::Fly()
{
    isFlying_ = true;
    const Ref<Widget> to = target();
    const glm::vec2 from = shift, way = to->OnScreen().Middle() - Place().Middle() - from;
    const glm::vec2 bend = glm::vec2(-way.y, way.x) * (way.x < 0 ? 0.28f : -0.28f);
    const float seconds = std::max(0.45f, glm::length(way) / flight_);
    trail->rate = 70;
    glow->alpha = 1;
    world.tweens
        .Value(*this, 0, 1, seconds,
            [this, from, way, bend](float share) {
                shift = from + way * share + bend * (4 * share * (1 - share)); // bent most in the middle
                scale = glm::vec2(1 - 0.4f * share);
            })
        .With(Ease::QuadIn)
        .Then(*this, [this, to] {
            Arrive();
            if (!to)
                return;
            to->scale = glm::vec2(1.18f);
            world.tweens.Kill(*to, "welcome");
            world.tweens.To(*to, &Widget::scale, glm::vec2(1), 0.35).With(Ease::ElasticOut).Id("welcome");
        });
    world.Get<audio::Mixer>().Play("GoldPoint");
}

/// Hides the picture when it reaches its counter. Only its sparks stay for a moment.
void AwardDrop::Arrive()
{
    icon->Shown(false);
    cell->Shown(false);
    glow->Shown(false);
    trail->rate = 0;
    burst->Burst(14);
    object->Add<SpriteEff>()->setData(0.5f);
}

// ---- The view with all pictures ----

void TipAwardsDrop::UpdateUI()
{
    chance_.seed(Id() + uint32_t(thrown_));
    for (const std::string& award : values::Split(Data()->awards))
        Drop(award);
}

/// Drops a few pictures for an award, however large the amount is. Awards that aren't items, such as heroes, don't drop.
void TipAwardsDrop::Drop(const std::string& award)
{
    const auto data = New<CommonCellData>(award);
    const auto item = data->originData.Record<Base_item>();
    if (!item)
        return;
    const size_t slot = SlotOf(*item);
    const TipAwardsDropVO& how = *Data();
    int32_t count = 1;
    if (slot == gold) // from goldLow on, and fewer than goldMax
        count = how.goldLow + int32_t(Chance(0, 0.9999f) * float(std::max(1, how.goldMax - how.goldLow)));
    else if (slot == pearls)
        count = Chance(0, 1) < 0.5f ? 1 : 2;
    for (int32_t i = 0; i < count; ++i) {
        const auto drop = Throw(slot);
        if (slot == anyItem)
            drop->Show(data);
        else
            drop->Show(slots[slot].picture);
    }
}

/// Creates the picture of a dropped award, and throws it up at a random speed.
Ref<AwardDrop> TipAwardsDrop::Throw(size_t slot)
{
    const TipAwardsDropVO& how = *Data();
    const auto placeOf = [&](const Ref<GameObject>& object, glm::vec2 otherwise) {
        const auto widget = object ? object->Find<Widget>() : nullptr;
        return widget ? widget->OnScreen().Middle() - icons->Place().Middle() : otherwise;
    };
    const glm::vec2 from = placeOf(how.transSpawn, { 0, 0 }), ground = placeOf(how.transGround, from + glm::vec2(0, 120));
    const float across = how.velocitySpawn * Chance(0.1f, 1) * (Chance(0, 1) <= 0.5f ? -1 : 1);
    const float up = Chance(how.heighSpawnMin, how.heighSpawnMax);
    const auto drop = templates.Make<AwardDrop>("AwardDrop", *icons);
    drop->target = [self = Ref<TipAwardsDrop>(*this), slot, type = how.dropPosType] { return self->TargetOf(slot, type); };
    // The pictures land a little apart, and start one after the other.
    drop->Throw(how, from, ground.y + Chance(-14, 14), { across, -up }, 0.06f * float(thrown_++ % 12));
    return drop;
}

/// Returns the counter on the screen to which pictures of this kind fly, or a fixed place if there is no such counter.
Ref<Widget> TipAwardsDrop::TargetOf(size_t slot, int32_t type) const
{
    const auto ui = world.Find<Ui>();
    const Ref<Widget> counter = ui ? ui->Find(slots[slot].counters[type == 1 ? 1 : 0]) : nullptr;
    return counter ? counter : transDroppingTarget.at(slot);
}

/// Closes the view when the last picture has arrived.
void TipAwardsDrop::OnFrame()
{
    if (icons->Kids().empty() && view->viewState == ViewState::Show)
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
}
