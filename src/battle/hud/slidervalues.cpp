#include "battle/hud/slidervalues.h"

#include "platform/values/lists.h"
#include "platform/world.h"

#include <fmt/format.h>

#include <random>

DESCRIBE(M::UI::SliderValues, colors, barCur, barBack, txtNum, tfFornt, tfBack)

namespace M::UI {

void SliderValues::Init(float fullValue, int32_t layers)
{
    frames_ = ::values::Split(colors);
    valueMax = std::max(fullValue, 1.f);
    numBarMax = numBarCur = std::max(1, layers);
    InitLast2Id();
    valueCur = valueMax;
    Show();
}

/// Updates the layers, and the counter of those that are left.
void SliderValues::Show()
{
    SetCurNum();
    SetBarImg();
    SetBarValue();
    txtNum->text = numBarCur < 2 ? "" : fmt::format("X{}", numBarCur);
}

void SliderValues::SetValue(float value, bool useColor)
{
    value = std::clamp(value, 0.f, valueMax); // buffs may raise the life above the original maximum
    if (value == valueCur)
        return;
    const int32_t before = numBarCur;
    valueCur = value;
    widthCurBar = barCur->value;
    Show();
    if (!useColor)
        return;
    AddWhite(before == numBarCur ? widthCurBar : 1, barCur->value, /*back=*/true);
    if (before != numBarCur)
        AddWhite(widthCurBar, 0, /*back=*/false);
}

/// Calculates how many layers are left, including the one that is being emptied.
void SliderValues::SetCurNum()
{
    const float each = valueMax / float(numBarMax);
    const int32_t whole = int32_t(valueCur / each);
    const bool isFull = valueCur == valueMax;
    numBarCur = isFull ? numBarMax : std::clamp(whole + (std::fmod(valueCur, each) != 0 || valueCur == 0), 1, numBarMax);
}

/// Sets the colours of the top layer and the one below it. The layers use the colours in turn, except that the last two have fixed ones.
void SliderValues::SetBarImg()
{
    const int32_t count = int32_t(frames_.size());
    const auto color = [&](int32_t index) { return theme::FrameName(frames_[size_t(std::clamp(index, 0, count - 1))]); };
    barBack->Shown(numBarCur > 1);
    if (numBarCur == 1) {
        barCur->fill = color(count - 1);
    } else if (numBarCur == 2) {
        barCur->fill = color(last2Id);
        barBack->fill = color(count - 1);
    } else {
        const int32_t own = (numBarMax - numBarCur) % count;
        barCur->fill = color(own);
        barBack->fill = color(numBarCur == 3 ? last2Id : (own + 1) % count);
    }
}

/// Sets how full the top layer is.
void SliderValues::SetBarValue()
{
    const float each = valueMax / float(numBarMax), rest = std::fmod(valueCur, each);
    barCur->value = (rest == 0 && valueCur != 0) || valueCur == valueMax ? 1 : rest / each;
}

/// Chooses the colour of the last layer but one. It must differ from that of the last layer, which is always the last in the list, and from
/// that of the layer above.
void SliderValues::InitLast2Id()
{
    const int32_t count = int32_t(frames_.size());
    last2Id = (numBarMax - 2) % count;
    if (last2Id != count - 1)
        return;
    const int32_t above = last2Id == 0 ? count : last2Id;
    std::vector<int32_t> choice;
    for (int32_t i = 0; i < count - 1; ++i) {
        if (i + 1 != above)
            choice.push_back(i);
    }
    static std::minstd_rand visualRandom { std::random_device()() }; // a separate generator, as the fight doesn't depend on this choice
    if (!choice.empty())
        last2Id = choice[visualRandom() % choice.size()];
}

/// Returns an unused white bar, or creates one.
Ref<Bar> SliderValues::GetWhite()
{
    while (!listPoolWhite.empty()) {
        const Ref<Bar> free = listPoolWhite.back();
        listPoolWhite.pop_back();
        if (free)
            return free;
    }
    const Ref<Bar> made = tfBack->AddChild<Bar>("barColor");
    made->fill = "bloodwhite";
    made->frame = "";
    made->pad = barCur->pad;
    made->at.free = made->at.fill = true;
    return made;
}

/// Shows lost life as a white bar, which shrinks to the new value and fades.
void SliderValues::AddWhite(float widthStart, float widthEnd, bool back)
{
    const Ref<Bar> white = GetWhite();
    white->transform->Parent((back ? tfBack : tfFornt)->object, Placement::KeepLocal);
    white->transform->Index(SIZE_MAX);
    white->value = widthStart;
    white->alpha = 1;
    world.tweens.To(*white, &Bar::value, widthEnd, TIME_TWEEN);
    world.tweens.To(*white, &Widget::alpha, 0, TIME_TWEEN).Then(*this, [this, white] { listPoolWhite.push_back(white); });
}

}
