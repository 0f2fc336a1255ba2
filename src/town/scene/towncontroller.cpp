#include "town/scene/towncontroller.h"

#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/ui/keymap.h"
#include "platform/ui/ui.h"
#include "platform/values/numbers.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/camera/overridecamerasetting.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "town/screens/towneffects.h"
#include "town/walk/movecontrol.h"
#include "town/walk/npcctrl.h"
#include "town/walk/picking.h"
#include "town/walk/remoteroles.h"
#include "town/walk/spot.h"
#include "town/walk/townstick.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/townontop.h"
#include "ui/mainscreen/cameraplayerinfo.h"

DESCRIBE(Town::TownStick)
DESCRIBE(Town::Town_Controller)
DESCRIBE(Town::SeeThrough)
DESCRIBE(Town::Spot)

using glm::vec2;
using glm::vec3;
using Quorl2::Walk::LocalRoleCreater;
using Quorl2::Walk::NPCCtrl;

namespace Town {

namespace {
Ref<Town_Controller> running;
}

// The joystick

void TownStick::OnCreate()
{
    Town_Controller::joystick = object;
    axisX.name = axisY.name = ""; // Town_Controller reads the keys itself, also while the joystick is hidden.
    onMove.Add(*this, &TownStick::Steer);
    onMoveEnd.Add(*this, &TownStick::Stop);
}

void TownStick::Steer(vec2 way)
{
    if (running)
        running->OnMove(way);
}

// The player's character

Ref<Town_Controller> Town_Controller::I() { return running; }
void Town_Controller::OnCreate() { running = *this; }

/// Lets the camera follow the player's character, and listens for touches of the town.
void Town_Controller::OnStart()
{
    rig_ = object->FindAll<M::Battle::Cameras::OrbitRig>().at(0);
    M::Battle::Cameras::OverrideCameraSetting::townRig = [rig = rig_] { return rig; };
    M::Battle::Cameras::OverrideCameraSetting::townPlayer = [] { return LocalRoleCreater::role; };
    if (const Ref<Transform> role = LocalRoleCreater::role) {
        rig_->SetTarget(role, /*order=*/10000);
        rig_->FrameForceToCameraAnchor(/*value=*/true);
        rig_->RigLateUpdate(/*seconds=*/0.02f);
    }
    yaw_ = rig_->userSetting.cameraEulerAngles.y;
    const Ref<Ui> ui = world.Find<Ui>();
    if (!ui)
        return;
    ui->worldDown.Add(*this, &Town_Controller::Drag);
    ui->worldDrag.Add(*this, &Town_Controller::Drag);
    ui->worldUp.Add(*this, &Town_Controller::PickObject);
}

void Town_Controller::SetJoystickActive(bool active)
{
    if (joystick && joystick->Active() != active)
        joystick->Active(active);
}

void Town_Controller::OnMove(vec2 way)
{
    if (isCovered_) // A finger may still move the joystick when a window opens.
        way = vec2(0);
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    if (!creater || !creater->Mover() || !creater->object->ActiveInScene())
        return;
    if (std::exchange(isSteered_, way != vec2(0)) && !isSteered_)
        moveEndTime_ = world.clock.RealNow();
    if (way == vec2(0)) {
        if (!creater->Mover()->IsOnItsWay())
            creater->Mover()->Steer(vec3(0));
        return;
    }
    LocalRoleCreater::clearNpcData();
    LeaveSpot();
    const vec3 ahead = glm::normalize(vectors::Flat(rig_->Forward())), right = glm::cross(ahead, vectors::up);
    creater->Mover()->Steer(glm::normalize(ahead * way.y + right * way.x));
}

/// Reads the keys for walking and for turning the camera. Stops the character when a window covers the town.
void Town_Controller::OnFrame()
{
    const bool isCovered = IsTownCovered(world);
    if (!std::exchange(isCovered_, isCovered) && isCovered)
        LocalRoleCreater::stopUserRole();
    const vec2 way = isCovered ? vec2(0) : vec2(keyboard.GetAxisRaw("Horizontal"), keyboard.GetAxisRaw("Vertical"));
    // The call is repeated while a key is down, as the camera may have turned meanwhile.
    if (std::exchange(keys_, way) != way || way != vec2(0))
        OnMove(way);
    if (isCovered)
        return;
    if (const float turn = keyboard.GetAxisRaw("rotate"); turn != 0)
        RotateCamera(-turn * 5, 0);
    if (keyboard.GetButton("CameraReset"))
        ResetCamera();
}

/// Turns the camera. `x` is the length of a drag in points, or a fixed value for a key.
void Town_Controller::RotateCamera(float x, float /*y*/)
{
    constexpr float least = 1, slowest = 5;
    if (rig_)
        rig_->ViewX = std::abs(x) <= least ? 0 : std::copysign(std::max(std::abs(x), slowest), x);
}

void Town_Controller::ResetCamera()
{
    if (rig_)
        rig_->userSetting.cameraEulerAngles.y = yaw_;
}

/// Returns the NPC at this point of the screen, or null.
static Ref<NPCCtrl> SomebodyAt(World& world, vec2 sheet)
{
    const Ref<stage::Set> town = stage::ShownIn(world);
    return town ? Pick<NPCCtrl>(town, town->object, sheet, /*height=*/0.8f, /*reach=*/700) : nullptr;
}

/// Called while a finger is down. If it presses the ground, the character walks there.
void Town_Controller::Drag(Touch touch)
{
    if (touch.moved == vec2(0)) {
        touchDownTime_ = world.clock.RealNow();
        touched_ = SpotAt(touch.at);
        isOnSomebody_ = bool(SomebodyAt(world, touch.at));
    }
    if (touched_ || isOnSomebody_ || isCovered_) // For a spot or an NPC, the character begins to walk only when the finger is lifted.
        return;
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    const Ref<stage::Set> town = stage::ShownIn(world);
    if (!creater || !creater->Mover() || !town || !creater->object->ActiveInScene())
        return;
    if (const auto ground = town->Seen().OnGround(touch.at)) {
        LocalRoleCreater::clearNpcData();
        LeaveSpot();
        creater->Mover()->AutoMoveToPos(*ground, /*stopDistance=*/0.15f);
        if (touch.moved == vec2(0))
            world.Create("Arrow", town->object)->Add<TargetArrow>()->transform->WorldPosition(*ground + vec3(0, 0.03f, 0));
    }
}

Ref<Spot> Town_Controller::SpotAt(vec2 sheet) const
{
    const Ref<stage::Set> town = stage::ShownIn(world);
    return town ? Pick<Spot>(town, town->object, sheet, /*height=*/0.4f, /*reach=*/620) : nullptr;
}

/// Lets the hero walk to a spot, such as a market stall, and face it there.
void Town_Controller::GoTo(const Ref<Spot>& spot)
{
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    if (!creater || !creater->Mover() || !creater->object->ActiveInScene())
        return;
    if (spot_ != spot)
        LeaveSpot();
    spot_ = spot;
    LocalRoleCreater::clearNpcData();
    const Ref<Transform> role = LocalRoleCreater::role;
    creater->Mover()->AutoMoveToPos(spot->StandPoint(role->WorldPosition()), /*stopDistance=*/0.2f, [spot, role] {
        if (!spot || !role)
            return;
        role->rotation = vectors::Turned(vectors::Yaw(vectors::Flat(spot->transform->WorldPosition() - role->WorldPosition())));
        spot->Arrived();
    });
}

/// Notifies the object at which the character stands, or to which it goes, that the character leaves.
void Town_Controller::LeaveSpot()
{
    if (const Ref<Spot> left = std::exchange(spot_, nullptr))
        left->Left();
}

/// Called when the finger is lifted. A short touch on an NPC begins a talk; on another player, it opens the card with that player's data.
void Town_Controller::PickObject(Touch touch)
{
    if (const Ref<Spot> spot = std::exchange(touched_, nullptr))
        return GoTo(spot);
    constexpr double longest = 0.2; // in seconds; on a slow device, a touch seems to last a whole frame longer
    const Ref<LocalRoleCreater> creater = LocalRoleCreater::singleton();
    // The player has released the joystick in the same second, so the touch may be an accident.
    const bool hasJustSteered = std::floor(world.clock.RealNow()) == std::floor(moveEndTime_);
    if (!creater || !creater->object->ActiveInScene() || world.clock.RealNow() - world.clock.RealDelta() - touchDownTime_ > longest
        || hasJustSteered)
        return;
    if (const Ref<NPCCtrl> picked = SomebodyAt(world, touch.at))
        return picked->Meet();
    const Ref<Quorl2::Walk::Net::RemoteRoleCreater> others = world.Find<Quorl2::Walk::Net::RemoteRoleCreater>();
    const auto touched = others ? others->At(touch.at) : std::vector<Ref<Quorl2::Walk::Net::RemoteRoleCtrl>>();
    if (touched.empty())
        return;
    LocalRoleCreater::stopUserRole();
    if (touched.size() == 1)
        return TipPort::ViewUserInfoCity(touched.front()->Data().uid);
    std::vector<int32_t> uids;
    for (const auto& other : touched)
        uids.push_back(values::ParseInt(other->Data().uid));
    CameraPlayerInfo::Tap(uids);
}

/// Tells the cameras where the hero is, so that walls in front of the hero are drawn transparent.
void SeeThrough::OnAfterFrame()
{
    const Ref<Transform> role = LocalRoleCreater::role;
    if (!role)
        return;
    const vec3 middle = role->WorldPosition() + vec3(0, 1.25f, 0); // 1.25 metres above the ground
    for (const Ref<stage::Eye>& camera : object->FindAll<stage::Eye>()) {
        camera->clearing = glm::vec4(middle, role->object->Active() ? 1.1f : 0);
        camera->company = .4f;
    }
}

}
