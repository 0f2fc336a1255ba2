#pragma once

#include "core/managers.h"

class Widget;

/// Names the sound of a widget. Unlike the usual click, it is also played if the finger leaves the widget before it is lifted.
class SoundCell : public Component {
public:
    std::string _soundName;
};

/// Plays a click for everything that can be pressed. A widget named "btn_buy_Coins" plays the sound "Coins" if there is one, and any other
/// widget "Click2". Names that end with "_mainBtn" are silent.
class UISoundController : public M::BaseISingleton<UISoundController> {
private:
    void OnStart() override;
    void OnPressEnded(const Ref<Widget>& pressed, bool isClick);
};
