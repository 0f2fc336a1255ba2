/*
 * Fills a grid with portraits of heroes and passes a tap on one that isn't selected to the caller.
 * Cells are reused: setData adds those that are lacking and hides the surplus, but removes none.
 */
#include "ui/common/heroes/heroiconlist.h"

#include "data/heroes/records.h"
#include "platform/ui/templates.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(HeroIconList_Cell, cell, selectEff)
DESCRIBE(HeroIconList)

void HeroIconList_Cell::UpdateUI()
{
    const auto face = New<CommonCellData>(data->pet);
    // Clears the fields of the new cell data only, so the hero keeps its level.
    face->lv = face->quality = 0; // the portrait shows neither of the two
    cell->Data(face);
    selectEff->Shown(data->isSelect);
}

void HeroIconList_Cell::OnClick(const Touch&)
{
    if (!data->isSelect && clickCB)
        clickCB(data);
}

void HeroIconList::setData(std::vector<Ptr<HeroIconList_VO>> heroes, std::function<void(Ptr<HeroIconList_VO>)> selectCB)
{
    while (Kids().size() < heroes.size())
        templates.Make("HeroIconCell", *this);
    for (size_t i = 0; i < Kids().size(); ++i) {
        Kids()[i]->Shown(i < heroes.size());
        if (i >= heroes.size())
            continue;
        // The result is used unchecked, so each child must contain a HeroIconList_Cell.
        const auto face = Kids()[i]->object->Find<HeroIconList_Cell>();
        face->clickCB = selectCB;
        face->Data(heroes[i]);
    }
}
