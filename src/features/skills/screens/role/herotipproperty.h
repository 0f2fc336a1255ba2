#pragma once

#include "platform/ui/widgets.h"

class AttributeRows;
struct User_pet;

/// What a hero draws from its equipment. A touch opens it: `<HeroTipProperty id="tip"/>`.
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
