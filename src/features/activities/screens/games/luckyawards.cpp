#include "features/activities/screens/games/luckyawards.h"

#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(LuckyGameAward, trans_cell, fx_eff, txt_info)
DESCRIBE(LuckyGameAwardsController, listAwards, selectObj, burst, audios, Running)
DESCRIBE(LuckyGameTipCell, trans_cell, pref_fx)

void LuckyGameAward::UpdateUI()
{
    trans_cell->Shown(true);
    const auto content = New<CommonCellData>(data->awards);
    if (!cell)
        cell = CommonCell::Create(*trans_cell);
    cell->Data(content);
    txt_info->text = content->name;
    txt_info->Shown(true);
    fx_eff->alpha = 0;
}

void LuckyGameAward::Flash()
{
    world.tweens.Kill(*fx_eff);
    fx_eff->alpha = 1;
    world.tweens.To(*fx_eff, &Widget::alpha, 0.f, 0.3);
}

// ---- The ring ----

void LuckyGameAwardsController::SetAwardsData(const std::string& awards, int32_t index)
{
    const std::vector<std::string> entries = values::Split(awards);
    awardsLength = int32_t(std::min(entries.size(), listAwards.size()));
    for (int32_t i = 0; i < std::ssize(listAwards); ++i) {
        if (i < awardsLength)
            listAwards[i]->Data(New<LuckyGameAwardVo>(entries[i]));
        else
            listAwards[i]->Clear();
    }
    selectObj->Shown(awardsLength > 0);
    SetCurPosition(index);
}

void LuckyGameAwardsController::SetCurPosition(int32_t index)
{
    curIndex = std::clamp(index, 0, int32_t(listAwards.size()) - 1);
    selectObj->x = listAwards[curIndex]->x;
    selectObj->y = listAwards[curIndex]->y;
}

void LuckyGameAwardsController::Run(int32_t endIndex, Action OnComplete)
{
    StopRunning();
    isRunning = true;
    OnAnimationComplete = std::move(OnComplete);
    if (isSkip || endIndex < 0 || endIndex >= awardsLength) {
        SetCurPosition(endIndex);
        return Arrive();
    }
    const int32_t way = endIndex - curIndex;
    // the highlight makes at least one full round, even if its target lies behind it
    const int32_t rounds = way == 0 || (way > 0 && world.random.Share() > 0.5f) ? 1 : 2;
    step = way + rounds * awardsLength;
    world.Get<audio::Mixer>().Play(audios);
    Repeat(0.025, 0.025, "Running");
}

/// Moves the highlight on by one slot, until it has arrived.
void LuckyGameAwardsController::Running()
{
    if (step-- < 1) {
        CancelLater("Running");
        return Arrive();
    }
    listAwards[curIndex]->Flash();
    SetCurPosition(curIndex + 1 < awardsLength ? curIndex + 1 : 0);
}

/// Ends the movement with a burst of sparks.
void LuckyGameAwardsController::Arrive()
{
    isRunning = false;
    burst->x = selectObj->x;
    burst->y = selectObj->y;
    burst->Burst(26);
    if (const Action complete = std::exchange(OnAnimationComplete, {}))
        complete();
}

void LuckyGameAwardsController::StopRunning()
{
    CancelLater("Running");
    isRunning = false;
    OnAnimationComplete = {};
}

// ---- A prize in the window ----

void LuckyGameTipCell::UpdateUI()
{
    trans_cell->Show(data->award);
    // Only valuable prizes, of type 2 and above, have a light. A type without a light of its own uses the last one.
    for (int32_t type = 0; type < std::ssize(pref_fx); ++type)
        pref_fx[type]->Shown(data->type >= 2 && type == std::min(data->type, int32_t(pref_fx.size()) - 1));
}
