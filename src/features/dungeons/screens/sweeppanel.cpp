#include "features/dungeons/screens/sweeppanel.h"

#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dungeons/screens/raidsv2.h"
#include "game/func.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(CopySweepBtnStatus, objSweep, objReset, txtTickNum, txtCost, txtResetNum, btnSweepOne, btnSweepMax, OnClickSweepOne,
    OnClickSweepMax, OnClickReset)

using M::Language;

void CopySweepBtnStatus::SetData(const CopySweepBtnStatusVO& status, std::string name)
{
    data_ = status;
    name_ = std::move(name);
    const bool canSweep = status.status == CopySweepBtnStatusVO::Ready, canReset = status.status == CopySweepBtnStatusVO::CanReset;
    objSweep->Shown(!canReset);
    objReset->Shown(canReset);
    txtTickNum->text = std::to_string(status.tickHasNum);
    btnSweepOne->grey = btnSweepMax->grey = !canSweep;
    btnSweepOne->text = Language::DebugGet(7027, { 1 }); // "Sweep x{0}"
    btnSweepMax->text = Language::DebugGet(7027, { status.sweepMax }); // "Sweep x{0}"
    btnSweepMax->Shown(canSweep && status.sweepMax > 1);
    // "It costs {0}"
    txtCost->text
        = Language::DebugGet(7033, { Func::MoneyItemToIcon("spar", 22, "", /*isChangeNum=*/true) + std::to_string(status.resetCost) });
    txtResetNum->text = Language::DebugGet(7034, { status.resetNumToday }); // "Resets left today: {0}"
}

void CopySweepBtnStatus::Sweep(int32_t times)
{
    if (data_)
        data_->Sweep(*this, times, [name = name_](const auto& awards) { RaidsV2::ShowResults(name, awards); });
}

// Buys new attempts without asking the player, because the price is shown beside the button.
void CopySweepBtnStatus::OnClickReset()
{
    if (!data_ || data_->resetNumToday < 1)
        return data_ ? data_->TipSys() : void();
    if (DataPort::user->data->spar < data_->resetCost)
        return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
    data_->Reset(*this);
}
