#include "ui/common/things/bagselectpanel.h"

#include "data/ports/dataport.h"
#include "data/ports/equip.h"
#include "data/tables/language.h"
#include "features/gems-items/model/itemport.h"
#include "features/mounts/model/rideport.h"
#include "ui/common/equipment/equipbag.h"
#include "ui/framework/cells/dropdown.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(BagSelectPanel, contEquip, contItem, itemParent, btnLeft, btnRight, txtPage, tabCtrl, dropDownItem, dropDownEquipClip, OnTab,
    OnClickPage, OnChangDropDownItem, OnChangDropDownEquipClip)

namespace {

constexpr int32_t pageSize = 20;

}

void BagSelectPanel::OnCreate()
{
    contEquip->setType(false);
    DataPort::item->OnItemValueChange.Add(*this, &BagSelectPanel::onChangeValue);
    DataPort::equip->OnValueChangeChip.Add(*this, &BagSelectPanel::onChangeValue);
    DataPort::ride->onValueChangedChip.Add(*this, &BagSelectPanel::onChangeValue);
    initDown();
}

void BagSelectPanel::initDown()
{
    enum Text : int32_t { Quality = 109, All = 367, LastPart = 373 };
    dropDownItem->options = { M::Language::DebugGet(All), M::Language::DebugGet(Quality) };
    for (int32_t part = All; part <= LastPart; ++part)
        dropDownEquipClip->options.emplace_back(M::Language::DebugGet(part));
}

void BagSelectPanel::OnEnable()
{
    if (std::exchange(reset, false))
        funcBag(type);
}

void BagSelectPanel::onChangeValue()
{
    if (object->ActiveInScene())
        funcBag(type);
    else
        reset = true;
}

void BagSelectPanel::OnTab(int32_t index)
{
    contEquip->Shown(index == 0);
    contItem->Shown(index != 0);
    if (index == 0)
        return;
    dropDownEquipClip->Shown(index == bagselect::Chips);
    curPage = 0;
    funcBag(index);
}

void BagSelectPanel::OnChangDropDown(const Ref<DropDown>& choice)
{
    const std::string option(choice->options.at(size_t(choice->Value())));
    choice->caption = choice->Value() == 0 ? option : M::Language::DebugGet(1533, { option });
    curPage = 0;
    funcBag(type);
}

void BagSelectPanel::funcBag(int32_t kind)
{
    type = kind;
    listItem = bagselect::RecordsOf(bagselect::Kind(kind), bagselect::ItemOrder(dropDownItem->Value()), dropDownEquipClip->Value());
    updataUI();
}

void BagSelectPanel::OnClickPage(int32_t by)
{
    curPage += by;
    updataUI();
}

void BagSelectPanel::updataUI()
{
    while (std::ssize(listCell) < pageSize) {
        const auto cell = listCell.emplace_back(CommonCell::Create(*itemParent));
        cell->w = cell->h = 92;
    }
    const int32_t pageMax = std::max(1, (int32_t(listItem.size()) + pageSize - 1) / pageSize);
    curPage = std::clamp(curPage, 0, pageMax - 1);
    for (size_t i = 0; i < listCell.size(); ++i) {
        const size_t place = size_t(curPage) * pageSize + i;
        listCell[i]->Data(place < listItem.size() ? New<CommonCellData>(listItem[place]) : nullptr);
    }
    txtPage->text = fmt::format("{}/{}", curPage + 1, pageMax);
    btnLeft->grey = curPage == 0;
    btnRight->grey = curPage + 1 == pageMax;
}
