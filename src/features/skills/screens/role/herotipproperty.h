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
