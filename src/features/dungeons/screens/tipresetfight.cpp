#include "features/dungeons/screens/tipresetfight.h"

#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(TipResetFight, txtCost, txtResetNum, OnClickEnter, OnClickClose)
DESCRIBE(RaidsTip, cells, txt_info, txt_money, txt_spar, onClickBuy, onClickBClose)

void TipResetFight::Show(TipResetFightVO vo)
{
    MainController::OpenUI(UIViewName::RAIDSTIP, { .parent = UIController::CanvasFront(), .data = New<TipResetFightVO>(std::move(vo)) });
}

void TipResetFight::UpdateUI()
{
    // "It costs {0}"
    txtCost->text
        = M::Language::DebugGet(7033, { Func::MoneyItemToIcon("spar", 30, "", /*isChangeNum=*/true) + std::to_string(Data()->cost) });
    txtResetNum->text = M::Language::DebugGet(7034, { Data()->resetNum }); // "Resets left today: {0}"
}

void TipResetFight::OnClickEnter()
{
    const auto bought = std::exchange(Data()->EnterCB, nullptr); // called only once, even if several fingers press the button
    OnClickClose();
    if (bought)
        bought();
}

void TipResetFight::OnClickClose() { MainController::CloseUI(object->name); }

void RaidsTip::Show(RaidsTipVO vo)
{
    if (vo.info.empty())
        return vo.cb();
    MainController::OpenUI("RaidsTip", { .parent = UIController::CanvasFront(), .data = New<RaidsTipVO>(std::move(vo)) });
}

void RaidsTip::UpdateUI()
{
    for (size_t i = 0; i < cells.size(); ++i) {
        const bool isThere = i < data->info.size();
        cells[i]->Shown(isThere);
        txt_info[i]->text = isThere ? data->info[i] : "";
        txt_money[i]->text = isThere ? std::to_string(data->money.at(i)) : "";
    }
    txt_spar->text = fmt::format("x{}", Sum());
}

void RaidsTip::onClickBuy()
{
    if (!Afford("spar", Sum()))
        return;
    const auto paid = std::exchange(data->cb, nullptr); // called only once, even if several fingers press the button
    onClickBClose();
    if (paid)
        paid();
}

void RaidsTip::onClickBClose() { MainController::CloseUI(object->name); }
