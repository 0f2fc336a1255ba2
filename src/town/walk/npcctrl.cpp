#include "town/walk/npcctrl.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/missions/dramaport.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/stage/body.h"
#include "platform/values/numbers.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "town/talk/npctalk.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/persons/personname.h"
#include "ui/mainscreen/mainbuttons.h"

#include <spdlog/spdlog.h>

DESCRIBE(Quorl2::Walk::NPCCtrl, npc_name, ani_action, ani_actionRate, timeRange, useThisCamSetting, Look, Act)

namespace Quorl2::Walk {

namespace {
Random looks; // random numbers that only affect how NPCs look about
Ref<NPCCtrl> offering; // the NPC to whom the main screen's talk button leads, or null
}

/// Reads the NPC's table row, and shows the name and whether the main mission leads here.
void NPCCtrl::OnStart()
{
    body_ = object->Find<stage::Body>();
    body_->player.Default(body_->clip); // the NPC returns to it after a gesture
    turn_ = wanted_ = body_->turn;
    baseNpc_ = DBH().SelectFirstDB<Base_npc>("base_npc", "nid=?", {}, { ::values::ParseInt(npc_name) });
    if (!baseNpc_)
        return spdlog::error("baseNpc空 nid{} (there is no base_npc with this nid)", npc_name);
    name_ = object->Add<PersonName>();
    name_->text = fmt::format("[{}]", baseNpc_->name);
    name_->color = "sand";
    missionChange();
    if (DataPort::mission)
        DataPort::mission->onValueChanged.Add(*this, &NPCCtrl::missionChange);
    if (DataPort::user)
        DataPort::user->onValueChanged.Add(*this, &NPCCtrl::missionChange); // The player may have reached the mission's level.
    Repeat(0.2, 0.2, "Look");
    if (DataPort::missionDrama)
        DataPort::missionDrama->onValueChangedNpc.Add(*this, &NPCCtrl::ChangeNpc);
    isHere_ = baseNpc_->isshow != 0;
    object->Active(isHere_);
    ChangeNpc();
}

void NPCCtrl::OnEnable()
{
    if (!ani_action.empty())
        Later(Pause(), "Act");
}

double NPCCtrl::Pause() const { return double(timeRange.x + looks.Share() * (timeRange.y - timeRange.x)); }

void NPCCtrl::ChangeNpc()
{
    const Ptr<User_npc> record = DataPort::missionDrama ? DataPort::missionDrama->GetUserNpc(baseNpc_->nid) : nullptr;
    const bool isHere = record ? record->isshow == 1 : isHere_;
    if (std::exchange(isHere_, isHere) != isHere)
        object->Active(isHere);
}

void NPCCtrl::OnDisable()
{
    CancelLater("Act");
    if (std::exchange(isTriggerEnter, false))
        StopOffering();
}

/// Plays a random gesture. If `ani_actionRate` isn't empty, it contains the probabilities in percent.
void NPCCtrl::Act()
{
    size_t action = looks.Below(ani_action.size());
    if (!ani_actionRate.empty()) {
        auto draw = int32_t(looks.Below(100));
        for (action = 0; action < ani_actionRate.size() && draw >= ani_actionRate[action]; ++action)
            draw -= ani_actionRate[action];
    }
    if (action < ani_action.size())
        body_->Play(ani_action[action]);
    Later(Pause(), "Act");
}

/// Lets the main screen's talk button lead to this NPC.
void NPCCtrl::Offer()
{
    offering = *this;
    MainMenuNpcTalkBtn::setNpcTalkBtn(/*isShow=*/true, baseNpc_, [self = Ref<NPCCtrl>(*this)](const Any&) {
        if (self)
            self->Meet();
    });
}

/// Hides the main screen's talk button, or lets it lead to another NPC who stands near.
void NPCCtrl::StopOffering()
{
    if (offering.Get() != this)
        return;
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    const Ref<NPCCtrl> other = creater ? creater->GetNpcTriggerEnter() : nullptr;
    if (other)
        return other->Offer();
    offering = nullptr;
    MainMenuNpcTalkBtn::setNpcTalkBtn(/*isShow=*/false, {}, {});
}

/// Shows the talk button while the player's character is near.
void NPCCtrl::Look()
{
    const Ref<Transform> role = LocalRoleCreater::role;
    const bool isNear = role && object->ActiveInScene() && glm::distance(role->WorldPosition(), transform->WorldPosition()) < TriggerRadius;
    if (std::exchange(isTriggerEnter, isNear) == isNear)
        return;
    if (isNear)
        return Offer();
    StopOffering();
    if (std::abs(std::remainder(turn_ - wanted_, 360.f)) > 15) // a smaller turn needs no steps
        body_->Play("turn");
    wanted_ = turn_;
}

glm::vec3 NPCCtrl::GetTalkTargetPos(const glm::vec3& position) const
{
    std::optional<glm::vec3> nearest;
    for (size_t i = 0; i < transform->ChildCount(); ++i) {
        const Ref<GameObject> point = transform->Child(i);
        const glm::vec3 place = point->transform->WorldPosition();
        if (point->name == "Talk" && (!nearest || glm::distance(place, position) < glm::distance(*nearest, position)))
            nearest = place;
    }
    const glm::vec3 place = nearest ? *nearest : transform->WorldPosition() + vectors::Turned(turn_) * vectors::forward * 1.5f;
    const Ref<Transform> role = LocalRoleCreater::role;
    const Ref<stage::Body> body = role ? role->object->Find<stage::Body>() : nullptr;
    const glm::vec3 way = vectors::Flat(place - transform->WorldPosition());
    if (!body || body->mount.text.empty() || glm::length(way) < 0.01f)
        return place;
    constexpr float room = 2.2f; // the distance in metres that leaves room for the head of the player's mount
    return place + glm::normalize(way) * std::max(0.f, room - glm::length(way));
}

void NPCCtrl::Meet()
{
    LocalRoleCreater::gotoNpc(npc_name, nullptr, [self = Ref<NPCCtrl>(*this)](const Ptr<NpcMissionVO>&) {
        if (self)
            self->Talk();
    });
}

void NPCCtrl::Talk()
{
    if (!baseNpc_)
        return;
    if (const Ref<Transform> role = LocalRoleCreater::role)
        wanted_ = vectors::Yaw(role->WorldPosition() - transform->WorldPosition());
    body_->Play("chat");
    if (MissionJumps::TalkAboutStory(*baseNpc_))
        return;
    if (!baseNpc_->talkInfo.empty() && baseNpc_->talkInfo != "none")
        NpcTalkV2::Open(baseNpc_);
}

void NPCCtrl::SetTxtName(bool isShown)
{
    if (name_)
        name_->isHidden = !isShown;
}

/// Shows a mark above the NPC who gives the main mission or ends it. The mark is grey while the player can't do that yet.
void NPCCtrl::missionChange()
{
    const Ptr<User_mission> mission = DataPort::mission ? DataPort::mission->GetCurrDoMission() : nullptr;
    name_->mark.clear();
    const bool isPaid = mission && mission->status > 1; // the player has collected the award
    const Ptr<Base_mission> row = mission && !isPaid ? mission->BaseMission() : nullptr;
    if (!row)
        return;
    if (mission->isReceive && row->npcEnd == baseNpc_->nid)
        name_->mark = mission->IsDone() ? "town/question" : "town/questionGray";
    else if (!mission->isReceive && row->npc == baseNpc_->nid)
        name_->mark = DataPort::user->Lv() >= row->lv ? "town/exclamatory" : "town/exclamatoryGray";
}

void NPCCtrl::OnFrame()
{
    if (body_)
        body_->turn += std::remainder(wanted_ - body_->turn, 360.f) * std::min(1.f, 6 * world.clock.Delta());
}

}
