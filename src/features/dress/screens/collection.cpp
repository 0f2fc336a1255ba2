#include "features/dress/screens/collection.h"

#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/wardrobe.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(CollectionAttribute, tabs, txt_right_tip, txt_left_tip, txt_no, txt_slider, img_slider, PropertyContent, OnClickBtn)
DESCRIBE(CollectionAttributeCell, cell, txt_name, txt_property, obj_select, OnClickBtn)

namespace {

/// Returns whether a costume belongs to the collection: only permanent ones for the sex of the main role do.
bool Counts(const Base_dress& row) { return row.IsForGood() && row.isopen == 1 && row.sex == DataPort::user->Sex(); }

Property Read(const std::string& attribute)
{
    Property property;
    property.InitValueFromJson(attribute);
    return property;
}

/// Returns whether the player has any costume of the same family permanently.
bool HasFamily(const Base_dress& row)
{
    return std::ranges::any_of(DataPort::dress->GetUserDresses(), [&](const Ptr<User_dress>& dress) {
        return dress->isgain && dress->BaseDress()->IsForGood() && dress->BaseDress()->head == row.head;
    });
}

}

std::vector<std::string> CollectionAttributeCellVo::Lines() const { return Read(attribute).ToStringArray(" +"); }

/// Opens the page for mounts if the argument is 1, otherwise the one for costumes.
void CollectionAttribute::OnBeforeShow()
{
    const Any given = GetPinelineData();
    const int32_t* page = given.Value<int32_t>();
    tabs->OnSwitchTab(page && *page != 0);
}

/// Shows the collected costumes (tab 0) or mounts.
void CollectionAttribute::OnClickBtn(int32_t index)
{
    enum Text : int32_t { Costumes = 1546, CostumesHint, Mounts, MountsHint };
    dataList.clear();
    sum = Property();
    collected = all = 0;
    index == 0 ? ListCostumes() : ListMounts();
    txt_slider->text = fmt::format("{}/{}", collected, all);
    img_slider->value = all == 0 ? 0 : float(collected) / float(all);
    txt_left_tip->text = M::Language::DebugGet(index == 0 ? Costumes : Mounts);
    txt_right_tip->text = M::Language::DebugGet(index == 0 ? CostumesHint : MountsHint);
    ShowLines(sum.ToStringArray(" +"));
    ReloadToTop();
}

/// Lists the costumes, and adds up their attributes. Only costumes for the sex of the main role count.
void CollectionAttribute::ListCostumes()
{
    for (const auto& dress : DataPort::dress->GetUserDresses())
        if (dress->isgain && Counts(*dress->BaseDress())) {
            sum += Read(dress->BaseDress()->collectProperty);
            ++collected;
        }
    for (const auto& row : DataPort::dress->ListBaseDress.All()) {
        if (!Counts(*row))
            continue;
        ++all;
        dataList.push_back(New<CollectionAttributeCellVo>(
            CollectionAttributeCellVo { values::ParseInt(row->head), row->name, row, row->collectProperty, HasFamily(*row) }));
    }
}

/// Lists the mounts, and adds up the attributes of those that the player has.
void CollectionAttribute::ListMounts()
{
    const auto own = DataPort::ride->GetUserRides(/*includeSpecial=*/false);
    for (const auto& mount : own)
        sum += Read(mount->BaseRide()->collectProperty);
    collected = int32_t(own.size());
    for (const auto& row : DataPort::ride->ListBase.All()) {
        ++all;
        const bool has = std::ranges::any_of(own, [&](const Ptr<User_ride>& mount) { return mount->rid == row->id; });
        dataList.push_back(
            New<CollectionAttributeCellVo>(CollectionAttributeCellVo { row->id, row->name, row, row->collectProperty, has }));
    }
}

void CollectionAttribute::ShowLines(const std::vector<std::string>& lines)
{
    while (!PropertyContent->Kids().empty())
        PropertyContent->Kids().front()->object->Destroy(When::Now);
    for (const std::string& line : lines)
        templates.Make<Label>("CollectionPropertyCell", *PropertyContent)->text = line;
    txt_no->Shown(lines.empty());
}

void CollectionAttribute::OnUpdateCell(Ref<Cell> cell, int32_t)
{
    cell->object->Find<CollectionAttributeCell>()->action
        = [self = Ref<CollectionAttribute>(*this)](const Ptr<CollectionAttributeCellVo>& item) { self->SelectItem(item); };
}

/// Selects a costume or mount, and shows its attributes instead of the sum of all.
void CollectionAttribute::SelectItem(const Ptr<CollectionAttributeCellVo>& item)
{
    for (const auto& each : dataList)
        each->isSelect = each == item;
    txt_left_tip->text = item->name;
    ShowLines(item->Lines());
    Reload();
}

/// A click on the icon selects the row like any other click, and also opens the description.
void CollectionAttributeCell::OnCreate()
{
    cell->onPointerClick = [self = Ref<CollectionAttributeCell>(*this)](const Ref<CommonCell>& clicked) {
        if (clicked->Data())
            TipPort::ViewData(clicked->Data()->originData);
        self->OnClickBtn();
    };
}

void CollectionAttributeCell::OnClickBtn()
{
    if (data && action)
        action(data);
}

void CollectionAttributeCell::UpdateUI()
{
    cell->Data(New<CommonCellData>(data->row));
    cell->setGrey(!data->isCollected, /*isBorderGrey=*/true);
    txt_name->text = data->name;
    txt_property->text = fmt::format("<color=#{}>{}</color>", data->isCollected ? "E7CA96" : "7E7E7E", values::Join(data->Lines(), "\n"));
    obj_select->Shown(data->isSelect);
}
