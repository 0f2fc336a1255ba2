#pragma once

#include "features/heroes/screens/panel/heropanel.h"

class AttributeRows;
class ExpBar;
class HeroUpExpController;

/// The page with a hero's attributes, and the potions that raise its level. The main role gains levels by playing, so its page has a button
/// that leads to the missions.
class HeroPetProperty : public HeroPanelPage {
private:
    void UpdateUI() override;
    void OnClickCall();
    void OnClickMission();
    void OnClickFight();
    void OnClickJumpToWuLing();

    Ref<HeroUpExpController> feeding;
    Ref<Widget> calling; // shown instead of the potions if the hero isn't summoned yet
    Ref<Widget> objRole; // shown instead of the potions for the main role
    Ref<ExpBar> expProg;
    Ref<AttributeRows> values;
    Ref<Bar> progress;
    Ref<Label> txtInfo, txtSource;
    Ref<Button> btnCall;
};
