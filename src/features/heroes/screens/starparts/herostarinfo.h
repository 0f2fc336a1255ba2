#pragma once

#include "features/heroes/model/herostarinfo.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CommonCell;

/// A star part: what it gives, and what can be done with it.
class TipHeroStarInfo : public UIViewController<TipHeroStarInfoVO> {
private:
    void UpdateUI() override;
    void OnClickEquip();
    void OnClickRefine();

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtInfo, txtSet;
    Ref<AttributeRows> values;
    Ref<Widget> buttons;
    Ref<Button> btnEquip, btnRefine;
};
