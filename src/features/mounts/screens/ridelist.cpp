#include "features/mounts/screens/ridelist.h"

#include "data/base/search.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/texts/language.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(RideListView)
DESCRIBE(RideListCell, cell, txtName, txtLv, rideingObj, selectObj, lockObj, redNode)

using M::Language;

RideListCell_VO::RideListCell_VO(const Ptr<Base_ride>& dataBase, bool isSelect)
    : dataUser(dataBase ? DataPort::ride->GetUserRideId(dataBase->id) : nullptr)
    , dataBase(dataBase)
    , isSelect(isSelect)
    , isRide(dataUser && dataUser->equip != 0)
{
}

bool RideListCell_VO::IsOpen() const { return dataUser && dataUser->lv > 0; }

std::vector<Ptr<RideListCell_VO>> RideListView::Entries(const RidePort& port)
{
    std::vector<Ptr<Base_ride>> rows;
    for (const auto& ride : port.GetUserRides(/*includeSpecial=*/false))
        rows.push_back(ride->BaseRide());
    for (const auto& row : port.ListBase.All())
        // the first form of a mount
        if (row->grade == 1 && !AnyOf(rows, [&](const Base_ride& each) { return each.groupId == row->groupId; }))
            rows.push_back(row);
    std::vector<Ptr<RideListCell_VO>> entries;
    for (const auto& row : rows)
        entries.push_back(New<RideListCell_VO>(row));
    std::ranges::stable_sort(entries, std::greater(), [](const auto& entry) {
        return std::tuple(bool(entry->dataUser), entry->dataUser ? entry->dataUser->equip : 0, entry->dataBase->quality);
    });
    return entries;
}

void RideListView::OnCreate()
{
    TableView::OnCreate();
    pick.Add(*this, &RideListView::OnPick);
}

void RideListView::setData(Select selectCB)
{
    selectCB_ = std::move(selectCB);
    dataList_ = Entries(*DataPort::ride);
    if (dataList_.empty())
        return Rows(dataList_);
    const auto find = [&](auto member) {
        return currSelect_
            ? First(dataList_, [&](const RideListCell_VO& each) { return (*each.dataBase).*member == (*currSelect_->dataBase).*member; })
            : nullptr;
    };
    auto next = find(&Base_ride::id);
    if (!next)
        next = find(&Base_ride::groupId); // the mount has grown into another form, which is selected instead
    SelectEntry(next ? next : dataList_.front());
}

/// Selects a mount, and highlights all forms of it.
void RideListView::SelectEntry(const Ptr<RideListCell_VO>& vo)
{
    currSelect_ = vo;
    for (const auto& each : dataList_)
        each->isSelect = each->dataBase->groupId == vo->dataBase->groupId;
    if (selectCB_)
        selectCB_(vo);
    Rows(dataList_);
    ReloadData();
}

void RideListView::Choose(int32_t ride)
{
    if (const auto wanted = First(dataList_, [&](const RideListCell_VO& each) { return each.dataBase->id == ride; }))
        SelectEntry(wanted);
}

void RideListView::OnPick(int32_t row)
{
    if (row >= 0 && row < std::ssize(dataList_) && dataList_[row] != currSelect_)
        SelectEntry(dataList_[row]);
}

void RideListCell::UpdateUI()
{
    const bool isOpen = data->IsOpen();
    selectObj->Shown(data->isSelect);
    txtName->text = data->dataBase->name;
    txtLv->text = isOpen ? Language::DebugGet(204, { std::to_string(data->dataUser->lv) }) // "Lv{0}"
                         : Language::DebugGet(data->dataUser ? "mounts/egg" : "mounts/missing");
    rideingObj->Shown(data->isRide);
    lockObj->Shown(!isOpen);
    cell->Data(New<CommonCellData>(data->dataBase));
    cell->setGrey(!isOpen, /*isBorderGrey=*/true);
    redNode->SetNodeName(fmt::format("root/ride/rid_{}", data->dataBase->id));
}
