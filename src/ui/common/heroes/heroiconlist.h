#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct User_pet;

struct HeroIconList_VO {
    explicit HeroIconList_VO(Ptr<User_pet> hero)
        : pet(std::move(hero))
    {
    }

    Ptr<User_pet> pet;
    bool isSelect = false;
};

class HeroIconList_Cell : public UIDataController<HeroIconList_VO> {
public:
    std::function<void(Ptr<HeroIconList_VO>)> clickCB;

private:
    void UpdateUI() override;
    void OnClick(const Touch&) override;
    bool TakesPress() const override { return true; }

    Ref<CommonCell> cell;
    Ref<Widget> selectEff;
};

/// Portraits of heroes, three in a row, of whom the player selects one. The list grows with their number: `<HeroIconList id="heroes"/>`.
class HeroIconList : public Grid {
public:
    /// Sets the heroes. Those that are marked as selected can't be selected again.
    void setData(std::vector<Ptr<HeroIconList_VO>> heroes, std::function<void(Ptr<HeroIconList_VO>)> selectCB);
};
