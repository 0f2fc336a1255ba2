#include "features/equipment/screens/stoneconfirm.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipEquipStoneConfirmController, cell, txtName, txtNum, txtProperty, tf, pref, ActionByName, onClickClose, OnClickUpgrade,
    OnClickMosaic, OnClickCompose, OnClickTakeOff)
DESCRIBE(GodStoneBagCell)

/// Shows the gem, and creates a button for each action in the argument.
void TipEquipStoneConfirmController::UpdateUI()
{
    const auto shown = data->gemUser ? New<CommonCellData>(data->gemUser) : New<CommonCellData>(data->gemBase);
    shown->hideNum = true;
    cell->Data(shown);
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    const int32_t gid = data->gemUser ? data->gemUser->gid : data->gemBase ? data->gemBase->id : 0;
    txtNum->text = M::Language::DebugGet(102, { int64_t(DataPort::gem->GetGemAllNumByGid(gid)) }); // "Owned: {0}"
    txtName->text = Func::ColorQuality(shown->name, shown->quality);
    txtProperty->text = shown->info;
    RemoveButtons();
    for (const auto& [label, action] : data->dic) {
        const auto button = templates.Make<Button>(pref, *tf);
        button->text = label;
        button->object->name = label;
        button->click.Bind(*this, "ActionByName", { json::value(label) });
        listButton.push_back(button);
    }
}

void TipEquipStoneConfirmController::RemoveButtons()
{
    for (const auto& button : listButton)
        if (button)
            button->object->Destroy(When::Now);
    listButton.clear();
}

void TipEquipStoneConfirmController::OnDestroy()
{
    WeakTip::onClickBtnNext(nullptr, "CloseStoneTip"); // an event that tutorials may wait for
    if (data)
        data->OnComfirmSuccess = nullptr;
}

void TipEquipStoneConfirmController::ActionByName(const std::string& name)
{
    const auto found = std::ranges::find(data->dic, name, [](const auto& entry) { return entry.first; });
    const auto action = found == data->dic.end() ? std::function<void()>() : found->second;
    MainController::CloseUI(object->name);
    if (action)
        action();
}

void TipEquipStoneConfirmController::onClickClose() { MainController::CloseUI(object->name); }

int32_t TipEquipStoneConfirmController::FindIndex(const User_equip& ue, const User_gem& gem)
{
    const auto& slots = ue.GemData();
    const auto found = std::ranges::find(slots, std::to_string(gem.gid));
    return found == slots.end() ? -1 : static_cast<int32_t>(found - slots.begin());
}

/// Sends a request about the gem. If it succeeds, calls the callback in the argument and closes the window.
void TipEquipStoneConfirmController::Ask(const char* request, json::object parameters)
{
    Request(request, std::move(parameters)).Send(*this, [](TipEquipStoneConfirmController& tip) {
        if (tip.data->OnComfirmSuccess)
            tip.data->OnComfirmSuccess();
        MainController::CloseUI(tip.object->name);
    });
}

/// Returns the parameters that name the piece, the gem and the slot.
json::object TipEquipStoneConfirmController::SlotOf() const
{
    return { { "equipid", data->equip->id }, { "gid", data->gemUser->gid }, { "index", data->gemPosition } };
}

void TipEquipStoneConfirmController::OnClickUpgrade() { Ask("Gem.Lvup", SlotOf()); }
void TipEquipStoneConfirmController::OnClickMosaic() { Ask("Gem.Mosaic", SlotOf()); }

void TipEquipStoneConfirmController::OnClickCompose()
{
    if (data->type == 1) // only if the gem can be combined
        Ask("Gem.Composite", { { "gid", data->gemUser->gid }, { "type", 0 } }); // type 0: only gems like this one
}

void TipEquipStoneConfirmController::OnClickTakeOff()
{
    // type 0: only this gem
    Ask("Gem.TakeOff", { { "type", 0 }, { "id", data->equip->id }, { "index", FindIndex(*data->equip, *data->gemUser) } });
}

void GodStoneBagCell::setData(const Ptr<CommonCellData>& data)
{
    if (!commonCell)
        commonCell = CommonCell::Create(*this);
    commonCell->Data(data);
}
