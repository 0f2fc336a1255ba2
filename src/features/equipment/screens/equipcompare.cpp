#include "features/equipment/screens/equipcompare.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/search.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(EquipInfoTip, cell, OnClickClose)
DESCRIBE(TipEquipCompareController, cells, next, OnClickClose)

void TipEquipCompareController::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    Teach::StepNext("EquipInfo");
}

/// Shows a piece: a worn one alone (`from` is 0), and one from the bag (1) beside the worn piece of the same type.
void TipEquipCompareController::UpdateUI()
{
    next->Shown(false);
    if (data->from != 0 && data->from != 1)
        return;
    const auto type = data->ue->BaseEquip()->type;
    const auto worn = data->from == 1 && data->up
        ? First(data->up->Equips(), [type](const User_equip& piece) { return piece.BaseEquip()->type == type; })
        : nullptr;
    cells[0]->Shown(data->from == 0 || worn);
    cells[1]->Shown(data->from == 1);
    next->Shown(bool(worn));
    if (data->from == 0)
        return Fill(0, data->ue);
    if (worn)
        Fill(0, worn);
    Fill(1, data->ue);
}

/// Shows a piece in one of the two panels, and sets what its buttons do.
void TipEquipCompareController::Fill(size_t panel, const Ptr<User_equip>& piece)
{
    const auto to = [self = Ref<TipEquipCompareController>(*this)](auto operation) {
        return [self, operation](Ptr<EquipInfoData> da) {
            if (self)
                ((*self).*operation)(da);
        };
    };
    cells[panel]->OnClickReplace = to(&TipEquipCompareController::OnClickEquipReplace);
    cells[panel]->OnClickDress = to(&TipEquipCompareController::OnClickEquipDress);
    cells[panel]->OnClickUnDress = to(&TipEquipCompareController::OnClickEquipUnDress);
    cells[panel]->Data(New<EquipInfoData>(data->from, piece, data->up));
}

void TipEquipCompareController::OnClickClose() { MainController::CloseUI(object->name); }

void TipEquipCompareController::OnClickEquipUnDress(const Ptr<EquipInfoData>& da)
{
    Request("Equip.unEquip", { { "eid", da->ue->id } }).Send(*this, [](TipEquipCompareController& tip) {
        MainController::CloseUI(tip.object->name);
    });
}

/// Puts the piece on. The hero's career is stored before, because another weapon may change it, and the window's callback gets the old one.
void TipEquipCompareController::OnClickEquipReplace(const Ptr<EquipInfoData>& da)
{
    if (data->up)
        curCar = data->up->curCareer();
    PutOn(da, /*isReplaced=*/true);
}

void TipEquipCompareController::OnClickEquipDress(const Ptr<EquipInfoData>& da) { PutOn(da, /*isReplaced=*/false); }

void TipEquipCompareController::PutOn(const Ptr<EquipInfoData>& da, bool isReplaced)
{
    Request("Equip.equip", { { "pid", da->upet->BasePet()->id }, { "eids", da->ue->id } })
        .Send(*this, [vo = data, isReplaced](TipEquipCompareController& tip) { tip.IsOn(vo, isReplaced); });
}

/// Called when the piece has been put on. Closes this window.
void TipEquipCompareController::IsOn(const Ptr<TipEquipCompareVo>& vo, bool isReplaced)
{
    world.Get<audio::Mixer>().Play("EquipOn");
    MainController::CloseUI(object->name);
    if (!isReplaced && vo->up)
        curCar = vo->up->curCareer();
    if (const auto tell = std::exchange(vo->OnAfterClose, nullptr))
        tell(vo->ue, vo->up, curCar);
    Teach::StepNext("PutEquip");
    WeakTip::onClickBtnNext(object, "BtnPutEquip"); // an event that tutorials may wait for
}

/// Shows the player's piece in the argument. If the argument is a row of the table, a new piece of this kind is shown.
void EquipInfoTip::OnBeforeShow()
{
    const Any given = GetPinelineData();
    Ptr<User_equip> piece = given.Record<User_equip>();
    if (const auto row = piece ? nullptr : given.Record<Base_equip>()) {
        piece = New<User_equip>();
        piece->eid = row->id;
        piece->lv = 1;
        piece->skillLv = row->skillid.empty() ? 0 : 1; // new pieces have their skill at level 1
    }
    cell->Shown(bool(piece));
    if (piece)
        TakeOrClose([this, piece] { cell->Data(New<EquipInfoData>(2, piece, nullptr)); }); // 2: without buttons
}

void EquipInfoTip::OnClickClose() { MainController::CloseUI(object->name); }
