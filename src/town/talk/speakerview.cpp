#include "town/talk/speakerview.h"

#include "platform/vectors.h"
#include "platform/world.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/camera/overridecamerasetting.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "town/walk/crowd.h"
#include "town/walk/movecontrol.h"
#include "town/walk/npcctrl.h"
#include "town/walk/remoteroles.h"

namespace Quorl2::Walk {

using M::Battle::Cameras::OverrideCameraSetting;
using M::Battle::Cameras::OverrideCameraSettingProperty;

namespace {

/// Shows an NPC again after the talk, unless the story has removed this NPC from the town.
void ShowAgain(GameObject& figure)
{
    const Ref<NPCCtrl> npc = figure.Find<NPCCtrl>();
    figure.Active(!npc || npc->IsHere());
}

}

SpeakerView::SpeakerView(Component& owner)
    : world_(owner.world)
    , usual_(New<OverrideCameraSettingProperty>())
{
    if (const auto others = world_.Find<Net::RemoteRoleCreater>())
        others->HideAll();
    if (const auto crowd = world_.Find<NPCCreater>())
        Hide(crowd->object);
    if (const Ref<Transform> role = LocalRoleCreater::role) {
        place_ = role->WorldPosition();
        rotation_ = role->rotation;
    }
    // The camera shows the speaker's face above the panel with the words.
    OverrideCameraSettingProperty& view = *usual_;
    view.overrideTarget = view.overrideOffset = view.overrideRadius = view.overrideFieldOfView = true;
    view.overrideCameraEulerAnglesX = view.overrideCameraEulerAnglesY = true;
    view.offset = { 0, 0.75f, 0 };
    view.radius = 5;
    view.fieldOfView = 32;
    view.cameraEulerAngles = { 6, 0, 0 };
}

SpeakerView::~SpeakerView()
{
    if (const auto others = world_.Find<Net::RemoteRoleCreater>())
        others->ShowAll();
    for (const Ref<GameObject>& object : hidden_) {
        if (object)
            ShowAgain(*object);
    }
    if (nameless_) {
        nameless_->SetTxtName(true);
        ShowAgain(*nameless_->object);
    }
    if (const Ref<LocalRoleCreater> roles = LocalRoleCreater::singleton(); roles && roles->Mover()) {
        roles->Mover()->PutAt(place_, rotation_);
        roles->GoOn(); // The talk may have sent the character to another NPC.
    }
    const auto rig = isAimed_ && OverrideCameraSetting::townRig ? OverrideCameraSetting::townRig() : nullptr;
    if (!rig)
        return;
    rig->RemoveOverrideSetting(camera_);
    rig->userSetting.cameraEulerAngles = angles_;
    rig->FrameForceToCameraAnchor(/*value=*/true);
    rig->RigLateUpdate(/*seconds=*/0.02f); // so that the next frame is drawn from there
}

void SpeakerView::Hide(const Ref<GameObject>& object)
{
    if (!object || !object->Active())
        return;
    object->Active(false);
    hidden_.push_back(object);
}

/// Hides everybody in the town except the speaker.
void SpeakerView::HideOthers(const Ref<GameObject>& speaker)
{
    std::erase_if(hidden_, [&speaker](const Ref<GameObject>& object) {
        if (object == speaker)
            object->Active(true);
        return object == speaker;
    });
    for (const Ref<NPCCtrl>& npc : ControllerScene::instance()->object->FindAll<NPCCtrl>()) {
        if (npc->object != speaker)
            Hide(npc->object);
    }
    const Ref<Transform> role = LocalRoleCreater::role;
    if (role && role->object != speaker)
        Hide(role->object);
}

void SpeakerView::LookAtNpc(const Ref<NPCCtrl>& npc)
{
    if (!npc)
        return;
    HideOthers(npc->object);
    npc->object->Active(true); // The talk shows even an NPC whom the story has removed from the town.
    if (nameless_)
        nameless_->SetTxtName(true);
    npc->SetTxtName(false);
    nameless_ = npc;
    Aim(npc->transform);
}

void SpeakerView::LookAtRole(const Ref<NPCCtrl>& npc)
{
    const Ref<Transform> role = LocalRoleCreater::role;
    if (!role)
        return;
    HideOthers(role->object);
    const glm::vec3 way = npc ? vectors::Flat(npc->transform->WorldPosition() - role->WorldPosition()) : glm::vec3(0);
    if (glm::length(way) > 0.01f)
        LocalRoleCreater::singleton()->Mover()->PutAt(role->WorldPosition(), vectors::Look(way));
    Aim(role);
}

/// Moves the camera to the speaker. An object named "talkCameraSetting" below the speaker can replace the usual setting.
void SpeakerView::Aim(const Ref<Transform>& speaker)
{
    const auto rig = OverrideCameraSetting::townRig ? OverrideCameraSetting::townRig() : nullptr;
    if (!rig)
        return;
    const auto npc = speaker->object->Find<NPCCtrl>();
    if (!isAimed_)
        angles_ = rig->userSetting.cameraEulerAngles;
    const Ref<GameObject> own = npc ? npc->useThisCamSetting ? npc->object : Ref<GameObject>() : speaker->Find("talkCameraSetting");
    const auto setting = own ? own->Find<OverrideCameraSetting>() : nullptr;
    if (camera_)
        rig->RemoveOverrideSetting(camera_);
    camera_ = setting ? setting->overrideCameraProperty : usual_;
    if (camera_ == usual_)
        // the camera looks at the face, a little from the side
        camera_->cameraEulerAngles.y = (npc ? npc->Facing() : vectors::Yaw(speaker->rotation)) + 180 + 14;
    camera_->overrideTarget = true;
    camera_->target = speaker;
    rig->AddOverrideSetting(camera_, nullptr, camera_->order);
    rig->FrameForceToCameraAnchor(/*value=*/true);
    rig->RigLateUpdate(/*seconds=*/0.02f); // so that the next frame is drawn from there
    isAimed_ = true;
}

}
