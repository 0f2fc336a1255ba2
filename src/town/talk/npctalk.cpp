#include "town/talk/npctalk.h"

#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/social/missionresetname.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/quietmusic.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/audio/sound.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "town/talk/speakerview.h"
#include "town/talk/talkendcell.h"
#include "town/walk/npcctrl.h"
#include "ui/common/dialogs/talkbubble.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"

DESCRIBE(NpcTalkV2, tweenObj, btnClose, talkPopo, talkEndCell, onClickNextTalk, onClickClose, playNpcSound)

using Quorl2::Walk::LocalRoleCreater;
using Quorl2::Walk::SpeakerView;

namespace {

Ref<NpcTalkV2> running;

}

void NpcTalkV2::Open(Any talk)
{
    if (!isOpenIng() || UIViewManager::instance().IsLeaving(*running->view)) {
        UIViewManager::Stop(UIViewName::NPCTALK);
        MainController::Reopen(UIViewName::NPCTALK, { .data = std::move(talk) });
        return;
    }
    Teach::StepNext(5); // the tutorial's event for a new talk
    running->setData(talk);
}

bool NpcTalkV2::isOpenIng() { return running && running->object->ActiveInScene(); }

void NpcTalkV2::OnBeforeShow()
{
    running = *this;
    LocalRoleCreater::stopUserRole();
    TipPort::ViewBlock(*this);
    Teach::StepNext(5); // the tutorial's event for a new talk
    speaker_ = std::make_unique<SpeakerView>(*this);
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->hotkey.Add(*this, &NpcTalkV2::OnHotkey);
    setData(GetPinelineData());
}

void NpcTalkV2::OnAfterShow() { TipPort::ViewUnblock(*this); }

void NpcTalkV2::OnAfterHide() { speaker_.reset(); }

void NpcTalkV2::OnDestroy()
{
    speaker_.reset();
    TipPort::ViewUnblock(*this);
    MainController::StopSound();
}

/// Begins a conversation, which is either the dialogue of a mission or what the NPC says otherwise.
void NpcTalkV2::setData(const Any& talk)
{
    firstPlaySound = true;
    currTalkCout = 0;
    missionVo = talk.Record<NpcMissionVO>();
    npcVo = missionVo ? nullptr : talk.Record<Base_npc>();
    talkPopo->resetAll();
    talkPopo->Shown(bool(missionVo));
    talkEndCell->Shown(false);
    if (!missionVo && !npcVo)
        return;
    npc = getNpc();
    world.tweens.Kill(*tweenObj);
    tweenObj->shift.y = 219; // below the screen's edge
    tweenObj->alpha = 0;
    world.tweens.To(*tweenObj, &Widget::shift, glm::vec2(0), 0.5);
    world.tweens.To(*tweenObj, &Widget::alpha, 1.f, 0.5);
    if (missionVo)
        return onClickNextTalk();
    talkEndCell->setData(npcVo);
    talkEndCell->Shown(true);
    changeCamera(/*isNpc=*/true);
}

/// Returns the NPC who gives the mission or, once it is done, the one to whom the player hands it in.
Ref<Quorl2::Walk::NPCCtrl> NpcTalkV2::getNpc() const
{
    const auto who = [](const auto& row, bool isDone) { return isDone && row->npcEnd != 0 ? row->npcEnd : row->npc; };
    const int32_t nid = npcVo ? npcVo->nid
        : missionVo->userMission
        ? who(missionVo->userMission->BaseMission(), missionVo->userMission->IsDone() && missionVo->userMission->isReceive)
        : who(missionVo->userMissionDrama->BaseMissionDrama(), missionVo->userMissionDrama->IsDone());
    const auto town = LocalRoleCreater::singleton();
    return town ? town->GetNpc(std::to_string(nid)) : nullptr;
}

/// Returns the name of the NPC who speaks. Another one may speak when the player hands the mission in.
std::string NpcTalkV2::NpcName() const
{
    const auto& mission = missionVo->userMission;
    const bool isBack = mission ? mission->status != 0 && mission->isReceive : missionVo->userMissionDrama->status != 0;
    return isBack && missionVo->baseNpcEnd ? missionVo->baseNpcEnd->name : missionVo->nameNpc;
}

/// Returns whether the talk is about the mission in which the player chooses a name.
bool NpcTalkV2::IsRenaming() const
{
    return missionVo->userMission && missionVo->userMission->BaseMission()->c_id == Base_mission::ChooseName;
}

/// Returns whether the mission is completed, so that the lines for its end are shown.
bool NpcTalkV2::MissionComplete() const
{
    const auto& mission = missionVo->userMission;
    return mission ? mission->IsDone() && (mission->isReceive || IsRenaming()) : missionVo->userMissionDrama->IsDone();
}

/// Shows the next line after a tap. While a line is still being written, the tap is ignored.
void NpcTalkV2::onClickNextTalk()
{
    if (isNaming_)
        return AskName();
    if (!missionVo) // A talk without a mission has only one line.
        return MainController::CloseUIToView(UIViewName::NPCTALK, { .additional = true, .queued = true });
    if (talkEndCell->Shown())
        return; // Filling the end of the talk again would repeat its request and reset the chosen award.
    const bool isDone = MissionComplete();
    const auto& lines = isDone ? missionVo->talksEnd : missionVo->talks;
    if (currTalkCout >= lines.size()) {
        if (!isDone && IsRenaming())
            return AskName();
        if (isDone && IsRenaming())
            return talkPopo->isCanNext() ? FinishRenaming() : void();
        return isDone || talkPopo->isCanNext() ? ShowEnd() : void();
    }
    Teach::ShowHideFinger(false);
    if (!talkPopo->isCanNext())
        return;
    const NpcMissionVO::Line& line = lines[currTalkCout++];
    talkPopo->setText(line.isNpc ? NpcName() : line.name, line.text);
    changeCamera(line.isNpc);
}

/// Shows the last page of the talk, with the mission's awards.
void NpcTalkV2::ShowEnd()
{
    talkPopo->Shown(false);
    talkEndCell->Shown(true);
    talkEndCell->setData(missionVo);
}

/// Opens the window for the player's new name, while the talk waits behind it. If the player closes that window without a name, the next
/// tap opens it again.
void NpcTalkV2::AskName()
{
    isNaming_ = true;
    MissionResetName::Show([self = Ref<NpcTalkV2>(*this)] {
        if (self)
            self->Renamed();
    });
}

/// Called when the player has a new name: completes the mission, and shows the lines for its end.
void NpcTalkV2::Renamed()
{
    isNaming_ = false;
    missionVo->setMission();
    missionVo->userMission->status = 1;
    currTalkCout = 0;
    onClickNextTalk();
}

/// Ends the talk about the player's name, and goes on to the next mission.
void NpcTalkV2::FinishRenaming()
{
    MainController::CloseUI(UIViewName::NPCTALK);
    Teach::StepNext(-1, -1); // continues the tutorial, whatever it waits for
    Teach::StepNext("MissionGoTo");
    MissionJumps::ToMainMission(nullptr, /*isTalkEnd=*/true);
}

/// Points the camera at the person who speaks now: the NPC or the player's hero.
void NpcTalkV2::changeCamera(bool isNpc)
{
    if (!speaker_)
        return;
    if (!isNpc)
        return speaker_->LookAtRole(npc);
    speaker_->LookAtNpc(npc);
    if (std::exchange(firstPlaySound, false))
        Later(0.2, "playNpcSound"); // the player sees who speaks before the voice begins
}

/// Plays the NPC's voice, and lowers the music until the talk ends.
void NpcTalkV2::playNpcSound()
{
    const auto row = npc ? npc->BaseNpc() : nullptr;
    if (!row || row->sound.empty())
        return;
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    auto& music = world.Get<QuietMusic>();
    quiet_.Release();
    music.Factor("talk", 0.2f);
    const audio::Voice voice = audio::sounds.Has(row->sound) ? mixer.Play(row->sound) : 0;
    quiet_ = Hold(*this, [&music, &mixer, voice] {
        music.Factor("talk", 1);
        mixer.Stop(voice);
    });
    if (voice == 0) // `mixer` has no sound of that name, so a recording is played.
        MainController::PlaySound(fmt::format("town/audio/npcscene{}", row->scene), row->sound);
}

/// The space key has the same effect as a tap, and at the talk's end the same as the button there.
void NpcTalkV2::OnHotkey(Key key)
{
    if (key != Key::Space || !UIController::instance() || UIController::instance()->TopScreen() != object)
        return;
    if (!talkEndCell->Shown())
        return onClickNextTalk();
    talkEndCell->isSpaceClose() ? talkEndCell->OnClickGoOn() : talkEndCell->onClickBtn();
}

void NpcTalkV2::onClickClose()
{
    if (!TeachStepManage::IsTeach())
        MainController::CloseUIToView(UIViewName::NPCTALK, { .additional = true, .queued = true });
}
