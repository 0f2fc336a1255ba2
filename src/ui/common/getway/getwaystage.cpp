/*
 * Orders the stages where a thing drops, and runs the row that shows one of them. HasStage serves
 * both: it helps to rank open stages before closed ones, and it makes the row show either the jump
 * button or the lock. The state of sweeping is not kept in the row but asked for anew at each use;
 * it leads to a reset question, the sweep window or a message. A change of items updates only the
 * sweep button, while a reset redraws the whole row.
 */
#include "ui/common/getway/getwaystage.h"

#include "data/base/dataport.h"
#include "data/dungeons/campaignport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/dungeons/sweepneed.h"
#include "data/dungeons/sweepstatus.h"
#include "data/dungeons/sweepvo.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

using GetWayToName::GetWayToVo;
using GetWayToName::GoToType;

DESCRIBE(GetWayCellToCopyBtn, txt_name, lockObj, btn_Sweep, btnJump, onClickTo, onClickSweep)

namespace {

constexpr int32_t eliteFunction = 461, sideStories = 10301, campaign = 10101; // the numbers of the features that unlock them
enum Text : int32_t { SweepIt = 36, ResetIt = 351, StageClosed = 7014, ResetDone = 19060 };

// Without a loaded player the level is 0, so stages with an openLv above 0 then rank as closed.
int32_t LevelOfPlayer() { return DataPort::user && DataPort::user->data ? DataPort::user->data->lv : 0; }

// The kind is tested too, because places of other kinds also carry a copyType.
bool IsElite(const GetWayToVo& place) { return place.gotoType == GoToType::Copy && place.copyType == Base_copy::TYPE_ELITE; }

/// Returns whether the stage is open to the player.
bool HasStage(const GetWayToVo& place)
{
    // Each kind asks its own port, and elite stages need their feature unlocked besides. The
    // default branch takes any other kind for a campaign stage, so call this only for stages.
    switch (place.gotoType) {
    case GoToType::Copy: return (!IsElite(place) || OpenFunc::IsOpen(eliteFunction)) && DataPort::copy->isOpenCopyID(place.copyID);
    case GoToType::CopySword: return OpenFunc::IsOpen(sideStories) && DataPort::copySwordsman->isOpenCopyID(place.copyID);
    default: return OpenFunc::IsOpen(campaign) && DataPort::copyCampaign->isOpenCopyID(place.copyID);
    }
}

/// Returns the key by which stages are sorted: the furthest first, and then those that are still closed, in their original order.
std::array<int32_t, 4> OrderOf(const GetWayToVo& place)
{
    // Arrays compare from the left, so the leading 1 puts an open stage ahead of the zeros of a
    // closed one. After that {1, 3, 5, 0} beats {1, 2, 9, 1}, because 3 against 2 decides before
    // the rest is looked at.
    const auto order = [&](int32_t openLv, int32_t first, int32_t second, int32_t third) {
        return HasStage(place) && LevelOfPlayer() >= openLv ? std::array { 1, first, second, third } : std::array<int32_t, 4>();
    };
    if (const auto& row = place.basSword)
        return order(row->openLv, row->chapter, row->stage, row->pass);
    if (const auto& row = place.basCampaign)
        return order(row->openLv, row->chapter, row->pass, row->type);
    const Ptr<Base_copy> row = DataPort::copy->GetBaseByID(place.copyID);
    // A stage without a row ranks like a closed one.
    return row ? order(row->openLv, row->part, row->pass, row->type) : std::array<int32_t, 4>();
}

std::string NameOfStage(const GetWayToVo& place)
{
    const auto text = [](int32_t id) { return M::Language::DebugGet(id); };
    if (place.basSword)
        return place.basSword->name;
    // Pass 3 of type 0 gives the campaign's name followed by "3 (easy)"; any other type counts as
    // hard.
    if (place.basCampaign)
        // " (easy)", " (hard)"
        return fmt::format("{} {}{}", place.basCampaign->name, place.basCampaign->pass, text(place.basCampaign->type == 0 ? 7056 : 7057));
    if (place.copyType == Base_copy::TYPE_HARD)
        return M::Language::DebugGet("getway/hard") + place.Name();
    return text(place.copyType == Base_copy::TYPE_MAIN ? 7054 : 7055) + place.Name(); // "Stage ", "Elite "
}

}

std::vector<Ptr<GetWayToVo>> StagesOf(const std::vector<Ptr<GetWayToVo>>& places)
{
    std::vector<Ptr<GetWayToVo>> stages;
    // Keeps the first place with each copyID. Only that number is compared, so the places must all
    // be of one kind.
    for (const auto& place : places)
        if (std::ranges::find(stages, place->copyID, [](const auto& each) { return each->copyID; }) == stages.end())
            stages.push_back(place);
    // The sort has to be stable: closed stages have equal keys, and nothing else keeps them in
    // their original order.
    std::ranges::stable_sort(stages, std::greater(), [](const auto& place) { return OrderOf(*place); });
    return stages;
}

// The event may come while the row has no data. HasSweep is false then, and SetSweepUI does
// nothing.
void GetWayCellToCopyBtn::OnCreate() { DataPort::item->OnItemValueChange.Add(*this, &GetWayCellToCopyBtn::SetSweepUI); }

void GetWayCellToCopyBtn::UpdateUI()
{
    const bool isOpen = HasStage(*data);
    txt_name->text = NameOfStage(*data);
    txt_name->alpha = isOpen ? 1 : 0.55f;
    lockObj->Shown(!isOpen);
    btnJump->Shown(isOpen);
    btn_Sweep->Shown(isOpen && HasSweep());
    SetSweepUI();
}

CopySweepBtnStatusVO GetWayCellToCopyBtn::Status() const { return { data->copyID, data->gotoType == GoToType::Copy }; }

/// Updates the sweep button. When the attempts of today are used up, it offers to reset them.
void GetWayCellToCopyBtn::SetSweepUI()
{
    if (!HasSweep())
        return;
    const auto status = Status().status;
    // NoTries and CanReset both show the reset text, but only CanReset is lit. Ready shows a lit
    // sweep button, and the remaining states a grey one.
    const bool isUsedUp = status == CopySweepBtnStatusVO::NoTries || status == CopySweepBtnStatusVO::CanReset;
    btn_Sweep->text = M::Language::DebugGet(isUsedUp ? ResetIt : SweepIt);
    btn_Sweep->grey = status != CopySweepBtnStatusVO::Ready && status != CopySweepBtnStatusVO::CanReset;
}

void GetWayCellToCopyBtn::onClickTo()
{
    if (HasStage(*data))
        DataPort::getWay->ToSys(data);
    else
        TipPort::ViewSys(M::Language::DebugGet(StageClosed));
}

void GetWayCellToCopyBtn::onClickSweep()
{
    // Asked again at the click, so the choice does not rest on what the button showed when it was
    // last drawn.
    const CopySweepBtnStatusVO status = Status();
    if (status.status == CopySweepBtnStatusVO::CanReset) {
        // The question may outlast this row, so the answer tests the Ref before using it.
        const auto reset = [self = Ref<GetWayCellToCopyBtn>(*this)] {
            if (self)
                self->ToApiReset();
        };
        const TipResetFightVO question { .resetNum = status.resetNumToday, .cost = status.resetCost, .EnterCB = reset };
        MainController::OpenUI(UIViewName::RAIDSTIP, { .parent = UIController::CanvasFront(), .data = New<TipResetFightVO>(question) });
    } else if (status.status == CopySweepBtnStatusVO::Ready) {
        // Takes the award out of SweepNeed and leaves it empty, so that a later sweep does not
        // inherit it. The stage is built before the tips close, since this row may go with them.
        const auto stage = New<RaidsV2VO>(RaidsV2VO::Panel, status.data, std::exchange(SweepNeed::award, ""));
        GetWayToName::GetWayPortV2::CloseTip();
        MainController::OpenUI(UIViewName::RAIDS, { .data = stage });
    } else {
        status.TipSys();
    }
}

/// Has the server reset the stage's attempts.
void GetWayCellToCopyBtn::ToApiReset()
{
    // Uses a new status instead of the one from the click, as the question may have stood open for
    // a while.
    Status().Reset(*this, [row = Ref<GetWayCellToCopyBtn>(*this)] { row->UpdateUI(); }, ResetDone);
}
