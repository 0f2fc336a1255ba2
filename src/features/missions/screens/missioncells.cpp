#include "features/missions/screens/missioncells.h"

#include "core/above/weaktip.h"
#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/missions/dramaport.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/missions/screens/claims.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/countdown.h"

#include <fmt/format.h>

DESCRIBE(MissionCellViewPresenter, btn_y, btn_r, finish, imgMain, imgAchieve, imgOther, imgDaily, limit, txtType, info, progress, bar,
    awardCell, OnClickButton)
DESCRIBE(MissionDramaCell, btn_y, btn_r, btnRefuse, finish, objDrama, ObjRejuse, imgMain, imgOther, words, limit, txtName, info, progress,
    awardCellU, awardCellD, objOr, timer, like, Redraw, OnClickButton, OnClickCancel)
DESCRIBE(MissionAwardCellViewPresenter, cell, num)
DESCRIBE(NpcLike, sliderHeart)

using M::Language;

namespace {

enum Text : int32_t { OpensAt = 4001, Progress = 4002, StoryWaits = 6019, StoryWaitsInfo = 6020 };
constexpr float narrow = 166, wide = 336; // The width of the awards: next to another choice, and alone.

std::string ProgressOf(int64_t progress, int64_t goal)
{
    return fmt::format("{}{}/{}", Language::DebugGet(Progress), Func::NumAddUintComm(double(progress)), Func::NumAddUintComm(double(goal)));
}

}

void MissionCellViewPresenter::Show(const Any& given)
{
    uMission = given.Record<User_mission>();
    uMissionDaily = given.Record<User_mission_daily>();
    if (uMission && uMission->BaseMission())
        UpdateMission();
    if (uMissionDaily && uMissionDaily->BaseMissionDaily())
        UpdateDaily();
}

void MissionCellViewPresenter::UpdateMission()
{
    const Base_mission& row = *uMission->BaseMission();
    frame = row.isMain == Base_mission::Story ? "cardon" : "card";
    imgMain->Shown(row.isMain == Base_mission::Story);
    imgAchieve->Shown(row.isMain == Base_mission::Achievement);
    imgOther->Shown(row.isMain == Base_mission::Side);
    imgDaily->Shown(false);
    txtType->text = row.name;
    info->text = uMission->Info();
    awardCell->setData(Func::GetAwardSubEquipList(row.award));
    limit->text = Language::DebugGet(OpensAt, { int64_t(row.lv) });
    const State state = DataPort::user->Lv() < row.lv ? State::Locked
        : uMission->status > 1                        ? State::Paid
        : missions::IsClaimable(*uMission)            ? State::Claimable
                                                      : State::Doing;
    ShowState(state, row.c_id == Base_mission::Talk ? 0 : uMission->progress, row.C_Num());
}

void MissionCellViewPresenter::UpdateDaily()
{
    const Base_mission_daily& row = *uMissionDaily->BaseMissionDaily();
    frame = "card";
    for (const auto& kind : { imgMain, imgAchieve, imgOther })
        kind->Shown(false);
    imgDaily->Shown(true);
    txtType->text = row.name;
    info->text = row.info;
    awardCell->setData(row.award);
    const bool isDone = uMissionDaily->status != 0 && uMissionDaily->progress >= row.num;
    ShowState(uMissionDaily->status > 1 ? State::Paid : isDone ? State::Claimable : State::Doing, uMissionDaily->progress, row.num);
}

/// Shows the buttons and the progress that belong to the state of the mission.
void MissionCellViewPresenter::ShowState(State state, int32_t count, int32_t goal)
{
    btn_y->Shown(state == State::Claimable);
    btn_r->Shown(state == State::Doing);
    finish->Shown(state == State::Paid);
    limit->Shown(state == State::Locked);
    progress->text = ProgressOf(count, goal);
    progress->Shown(state != State::Paid);
    bar->Shown(state != State::Paid);
    bar->value = goal > 0 ? std::clamp(float(count) / float(goal), 0.f, 1.f) : 0;
}

void MissionCellViewPresenter::OnClickButton()
{
    WeakTip::onClickBtnNext(object, "MissionGoTo");
    const auto row = uMission ? uMission->BaseMission() : nullptr;
    // an NPC (`npcEnd`) gives the award
    if (row && row->isMain == Base_mission::Story && uMission->IsDone() && row->npcEnd != 0)
        missions::HandIn(uMission);
    else if (delegateOnSelected)
        delegateOnSelected(*this);
}

// ---- The town's side stories ----

void MissionDramaCell::Show(const Any& given)
{
    missionDramaListData = given.Record<MissionDramaListData>();
    Redraw();
}

/// Shows a mission of the main story, or a side story.
void MissionDramaCell::Redraw()
{
    const bool isMain = missionDramaListData && missionDramaListData->userMission;
    for (const auto& part : { Ref<Widget>(btn_y), Ref<Widget>(btn_r), Ref<Widget>(btnRefuse), finish, objDrama, ObjRejuse,
             Ref<Widget>(limit), objOr, Ref<Widget>(awardCellD), Ref<Widget>(like) })
        part->Shown(false);
    words->Shown(true);
    timer->Stop();
    frame = isMain ? "cardon" : "card";
    imgMain->Shown(isMain);
    imgOther->Shown(!isMain);
    if (isMain)
        UpdateMain();
    else if (missionDramaListData)
        UpdateStory();
}

void MissionDramaCell::UpdateMain()
{
    const User_mission& mission = *missionDramaListData->userMission;
    const Base_mission& row = *mission.BaseMission();
    const bool isLocked = DataPort::user->Lv() < row.lv, isPaid = mission.status > 1;
    awardCellU->w = wide;
    awardCellU->setData(Func::GetAwardSubEquipList(row.award));
    btn_y->Shown(!isLocked && !isPaid && missions::IsClaimable(mission));
    btn_r->Shown(!isLocked && !isPaid && !missions::IsClaimable(mission));
    finish->Shown(isPaid);
    limit->Shown(isLocked);
    limit->text = Language::DebugGet(78, { int64_t(row.lv) }); // "Opens at level {0}."
    txtName->text = row.name;
    info->text = mission.Info();
    progress->Shown(!isPaid && !isLocked);
    progress->text
        = fmt::format("{}{}/{}", Language::DebugGet(Progress), row.c_id == Base_mission::Talk ? 0 : mission.progress, row.C_Num());
}

/// Shows a side story or, while the player must wait for the next one, the time that is left.
void MissionDramaCell::UpdateStory()
{
    const User_mission_drama& story = *missionDramaListData->userMissionDrama;
    const Base_mission_drama& row = *story.BaseMissionDrama();
    const std::vector<std::string> awards = values::Split(row.award, '|');
    const bool hasChoice = awards.size() > 1;
    awardCellU->w = hasChoice ? narrow : wide;
    awardCellU->setData(awards.empty() ? std::vector<std::string>() : Func::GetAwardSubEquipList(awards[0]));
    awardCellD->Shown(hasChoice);
    objOr->Shown(hasChoice);
    if (hasChoice)
        awardCellD->setData(Func::GetAwardSubEquipList(awards[1]));
    txtName->text = row.name;
    info->text = row.info;
    like->Shown(row.npc != 0);
    like->SetContent(row.npc);
    // `status`: 0 offered, 1 accepted, 2 done
    btn_r->Shown(story.status == 0);
    objDrama->Shown(story.status == 1);
    btnRefuse->Shown(story.status < 2);
    btn_y->Shown(story.status == 2);
    progress->Shown(story.status == 1);
    progress->text = fmt::format("{}0/{}", Language::DebugGet(Progress), row.num);
    if (story.ET <= Singleton::Instance()->curServerTime())
        return;
    for (const auto& part : { Ref<Widget>(btn_r), Ref<Widget>(btnRefuse), Ref<Widget>(like) })
        part->Shown(false);
    ObjRejuse->Shown(true);
    txtName->text = Language::DebugGet(StoryWaits);
    info->text = Language::DebugGet(StoryWaitsInfo);
    timer->Until(story.ET);
}

void MissionDramaCell::OnClickButton()
{
    WeakTip::onClickBtnNext(object, "MissionGoTo");
    if (const auto& story = missionDramaListData->userMissionDrama)
        return MissionJumps::ToDramaMission(story);
    const auto& mission = missionDramaListData->userMission;
    const auto row = mission->BaseMission();
    // an NPC (`npcEnd`) gives the award
    if (row->isMain == Base_mission::Story && mission->IsDone() && row->npcEnd != 0)
        missions::HandIn(mission);
    else if (delegateOnSelected)
        delegateOnSelected(*missionDramaListData);
}

/// Refuses the side story. Some refusals a day need no confirmation; their number depends on the VIP level.
void MissionDramaCell::OnClickCancel()
{
    const auto vip = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    if (vip && DataPort::user->data->dramaNum < vip->dramaMisNum)
        return OnCancel();
    const bool isUnique = missionDramaListData->userMissionDrama->type != 0;
    TipPort::ViewDialog({ .content = Language::DebugGet(isUnique ? "missions/refuseforever" : "missions/refusefornow"),
        .isAnswer = true,
        .onEnter = [me = Ref<MissionDramaCell>(*this)] {
            if (me)
                me->OnCancel();
        } });
}

/// Refuses the side story.
void MissionDramaCell::OnCancel()
{
    // "mtype" is 1 in the list of missions, and 0 in a talk
    Request("Mission.refuseDramaMission", { { "mid", missionDramaListData->userMissionDrama->mid }, { "mtype", 1 } })
        .Send(*this, [](MissionDramaCell&) { TipPort::ViewSys(Language::DebugGet("missions/refused")); });
}

// ---- A small award ----

void MissionAwardCellViewPresenter::init(const std::string& award)
{
    const auto shown = New<CommonCellData>(award);
    shown->hideNum = true;
    cell->Data(shown);
    num->text = Short(ReadAwards(award).at(0).count);
}

std::string MissionAwardCellViewPresenter::Short(int64_t count)
{
    std::string text = Func::NumAddUintComm(double(count));
    if (const size_t point = text.find('.'); point != text.npos) // the point and one digit
        text.erase(point, 2);
    return "x" + text;
}

// ---- How much an NPC likes the player ----

void NpcLike::SetContent(int32_t npcId)
{
    const auto npc = DataPort::missionDrama->GetUserNpc(npcId);
    const auto thresholds = DataPort::BaseInit ? DataPort::BaseInit->npcheart : std::vector<std::string>();
    int32_t left = npc ? npc->exp : 0;
    for (size_t i = 0; i < sliderHeart.size(); ++i) {
        sliderHeart[i]->Parent()->Shown(i < thresholds.size());
        const int32_t needed = i < thresholds.size() ? values::ParseInt(thresholds[i]) : 0;
        sliderHeart[i]->alpha = needed == 0 ? 1 : std::clamp(float(left) / float(needed), 0.f, 1.f);
        left = std::max(0, left - needed);
    }
}
