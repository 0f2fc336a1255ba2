#include "features/skills/screens/book/careers.h"

#include "data/base/rows.h"
#include "data/heroes/rows.h"

DESCRIBE(CareerBtnManage, btns, picked, Pick)
DESCRIBE(AoyiSelectPanel, cells)

/// Shows a button for each career in the table, in the table's order.
void CareerBtnManage::OnStart()
{
    for (const auto& button : btns)
        button->Shown(false);
    for (const auto& career : Rows<Base_career, "sort">().All()) {
        if (career->id < 1 || career->id > int32_t(btns.size()))
            continue;
        const auto& button = btns[career->id - 1];
        button->Shown(career->isShow == 1);
        button->text = career->name;
        button->transform->Index(career->sort);
    }
}

/// Filters by this career, or removes the filter if it is chosen already.
void CareerBtnManage::Pick(int32_t career)
{
    career_ = career == career_ ? 0 : career;
    for (size_t i = 0; i < btns.size(); ++i)
        btns[i]->frame = int32_t(i) + 1 == career_ ? "tabon" : "tab";
    picked(career_);
}
