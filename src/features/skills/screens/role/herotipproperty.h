#pragma once

#include "platform/ui/widgets.h"

class AttributeRows;
struct User_pet;

/// A button that shows the attributes that a hero gets from equipment: `<HeroTipProperty id="tip"/>`.
class HeroTipProperty : public Box {
public:
    void setData(const User_pet& hero);
    void onClickClose();

private:
    void OnDisable() override { onClickClose(); }
    void onClickTip();

    Ref<Widget> tipPanel;
    Ref<Label> txtCareer, txtName;
    Ref<AttributeRows> txtTipProArr;
};

/// A button that explains, as long as it is held, what the power of a main hero grows with.
class PowerTip : public Box {
private:
    void OnTipDown() { tipInfo->Shown(true); }
    void OnTipUp() { tipInfo->Shown(false); }

    Ref<Label> tipInfo;
};
