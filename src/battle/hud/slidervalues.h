#pragma once

#include "platform/ui/widgets.h"

namespace M::UI {

/// The life bar of a boss, which consists of several coloured layers on top of each other. Only the top layer shrinks, and the next one
/// becomes visible below it. A counter shows the number of remaining layers. Lost life stays white for a moment.
class SliderValues : public Box {
public:
    /// Shows a full bar with this number of layers.
    void Init(float fullValue, int32_t layers);
    /// Sets the present life. With `useColor`, the lost part stays white for a moment, then shrinks and fades.
    void SetValue(float value, bool useColor);

    int32_t CurrentLayer() const { return numBarCur; } // the number of remaining layers
    float Fill() const { return barCur->value; }

    std::string colors = "bloodgold,bloodorange,bloodviolet,bloodblue,bloodred"; // names of frames; the last one is for the lowest layer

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
    Ref<Box> tfFornt, tfBack; // parents of the white parts: in front of all layers, and behind the top one
    std::vector<std::string> frames_;
    std::vector<Ref<Bar>> listPoolWhite;
    int32_t last2Id = 0, numBarCur = 1, numBarMax = 1; // last2Id: index of the colour of the last layer but one
    float valueCur = 0, valueMax = 1, widthCurBar = 1;
};

}
