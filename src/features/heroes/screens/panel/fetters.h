#pragma once

#include "data/tables/fwd.h"
#include "features/heroes/screens/panel/heropanel.h"

class CommonCell;
class List;
class StarImageV2;

struct BondMember {
    Ptr<Base_pet> hero;
    bool isActive = false; // the bond holds
};

/// One hero of a bond. While it holds nobody is grey.
class HeroPanel_FetterCell_Cell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<StarImageV2> stars;
};

/// A bond: who belongs to it, what it gives, and what its next level asks for.
class HeroPanel_FetterCell : public UIDataController<Base_fetters> {
private:
    void UpdateUI() override;
    std::string Requirement(int32_t lv, const std::vector<int32_t>& steps) const;

    Ref<Label> txtName, txtLv, txtInfo, txtNow, txtNext;
    Ref<List> heroes;
};

/// The bonds of a hero, those that hold already first.
class HeroPanel_Fetter : public HeroPanelPage {
private:
    void UpdateUI() override;

    Ref<List> tbView;
    int32_t shownPid = 0; // whose bonds the list has
};
