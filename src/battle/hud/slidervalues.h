#pragma once

#include "platform/ui/widgets.h"

namespace M::UI {

/// A large life shown as a stack of coloured layers, as bosses have it. Only the top layer shrinks; the next one shows through
/// below it, a counter tells how many are left, and what was lost stays white for a moment.
class SliderValues : public Box {
public:
    /// A full bar of so many layers.
    void Init(float fullValue, int32_t layers);
    /// With `useColor`, a loss leaves a white piece that shrinks and fades.
    void SetValue(float value, bool useColor);

    int32_t CurrentLayer() const { return numBarCur; } // counted from the last one, which is 1
    float Fill() const { return barCur->value; }

    std::string colors = "bloodgold,bloodorange,bloodviolet,bloodblue,bloodred"; // frames; the last one is that of the last layer

private:
    static constexpr double TIME_TWEEN = 0.8;

    void Show();
    void SetCurNum();
    void SetBarImg();
    void SetBarValue();
    void InitLast2Id();
    void AddWhite(float widthStart, float widthEnd, bool back);
    Ref<Bar> GetWhite();

    Ref<Bar> barCur, barBack;
    Ref<Label> txtNum;
    Ref<Box> tfFornt, tfBack; // where white pieces lie, before the layers and behind the top one
    std::vector<std::string> frames_;
    std::vector<Ref<Bar>> listPoolWhite;
    int32_t last2Id = 0, numBarCur = 1, numBarMax = 1;
    float valueCur = 0, valueMax = 1, widthCurBar = 1;
};

}
