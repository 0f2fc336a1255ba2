#include "ui/common/missions/missionhandover.h"

#include "core/above/plots.h"
#include "core/above/teach.h"
#include "core/above/town.h"
#include "core/above/weaktip.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <spdlog/spdlog.h>

using M::Language;

namespace {

enum Text : int32_t { TooFast = 10, AskRefuse = 4027, AskRefuseOther = 4028, NotDone = 4029, NoChoice = 4030, Goodwill = 4031 };

void Tell(Text text) { TipPort::ViewSys(Language::DebugGet(text)); }

/// Returns the guide that a request for a mission sends to the server: the one that the mission starts, or the stored one if it starts none
/// (-1).
int32_t GuideToSend(int32_t guide) { return guide == -1 ? DataPort::user->data->weakID : guide; }

/// Starts a guide, which leads the player from the main screen on.
void StartGuide(int32_t guide)
{
    WeakTip::setVO(guide);
    WeakTip::onClickBtnNext({}, "Main");
}

std::string AwardsOf(const json::object& reply) { return values::TextIn(reply, "addWards"); }

/// Returns the player's current mission if it has begun without a talk and isn't done, otherwise null. `after` is the mission that was
/// handed in just now.
Ptr<User_mission> NextWithoutTalk(int32_t after)
{
    const auto next = DataPort::mission->GetCurrDoMission();
    const auto row = next ? next->BaseMission() : nullptr;
    return row && row->npc == 0 && next->isReceive && next->status == 0 && next->mid != after ? next : nullptr;
}

}

bool MissionHandOver::IsDone() const
{
    if (talk_->userMission)
        return talk_->userMission->IsDone() && talk_->userMission->isReceive;
    return talk_->userMissionDrama && talk_->userMissionDrama->IsDone();
}

std::vector<std::string> MissionHandOver::Groups() const { return values::Split(talk_->award, '|'); }

/// Returns false within three seconds after the last request, as the player has probably tapped twice.
bool MissionHandOver::TakesTurn()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now - since_ < 3) {
        Tell(TooFast);
        return false;
    }
    since_ = now;
    return true;
}

void MissionHandOver::CloseTalk(bool isDirect)
{
    if (hasClosed_)
        return;
    if (!isDirect) {
        const auto story = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
        const auto row = story.empty() ? nullptr : story[0]->BaseMission();
        if (row && story[0]->IsDone() && DataPort::user->Lv() >= row->lv && talk_->baseNpcEnd && row->npc == talk_->baseNpcEnd->nid)
            return;
    }
    hasClosed_ = true;
    MainController::CloseUI(UIViewName::NPCTALK);
}

void MissionHandOver::PlayOnce(const std::string& plot, const std::function<void()>& begin, std::function<void()> then)
{
    const std::string seen = std::to_string(DataPort::user->Uid()) + plot;
    if (plot.empty() || Prefs().Has(seen))
        return then();
    Prefs().Set(seen, 0);
    if (!above::plots->Has(plot)) {
        spdlog::error("任务配有剧情但是找不到资源 {} (the mission's cutscene doesn't exist)", plot);
        return then();
    }
    MainController::OpenUICamera(false);
    if (begin)
        begin();
    above::plots->Play(plot, {}, [then = std::move(then)] {
        MainController::OpenUICamera(true);
        then();
    });
}

// Accepting a mission

void MissionHandOver::Accept()
{
    if (!TakesTurn())
        return;
    if (talk_->userMissionDrama) {
        return SocketController::api("Mission.ReceiveMissionDrama", { { "mid", talk_->userMissionDrama->mid } },
            [self = shared_from_this()](const json::object&) { self->AcceptedDrama(); });
    }
    const int32_t mid = talk_->userMission->mid, guide = WeakTip::getWeakIDbuyMid(mid, Base_openFunc::OnAccept);
    SocketController::api("Mission.ReceiveMission", { { "mid", mid }, { "weakID", GuideToSend(guide) } },
        [self = shared_from_this(), guide](const json::object&) { self->Accepted(guide); });
}

/// Called when the server has accepted a mission. Plays the cutscene that follows, if there is one.
void MissionHandOver::Accepted(int32_t guide)
{
    const auto row = talk_->userMission->BaseMission();
    if (row->jump != "CopyFight")
        CloseTalk(/*isDirect=*/false);
    PlayOnce(row->plot2, [this] { CloseTalk(/*isDirect=*/true); }, [self = shared_from_this(), guide] { self->ShowNext(guide); });
}

/// Closes the talk and shows what the mission has unlocked. Then the guide starts (-1 stands for none), or the player is led to the
/// mission.
void MissionHandOver::ShowNext(int32_t guide)
{
    CloseTalk(/*isDirect=*/true);
    const bool isDone = talk_->userMission->IsDone();
    const auto follow = [self = shared_from_this(), guide, isDone] {
        if (!isDone)
            return self->GoOn(guide);
        if (guide == -1)
            return;
        WeakTip::setVO(guide);
        if (self->talk_->userMission->BaseMission()->jump == "Copy")
            MissionJumps::JumpTo_MainMission(self->talk_->userMission);
        WeakTip::onClickBtnNext({}, "Main");
    };
    if (!ShowNews(Base_openFunc::OnAccept, follow))
        Teach::StepNext(-1, -1); // continues the tutorial, whatever it waits for
}

/// Starts the guide or, if it is -1, leads the player to the mission.
void MissionHandOver::GoOn(int32_t guide)
{
    if (guide != -1)
        return StartGuide(guide);
    const auto& mission = talk_->userMission;
    const auto row = mission->BaseMission();
    if (row->jump == "Copy")
        return GoToStages([](const auto& talk) { MissionJumps::JumpTo_MainMission(talk->userMission); });
    MissionJumps::JumpTo_MainMission(mission);
}

/// Leads the player to the NPC at the town's exit to the stages, and calls `arrived` there.
void MissionHandOver::GoToStages(std::function<void(const Ptr<NpcMissionVO>&)> arrived)
{
    above::town->Show(/*isShown=*/true, /*staysInPlace=*/false);
    above::town->WalkToStages(talk_, std::move(arrived));
}

/// Leads the player to the side story that he has accepted.
void MissionHandOver::AcceptedDrama()
{
    MainController::CloseUI(UIViewName::NPCTALK);
    const auto& mission = talk_->userMissionDrama;
    if (mission->IsDone())
        return MissionJumps::ToDramaMission(mission);
    if (mission->BaseMissionDrama()->jump != "Copy")
        return MissionJumps::JumpTo_DramaMission(mission);
    GoToStages([](const auto& talk) { MissionJumps::JumpTo_DramaMission(talk->userMissionDrama); });
}

// Handing in a mission

void MissionHandOver::Claim(int32_t group)
{
    if (!IsDone())
        return Tell(NotDone);
    const bool hasChoice = Groups().size() > 1;
    if (hasChoice && group < 0)
        return Tell(NoChoice);
    if (!TakesTurn())
        return;
    if (talk_->userMissionDrama) {
        return SocketController::api("Mission.getMissionDramaAward",
            { { "mid", talk_->userMissionDrama->mid }, { "index", std::max(0, group) } },
            [self = shared_from_this()](const json::object& reply) { self->ClaimedDrama(reply); });
    }
    const int32_t mid = talk_->userMission->mid;
    guide_ = WeakTip::getWeakIDbuyMid(mid, Base_openFunc::OnClaim);
    heroes_.clear();
    for (const auto& hero : DataPort::pet->GetAllUserPet())
        heroes_.emplace_back(*hero);
    SocketController::api("Mission.GetMissionAward",
        { { "index", hasChoice ? group : -1 }, { "mid", mid }, { "weakID", GuideToSend(guide_) } },
        [self = shared_from_this()](const json::object& reply) { self->Claimed(reply); });
}

/// Shows the awards of a mission, after the cutscene that may end it.
void MissionHandOver::Claimed(const json::object& reply)
{
    const std::string awards = AwardsOf(reply);
    const auto show = [self = shared_from_this(), awards] {
        if (awards.empty())
            return;
        TipPort::ViewAwardList(awards);
        self->ShowNewHeroes(awards);
    };
    if (!reply.contains("delectMissions"))
        return show();
    const int32_t mid = talk_->userMission->mid;
    if (guide_ == -1) // The award may have unlocked a guide that wasn't available before the request.
        guide_ = WeakTip::getWeakIDbuyMid(mid, Base_openFunc::OnClaim);
    if (const auto next = guide_ == -1 ? NextWithoutTalk(mid) : nullptr)
        guide_ = WeakTip::getWeakIDbuyMid(next->mid, Base_openFunc::OnAccept);
    CloseTalk(/*isDirect=*/true);
    const auto isShown = New<bool>(false);
    PlayOnce(
        talk_->userMission->BaseMission()->plot3,
        [isShown] {
            *isShown = true;
            Teach::ShowHideTeach(false);
        },
        [self = shared_from_this(), show, isShown] {
            self->AfterClaim();
            show();
            if (*isShown)
                Teach::ShowHideTeach(true);
        });
}

/// Shows what the mission has unlocked, then starts the guide that belongs to it or to the player's new level.
void MissionHandOver::AfterClaim()
{
    Teach::StepNext(-1, -1); // continues the tutorial, whatever it waits for
    const User& user = *DataPort::user->data;
    if (guide_ == -1 && user.lv != user.oldLv)
        guide_ = WeakTip::getWeakID(user.oldLv, user.lv);
    ShowNews(Base_openFunc::OnClaim, [guide = guide_] {
        if (guide != -1)
            StartGuide(guide);
    });
}

/// Closes the talk and shows the awards of a side story.
void MissionHandOver::ClaimedDrama(const json::object& reply)
{
    MainController::CloseUI(UIViewName::NPCTALK);
    std::string things;
    for (const std::string& award : values::Split(AwardsOf(reply))) {
        if (award.starts_with("n_")) // the NPC likes the player more now
            TipPort::ViewSys(Language::DebugGet(Goodwill, { talk_->nameNpc, award.substr(award.find(':') + 1) }));
        else
            things += (things.empty() ? "" : ",") + award;
    }
    if (!things.empty())
        TipPort::ViewAwardList(things);
}

void MissionHandOver::Refuse()
{
    if (!talk_->userMissionDrama)
        return;
    const User& user = *DataPort::user->data;
    const auto rights = DataPort::vip->SelectFirstBase(user.vip);
    if (rights && user.dramaNum < rights->dramaMisNum)
        return SendRefusal();
    TipPort::ViewAnswer(Language::DebugGet(talk_->userMissionDrama->type == 0 ? AskRefuse : AskRefuseOther),
        [self = shared_from_this()] { self->SendRefusal(); });
}

void MissionHandOver::SendRefusal()
{
    // "mtype" is 0 in a talk, and 1 in the list of missions
    SocketController::api("Mission.refuseDramaMission", { { "mid", talk_->userMissionDrama->mid }, { "mtype", 0 } },
        [](const json::object&) { MainController::CloseUI(UIViewName::NPCTALK); });
}

// Messages about unlocked features and new levels

/// Returns the features that open when the mission is accepted or claimed, depending on `openType`, and that are announced to the player.
std::vector<Ptr<Base_openFunc>> MissionHandOver::Opened(int32_t openType) const
{
    std::vector<Ptr<Base_openFunc>> rows;
    const auto add = [&rows](int32_t mid, int32_t type) {
        std::ranges::copy_if(OpenFunc::baseList(), std::back_inserter(rows),
            [&](const auto& row) { return row->mid == mid && row->openType == type && row->tip() == 1; });
    };
    const int32_t mid = talk_->userMission->mid;
    add(mid, openType);
    if (const auto next = openType == Base_openFunc::OnClaim ? NextWithoutTalk(mid) : nullptr)
        add(next->mid, Base_openFunc::OnAccept);
    return rows;
}

/// Shows the features of the game that the mission has unlocked or, if there are none, a new level. Calls `then` after that, or at once if
/// there is nothing to show. Returns whether there was something.
bool MissionHandOver::ShowNews(int32_t openType, Step then)
{
    const auto& mission = talk_->userMission;
    const auto now = DataPort::mission->GetCurrDoMission();
    // A mission that only asks for this talk is done as soon as it is accepted. So it has the state for which OnClaim looks.
    const bool isDoneByTalk = openType == Base_openFunc::OnAccept && mission->BaseMission()->c_id == Base_mission::Talk && now
        && now->mid == mission->mid && mission->IsDone();
    const auto opened = Opened(openType);
    if (!opened.empty() && DataPort::user->HasMid(isDoneByTalk ? Base_openFunc::OnClaim : openType, opened[0]->mid)) {
        if (openType != Base_openFunc::OnClaim)
            Teach::StepNext(-1, -1); // continues the tutorial, whatever it waits for
        Teach::ShowHideFinger(false);
        TipOpenFunc::lvUpCallBack = std::move(then);
        TipOpenFunc::isShowPower = false;
        TipPort::ViewOpenFunc(New<TipOpenFuncVO>(/*isOpen=*/true, opened));
        return true;
    }
    if (Tip_TeamLvUp::CheckOldLvUp(then))
        return true;
    then();
    return false;
}

/// Shows a special window for each hero whom the player has got for the first time, or whose cards are complete now.
void MissionHandOver::ShowNewHeroes(const std::string& awards)
{
    for (const std::string& award : values::Split(awards)) {
        const bool isHero = award.starts_with("p_");
        if (!isHero && !award.starts_with("pf_"))
            continue;
        const int32_t pid = values::ParseInt(award.substr(award.find('_') + 1, award.find(':') - award.find('_') - 1));
        const auto now = DataPort::pet->GetUserPetPID(pid);
        const auto row = now ? now->BasePet() : nullptr;
        if (!row)
            continue;
        const auto old = std::ranges::find(heroes_, pid, &MissionNpcTalk::OldPetVO::pid);
        const bool isComplete = now->card >= row->need;
        if (old == heroes_.end() ? isHero || isComplete : old->lv == 0 && now->lv >= 1)
            MainController::_CompositeHero_Temporary(row);
        else if (old != heroes_.end() && old->lv == 0 && isComplete)
            DataPort::pet->CallPetToAPI(pid, [row](const json::object&) { MainController::_CompositeHero_Temporary(row); });
    }
}
