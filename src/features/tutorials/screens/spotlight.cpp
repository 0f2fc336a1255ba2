#include "features/tutorials/screens/spotlight.h"

#include "data/records/pet.h"
#include "data/tables/challenges.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "platform/ui/list.h"
#include "platform/ui/ui.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/attention.h"
#include "ui/framework/main/mainbuttons.h"
#include "ui/framework/main/maintop.h"
#include "ui/framework/views/uiview.h"

DESCRIBE(Spotlight, shades, ring, finger, arrow, bubble, flash, words, btnNext, OnClickNext)

namespace {

constexpr glm::vec2 corner { 16, 90 }; // below a screen's title

/// The cell of the first row that passes the test; none while there is no such list on the screen, or the row can't be seen.
template <class Row, class Test>
Ref<Widget> RowOf(Ui& ui, const std::string& list, Test&& test)
{
    const Ref<Widget> found = ui.Find(list);
    const Ref<List> rows = found ? found->object->Find<List>() : nullptr;
    for (size_t i = 0; rows && i < rows->Rows().size(); ++i) {
        const auto row = rows->Rows()[i].Record<Row>();
        if (row && test(*row))
            return ui.Find(fmt::format("{}[{}]", list, i + 1));
    }
    return nullptr;
}

}

void Spotlight::Show(const GuideStep& step, bool blocks)
{
    step_ = step;
    since_ = world.clock.RealNow();
    blocks_ = blocks && !step.free;
    isPaused_ = false;
    if (target_)
        target_->click.Remove(*this, &Spotlight::OnPressed);
    target_ = nullptr;
    hole_.reset();
    bubble->Shown(!step.say.empty());
    words->text = step.say.empty() ? "" : M::Language::DebugGet(std::string_view(step.say));
    btnNext->Shown(step.taps > 0);
    for (const Ref<Widget>& part : { ring, finger, arrow })
        part->Shown(false);
    for (const Ref<Widget>& shade : shades)
        shade->Shown(false);
}

void Spotlight::Rest(bool blocks)
{
    Show({}, blocks);
    step_.reset();
    blocks_ = blocks;
}

void Spotlight::Pause(bool isPaused)
{
    isPaused_ = isPaused;
    if (!isPaused)
        return;
    for (const Ref<Widget>& part : { ring, finger, arrow, bubble })
        part->Shown(false);
    for (const Ref<Widget>& shade : shades)
        shade->Shown(false);
}

bool Spotlight::Covers(glm::vec2 point) const
{
    if (world.Get<Attention>().IsTaken())
        return false;
    if (!blocks_ || isPaused_ || IsLost())
        return btnNext->Shown() && bubble->OnScreen().Has(point);
    return !hole_ || !hole_->Has(point);
}

/// What doesn't come must not keep the player from everything: neither a target nor the news that a step waits for.
bool Spotlight::IsLost() const { return step_ && !hole_ && world.clock.RealNow() - since_ > (step_->target.empty() ? 20 : 4); }

/// Whoever touches anything else sees where to press.
void Spotlight::OnDown(const Touch&)
{
    if (!blocks_)
        return;
    missedAt_ = world.clock.RealNow();
    if (missedAt_ - toldAt_ < 1.5) // the last words still show
        return;
    toldAt_ = missedAt_;
    missed();
}

Ref<Widget> Spotlight::FindTarget() const
{
    const Ref<Ui> ui = world.Find<Ui>();
    if (!step_ || step_->target.empty() || !ui)
        return nullptr;
    if (step_->target == "mission")
        return ui->Find("MissionMainList[1]");
    if (step_->target.starts_with("view ")) {
        for (const Ref<BtnFuncCell>& button : ui->object->FindAll<BtnFuncCell>()) {
            if (button->view == std::string_view(step_->target).substr(5))
                return button;
        }
        return nullptr;
    }
    if (step_->target == "free hero") {
        for (const Ref<HeroPetCard>& card : ui->object->FindAll<HeroPetCard>()) {
            if (card->userPet && card->userPet->lv > 0 && card->userPet->position < 1)
                return card;
        }
        return nullptr;
    }
    if (step_->target.starts_with("mode "))
        return RowOf<Base_exercise>(
            *ui, "NetBattleEntrance/modes", [jump = step_->target.substr(5)](const auto& row) { return row.jump == jump; });
    if (!step_->target.starts_with("card "))
        return ui->Find(step_->target);
    const int32_t pid = values::ParseInt(std::string_view(step_->target).substr(5));
    for (const Ref<HeroPetCard>& card : ui->object->FindAll<HeroPetCard>()) {
        if (card->userPet && card->basePet && card->basePet->id == pid)
            return card;
    }
    return nullptr;
}

void Spotlight::OnAfterFrame()
{
    alpha = world.Get<Attention>().IsTaken() ? 0.f : 1.f; // it isn't in the way of notices
    flash->Shown(hole_ && world.clock.RealNow() - missedAt_ < 0.8);
    if (!step_ || isPaused_)
        return;
    if (!target_ || !target_->Shown()) {
        target_ = FindTarget();
        if (target_)
            target_->click.Add(*this, &Spotlight::OnPressed);
    }
    if (target_ && !IsUnderAnother(*target_))
        return Place(target_->OnScreen());
    if (target_) { // until that window is gone
        Pause(true);
        isPaused_ = false;
        hole_.reset();
        return;
    }
    hole_.reset();
    const layout::Rect box = OnScreen();
    const glm::vec2 size = bubble->Wanted();
    bubble->x = step_->corner ? corner.x : (box.w - size.x) / 2;
    bubble->y = step_->corner ? corner.y : box.h - size.y - 130;
}

/// Whether the topmost window is another one and covers it.
bool Spotlight::IsUnderAnother(const Widget& target) const
{
    const std::vector<Ref<UIView>> views = world.Find<Ui>()->object->FindAll<UIView>();
    const Ref<UIView> top = views.empty() ? nullptr : views.back();
    if (!top || !top->OnScreen().Has(target.OnScreen().Middle()))
        return false;
    const Ref<MainTop> bar = MainTop::instances(); // lies above all pages
    for (Ref<Widget> each = target.Parent(); each; each = each->Parent()) {
        if (each->object == top->object || (bar && each->object == bar->object))
            return false;
    }
    return true;
}

void Spotlight::Place(const layout::Rect& hole)
{
    constexpr float margin = 6;
    const layout::Rect box = OnScreen();
    const layout::Rect spot { hole.x - margin, hole.y - margin, hole.w + 2 * margin, hole.h + 2 * margin };
    hole_ = spot;
    const auto put = [&box](const Ref<Widget>& part, float x, float y, float w, float h) {
        part->x = x - box.x;
        part->y = y - box.y;
        part->w = std::max(0.f, w);
        part->h = std::max(0.f, h);
    };
    for (const Ref<Widget>& shade : shades)
        shade->Shown(step_->dark);
    put(shades[0], box.x, box.y, box.w, spot.y - box.y);
    put(shades[1], box.x, spot.y + spot.h, box.w, box.y + box.h - spot.y - spot.h);
    put(shades[2], box.x, spot.y, spot.x - box.x, spot.h);
    put(shades[3], spot.x + spot.w, spot.y, box.x + box.w - spot.x - spot.w, spot.h);
    ring->Shown(step_->arrow.empty());
    put(ring, spot.x, spot.y, spot.w, spot.h);
    put(flash, spot.x - 20, spot.y - 20, spot.w + 40, spot.h + 40);
    Swing();
    // The words stand where there is room.
    if (step_->corner) {
        bubble->x = corner.x;
        bubble->y = corner.y;
        return;
    }
    const bool isAbove = spot.y + spot.h / 2 > box.y + box.h / 2;
    const glm::vec2 size = bubble->Wanted();
    constexpr float edge = 16, apart = 60;
    float x = spot.x + spot.w / 2 - size.x / 2;
    float y = isAbove ? spot.y - size.y - apart : spot.y + spot.h + apart;
    const bool isInCorner = isAbove && x < box.x + edge; // what belongs to it often lies above
    if (isInCorner || y < box.y + edge || y + size.y > box.y + box.h - edge) {
        const float left = spot.x - size.x - apart;
        x = left < box.x + edge ? spot.x + spot.w + apart : left;
        y = spot.y + spot.h / 2 - size.y / 2;
    }
    bubble->x = std::clamp(x, box.x + edge, box.x + box.w - size.x - edge) - box.x;
    bubble->y = std::clamp(y, box.y + edge, box.y + box.h - size.y - edge) - box.y;
}

/// The finger taps, and the arrow sweeps.
void Spotlight::Swing()
{
    const float beat = 0.5f + 0.5f * std::sin(float(world.clock.RealNow()) * 6);
    const layout::Rect box = OnScreen();
    const glm::vec2 middle = hole_->Middle() - glm::vec2(box.x, box.y);
    ring->alpha = 0.6f + 0.4f * beat;
    finger->Shown(step_->finger && step_->arrow.empty());
    finger->x = middle.x - 6;
    finger->y = middle.y + 4 + 12 * beat;
    arrow->Shown(!step_->arrow.empty());
    arrow->x = middle.x - 30 + (step_->arrow == "left" ? -40.f : 40.f) * beat;
    arrow->y = middle.y - 30;
    arrow->turn = step_->arrow == "left" ? 180.f : 0.f;
}
