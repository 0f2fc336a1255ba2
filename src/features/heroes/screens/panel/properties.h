#pragma once

#include "features/heroes/screens/panel/heropanel.h"

class AttributeRows;
class ExpBar;
class HeroUpExpController;

/// What the hero is worth, and the potions that raise its level. The main role gains levels by playing: its page leads to where
/// that happens.
class HeroPetProperty : public HeroPanelPage {
private:
    void UpdateUI() override;
    void OnClickCall();
    void OnClickMission();
    void OnClickFight();
    void OnClickJumpToWuLing();

    Ref<HeroUpExpController> feeding;
    Ref<Widget> calling; // in place of the potions while the hero isn't there yet
    Ref<Widget> objRole; // in the same place for the main role
    Ref<ExpBar> expProg;
    Ref<AttributeRows> values;
    Ref<Bar> progress;
    Ref<Label> txtInfo, txtSource;
    Ref<Button> btnCall;
};
