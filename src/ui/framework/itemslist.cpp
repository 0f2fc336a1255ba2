/*
 * Shows awards in a strip, as boxes along a bar, and as the cost of a wish. ItemsList::SetData
 * only stores the options; UpdateList then makes rows of the awards, and each ItemListCell reads
 * the options back from its parent.
 */
#include "itemslist.h"

#include "data/ports/dataport.h"
#include "features/gems-items/itemport.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"

DESCRIBE(ItemListCell, cell, txt_num)
DESCRIBE(ItemsList)
DESCRIBE(newSliderBoxsController, Slider, OnClickCallback, OnClickBox)
DESCRIBE(newSliderBoxsCell, cell, txt_number)
DESCRIBE(WishCellMatrial, cell, txt_num)

void ItemListCell::Show(const Any& given)
{
    const auto* award = given.Value<std::string>();
    const auto* list = dynamic_cast<const ItemsList*>(Parent().Get());
    if (!award)
        return cell->Show({});
    const auto data = New<CommonCellData>(*award);
    txt_num->text = list && list->Vo().formatNum ? "" : std::to_string(data->num);
    // Under a parent that isn't an ItemsList, the number appears only in the label below.
    data->hideNum = !list || list->Vo().hideNum;
    cell->Data(data);
}

void ItemsList::UpdateList(int32_t startIndex)
{
    Rows(vo_.awards);
    ReloadData(startIndex);
}

void newSliderBoxsController::SetData(const std::vector<std::string>& boxes, const std::string& status, float reached)
{
    // Empties the list before the old boxes are destroyed. An entry may already be null if its box
    // is gone.
    for (const auto& old : std::exchange(listCell, {}))
        if (old)
            old->Destroy();
    Slider->value = reached;
    if (const auto ui = world.Find<Ui>())
        ui->LayOut(); // a screen that is just opening has no widths yet
    for (size_t i = 0; i < boxes.size(); ++i) {
        const auto parts = values::Split(boxes[i], '#');
        if (parts.size() < 2)
            continue; // a box without a prize
        const auto box = templates.Make<newSliderBoxsCell>("SliderBox", *this);
        box->SetData(parts[0], parts[1], i < status.size() && status[i] == '2');
        // The centre of a box lies on its step: with four boxes on a bar 400 wide, the first, 40
        // wide, gets x = 100 - 20 = 80. Skipped boxes still take up their step.
        const float share = float(i + 1) / float(boxes.size());
        box->at = layout::Anchor::Read("left");
        box->x = Slider->Place().w * share - box->Wanted().x / 2;
        // The index is that in `boxes`, skipped ones included, so the caller can use it for its
        // own list.
        box->click.Bind(*this, "OnClickBox", { json::value(int32_t(i)) });
        listCell.push_back(box->object);
    }
}

void newSliderBoxsCell::SetData(const std::string& number, const std::string& award, bool isOpened)
{
    cell->Data(New<CommonCellData>(award));
    cell->setGrey(isOpened, true);
    txt_number->text = number;
}

void WishCellMatrial::Show(const Any& costData)
{
    const auto data = New<CommonCellData>(costData);
    const int32_t need = std::exchange(data->num, 0);
    const int64_t held = DataPort::item->GetUserHasNum(data->award);
    // Only the text is capped; the comparison uses the real number. Holding 150 of 120 gives
    // "99+/120" without red, and 3 of 10 gives "3/10" with a red 3.
    const std::string shown = held > 99 ? "99+" : std::to_string(held);
    txt_num->text = (held < need ? "<color=red>" + shown + "</color>" : shown) + "/" + std::to_string(need);
    cell->Data(data);
}
