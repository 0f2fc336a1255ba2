#include "features/dungeons/screens/tipresetfight.h"

#include "core/game/func.h"
#include "data/tables/language.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(TipResetFight, txtCost, txtResetNum, OnClickEnter, OnClickClose)

void TipResetFight::Show(TipResetFightVO vo)
{
    MainController::OpenUI(
        UIViewName::RAIDSTIP, { .parent = UIController::CanvasFront(), .data = New<TipResetFightVO>(std::move(vo)), .isAdd = true });
}

void TipResetFight::UpdateUI()
{
    txtCost->text = M::Language::DebugGet(7033, { Func::MoneyItemToIcon("spar", 30, "", true) + std::to_string(Data()->cost) });
    txtResetNum->text = M::Language::DebugGet(7034, { Data()->resetNum });
}

void TipResetFight::OnClickEnter()
{
    const auto bought = std::exchange(Data()->EnterCB, nullptr); // once, with however many fingers
    OnClickClose();
    if (bought)
        bought();
}

void TipResetFight::OnClickClose() { MainController::CloseUI(object->name); }
