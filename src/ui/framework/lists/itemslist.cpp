#include "ui/framework/lists/itemslist.h"

#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"

DESCRIBE(ItemListCell, cell, txt_num)
DESCRIBE(ItemsList)
DESCRIBE(newSliderBoxsController, Slider, OnClickCallback)
DESCRIBE(newSliderBoxsCell, cell, txt_number)
DESCRIBE(WishCellMatrial, cell, txt_num)

/// Shows an award. The number is inside the cell, below it, or both, as the list demands.
void ItemListCell::Show(const Any& given)
{
    const auto* award = given.Value<std::string>();
    const auto* list = dynamic_cast<const ItemsList*>(Parent().Get());
    if (!award)
        return cell->Show({});
    const auto data = New<CommonCellData>(*award);
    if (!list || !list->Vo().formatNum)
        txt_num->text = std::to_string(data->num);
    data->hideNum = !list || list->Vo().hideNum;
    cell->Data(data);
}

void ItemsList::UpdateList(int32_t startIndex)
{
    Rows(vo_.awards);
    ReloadData(startIndex);
}

void newSliderBoxsController::SetData(const std::vector<std::string>& boxes, const std::string& status)
{
    for (const auto& old : std::exchange(listCell, {}))
        if (old)
            old->object->Destroy();
    if (const auto ui = world.Find<Ui>())
        ui->LayOut(); // a screen that is just opening has no widths yet
    for (size_t i = 0; i < boxes.size(); ++i) {
        const auto parts = values::Split(boxes[i], '#');
        if (parts.size() < 2)
            continue; // a box without a prize
        const auto box = templates.Make<newSliderBoxsCell>("SliderBox", *this);
        box->SetData({ parts[0], parts[1], i < status.size() ? status[i] : '0' });
        PutAt(*box, float(i + 1) / float(boxes.size()));
        if (OnClickCallback)
            box->cell->onPointerClick = [bar = Ref<newSliderBoxsController>(*this), i](auto) { bar->OnClickCallback(int32_t(i)); };
        listCell.push_back(box);
    }
}

/// Places a box above this share of the bar's length.
void newSliderBoxsController::PutAt(newSliderBoxsCell& box, float share) const
{
    box.at = layout::Anchor::Read("left");
    box.x = Slider->Place().x - Place().x + Slider->Place().w * share - box.Wanted().x / 2;
}

void newSliderBoxsCell::SetData(const SliderBoxsCellVo& vo)
{
    cell->Data(New<CommonCellData>(vo.award));
    txt_number->text = vo.number;
}

void WishCellMatrial::UpdateUI()
{
    const auto material = New<CommonCellData>(Data()->costData);
    const int32_t need = std::exchange(material->num, 0);
    const int64_t held = DataPort::item->GetUserHasNum(Data()->costData);
    const std::string shown = held > 99 ? "99+" : std::to_string(held);
    txt_num->text = (held < need ? "<color=red>" + shown + "</color>" : shown) + "/" + std::to_string(need);
    cell->Data(material);
}
