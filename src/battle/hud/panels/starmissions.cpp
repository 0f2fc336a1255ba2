#include "battle/hud/panels/starmissions.h"

#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "data/dungeons/rows.h"
#include "data/texts/language.h"
#include "platform/world.h"

DESCRIBE(M::Battle::StarMissionRow, star, info, extra)
DESCRIBE(M::Battle::StarMissions, goal, rows)
DESCRIBE(M::Battle::FightMissionUIController, interval, duration, startPos, endPos, launchTime, moveTrans, missions, OnClick)

namespace M::Battle {

void StarMissions::InitUI()
{
    const std::string& condition = GameInfo::Started().conditionInfo;
    goal->Shown(!condition.empty());
    goal->text = Language::DebugGet(condition);
    const auto& missions = GameInfo::Started().listStarMission;
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i]->object->Active(i < missions.size());
        if (i < missions.size())
            rows[i]->info->text = missions[i]->info;
    }
}

void StarMissions::UpdateUI()
{
    if (!GameInfo::isFightEnd()) // after the battle, the final results must not change
        FightMission::OnFightEnd(/*win=*/false); // tests the missions as if the battle ended now
    const std::vector<std::string> passed = FightMission::GetResultNumStr(), progress = FightMission::GetExtraInfo();
    for (size_t i = 0; i < std::min(passed.size(), rows.size()); ++i)
        rows[i]->star->Shown(passed[i] == "1");
    for (size_t i = 0; i < std::min(progress.size(), rows.size()); ++i)
        rows[i]->extra->text = progress[i];
}

void FightMissionUIController::OnStart()
{
    SetData();
    moveTrans->shift.x = startPos;
    OnClick();
}

void FightMissionUIController::SetData()
{
    missions->InitUI();
    missions->UpdateUI();
}

void FightMissionUIController::OnClick() { slide_ = Slide::Enters; }

void FightMissionUIController::OnFrame()
{
    deltaTime_ += world.clock.Delta();
    if (deltaTime_ >= interval) {
        deltaTime_ = 0;
        missions->UpdateUI();
    }
    Launch();
}

/// Moves the panel in, leaves it there for some seconds, and moves it out again.
void FightMissionUIController::Launch()
{
    const float seconds = world.clock.Delta();
    if (slide_ == Slide::Stays) {
        showTime_ -= seconds;
        if (showTime_ <= 0)
            slide_ = Slide::Leaves;
        return;
    }
    if (slide_ == Slide::Rests)
        return;
    const bool isEntering = slide_ == Slide::Enters;
    const float goal = isEntering ? endPos : startPos;
    const float step = launchTime > 0 ? std::abs(startPos - endPos) / launchTime * seconds : std::abs(startPos - endPos);
    float& x = moveTrans->shift.x;
    x = x < goal ? std::min(goal, x + step) : std::max(goal, x - step);
    if (x != goal)
        return;
    slide_ = isEntering ? Slide::Stays : Slide::Rests;
    showTime_ = duration;
}

}
