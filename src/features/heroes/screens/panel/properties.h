#pragma once

#include "features/heroes/screens/panel/heropanel.h"

class AttributeRows;
class HeroUpExpController;

/// What the hero is worth, and the potions that raise its level.
class HeroPetProperty : public HeroPanelPage {
private:
    void UpdateUI() override;
    void OnClickCall();

    Ref<HeroUpExpController> feeding;
    Ref<Widget> calling; // in place of the potions while the hero isn't there yet
    Ref<AttributeRows> values;
    Ref<Bar> progress;
    Ref<Label> txtInfo, txtSource;
    Ref<Button> btnCall;
};
