#include "features/dress/screens/collectionattribute.h"

#include "data/ports/dataport.h"
#include "data/ports/search.h"
#include "data/records/dress.h"
#include "data/records/ride.h"
#include "data/tables/dresses.h"
#include "data/tables/language.h"
#include "data/tables/rides.h"
#include "features/dress/model/dressport.h"
#include "features/dress/model/dressrules.h"
#include "features/mounts/model/rideport.h"
#include "platform/values/lists.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(CollectionAttributeCell, txt_name, txt_property, cell, obj_select)
DESCRIBE(CollectionAttribute, tab, tbView, txt_left_tip, txt_right_tip, txt_no, txt_slider, txt_property, img_slider, OnClickBtn, OnPick)

using M::Language;

Property CollectionAttributeCellVo::Gives() const
{
    Property given;
    given.InitValueFromJson(attribute);
    return given;
}

void CollectionAttributeCell::UpdateUI()
{
    txt_name->text = data->name;
    txt_property->text
        = fmt::format("<color={}>{}</color>", data->isCollected ? "#E7CA96" : "#7E7E7E", values::Join(data->Gives().ToStringArray(), "\n"));
    const auto shown = New<CommonCellData>(data->icon);
    shown->hideNum = true;
    cell->Data(shown);
    cell->setGrey(!data->isCollected, true);
    obj_select->Shown(data->isSelect);
}

CollectionAttribute::Items CollectionAttribute::Costumes()
{
    Items items;
    for (const auto& row : DataPort::dress->ListBaseDress.All()) {
        if (row->expirydays != -1 || row->isopen != 1 || row->sex != DressRules::Sex())
            continue;
        const bool isCollected = AnyOf(DataPort::dress->GetUserDresses(), [&](const User_dress& dress) {
            return dress.isgain && dress.BaseDress()->head == row->head && dress.BaseDress()->expirydays == -1;
        });
        items.push_back(New<CollectionAttributeCellVo>(
            CollectionAttributeCellVo { values::ParseInt(row->head), row->name, row, row->collectProperty, isCollected }));
    }
    return items;
}

CollectionAttribute::Items CollectionAttribute::Mounts()
{
    Items items;
    for (const auto& row : DataPort::ride->ListBase.All()) {
        const auto ride = DataPort::ride->GetUserRideId(row->id);
        items.push_back(New<CollectionAttributeCellVo>(
            CollectionAttributeCellVo { row->id, row->name, row, row->collectProperty, ride && !ride->IsHatching() }));
    }
    return items;
}

Property CollectionAttribute::Sum(const Items& items)
{
    Property sum;
    for (const auto& item : items)
        if (item->isCollected)
            sum += item->Gives();
    return sum;
}

void CollectionAttribute::OnBeforeShow()
{
    const Any given = GetPinelineData();
    const int32_t* wanted = given.Value<int32_t>();
    tab->OnSwitchTab(wanted && *wanted != 0 ? 1 : 0);
}

void CollectionAttribute::OnClickBtn(int32_t index)
{
    items_ = index == 0 ? Costumes() : Mounts();
    txt_left_tip->text = Language::DebugGet(index == 0 ? 1546 : 1548);
    txt_right_tip->text = Language::DebugGet(index == 0 ? 1547 : 1549);
    const auto collected = std::ranges::count_if(items_, [](const auto& item) { return item->isCollected; });
    txt_slider->text = fmt::format("{}/{}", collected, items_.size());
    img_slider->value = items_.empty() ? 0 : static_cast<float>(collected) / static_cast<float>(items_.size());
    tbView->Rows(items_);
    tbView->ReloadData(0);
    ShowLines(Sum(items_));
}

void CollectionAttribute::OnPick(int32_t row)
{
    if (row < 0 || row >= std::ssize(items_))
        return;
    for (const auto& item : items_)
        item->isSelect = item == items_[row];
    tbView->Refresh();
    txt_left_tip->text = items_[row]->name;
    ShowLines(items_[row]->Gives());
}

void CollectionAttribute::ShowLines(const Property& given)
{
    const auto lines = given.ToStringArray();
    txt_property->text = values::Join(lines, "\n");
    txt_no->Shown(lines.empty());
}
