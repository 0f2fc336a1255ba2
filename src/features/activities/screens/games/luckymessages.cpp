#include "features/activities/screens/games/luckymessages.h"

#include "data/activities/planrecords.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(LuckyGameDataRecord, txt_info)
DESCRIBE(LuckyGameDataRecordAll)
DESCRIBE(LuckyGameRunningMessageCell, txt_info)
DESCRIBE(LuckyGameRunningMessageController, fx_Note, cells)

using M::Language;

std::string LuckyGameDataRecord::FormatString() const
{
    const int64_t age = std::max(0, Singleton::Instance()->curServerTime() - data->time);
    return Language::DebugGet(9165, // "{0} You won {1}."
        { fmt::format("[<color=\"#ff0000\">{}</color>]", Func::dateFormat("about", age, /*onlyShowDay=*/false, /*showBefor=*/true)),
            data->content });
}

/// Returns a line such as "Wren won a Moon Cake."
std::string LuckyGameDataRecordAll::FormatString() const { return Language::DebugGet(9153, { Escaped(data->name), data->content }); }

// ---- The ticker ----

void LuckyGameRunningMessageController::InsertData(const std::vector<LuckyGameRunningMessageVo>& listVo)
{
    if (!data_)
        return;
    const bool wasEmpty = data_->dataList.empty();
    data_->dataList.insert(data_->dataList.end(), listVo.begin(), listVo.end());
    if (wasEmpty)
        Reset();
}

/// Puts the next message into the label that is out of sight, and starts the pause before it moves in.
void LuckyGameRunningMessageController::Reset()
{
    if (!IsCanMoving())
        return;
    if (!std::exchange(firstReset, true))
        for (size_t i = 0; i < cells.size(); ++i)
            cells[i]->shift.x = float(i) * Waiting;
    cells[Hidden()]->SetData(data_->dataList.front().content);
    waitTime = data_->interval > 0 ? data_->interval : 3;
}

/// Waits for the end of the pause, then lets the next message move in.
void LuckyGameRunningMessageController::OnFrame()
{
    if (!isPlaying_ || !data_)
        return;
    if (waitTime > 0) {
        waitTime -= world.clock.Delta();
        return;
    }
    if (isMoving)
        return;
    fx_Note->Shown(false);
    if (IsCanMoving())
        Moving();
}

/// Slides the next message in while the last one slides out.
void LuckyGameRunningMessageController::Moving()
{
    isMoving = true;
    const Ref<LuckyGameRunningMessageCell> last = cells[cellPosition], next = cells[Hidden()];
    cellPosition = Hidden();
    const double seconds = WIDTH / data_->speed;
    world.tweens.To(*next, &Widget::shift, glm::vec2(0), seconds).With(Ease::Linear);
    world.tweens.To(*last, &Widget::shift, glm::vec2(-WIDTH, 0), seconds)
        .With(Ease::Linear)
        .Then(*this, &LuckyGameRunningMessageController::OnMoved);
}

/// Called when a message has moved in: starts the pause, and puts the next message into the label that is out of sight.
void LuckyGameRunningMessageController::OnMoved()
{
    waitTime = data_->interval;
    isMoving = false;
    fx_Note->Shown(true);
    data_->dataList.pop_front();
    cells[Hidden()]->shift.x = Waiting;
    if (IsCanMoving())
        cells[Hidden()]->SetData(data_->dataList.front().content);
}
