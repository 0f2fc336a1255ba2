#pragma once

#include "data/base/fwdrows.h"
#include "features/heroes/screens/panel/heropanel.h"

class CommonCell;
class List;
class StarImageV2;

struct BondMember {
    Ptr<Base_pet> hero;
    bool isActive = false; // whether the bond is active
};

/// One of the heroes of a bond. Missing heroes are grey, unless the bond is active.
class HeroPanel_FetterCell_Cell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<StarImageV2> stars;
};

/// A bond with its heroes, its effect, and the condition for its next level.
class HeroPanel_FetterCell : public UIDataController<Base_fetters> {
private:
    void UpdateUI() override;
    std::string Requirement(int32_t lv, const std::vector<int32_t>& steps) const;

    Ref<Label> txtName, txtLv, txtInfo, txtNow, txtNext;
    Ref<List> heroes;
};

/// The page with the bonds of a hero, the active ones first.
class HeroPanel_Fetter : public HeroPanelPage {
private:
    void UpdateUI() override;

    Ref<List> tbView;
    int32_t shownPid = 0; // the hero whose bonds are in the list
};
