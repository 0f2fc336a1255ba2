#include "features/gems-items/screens/bag.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessage.h"
#include "data/equipment/records.h"
#include "data/gems-items/bagpages.h"
#include "data/gems-items/itemdata.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "features/gems-items/screens/bagiteminfo.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(Panel_Bag, tabCont, infoCell, OnTab)
DESCRIBE(Cell_BagItem, cell, selectNormal, selectStone, putOn, btnCall, OnClickAction)

namespace {

Ref<Panel_Bag> bag;

}

Ref<Panel_Bag> Panel_Bag::instance() { return bag; }

void Panel_Bag::OnCreate()
{
    GridDataListController::OnCreate();
    bag = *this;
    infoCell->OnClickSell.Add(*this, &Panel_Bag::OnClickSell);
}

/// When the player returns from another screen, selects the same thing as before.
void Panel_Bag::OnBeforeShow()
{
    left = GetPinelineData().Record<Cell_BagItemVO>();
    Listen(true);
    UpdateRed();
    funcBag(currPage);
}

void Panel_Bag::OnAfterHide()
{
    Listen(false);
    UpdateRed();
}

/// Registers for changes of the player's items, or unregisters. A hidden bag must not be rebuilt with each change.
void Panel_Bag::Listen(bool isOn)
{
    DataPort::item->OnItemValueChange.Remove(*this, &Panel_Bag::onChang);
    if (isOn)
        DataPort::item->OnItemValueChange.Add(*this, &Panel_Bag::onChang);
}

void Panel_Bag::UpdateRed()
{
    for (const char* name : { "role/bag/material", "role/bag/card", "role/bag", "role" })
        DataPort::redMessage->UpdateMessageByName(name);
}

void Panel_Bag::funcBag(int32_t page)
{
    currPage = page;
    Ptr<Cell_BagItemVO> before = std::exchange(currSelectVo, nullptr);
    if (left && left->selectType == page)
        before = std::exchange(left, nullptr);
    dataList.clear();
    for (const Any& record : bagpages::RecordsOf(page))
        dataList.push_back(New<Cell_BagItemVO>(Cell_BagItemVO { record, /*isSelect=*/false, page, int32_t(dataList.size()) }));
    SelectAgain(before && before->selectType == page ? before : nullptr);
    std::exchange(isAwake, false) ? Reload() : ReloadToTopWithAnimation();
}

/// Selects the same thing as before, even if it has moved in the list, so that the next sale or use applies to it. If it is gone, selects
/// the thing in its old place.
void Panel_Bag::SelectAgain(const Ptr<Cell_BagItemVO>& before)
{
    const auto find = [&](auto test) { return before ? First(dataList, test) : nullptr; };
    currSelectVo = find([&](const Cell_BagItemVO& each) { return IsSameThing(each.data, before->data); });
    if (!currSelectVo)
        currSelectVo = find([&](const Cell_BagItemVO& each) { return each.index == before->index; });
    if (!currSelectVo && !dataList.empty())
        currSelectVo = dataList.front();
    for (const auto& each : dataList)
        each->isSelect = each == currSelectVo;
    infoCell->setData(currSelectVo ? currSelectVo->data : Any());
}

/// Updates cards, runes and equipment, for which there is no signal as for items. They may change while another screen covers the bag.
void Panel_Bag::OnRecordsChanged()
{
    const std::vector<Any> records = bagpages::RecordsOf(currPage);
    if (records.size() != dataList.size())
        return onChang();
    const auto before = currSelectVo ? New<Cell_BagItemVO>(*currSelectVo) : nullptr;
    for (size_t i = 0; i < records.size(); ++i)
        dataList[i]->data = records[i];
    SelectAgain(before);
    Reload();
}

void Panel_Bag::OnUpdateCell(Ref<Cell> cell, int32_t)
{
    cell->object->Find<Cell_BagItem>()->callBack
        = [self = Ref<Panel_Bag>(*this)](const Ptr<Cell_BagItemVO>& entry) { self->onClickCellCB(entry); };
}

/// Selects an entry, and shows its details.
void Panel_Bag::onClickCellCB(const Ptr<Cell_BagItemVO>& entry)
{
    if (!entry)
        return infoCell->setData({});
    for (const auto& each : dataList)
        each->isSelect = each == entry;
    currSelectVo = entry;
    infoCell->setData(entry->data);
    Reload();
}

/// Opens the dialog for selling. The page is redrawn when the dialog begins to close.
void Panel_Bag::OnClickSell(Any record)
{
    MainController::OpenUI(UIViewName::TIP_SELLITEM,
        { .parent = MainController::ContainerTop(),
            .data = std::move(record),
            .callBack = [self = Ref<Panel_Bag>(*this)](const Ref<GameObject>& dialog) {
                if (!self || !dialog)
                    return;
                auto& hiding = dialog->Find<UIView>()->stateTransform(ViewState::Hide).callBeforeEnterState;
                hiding.Remove(*self, &Panel_Bag::onChang);
                hiding.Add(*self, &Panel_Bag::onChang);
            } });
}

// ---- Cells ----

void Cell_BagItem::OnCreate()
{
    cell->onPointerClick = [self = Ref<Cell_BagItem>(*this)](auto) {
        if (self->callBack)
            self->callBack(self->data);
    };
}

/// Shows an entry of the bag, with a button if a hero can be summoned or pieces can be combined.
void Cell_BagItem::UpdateUI()
{
    const auto hero = data->data.Record<User_pet>();
    const auto shown = New<CommonCellData>(hero ? Any(fmt::format("pf_{}:{}", hero->pid, hero->card)) : data->data);
    const int32_t action = ActionOf(data->data);
    const auto piece = data->data.Record<User_equip>();
    shown->hideNum |= action != 0;
    cell->Data(shown);
    selectStone->Shown(data->isSelect && hero);
    selectNormal->Shown(data->isSelect && !hero);
    putOn->Shown(piece && piece->position > 0);
    btnCall->Shown(action != 0);
    if (action != 0)
        btnCall->text = M::Language::DebugGet(action);
}

void Cell_BagItem::UpdateUINull()
{
    cell->Data(nullptr);
    for (const auto& mark : { selectStone, selectNormal, putOn, Ref<Widget>(btnCall) })
        mark->Shown(false);
}

int32_t Cell_BagItem::ActionOf(const Any& record) const
{
    enum Text : int32_t { Call = 20, Combine = 377 };
    if (const auto hero = record.Record<User_pet>())
        return PetPort::IsPetCanCallUp(*hero) ? Call : 0;
    const auto item = record.Record<User_item>();
    return item && bagpages::CanCombine(*item) ? Combine : 0;
}

/// Summons the hero of these cards, or makes equipment from these pieces.
void Cell_BagItem::OnClickAction()
{
    if (const auto hero = data->data.Record<User_pet>())
        return Summon(hero->pid);
    const auto pieces = data->data.Record<User_item>();
    if (!pieces)
        return;
    Request("Composite.SynthesisEquip", { { "iid", pieces->iid } }).Finishes().Send(*this, [](Cell_BagItem&, const json::object& reply) {
        TipPort::ShowAwards(reply);
    });
}

/// Summons a hero from its cards, shows it with an effect, and updates the page with the cards.
void Cell_BagItem::Summon(int32_t pid)
{
    Request("Composite.SynthesisPet", { { "pid", pid } }).Finishes().Send(*this, [pid](Cell_BagItem&) {
        const auto row = DataPort::pet->GetUserPetPID(pid)->BasePet();
        // 0: the hero is new; 1: the screen is opened from a list of heroes
        MainController::OpenUI(
            "CardCollectionEff", { .data = New<CardCollectionEffVo>(CardCollectionEffVo { row, /*index=*/0, /*intoType=*/1 }) });
        if (Panel_Bag::instance())
            Panel_Bag::instance()->funcBag(bagpages::Cards);
    });
}
