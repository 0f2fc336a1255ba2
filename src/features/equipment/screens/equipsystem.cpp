#include "features/equipment/screens/equipsystem.h"

#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/texts/language.h"
#include "features/equipment/screens/equipmaininfo.h"
#include "features/equipment/screens/equipmainselect.h"
#include "platform/ui/templates.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maintopbtn.h"

DESCRIBE(EquipWorkPanel, OnClickBack)
DESCRIBE(EquipSystemController, obj_display, trans_container, equipBagContOldParent, equipBagCont, equipMainInfo, equipBag, obj_pref,
    OnClickOpenStrengthen, OnClickOpenEvo, OnClickOpenWash, OnClickOpenStone)

namespace {

enum Panel : size_t { Strengthening, Evolution, Recast, Gems };
constexpr int32_t orders[] { 1, 2, 4, 3 }; // the value of EquipSystemVo::openChild for each panel, in the order of `obj_pref`

Ref<EquipSystemController> running;
/// While a panel is open, the back button in the title bar leads to the overview instead of closing the screen.
const bool registered = MainTopBtn::OnLeaving([](MainTopBtn::Way way, const std::function<void()>&) {
    const auto panel = way == MainTopBtn::Way::Back && running && running->object->ActiveInScene() ? running->OpenPanel() : nullptr;
    if (panel)
        panel->OnClickBack();
    return bool(panel);
});

}

Ref<EquipSystemController> EquipSystemController::instance() { return running; }

/// Connects the list of pieces with the overview, which shows the selected one.
void EquipSystemController::OnCreate()
{
    running = *this;
    UIViewController::OnCreate();
    obj_loaded.resize(obj_pref.size());
    equipBag->OnClickBageEquipCell = [self = Ref<EquipSystemController>(*this)](Ptr<EquipBagSelectCellVo> vo) {
        if (self)
            self->Show(vo->ue);
    };
    equipBag->OnUpdateInfo = [self = Ref<EquipSystemController>(*this)](const EquipsDisplayInfo* info) {
        if (self)
            self->OnUpdateInfoFunc(info);
    };
    DataPort::equip->OnValueChange.Add(*this, &EquipSystemController::OnEquipmentChanged);
    Teach::StepNext("MainEquip");
}

/// Opens the screen with the piece and the panel that the argument names.
void EquipSystemController::UpdateUI()
{
    const auto order = std::exchange(data, nullptr); // the argument is used only once
    Begin(order);
    const auto panel = std::ranges::find(orders, order->openChild);
    if (panel == std::begin(orders))
        OnClickOpenStrengthen();
    else if (panel != std::end(orders))
        Open(size_t(panel - std::begin(orders)));
}

void EquipSystemController::UpdateUINull() { Begin(nullptr); }

/// Fills the list of pieces. `order` may name the piece that is selected.
void EquipSystemController::Begin(Ptr<EquipSystemVo> order)
{
    const auto vo = New<EquipBagSelectVo>();
    vo->orderVO = std::move(order);
    equipBag->Data(vo);
}

/// Called when the list has selected a piece automatically, such as the first one of another type.
void EquipSystemController::OnUpdateInfoFunc(const EquipsDisplayInfo* info) { Show(info ? info->ue : nullptr); }

/// Shows a piece in the overview and, if it is open, in the panel for gems, which contains the list meanwhile.
void EquipSystemController::Show(const Ptr<User_equip>& piece)
{
    equipMainInfo->Data(piece);
    if (const auto gems = obj_loaded.at(Gems); piece && gems && gems->object->Active())
        gems->Data(piece);
}

Any EquipSystemController::LeftWith() const
{
    const auto open = std::ranges::find_if(obj_loaded, [](const auto& panel) { return panel && panel->object->Active(); });
    return New<EquipSystemVo>(open == obj_loaded.end() ? 0 : orders[open - obj_loaded.begin()], equipMainInfo->Data());
}

/// Updates the screen when the equipment has changed, such as after a sale.
void EquipSystemController::OnEquipmentChanged()
{
    if (equipBag->object->ActiveInScene()) // also true while the list is part of a panel
        equipBag->UpdateCurStatus();
    if (obj_display->Shown())
        equipMainInfo->Redraw();
}

// ---- Panels ----

void EquipSystemController::OnClickOpenStrengthen()
{
    if (equipMainInfo->Data())
        Teach::StepNext("EquipStrong");
    Open(Strengthening);
}

void EquipSystemController::OnClickOpenEvo() { Open(Evolution); }
void EquipSystemController::OnClickOpenWash() { Open(Recast); } // engraving
void EquipSystemController::OnClickOpenStone() { Open(Gems); }

/// Opens one of the panels for work on the chosen piece. Each is created when it is needed for the first time.
void EquipSystemController::Open(size_t index)
{
    const auto piece = equipMainInfo->Data();
    if (!piece)
        return TipPort::ViewSys(M::Language::DebugGet(3018)); // "Choose a piece of equipment first."
    if (!templates.Has(obj_pref.at(index)))
        return;
    CloseOtherPanel(index);
    Ref<EquipWorkPanel>& panel = obj_loaded[index];
    if (!panel) {
        panel = templates.Make<EquipWorkPanel>(obj_pref[index], *trans_container);
        panel->onClickPanelBack = [self = Ref<EquipSystemController>(*this)] {
            if (self)
                self->onClickPanelBack();
        };
        panel->setBagParent = [self = Ref<EquipSystemController>(*this)](Ref<Widget> parent) {
            if (self)
                self->setBagParent(parent);
        };
    }
    obj_display->Shown(false);
    panel->Data(piece);
}

void EquipSystemController::CloseOtherPanel(size_t index)
{
    for (size_t i = 0; i < obj_loaded.size(); ++i)
        if (obj_loaded[i])
            obj_loaded[i]->Shown(i == index);
}

Ref<EquipWorkPanel> EquipSystemController::OpenPanel() const
{
    const auto open = std::ranges::find_if(obj_loaded, [](const auto& panel) { return panel && panel->Shown(); });
    return open == obj_loaded.end() ? Ref<EquipWorkPanel>() : *open;
}

void EquipSystemController::onClickPanelBack()
{
    obj_display->Shown(true);
    equipMainInfo->Redraw();
    equipBag->Redraw();
}

void EquipSystemController::setBagParent(Ref<Widget> parent)
{
    equipBagCont->transform->Parent((parent ? parent : equipBagContOldParent)->object, Placement::KeepLocal);
    if (parent)
        equipBag->Redraw(); // updates the marks for possible improvements
}

void EquipSystemController::OnBackKey()
{
    if (const auto panel = OpenPanel())
        panel->OnClickBack();
    else
        UIViewController::OnBackKey();
}
