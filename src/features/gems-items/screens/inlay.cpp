#include "features/gems-items/screens/inlay.h"

#include "core/above/weaktip.h"
#include "core/awards.h"
#include "data/base/baseidset.h"
#include "data/equipment/equipsystemvo.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/equipment/stoneconfirm.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/texts/language.h"
#include "features/gems-items/model/gemcompose.h"
#include "features/gems-items/screens/gemlists.h"
#include "features/gems-items/screens/gemsockets.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/awards/tipupimg.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipitembag.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(EquipStoneController, equipStoneBagController, equipStoneSlotCell, txtProperty, equipCell, txtEquipName, btnOneKeyUnDown, bagPlace,
    OnClickOneUnEquipStone, OnClickOneComposeEquipStone, OnClickOpenStonesComp, OnClickHelp)

using M::Language;

namespace {

enum Text : int32_t { Upgrade = 31, Short = 348, Combine = 377, InlayGem = 2032, OpenSocket, Drill, TakeOut, NoGems, AllTakenOut };

/// Opening the screen "EquipsStone" opens the equipment screen with this panel.
const bool registered = MainController::OnOpening("EquipsStone", [](std::string& viewName, OpenOptions& options) {
    constexpr int32_t gems = 3; // the page for gems, see EquipSystemVo::openChild
    viewName = "EquipSystem";
    options.data = New<EquipSystemVo>(EquipSystemVo { gems, nullptr });
    return true;
});

}

void EquipStoneController::OnCreate()
{
    const Ref<EquipStoneController> self(*this);
    equipStoneBagController->OnClickGotoStone = [self] { self->OnClickGoToStoneUI(); };
    equipStoneBagController->onClickCell = [self](Ref<CommonCell> cell) { self->OnClickBagStoneCell(cell); };
    for (const auto& slot : equipStoneSlotCell)
        slot->OnPointerClickCell = [self](Ref<EquipStoneSlotCell> cell) { self->OnPointerClickSlotCell(cell); };
    equipCell->onPointerClick = [self](auto) { self->onClickEquip(); };
}

void EquipStoneController::OnEnable()
{
    DataPort::equip->OnValueChange.Add(*this, &EquipStoneController::OnEquipmentChanged);
    DataPort::gem->OnGemValueChange.Add(*this, &EquipStoneController::OnGemsChanged);
    DataPort::item->OnItemValueChange.Add(*this, &EquipStoneController::UpdateEquipStoneSlot); // materials are needed to open sockets
    if (data)
        OnEquipmentChanged();
}

void EquipStoneController::OnDisable()
{
    DataPort::equip->OnValueChange.Remove(*this, &EquipStoneController::OnEquipmentChanged);
    DataPort::gem->OnGemValueChange.Remove(*this, &EquipStoneController::OnGemsChanged);
    DataPort::item->OnItemValueChange.Remove(*this, &EquipStoneController::UpdateEquipStoneSlot);
    if (!object->IsEnding())
        ShowBag(/*isGems=*/true);
}

void EquipStoneController::OnEquipmentChanged() { Data(data ? DataPort::equip->GeUserEquipByID(data->id) : nullptr); }
void EquipStoneController::OnGemsChanged() { data ? UpdateUI() : UpdateUINull(); }

/// Shows the list of gems or the list of equipment, which have the same place on the screen.
void EquipStoneController::ShowBag(bool isGems)
{
    const auto bag = equipStoneBagController->object;
    if (bag->Active() == isGems)
        return;
    bag->Active(isGems);
    if (setBagParent)
        setBagParent(isGems ? Ref<Widget>() : bagPlace);
}

// ---- The piece of equipment ----

/// Shows the chosen piece with its sockets, and the attributes that its gems give.
void EquipStoneController::UpdateUI()
{
    if (std::exchange(shownId, data->id) != data->id && !equipStoneBagController->object->Active())
        WeakTip::onClickBtnNext(object, "StoneSelectEquip"); // The player has chosen the piece from the list of equipment.
    const auto shown = New<CommonCellData>(data);
    const bool hasGems = data->GetGemNum() > 0;
    equipCell->Data(shown);
    txtEquipName->text = Func::ColorQuality(shown->name, shown->quality);
    btnOneKeyUnDown->touch = hasGems ? Touchable::On : Touchable::Off;
    Func::SetGrey(btnOneKeyUnDown->object, !hasGems);
    UpdateCurrentPosition(/*updateBag=*/true);
}

void EquipStoneController::UpdateUINull()
{
    equipCell->setNormal();
    btnOneKeyUnDown->touch = Touchable::Off;
    Func::SetGrey(btnOneKeyUnDown->object, true);
    UpdateEquipBag();
}

void EquipStoneController::UpdateCurrentPosition(bool updateBag)
{
    UpdateEquipStoneSlot();
    if (updateBag)
        UpdateEquipBag();
    UpdateProperty();
}

/// Shows the sockets of the piece. A red dot marks gems that can be improved.
void EquipStoneController::UpdateEquipStoneSlot()
{
    if (!data)
        return;
    const std::vector<std::string> entries = values::Split(data->gem);
    for (int32_t i = 0; i < std::ssize(equipStoneSlotCell); ++i) {
        const bool isThere = i < std::ssize(entries);
        const auto& slot = equipStoneSlotCell[size_t(i)];
        slot->Data(New<EquipStoneSlotCellVo>(
            EquipStoneSlotCellVo { isThere ? data : nullptr, i, i == selected, isThere ? entries[size_t(i)] : "0" }));
        slot->SetRedMessage(DataPort::equip->IsEquipSlotCanUpgrade(data, slot->GetEquipSlotGem()));
    }
}

void EquipStoneController::UpdateEquipBag() { equipStoneBagController->SetData(DataPort::gem->Sorted(), std::exchange(firstEnter, false)); }

/// Shows the attributes that the gems give together. Four rows are always visible, others only if they aren't 0.
void EquipStoneController::UpdateProperty()
{
    if (!data)
        return;
    const Property& sum = data->GemProperty();
    Property::Texts lines;
    for (const auto& [field, value] : { std::pair(PropertyField::Hp, sum.hp), { PropertyField::PAtk, sum.pAtk },
             { PropertyField::PDef, sum.pDef }, { PropertyField::MAtk, sum.mAtk } })
        lines.emplace_back(Property::GetFieldName(field), fmt::format("{:.0f}", value));
    for (const auto& line : sum.ToDictionary()) {
        if (std::ranges::find(lines, line.first, &Property::Texts::value_type::first) == lines.end())
            lines.push_back(line);
    }
    txtProperty->Show(lines);
}

// ---- Sockets ----

/// Called when the player clicks a socket. Offers to open it, or to raise or take out its gem.
void EquipStoneController::OnPointerClickSlotCell(const Ref<EquipStoneSlotCell>& cell)
{
    ShowBag(/*isGems=*/true);
    selected = cell->GetCurrentPosition();
    UpdateEquipStoneSlot();
    if (cell->Data()->status == "0")
        return AskToPunch();
    const auto gem = cell->GetEquipSlotGem();
    if (!gem)
        return;
    Buttons buttons;
    AddUpgrade(buttons, gem);
    buttons[Language::DebugGet(TakeOut)] = [self = Ref<EquipStoneController>(*this)] {
        if (self && self->data)
            // type 0: only this gem
            self->Ask("Gem.TakeOff", { { "type", 0 }, { "id", self->data->id }, { "index", self->selected } }, "GetDownStone");
    };
    Open(buttons, gem);
}

/// Adds the button that improves a gem in a socket: by replacing it with a better one from the bag, or by composing it with an equal one.
void EquipStoneController::AddUpgrade(Buttons& buttons, const Ptr<User_gem>& gem)
{
    const Ref<EquipStoneController> self(*this);
    if (DataPort::equip->IsEquipSlotCanUpgradeHighest(*gem)) {
        buttons[Language::DebugGet(Upgrade)] = [self, gid = gem->gid] {
            if (self && self->data)
                self->Ask("Gem.Lvup", { { "equipid", self->data->id }, { "gid", gid }, { "index", self->selected } });
        };
    } else if (gem->BaseGem()->nextStoneID != 0 && DataPort::equip->IsEquipSlotCanUpgradeCompose(*gem)) {
        buttons[Language::DebugGet(Upgrade)] = [self, gid = gem->gid] {
            if (self && self->data)
                self->OpenComposing(
                    { GemSource { GemSource::Equip, gid, self->data->id }.Write(), GemSource { GemSource::Bag, gid }.Write() });
        };
    }
}

/// Asks whether to open the socket, which has a price and can fail.
void EquipStoneController::AskToPunch()
{
    const auto row = DataPort::gem->GetPunching(*data);
    const std::string cost = row ? row->cost : "gold:50";
    const auto chance = row ? int32_t(std::lround(row->rate * 100)) : 0;
    TipItemBag::Show({ .award = cost,
        .info = Language::DebugGet(OpenSocket) + (chance < 100 ? "\n" + Language::DebugGet("gems/drillrisk") : ""),
        .strBtnEnter = Language::DebugGet(Drill),
        .strBtnEnterTip = Language::DebugGet("gems/chance", { chance }),
        .actionEnter =
            [self = Ref<EquipStoneController>(*this), cost] {
                if (self && self->data)
                    self->Punch(cost);
            },
        .panelType = 1 });
}

/// Tries to open the chosen socket. If the player lacks the material, it is offered for sale.
void EquipStoneController::Punch(const std::string& cost)
{
    if (!DataPort::item->GetUserIsHasNum(cost, /*isTip=*/false))
        return OfferMaterial(cost);
    Request("Equip.Punch", { { "id", data->id }, { "pos", selected } }).Send(*this, [](EquipStoneController&, const json::object& reply) {
        const int32_t outcome = values::IntIn(reply, "success", -1);
        if (outcome == 1)
            TipUpImg::ShowTip(nullptr, TipUpType::GemPunching_Success, /*isWin=*/true);
        else if (outcome == 0)
            TipUpImg::ShowTip(nullptr, TipUpType::GemPunching_Fall, /*isWin=*/false);
    });
}

/// Offers to buy the material for opening sockets, if the player has too little of it and the shop sells it.
void EquipStoneController::OfferMaterial(const std::string& cost)
{
    const std::string material = fmt::format("i_{}", int32_t(BaseIDSet::ITEM_GEMSTONE));
    const auto offer = DataPort::exchange->GetBuyAwardID(material);
    const auto row = DataPort::item->ListBaseItem.Find(BaseIDSet::ITEM_GEMSTONE);
    const bool isShort = std::ranges::any_of(ReadAwards(cost, "the cost of a socket"),
        [&](const Award& each) { return each.Head() == material && DataPort::item->GetUserHasNum(material) < each.count; });
    if (isShort && offer && row) {
        const auto vo = New<TipBuyVo>();
        vo->name = row->name;
        vo->info = row->info;
        vo->price = float(offer->price);
        vo->moneyType = offer->payType;
        vo->originData = row;
        vo->baseId = offer->id;
        vo->isChangeNum = false;
        TipPort::ViewBuy(vo);
    }
    TipPort::ViewSys(Language::DebugGet(Short));
}

void EquipStoneController::Ask(const char* request, json::object parameters, const char* name)
{
    Request(request, std::move(parameters)).Send(*this, [name](EquipStoneController& panel) {
        if (name)
            WeakTip::onClickBtnNext(panel.object, name);
        panel.OnGemsChanged();
    });
}

// ---- The list of gems ----

/// Returns whether this gem is in a socket of the piece. Only the first gem of the same type is compared.
bool EquipStoneController::IsInThere(const User_gem& gem) const
{
    for (const auto& [slot, set] : data->Gems())
        if (set->BaseGem()->type == gem.BaseGem()->type)
            return set->gid == gem.gid;
    return false;
}

/// Called when the player clicks a gem in the bag. Offers to put it into the socket or to combine it.
void EquipStoneController::OnClickBagStoneCell(const Ref<CommonCell>& cell)
{
    const auto gem = cell->Data()->originData.Record<User_gem>();
    if (!gem)
        return;
    const Ref<EquipStoneController> self(*this);
    const auto held = DataPort::gem->GetUserGemByGid(gem->gid);
    Buttons buttons;
    if (held && data && !IsInThere(*gem) && equipStoneSlotCell.at(size_t(selected))->Data()->status != "0") {
        WeakTip::onClickBtnNext(object, "OpenPutStone");
        buttons[Language::DebugGet(InlayGem)] = [self, gid = gem->gid] {
            if (self && self->data)
                self->Inlay(gid);
        };
    }
    if (held && held->num > 1 && gem->BaseGem()->nextStoneID != 0)
        buttons[Language::DebugGet(Combine)] = [self, two = GemSource { GemSource::Bag, gem->gid }.Write()] {
            if (self)
                self->OpenComposing({ two, two });
        };
    Open(buttons, gem);
}

/// Opens the window about a gem, with a button for each possible action.
void EquipStoneController::Open(const Buttons& buttons, const Ptr<User_gem>& gem)
{
    const auto vo = New<TipEquipStoneConfirmVo>();
    vo->gemUser = gem;
    vo->dic = buttons;
    MainController::OpenUI("TipEquipStoneConfirm", { .data = vo });
}

/// Puts a gem into the chosen socket.
void EquipStoneController::Inlay(int32_t gid)
{
    Request("Gem.Mosaic", { { "equipid", data->id }, { "gid", gid }, { "index", selected } }).Send(*this, [](EquipStoneController& panel) {
        panel.AddSlotEffGemUp(panel.selected);
        panel.UpdateCurrentPosition(/*updateBag=*/true);
        panel.world.Get<audio::Mixer>().Play("GemSet");
    });
}

void EquipStoneController::AddSlotEffGemUp(int32_t slotIndex) { templates.Make("GemUpEffect", *equipStoneSlotCell.at(size_t(slotIndex))); }

// ---- Buttons ----

/// Takes all gems out of the piece.
void EquipStoneController::OnClickOneUnEquipStone()
{
    if (!data || data->GetGemNum() == 0)
        return TipPort::ViewSys(Language::DebugGet(NoGems));
    Request("Gem.TakeOff", { { "id", data->id }, { "type", 1 } }).Send(*this, [](EquipStoneController& panel) { // type 1: all gems
        WeakTip::onClickBtnNext(panel.object, "GetDownStone");
        panel.OnGemsChanged(); // enables the button again, which was locked for the request
        TipPort::ViewSys(Language::DebugGet(AllTakenOut));
    });
}

void EquipStoneController::OnClickOneComposeEquipStone()
{
    DataPort::gem->OneKeyComposeGemAPI({}, /*isTip=*/true); // The panel is redrawn when the gems have changed.
    WeakTip::onClickBtnNext(object, "CompositeStone");
}

/// Opens the screen on which gems are composed, with these gems in its slots.
void EquipStoneController::OpenComposing(std::vector<std::string> gems)
{
    Ptr<EquipStonesComposeListVo> pages;
    if (!gems.empty()) {
        pages = New<EquipStonesComposeListVo>();
        pages->AddData(EquipStonesComposeOpenType::COMPOSE, New<EquipStoneComposeOpenVo>(EquipStoneComposeOpenVo { std::move(gems) }));
    }
    MainController::OpenUI("EquipStonesCompose", { .data = pages });
}

/// Shows the list of equipment in place of the gems, so that the player can choose another piece.
void EquipStoneController::onClickEquip()
{
    if (!equipStoneBagController->object->Active())
        return;
    ShowBag(/*isGems=*/false);
    WeakTip::onClickBtnNext(object, "onClickEquip");
}

/// Opens the screen on which gems can be found.
void EquipStoneController::OnClickGoToStoneUI() { MainController::OpenUI(UIViewName::DIGGEMS); }

void EquipStoneController::OnClickHelp() { TipPort::ViewExplain(24); } // the rules of gems
