#pragma once

#include "core/managers.h"

class Widget;

/// Names the sound of an element. It is heard when a finger leaves the element before it lets go, too.
class SoundCell : public Component {
public:
    std::string _soundName;
};

/// Lets whatever can be pressed click. "btn_buy_Coins" sounds like "Coins" if there is a sound of that name, and any other one like
/// "Click2". Names that end with "_mainBtn" are silent.
class UISoundController : public M::BaseISingleton<UISoundController> {
private:
    void OnStart() override;
    void OnPressEnded(const Ref<Widget>& pressed, bool isClick);
};
