#include "features/tutorials/screens/spotlight.h"

#include "data/texts/language.h"
#include "features/tutorials/screens/guidetarget.h"
#include "game/attention.h"
#include "platform/ui/fonts.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/common/awards/tipgetnewitem.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(
    Spotlight, shades, ring, finger, arrow, bubble, flash, roundShade, rim, words, btnNext, btnMsg, idleKeys, OnClickNext, OnClickMsgBtn)

namespace {

constexpr glm::vec2 corner { 16, 90 }; // a position below the title of a screen

/// Moves the edges of a box to whole pixels of the window, so that areas beside it neither overlap nor leave a gap.
layout::Rect OnPixels(const layout::Rect& box)
{
    const auto edge = [](float at) { return std::round(at * theme::textZoom) / theme::textZoom; };
    const float x = edge(box.x), y = edge(box.y);
    return { x, y, edge(box.x + box.w) - x, edge(box.y + box.h) - y };
}

bool Overlap(const layout::Rect& a, const layout::Rect& b)
{
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

}

void Spotlight::Show(const GuideStep& step, bool blocks)
{
    step_ = step;
    litAt_ = seenAt_ = world.clock.RealNow();
    blocks_ = blocks && !step.free;
    isPaused_ = false;
    pulsesFrom_ = -1;
    Follow(nullptr);
    hole_.reset();
    words->text = step.say.empty() ? "" : M::Language::DebugGet(std::string_view(step.say));
    btnNext->Shown(step.taps > 0);
    btnMsg->Shown(!step.button.empty());
    btnMsg->text = step.button.empty() ? "" : M::Language::DebugGet(std::string_view(step.button));
    ring->frame = step.round ? "spotround" : "spot";
    Hide();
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
    if (isPaused)
        Hide();
}

void Spotlight::Hide()
{
    for (const Ref<Widget>& part : { ring, finger, arrow, bubble, roundShade })
        part->Shown(false);
    for (const Ref<Widget>& shade : shades)
        shade->Shown(false);
}

bool Spotlight::Blocks() const { return blocks_ && !isPaused_ && !IsLost() && !world.Get<Attention>().IsTaken(); }

/// Returns whether this overlay receives a touch at this point, instead of the widgets below it.
bool Spotlight::Covers(glm::vec2 point) const
{
    if (!Blocks())
        return !world.Get<Attention>().IsTaken() && (btnNext->Shown() || btnMsg->Shown()) && bubble->OnScreen().Has(point);
    return !hole_ || !hole_->Has(point);
}

void Spotlight::LetGo() { blocks_ = false; }

/// Returns whether the target, or the event that the step waits for, has been missing for so long that the player must be allowed to touch
/// other widgets. While the character walks through the town, the time is longer.
bool Spotlight::IsLost() const
{
    constexpr double patience = 1.5, longestWalk = 20; // seconds
    const double dark = step_ && !hole_ ? world.clock.RealNow() - litAt_ : 0;
    return dark > longestWalk || (dark > patience && (!step_->target.empty() || !IsTownOnTop(world)));
}

/// Called when the player touches something beside the target. A light flashes at the target, and `missed` is emitted, but not more often
/// than every 1.5 seconds.
void Spotlight::OnDown(const Touch&)
{
    if (!blocks_ || !hole_)
        return;
    const double now = world.clock.RealNow();
    flashUntil_ = now + (now < flashUntil_ ? 0.8 : 1);
    if (now - missedAt_ < 1.5) // the last message is still visible
        return;
    missedAt_ = now;
    missed();
}

/// Changes the widget that the spotlight points at.
void Spotlight::Follow(const Ref<Widget>& target)
{
    if (target_ == target)
        return;
    target_ = target;
    Listen(nullptr);
}

void Spotlight::OnStart() { world.Find<Ui>()->clicked.Add(*this, &Spotlight::OnClicked); }

/// Registers for presses of a widget. A widget that normally takes no presses does so as long as it is the target.
void Spotlight::Listen(const Ref<Widget>& pressable)
{
    if (pressable_ == pressable)
        return;
    if (pressable_)
        pressable_->click.Remove(*this, &Spotlight::TakeNote);
    pressable_ = pressable;
    if (pressable_ && !pressable_->TakesPress())
        pressable_->click.Add(*this, &Spotlight::TakeNote);
}

void Spotlight::OnClicked(Ref<Widget> widget)
{
    if (widget == pressable_)
        pressed();
}

/// Returns whether a touch would reach the widget if this overlay weren't there. If so, `pressed` is emitted from now on for the widget
/// that receives the touch.
bool Spotlight::CanBePressed(Widget& target)
{
    const Touchable before = std::exchange(touch, Touchable::Through);
    Widget* hit = world.Find<Ui>()->Hit(target.OnScreen().Middle());
    touch = before;
    const auto isIn = [](const Widget* inner, const Widget* outer) {
        while (inner && inner != outer)
            inner = inner->Parent().Get();
        return inner != nullptr;
    };
    if (!hit || !(isIn(hit, &target) || (isIn(&target, hit) && hit->TakesPress())))
        return false;
    while (hit && !hit->TakesPress())
        hit = hit->Parent().Get();
    Listen(hit ? Ref<Widget>(*hit) : Ref<Widget>(target));
    return true;
}

/// Moves the overlay below all questions and notices, unless it points at a part of one of them.
void Spotlight::RiseTo(const Widget* target)
{
    const Ref<GameObject> canvas = UIController::CanvasFront();
    const auto layerOf = [&canvas](Ref<GameObject> part) {
        while (part && part->transform->Parent() != canvas)
            part = part->transform->Parent();
        return part;
    };
    const Ref<GameObject> own = layerOf(object), other = target ? layerOf(target->object) : nullptr;
    if (!canvas || !own || own == other || (!other && !isRaised_))
        return;
    const size_t now = own->transform->Index(), above = other ? other->transform->Index() : 0;
    isRaised_ = bool(other);
    if (const size_t wanted = other && now > above ? above + 1 : above; now != wanted)
        own->transform->Index(wanted);
}

/// Searches for the step's target and moves the light there. Hides the light while a notice is open or the target can't be pressed.
void Spotlight::OnAfterFrame()
{
    const bool isInTheWay = world.Get<Attention>().IsTaken(); // true while a notice needs the player, even if it doesn't cover the target
    constexpr double pulse = 0.8, pause = 5; // in seconds; a pulse begins every five seconds
    const double now = world.clock.RealNow();
    const bool isPulse = pulsesFrom_ >= 0 && std::fmod(now - pulsesFrom_, pause) < pulse;
    flash->Shown(hole_ && !isInTheWay && (isPulse || now < flashUntil_));
    idleKeys->Active(Blocks());
    if (!step_ || isPaused_)
        return;
    if (isInTheWay) {
        seenAt_ = world.clock.RealNow();
        return Hide();
    }
    constexpr double often = 0.2; // in seconds; a list assigns other rows to its cells when it scrolls, so the target is searched for again
    if (!target_ || !target_->Shown() || world.clock.RealNow() - foundAt_ > often) {
        const GuideTarget found = GuideTarget::Find(world, step_->target);
        way_ = found.way;
        Follow(found.widget);
        foundAt_ = world.clock.RealNow();
    }
    if (target_)
        seenAt_ = world.clock.RealNow();
    if (target_ && CanBePressed(*target_)) {
        litAt_ = world.clock.RealNow();
        RiseTo(target_.Get());
        return Place(target_->OnScreen());
    }
    hole_.reset();
    RiseTo(nullptr);
    Hide();
    if (!step_->target.empty())
        return;
    const layout::Rect box = OnScreen();
    const glm::vec2 middle { box.w / 2, box.h / 2 };
    if (step_->at.size() == 2)
        PointAt(middle + glm::vec2(step_->at[0], step_->at[1]));
    PlaceArrow(middle);
    if (!step_->say.empty())
        PlaceWords(std::nullopt);
}

/// Arranges the four dark areas around the lit one, and the ring, the arrow and the text beside it.
void Spotlight::Place(const layout::Rect& hole)
{
    constexpr float margin = 6;
    const layout::Rect box = OnScreen();
    layout::Rect spot { hole.x - margin, hole.y - margin, hole.w + 2 * margin, hole.h + 2 * margin };
    if (step_->round) { // A round area is as wide as it is high.
        const float side = std::max(spot.w, spot.h);
        spot = { spot.x - (side - spot.w) / 2, spot.y - (side - spot.h) / 2, side, side };
    }
    spot = OnPixels(spot);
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
    roundShade->Shown(step_->dark && step_->round);
    put(roundShade, spot.x, spot.y, spot.w, spot.h);
    constexpr float rimWidth = 40; // the width of the ring's border in the theme
    rim->w = rim->h = spot.w + 2 * rimWidth;
    ring->Shown(way_ == 0);
    put(ring, spot.x, spot.y, spot.w, spot.h);
    put(flash, spot.x - 20, spot.y - 20, spot.w + 40, spot.h + 40);
    Swing();
    if (!step_->say.empty())
        PlaceWords(spot);
}

/// Places the speech bubble above or below the target, or beside it if there is no room.
void Spotlight::PlaceWords(const std::optional<layout::Rect>& spot)
{
    const layout::Rect box = OnScreen();
    const glm::vec2 size = bubble->Wanted();
    bubble->Shown(true);
    if (step_->corner || !spot) {
        bubble->x = step_->corner ? corner.x : (box.w - size.x) / 2;
        bubble->y = step_->corner ? corner.y : box.h - size.y - 130;
        return;
    }
    const bool isAbove = spot->y + spot->h / 2 > box.y + box.h / 2;
    constexpr float edge = 16, apart = 60;
    float x = spot->x + spot->w / 2 - size.x / 2;
    float y = isAbove ? spot->y - size.y - apart : spot->y + spot->h + apart;
    const bool isInCorner = isAbove && x < box.x + edge; // At the left edge, the area above the target often belongs to it.
    if (step_->aside > 0) {
        x = spot->x - size.x - step_->aside;
        y = spot->y + spot->h / 2 - size.y / 2;
    } else if (isInCorner || y < box.y + edge || y + size.y > box.y + box.h - edge) {
        const float left = spot->x - size.x - apart;
        x = left < box.x + edge ? spot->x + spot->w + apart : left;
        y = spot->y + spot->h / 2 - size.y / 2;
    }
    bubble->x = std::clamp(x - box.x, edge, std::max(edge, box.w - size.x - edge));
    bubble->y = std::clamp(y - box.y, edge, std::max(edge, box.h - size.y - edge));
    // Above the tip that offers new things, so that the player can still use them.
    const Ref<TipGetNewItem> tip = TipGetNewItem::Visible();
    if (tip && Overlap({ box.x + bubble->x, box.y + bubble->y, size.x, size.y }, tip->Place()) && IsTownOnTop(world, InFront::Notices))
        bubble->y = std::max(edge, tip->Place().y - box.y - size.y - edge);
}

/// Returns a number that swings between 0 and 1 about once a second, for the animations.
float Spotlight::Beat() const { return 0.5f + 0.5f * float(std::sin(world.clock.RealNow() * 6)); }

/// Lets the pointing hand swing beside a place on the screen.
void Spotlight::PointAt(glm::vec2 place)
{
    const glm::vec2 size = finger->Wanted(), room { OnScreen().w - size.x, OnScreen().h - size.y };
    const bool isFromAbove = place.y > room.y; // Otherwise the picture of the hand would be below the screen's edge.
    const float apart = 4 + 12 * Beat();
    finger->Shown(step_->finger);
    finger->turn = isFromAbove ? 180.f : 0.f;
    finger->x = std::min(place.x - (isFromAbove ? 40 : 6), room.x);
    finger->y = isFromAbove ? place.y - size.y - apart : place.y + apart;
}

/// Places the arrow. It moves back and forth in its own direction, to show how the player has to move a finger.
void Spotlight::PlaceArrow(glm::vec2 middle)
{
    arrow->Shown(step_->arrow.size() == 2);
    if (!arrow->object->Active())
        return;
    constexpr float half = 30;
    const float angle = glm::radians(step_->turn);
    const glm::vec2 place
        = middle + glm::vec2(step_->arrow[0], step_->arrow[1]) + glm::vec2(std::cos(angle), std::sin(angle)) * 30.f * Beat();
    arrow->x = place.x - half;
    arrow->y = place.y - half;
    arrow->turn = step_->turn;
    arrow->scale = glm::vec2(step_->size);
}

/// Animates the finger and the arrow. The finger points at the middle of a large target, and at the right end of a low one, where it
/// covers no words. If a list has to be scrolled, the arrow moves over it in the direction of the target.
void Spotlight::Swing()
{
    // Targets that are lower than this, such as buttons and missions, have words in the middle. `inside` is the finger's distance from the
    // end of the bright area, so that the fingertip touches the target.
    constexpr float low = 100, inside = 28;
    const float beat = Beat();
    const layout::Rect box = OnScreen();
    const glm::vec2 middle = hole_->Middle() - glm::vec2(box.x, box.y);
    ring->alpha = 0.6f + 0.4f * beat;
    PointAt(middle + glm::vec2(hole_->h < low ? std::max(0.f, hole_->w / 2 - inside) : 0, 0));
    finger->Shown(step_->finger && way_ == 0 && step_->arrow.empty());
    if (way_ == 0)
        return PlaceArrow(middle);
    const auto way = float(way_);
    arrow->scale = glm::vec2(1);
    arrow->Shown(true);
    arrow->x = middle.x - 30 + way * (hole_->w / 2 - 110 + 40 * beat);
    arrow->y = middle.y - 30;
    arrow->turn = way < 0 ? 180.f : 0.f;
}
