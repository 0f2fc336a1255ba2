#include "ui/common/things/bagselectpanel.h"

#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/gems-items/port.h"
#include "data/mounts/port.h"
#include "data/texts/language.h"
#include "ui/common/equipment/equipbag.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/dropdown.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(BagSelectPanel, contEquip, contItem, itemParent, pages, tabCtrl, dropDownItem, dropDownEquipClip, OnTab, DrawPage,
    OnChangDropDownItem, OnChangDropDownEquipClip)

void BagSelectPanel::OnCreate()
{
    contEquip->setType(/*isShowTabCtrl=*/false);
    for (int32_t i = 0; i < pages->num; ++i) {
        const auto cell = listCell.emplace_back(CommonCell::Create(*itemParent));
        cell->w = cell->h = 92;
    }
    DataPort::item->OnItemValueChange.Add(*this, &BagSelectPanel::onChangeValue);
    DataPort::equip->OnValueChangeChip.Add(*this, &BagSelectPanel::onChangeValue);
    DataPort::ride->onValueChangedChip.Add(*this, &BagSelectPanel::onChangeValue);
    initDown();
}

/// Fills the two drop-down lists, with which the player selects what comes first: one for items, one for fragments of equipment.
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

void BagSelectPanel::ShowEquipment()
{
    if (!contEquip->Shown())
        tabCtrl->OnSwitchTab(0); // the tab for equipment
}

/// Handler of the tabs. The first one shows equipment, the others things of the kind with this number (bagselect::Kind).
void BagSelectPanel::OnTab(int32_t index)
{
    contEquip->Shown(index == 0);
    contItem->Shown(index != 0);
    if (index == 0)
        return;
    dropDownEquipClip->Shown(index == bagselect::Chips);
    funcBag(index, /*isFirstPage=*/true);
}

void BagSelectPanel::OnChangDropDown(const Ref<DropDown>& choice)
{
    const std::string option(choice->options.at(size_t(choice->Value())));
    choice->caption = choice->Value() == 0 ? option : M::Language::DebugGet(1533, { option }); // "{0} first"
    funcBag(type, /*isFirstPage=*/true);
}

void BagSelectPanel::funcBag(int32_t kind, bool isFirstPage)
{
    type = kind;
    pages->setData(
        bagselect::RecordsOf(bagselect::Kind(kind), bagselect::ItemOrder(dropDownItem->Value()), dropDownEquipClip->Value()), isFirstPage);
}

void BagSelectPanel::DrawPage()
{
    const std::vector<Any> records = pages->Page<Any>();
    for (size_t i = 0; i < listCell.size(); ++i)
        listCell[i]->Data(i < records.size() ? New<CommonCellData>(records[i]) : nullptr);
}
