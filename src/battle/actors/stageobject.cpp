/*
 * Ties a battle object to its room and to its list of targets. On creation the object receives a
 * TargetController, which from then on holds its side and its locked targets, so the functions for
 * sides and locks may be called only after OnCreate. The RumqRPC handlers run on a machine when a
 * room call arrives, and they turn view ids back into objects before they change the locks.
 */
#include "battle/actors/stageobject.h"

#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "core/theworld.h"
#include "platform/room/rooms.h"

using M::BaseClass::StageObject;

DESCRIBE(M::BaseClass::StageObject, IsFinalTarget, m_bodyRadius)
REMOTE(M::BaseClass::StageObject, RumqRPC_SetNetOwnerID, Master, int32_t)
REMOTE(M::BaseClass::StageObject, RumqRPC_SetNetControl, Master, bool)
REMOTE(M::BaseClass::StageObject, RumqRPC_isActivated, Owner, bool)
REMOTE(M::BaseClass::StageObject, RumqRPC_AddLockTarget, Master, int32_t)
REMOTE(M::BaseClass::StageObject, RumqRPC_ClearLockTarget, Master)
REMOTE(M::BaseClass::StageObject, RumqRPC_ClearLockTargetThenAdd, Master, int32_t)
REMOTE(M::BaseClass::StageObject, RumqRPC_ClearLockTargetThenAdd, Master, std::vector<int32_t>)
REMOTE(M::BaseClass::StageObject, RumqRPC_AddForce, Master, glm::vec3)
REMOTE(M::BaseClass::StageObject, RumqRPC_ResetForces, Master, bool, bool)

namespace M::BaseClass {

/// Finds or creates the component that stores the object's side and its targets.
void StageObject::OnCreate()
{
    object->layer = uint8_t(LayerMask::NameToLayer(ConstUtility::LayerStageObject));
    if (!m_targetController)
        m_targetController = object->Find<TargetController>();
    if (!m_targetController)
        m_targetController = object->Add<TargetController>();
    // Comes last because it sets the controller's owner and, if the object has no mark yet,
    // registers it on side None.
    m_targetController->Begin(*this);
}

Ref<RoomView> StageObject::View() const
{
    // Only a view that was found is kept. After a failed search the next call searches again, so a
    // view added later is still found.
    if (!view_)
        view_ = object->Find<RoomView>(); // searches only this object, not its parents
    return view_;
}

/// Whether this machine controls the object in its room. While the connection to the room is lost, no machine does.
static bool ControlsInRoom(const Ref<RoomView>& view) { return TheWorld().Get<Rooms>().IsInRoom() && M_Utility::isNetGameAndMine(view); }

// The two differ only for objects that aren't networked: netControl is false, so nothing is sent,
// while isLocalControl is true. For networked objects both ask the room.
bool StageObject::netControl() const { return m_isNetStageObject && ControlsInRoom(View()); }
bool StageObject::isLocalControl() const { return !m_isNetStageObject || ControlsInRoom(View()); }

double StageObject::OwnTime() const { return world.clock.StepNow(); }

void StageObject::isActivated(bool value)
{
    const Ref<RoomView> view = M_Utility::isNetGame ? View() : nullptr;
    room::Everywhere(
        view && view->Id() > 0 ? view.Get() : nullptr, room::To(room::To::All).Buffered(), *this, &StageObject::RumqRPC_isActivated, value);
}

void StageObject::AddlockTarget(StageObject& target)
{
    if (const Ref<TagMark> mark = target.m_targetController->CurrentTag())
        m_targetController->lockTargets.push_back(mark);
}

void StageObject::RumqRPC_AddLockTarget(int32_t viewId)
{
    // An id without a view, or a view whose object is no StageObject, locks nothing.
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    if (const Ref<StageObject> target = view ? view->object->Find<StageObject>() : nullptr)
        AddlockTarget(*target);
}

void StageObject::RumqRPC_ClearLockTargetThenAdd(int32_t viewId)
{
    ClearLockTarget();
    RumqRPC_AddLockTarget(viewId);
}

void StageObject::RumqRPC_ClearLockTargetThenAdd(const std::vector<int32_t>& viewIds)
{
    // Clears once, before the loop; calling the overload for one id here would leave only the last
    // target. Ids 4 and 7 give two locks, and GetLockTarget returns 4 while it is on the field.
    ClearLockTarget();
    for (const int32_t viewId : viewIds)
        RumqRPC_AddLockTarget(viewId);
}

}
