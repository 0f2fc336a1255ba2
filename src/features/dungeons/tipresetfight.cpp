#include "tipresetfight.h"

#include "core/func.h"
#include "data/tables/language.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/uicontroller.h"
#include "ui/framework/uiviewname.h"

DESCRIBE(TipResetFight, txtCost, txtResetNum, OnClickEnter, OnClickClose)

void TipResetFight::Show(TipResetFightVO vo)
{
    MainController::OpenUI(UIViewName::RAIDSTIP,
        { .parent = UIController::CanvasFront(), .data = New<TipResetFightVO>(std::move(vo)), .isAdd = true });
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
