#include "features/equipment/screens/expprog.h"

#include "core/log.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(EquipExpProg, tween)
DESCRIBE(ExpProgController, time)
DESCRIBE(ExpProgEquipController)

// ---- EquipExpProg ----

void EquipExpProg::SetData(int32_t curLv, int32_t curExp, int32_t curExpTotal, int32_t targetExp, int32_t targetLv)
{
    _curLv = curLv;
    _curExp = curExp;
    _curExpTotal = curExpTotal;
    _targetExp = targetExp;
    _targetLv = targetLv;
}

/// Moves the bar by a share of the current level in each frame, until the target is reached.
void EquipExpProg::OnFrame()
{
    if (!isRunning_ || _curLv > _targetLv)
        return;
    const int32_t next = _curExp + std::max(1, static_cast<int32_t>(std::ceil(tween * static_cast<float>(_curExpTotal))));
    const auto tell = [this](int32_t exp) {
        if (OnProgress)
            OnProgress(_curLv, exp, _curExpTotal);
    };
    if (_curLv < _targetLv && next >= _curExpTotal) {
        ++_curLv;
        tell(next);
        if (OnLevelUp)
            OnLevelUp(_curLv);
        _curExp = 0;
        return;
    }
    const bool isThere = _curLv == _targetLv && next >= _targetExp;
    tell(_curExp = isThere ? _targetExp : next);
    if (isThere && OnLevelComplete) {
        isRunning_ = false;
        OnLevelComplete();
    }
}

std::string EquipExpProg::ToDebug() const
{
    const std::string text = fmt::format(
        "_curExp {} _curExpTotal {} _curLv {} _targetLv {} _targetExp {}", _curExp, _curExpTotal, _curLv, _targetLv, _targetExp);
    spdlog::debug("{}", text);
    return text;
}

// ---- ExpProgController ----

void ExpProgController::Tell(const Listener& listener, const ExpProgProgressVo& vo)
{
    if (listener)
        listener(vo);
}

void ExpProgController::SetData(ExpProgVo vo)
{
    _curVo = std::move(vo);
    CheckForAddExpData();
}

void ExpProgController::Play()
{
    isAnimation = true;
    Tell(OnExpStart, progressVo);
    running_ = Start(Run());
}

void ExpProgController::Stop()
{
    running_.Stop();
    isAnimation = false;
}

Routine ExpProgController::Run()
{
    Tell(OnExpProg, progressVo);
    co_await Seconds(time);
    Tell(OnExpComplete, progressVo);
    isAnimation = false;
}

Ptr<Base_equip_exp> ExpProgEquipController::RowOf(int32_t lv) const
{
    return First(rows_, [lv](const Base_equip_exp& row) { return row.lv == lv; });
}

/// Works out the experience that the bar runs through from the first to the last level.
void ExpProgEquipController::CheckForAddExpData()
{
    rows_ = Where(DataPort::equip->ListBaseEquipExp.All(),
        [this](const Base_equip_exp& row) { return row.star == _curVo.star && row.strength == _curVo.strength; });
    tAddExp = 0;
    progressVo.curLv = _curVo.startLv;
    progressVo.curExp = _curVo.startExp;
    progressVo.curIndexExp = 0;
    const auto first = RowOf(_curVo.startLv), last = RowOf(_curVo.endLv);
    if (!first)
        return;
    progressVo.curIndexExp = _curVo.startExp + first->totalExp();
    if (_curVo.startLv == _curVo.endLv)
        tAddExp = _curVo.endExp - _curVo.startExp;
    else if (last)
        tAddExp = last->totalExp() + _curVo.endExp - progressVo.curIndexExp;
}

/// Starts the animation, which calls Update() in each frame and Complete() at the end.
void ExpProgEquipController::Play()
{
    isAnimation = true;
    Tell(OnExpStart, progressVo);
    world.tweens
        .Value(*this, 0, 1, time,
            [self = Ref<ExpProgEquipController>(*this)](float share) {
                if (self)
                    self->Update(share);
            })
        .Then(*this, &ExpProgEquipController::Complete);
}

void ExpProgEquipController::Stop()
{
    world.tweens.Kill(*this);
    isAnimation = false;
}

/// Called in each frame with the elapsed share of the time. Reports the level and the experience that the bar has reached.
void ExpProgEquipController::Update(float share)
{
    const int32_t total = progressVo.curIndexExp + static_cast<int32_t>(static_cast<float>(tAddExp) * share);
    Ptr<Base_equip_exp> reached;
    for (const auto& row : rows_)
        if (row->exp2 < total)
            reached = row;
    if (!reached)
        return;
    const auto next = RowOf(reached->lv + 1);
    progressVo.curLv = reached->lv;
    progressVo.curExp = total - reached->totalExp();
    progressVo.curTotalExp = (next ? next : reached)->needExp();
    Tell(OnExpProg, progressVo);
}

/// Reports the final level and experience.
void ExpProgEquipController::Complete()
{
    progressVo.curExp = _curVo.endExp;
    progressVo.curLv = _curVo.endLv;
    progressVo.leastExp = 0;
    const auto next = RowOf(_curVo.endLv + 1), last = next ? next : RowOf(_curVo.endLv);
    progressVo.curTotalExp = last ? last->needExp() : progressVo.curTotalExp;
    Tell(OnExpComplete, progressVo);
    isAnimation = false;
}
