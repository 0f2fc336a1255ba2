#include "ui/framework/effects/followobj.h"

#include "core/theworld.h"
#include "platform/ui/above.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(FollowObjTarget, index, Group, isChangeDirect)
DESCRIBE(FollowObjRes, Group, distCheck, canChange, dragEnable, dragOffset)
DESCRIBE(FollowObjDrag, newObjResources, tagCurr, dragEnable, dragOffset, dragThreshold, dragOrient)
DESCRIBE(FlyingObject, objectDestroy)

namespace {

std::map<int32_t, Ptr<FollowObjVoSetting>> groups;
std::vector<Ref<FollowObjTarget>> slots;
const bool registered = OnFreshStart([] {
    groups.clear();
    slots.clear();
});

/// Calls this callback of the icon's group, if the group is registered and has it.
template <class... Params, class... Args>
void Tell(const Ref<FollowObjRes>& icon, std::function<void(Params...)> FollowObjVoSetting::* what, const Args&... args)
{
    const auto group = FollowObjVo::Find(icon->tag);
    if (group && (*group).*what)
        Guard(icon.Get(), "a dragged icon", [&] { ((*group).*what)(args...); });
}

}

void FollowObjVo::AddSetting(int32_t tag, Ptr<FollowObjVoSetting> setting) { groups[tag] = std::move(setting); }

void FollowObjVo::RemoveSetting(int32_t tag)
{
    if (const auto group = Find(tag)) { // other groups may share this record, so its other members stay
        group->onNewRes = nullptr;
        group->onPutRes = nullptr;
        group->onRemoveRes = nullptr;
        group->onReplaceRes = nullptr;
        group->onMoveCurrentTraget = nullptr;
        group->canvas = nullptr;
        group->UseCollision = false;
    }
    groups.erase(tag);
}

void FollowObjVo::RemoveSettingKey(int32_t tag) { groups.erase(tag); }

void FollowObjVo::SetProcessing(int32_t tag, bool processing)
{
    if (const auto group = Find(tag))
        group->isProcessing = processing;
}

bool FollowObjVo::IsProcessing(int32_t tag) { return Find(tag) && Find(tag)->isProcessing; }

Ptr<FollowObjVoSetting> FollowObjVo::Find(int32_t tag)
{
    const auto found = groups.find(tag);
    return found == groups.end() ? nullptr : found->second;
}

// ---- Slots ----

const std::vector<Ref<FollowObjTarget>>& FollowObjTarget::listTarget() { return slots; }
void FollowObjTarget::OnStart() { slots.emplace_back(*this); }

void FollowObjTarget::OnDestroy()
{
    std::erase(slots, Ref<FollowObjTarget>(*this));
    if (curRes)
        curRes->Destroy();
}

Ref<FollowObjTarget> FollowObjTarget::Under(const FollowObjRes& icon)
{
    Ref<FollowObjTarget> nearest;
    float least = icon.distCheck;
    for (const auto& slot : slots) {
        if (!slot || !slot->Enabled() || !slot->object->ActiveInScene() || slot->tag != icon.tag)
            continue;
        const float distance = glm::distance(slot->OnScreen().Middle(), icon.Middle());
        if (nearest ? distance < least : distance <= least) {
            nearest = slot;
            least = distance;
        }
    }
    return nearest;
}

bool FollowObjTarget::Refuses(const Ref<FollowObjRes>& icon) const { return !icon->canChange || (curRes && !curRes->canChange); }

void FollowObjTarget::SetCurrentRes(Ref<FollowObjRes> icon)
{
    if (Refuses(icon)) {
        Tell(icon, &FollowObjVoSetting::onCancelRes, icon, /*isForced=*/true);
        return icon->GoHome();
    }
    if (curRes == icon) {
        Tell(icon, &FollowObjVoSetting::onCancelRes, icon, /*isForced=*/false);
    } else if (curRes) {
        Replace(icon);
    } else {
        const auto from = icon->curTarget;
        icon->SetTarget(*this);
        Tell(icon, &FollowObjVoSetting::onPutRes, from, icon);
    }
    if (curRes)
        curRes->GoHome();
}

/// Puts an icon into a slot that already contains one. If the icon comes from another slot, the two are exchanged. If it is new, the old
/// one is removed.
void FollowObjTarget::Replace(const Ref<FollowObjRes>& icon)
{
    const auto before = curRes;
    const auto from = icon->curTarget;
    if (from && isChangeDirect) {
        before->SetTarget(from, /*breakTargetRes=*/false);
        before->GoHome();
    }
    if (!from || isChangeDirect)
        icon->SetTarget(*this, /*breakTargetRes=*/false);
    Tell(icon, &FollowObjVoSetting::onReplaceRes, icon, before);
    if (!from && before) {
        before->curTarget = nullptr;
        before->object->Destroy();
    }
}

// ---- Icons ----

void FollowObjRes::SetTarget(Ref<FollowObjTarget> target, bool breakTargetRes)
{
    if (breakTargetRes && curTarget && curTarget->curRes == Ref<FollowObjRes>(*this))
        curTarget->curRes = nullptr;
    curTarget = target;
    if (target)
        target->curRes = *this;
}

void FollowObjRes::GoHome()
{
    if (!curTarget)
        return object->Destroy();
    transform->Parent(curTarget->object, Placement::KeepLocal);
    at = layout::Anchor::Read("center");
    x = y = 0;
}

/// Takes the icon out of its slot or list and puts it onto the canvas, under the finger.
void FollowObjRes::Lift(glm::vec2 point)
{
    const auto group = FollowObjVo::Find(tag);
    const auto canvas = group && group->canvas ? group->canvas : UIController::Canvas();
    if (!canvas)
        return;
    const layout::Rect place = OnScreen();
    if (place.w > 0 && !w.IsWritten()) {
        w = place.w;
        h = place.h;
    }
    isDragging_ = true;
    FollowObjVo::SetProcessing(tag, true);
    transform->Parent(canvas, Placement::KeepLocal);
    at = layout::Anchor::Read("top left");
    MoveTo(point);
}

void FollowObjRes::MoveTo(glm::vec2 point)
{
    middle_ = point + dragOffset;
    const glm::vec2 corner = middle_ - glm::vec2(w.points, h.points) / 2.f;
    x = corner.x;
    y = corner.y;
}

void FollowObjRes::TellBelow()
{
    const auto group = FollowObjVo::Find(tag);
    if (!group || !group->UseCollision)
        return;
    const auto now = FollowObjTarget::Under(*this);
    if (std::exchange(below_, now) != now)
        Tell(*this, &FollowObjVoSetting::onMoveCurrentTraget, Ref<FollowObjRes>(*this), now);
}

/// Reports that no slot is below the icon any more.
void FollowObjRes::StopTelling()
{
    below_ = nullptr;
    Tell(*this, &FollowObjVoSetting::onMoveCurrentTraget, Ref<FollowObjRes>(*this), Ref<FollowObjTarget>());
}

void FollowObjRes::OnClick(const Touch&) { Tell(*this, &FollowObjVoSetting::onClickRes, Ref<FollowObjRes>(*this)); }

void FollowObjRes::OnDragBegin(const Touch& touch)
{
    Lift(touch.at);
    Tell(*this, &FollowObjVoSetting::onBeginDragRes, Ref<FollowObjRes>(*this));
}

void FollowObjRes::OnDrag(const Touch& touch)
{
    if (!isDragging_)
        return;
    MoveTo(touch.at);
    TellBelow();
}

void FollowObjRes::OnDragEnd(const Touch&)
{
    if (isDragging_)
        Drop();
}

/// Ends a drag: the icon goes to the slot below it, returns to its old slot, or is destroyed.
void FollowObjRes::Drop()
{
    isDragging_ = false;
    FollowObjVo::SetProcessing(tag, false);
    const Ref<FollowObjRes> self(*this);
    StopTelling();
    if (const auto slot = FollowObjTarget::Under(*this))
        return slot->SetCurrentRes(self);
    if (!canChange && curTarget) {
        GoHome();
        return Tell(self, &FollowObjVoSetting::onCancelRes, self, /*isForced=*/true);
    }
    if (curTarget)
        Tell(self, &FollowObjVoSetting::onRemoveRes, self);
    SetTarget(nullptr);
    object->Destroy();
}

/// Ends a drag when the icon's screen closes. No drop is reported.
void FollowObjRes::OnDisable()
{
    if (!std::exchange(isDragging_, false))
        return;
    FollowObjVo::SetProcessing(tag, false);
    if (!object->IsEnding())
        GoHome();
}

void FollowObjRes::OnDestroy()
{
    if (DestoryCB)
        std::exchange(DestoryCB, nullptr)();
}

// ---- Lists ----

/// Returns whether this movement of a finger begins a drag: it must be long enough and have the right direction.
bool FollowObjDrag::TakesDrag(glm::vec2 way) const
{
    if (!dragEnable || newObjResources.empty())
        return false;
    const float least = std::max(dragThreshold, 1.f);
    switch (dragOrient) {
    case MoveDirection::Left: return -way.x >= least;
    case MoveDirection::Up: return -way.y >= least;
    case MoveDirection::Right: return way.x >= least;
    case MoveDirection::Down: return way.y >= least;
    default: return glm::length(way) >= dragThreshold;
    }
}

/// If the list has taken over the touch, watches its drag, and takes the touch back when the finger has moved far enough in `dragOrient`.
void FollowObjDrag::OnUp(const Touch& touch)
{
    list_ = touch.isTaken ? Above<ScrollView>(*this) : nullptr;
    if (!list_)
        return;
    list_->drag.Add(*this, &FollowObjDrag::Watch);
    list_->dragEnd.Add(*this, &FollowObjDrag::StopWatching);
}

/// Takes the touch back from the list when the finger has moved far enough to drag an icon.
void FollowObjDrag::Watch(Touch touch)
{
    if (!TakesDrag(touch.at - touch.start))
        return;
    StopWatching();
    world.Find<Ui>()->TakeOver(touch.finger, *this);
}

void FollowObjDrag::StopWatching()
{
    if (!list_)
        return;
    list_->drag.Remove(*this, &FollowObjDrag::Watch);
    list_->dragEnd.Remove(*this, &FollowObjDrag::StopWatching);
    list_ = nullptr;
}

void FollowObjDrag::OnDragBegin(const Touch& touch)
{
    newObj = templates.Make<FollowObjRes>(newObjResources, *this);
    if (tagCurr != -1)
        newObj->tag = tagCurr;
    newObj->dragOffset = dragOffset;
    newObj->Lift(touch.at);
    Tell(newObj, &FollowObjVoSetting::onNewRes, Ref<FollowObjDrag>(*this), newObj);
}

void FollowObjDrag::OnDrag(const Touch& touch)
{
    if (newObj)
        newObj->OnDrag(touch);
}

void FollowObjDrag::OnDragEnd(const Touch&)
{
    if (!newObj)
        return;
    newObj->fromDrag = *this;
    std::exchange(newObj, nullptr)->Drop();
}

void FollowObjDrag::OnDisable()
{
    if (newObj)
        std::exchange(newObj, nullptr)->object->Destroy();
}

// ---- Flights ----

void FlyingObject::Fly(Ref<GameObject> target, float speed, float minDistance, std::function<void()> onFlyingEnd)
{
    target_ = target;
    speed_ = speed;
    minDistance_ = minDistance;
    onFlyingEnd_ = std::move(onFlyingEnd);
}

/// Returns the way to the target. For two widgets, that is on the screen, and for other objects in the 3D world.
glm::vec3 FlyingObject::Way() const
{
    const auto to = target_->Find<Widget>(), own = object->Find<Widget>();
    if (to && own)
        return { to->OnScreen().Middle() - own->OnScreen().Middle(), 0 };
    return target_->transform->WorldPosition() - transform->WorldPosition();
}

/// Moves the object towards its target, and ends the flight when it is near enough.
void FlyingObject::OnFrame()
{
    if (!target_)
        return;
    const glm::vec3 way = Way();
    const float distance = glm::length(way), step = std::min(distance, speed_ * world.clock.Delta());
    if (const auto widget = object->Find<Widget>(); widget && distance > 0)
        widget->shift += glm::vec2(way) / distance * step;
    else if (distance > 0)
        transform->position += way / distance * step;
    if (distance - step > minDistance_)
        return;
    target_ = nullptr;
    if (const auto arrived = std::exchange(onFlyingEnd_, nullptr))
        arrived();
    if (objectDestroy)
        object->Destroy();
}
