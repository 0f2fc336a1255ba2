#include "features/equipment/screens/equiplvupeff.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/texts/language.h"
#include "features/equipment/screens/expprog.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/showmodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipEquipLvUpEff, Equip_cell, tra_3DEquip, middle, Effect, sildePanel, evolvePanel, StrengthenSuccess, EvolutionSuccess,
    tra_Array_item, item_cell, txt_lvBefore, txt_lvAfter, txt_exp, slider_exp, _EquipStar, expController, OnClickClose)

namespace {

constexpr char viewName[] = "TipEquipLvUpEff";

}

Ref<TipEquipLvUpEff> TipEquipLvUpEff::Make()
{
    const auto top = MainController::ContainerTop();
    return top ? templates.Make<TipEquipLvUpEff>(viewName, *top->Find<Widget>()) : nullptr;
}

void TipEquipLvUpEff::OnStart()
{
    MainBarShowHide::SetStatus(viewName, /*isAwake=*/true, /*isBack=*/false);
    Teach::ShowHideTeach(false);
}

void TipEquipLvUpEff::OnDestroy()
{
    Teach::ShowHideTeach(true);
    MainBarShowHide::SetStatus(viewName, /*isAwake=*/false, /*isBack=*/false);
    const auto piece = _vo ? DataPort::equip->GeUserEquipByID(_vo->ue->id) : nullptr;
    if (piece) // reports one of two events for which the guide may wait
        WeakTip::onClickBtnNext(nullptr, piece->lv < piece->BaseEquip()->maxlv ? "22334455" : "EquipEffOver");
}

void TipEquipLvUpEff::EquipStrengthenHandle(Ptr<TipEquipLvUpEffVo> vo)
{
    _vo = std::move(vo);
    const auto row = _vo->ue->BaseEquip();
    const bool isModel = row->evoType == 0 && row->career != 0;
    Equip_cell->Shown(!isModel);
    tra_3DEquip->Shown(isModel);
    const auto shown = New<CommonCellData>(_vo->ue);
    shown->hideLv = true;
    Equip_cell->Data(shown);
    Equip_cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    const std::string model = std::to_string(row->urlswf);
    if (isModel)
        ShowModel(tra_3DEquip, "dressui/" + model, model);
}

/// Shows a material in one of the places from which the materials fly into the piece.
void TipEquipLvUpEff::ShowMaterial(size_t slot, Any thing, int32_t number)
{
    if (slot >= item_cell.size())
        return;
    const auto shown = New<CommonCellData>(std::move(thing));
    if (number > 0)
        shown->num = number;
    tra_Array_item[slot]->Shown(true);
    item_cell[slot]->Data(shown);
    item_cell[slot]->onPointerClick = [](auto) { }; // a tap doesn't open the tip
}

void TipEquipLvUpEff::ItemIconCountHandle(const Strengthening::Materials& itemArray)
{
    count = std::min(itemArray.size(), item_cell.size());
    for (size_t i = 0; i < count; ++i)
        ShowMaterial(i, itemArray[i]->data, itemArray[i]->num);
    Start(Strengthen());
}

void TipEquipLvUpEff::EquipEvolveHandle(const Ptr<Base_equip>& beBefore, const Ptr<Base_equip>& baAfter)
{
    const std::vector<std::string> costs = values::Split(beBefore->cost);
    count = std::min(costs.empty() ? 0 : costs.size() - 1, item_cell.size()); // without the first entry, which is the price in gold
    for (size_t i = 0; i < count; ++i)
        ShowMaterial(i, costs[i + 1], /*number=*/0);
    Start(Evolve(beBefore, baAfter));
}

/// Plays the animation in which the materials turn and fly into the piece.
Routine TipEquipLvUpEff::Gather()
{
    co_await Seconds(2); // the player sees what is used up
    world.Get<audio::Mixer>().Play("HeroExping");
    for (size_t i = 0; i < count; ++i) {
        Widget& slot = *tra_Array_item[i];
        const glm::vec2 way = middle->OnScreen().Middle() - slot.OnScreen().Middle();
        world.tweens.To(slot, &Widget::shift, way, 1.2).With(Ease::BackIn);
        world.tweens.To(slot, &Widget::turn, 360.f, 1.2);
        world.tweens.To(slot, &Widget::scale, glm::vec2(0.2f), 1.2).With(Ease::QuadIn);
    }
    co_await Seconds(1.5);
    for (const auto& slot : tra_Array_item)
        slot->Shown(false);
    Effect->Shown(true);
    world.Get<audio::Mixer>().Play("EquipUpgrade");
    co_await Seconds(.75);
}

/// The animation after strengthening: the materials fly into the piece, then the bar shows the new experience.
Routine TipEquipLvUpEff::Strengthen()
{
    co_await Gather();
    txt_exp->text = _vo->expvalue;
    txt_lvBefore->text = std::to_string(_vo->beforeLv);
    txt_lvAfter->text = std::to_string(_vo->afterLv);
    slider_exp->value = _vo->slidervalue;
    sildePanel->Shown(true);
    StrengthenSuccess->Shown(true);
    co_await Seconds(1);
    RunUp();
    co_await Seconds(3);
    OnClickClose();
}

/// Lets the bar of experience rise to its new value.
void TipEquipLvUpEff::RunUp()
{
    const Ref<TipEquipLvUpEff> self(*this);
    expController->SetData({ _vo->beforeExp, _vo->beforeLv, _vo->afterLv, _vo->afterExp, _vo->strength, _vo->star });
    expController->OnExpStart = expController->OnExpProg = [self](const ExpProgProgressVo& vo) { self->ShowProgress(vo); };
    expController->OnExpComplete = [self](const ExpProgProgressVo& vo) {
        self->ShowProgress(vo);
        if (vo.curLv < self->_vo->ue->BaseEquip()->maxlv)
            return;
        self->txt_exp->text = M::Language::DebugGet(61); // "Highest level"
        self->slider_exp->value = 1;
    };
    expController->Play();
}

void TipEquipLvUpEff::ShowProgress(const ExpProgProgressVo& vo)
{
    txt_lvBefore->text = std::to_string(vo.curLv);
    if (vo.curTotalExp < 1)
        return; // the animation hasn't started yet
    txt_exp->text = fmt::format("{}/{}", vo.curExp, vo.curTotalExp);
    slider_exp->value = std::clamp(float(vo.curExp) / float(vo.curTotalExp), 0.f, 1.f);
}

/// The animation after an evolution: the materials fly into the piece, then its stars change.
Routine TipEquipLvUpEff::Evolve(Ptr<Base_equip> before, Ptr<Base_equip> after)
{
    co_await Gather();
    _EquipStar->SetImageShow(*before);
    evolvePanel->Shown(true);
    EvolutionSuccess->Shown(true);
    co_await Seconds(1.5);
    _EquipStar->SetImageShow(*after);
    world.Get<audio::Mixer>().Play("StarUp");
    world.tweens.To(*_EquipStar, &Widget::scale, glm::vec2(1.3f), .25).ThereAndBack(2);
    co_await Seconds(1.5);
    End(/*isEvolved=*/true);
}

void TipEquipLvUpEff::OnClickClose() { End(/*isEvolved=*/false); }

/// Ends the animation. After an evolution or at the highest level, also closes the panel below.
void TipEquipLvUpEff::End(bool isEvolved)
{
    if (std::exchange(isEnded_, true))
        return;
    // For an evolution, `beforeLv` isn't set.
    const bool isEvolution = isEvolved || evolvePanel->Shown() || _vo->beforeLv == 0;
    if (_vo->ei && (isEvolution || _vo->ue->lv == _vo->ue->BaseEquip()->maxlv))
        _vo->ei->OnClickBack();
    else if (_vo->ei)
        _vo->ei->Data(_vo->ue); // updates the panel, because the materials are used up even if the player has skipped the animation
    object->Destroy();
}
