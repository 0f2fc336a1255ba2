/*
 * Splits a cost at its commas and gives each part to a cell, which is kept for later costs. A cell
 * counts what the player holds by itself, and again at each change, while IsCovered checks the
 * whole cost at once.
 */
#include "ui/common/widgets/costrow.h"

#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "game/func.h"
#include "net/playernews.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(CostRow)
DESCRIBE(CostCell, cell, txt_num)

void CostRow::Show(const std::string& costs)
{
    costs_ = costs;
    const std::vector<std::string> things = values::Split(costs, ',');
    while (Kids().size() < things.size())
        templates.Make("CostCell", *this);
    for (size_t i = 0; i < Kids().size(); ++i) {
        Kids()[i]->Shown(i < things.size());
        // The cast is unchecked, so the row must have no children other than CostCells.
        if (i < things.size())
            static_cast<CostCell*>(Kids()[i])->Show(things[i]);
    }
}

bool CostRow::IsCovered() const { return costs_.empty() || DataPort::item->GetUserIsHasNum(costs_, /*isTip=*/false); }

/// Updates the cell when the player's possessions change, since missing things can be bought in a window in front of it.
void CostCell::OnCreate() { world.Get<PlayerNews>().changed.Add(*this, &CostCell::ShowHeld); }

void CostCell::Show(const Any& cost)
{
    cost_ = *cost.Value<std::string>();
    ShowHeld();
}

void CostCell::ShowHeld()
{
    // The handler is connected from OnCreate on, so news can arrive before the first Show.
    if (cost_.empty())
        return;
    const auto data = New<CommonCellData>(cost_);
    // A number below 1 counts as 1, so holding 0 is then still too few.
    const int64_t held = DataPort::item->GetUserHasNum(cost_), need = std::max(1, data->num);
    txt_num->text = fmt::format("<color={}>{}/{}</color>", held < need ? "#FF6400FF" : "#53FF00FF", Func::NumAddUintComm(double(held)),
        Func::NumAddUintComm(double(need)));
    // The label already shows the number.
    data->hideNum = true;
    cell->Data(data);
}
