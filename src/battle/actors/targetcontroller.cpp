/*
 * Links an object to the TagManager through marks on a child object, and keeps the object's locks.
 * SetTarget reuses a live mark or creates one; the mark then enters and leaves the manager's lists
 * as it is enabled, disabled or moved to another side. When a mark is destroyed it tells its
 * controller, which forgets it.
 */
#include "battle/actors/targetcontroller.h"

#include "battle/actors/stageobject.h"
#include "battle/actors/tagmanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/bodies/collider.h"

DESCRIBE(M::BaseClass::TagMark)
DESCRIBE(M::BaseClass::TargetController)

namespace M::BaseClass {

void TagMark::Tag(StageObjectTag tag)
{
    if (tag == m_Tag)
        return;
    const Ref<TagManager> manager = TagManager::CreateInstance(/*dontDestroyOnLoad=*/true);
    // Must run before `m_Tag` changes, because the old tag names the list that the mark has to
    // leave.
    manager->RemoveTarget(*this, m_Tag);
    m_Tag = tag;
    manager->SetTarget(*this, tag);
}

void TagMark::OnEnable() { TagManager::CreateInstance(/*dontDestroyOnLoad=*/true)->SetTarget(*this, m_Tag); }

void TagMark::OnDisable()
{
    // Doesn't create a manager, unlike OnEnable: without one there is no list to leave.
    if (TagManager::IsValid())
        TagManager::I()->RemoveTarget(*this, m_Tag);
}

void TagMark::OnDestroy()
{
    if (targetController)
        targetController->OnTagDestroy(*this);
}

void TargetController::Begin(StageObject& object)
{
    // The owner must be set before SetTarget, which attaches the child object to it. A side that
    // was assigned earlier is kept.
    if (!owner)
        owner = object;
    if (m_tags.empty())
        SetTarget(StageObjectTag::None);
}

StageObjectTag TargetController::Tag() const
{
    const Ref<TagMark> mark = CurrentTag();
    return mark ? mark->Tag() : StageObjectTag::None;
}

Ref<TagMark> TargetController::CurrentTag() const
{
    const auto found = std::ranges::find_if(m_tags, [](const Ref<TagMark>& mark) { return bool(mark); });
    return found == m_tags.end() ? nullptr : *found;
}

void TargetController::SetTarget(StageObjectTag tag)
{
    for (const Ref<TagMark>& mark : m_tags) {
        if (mark && mark->Tag() == tag)
            return mark->Enabled(true);
    }
    // A live mark is moved instead of adding a second one, so an object has at most one. After
    // Begin, SetTarget(Player) turns the None mark into a Player mark.
    if (const Ref<TagMark> mark = CurrentTag())
        return mark->Tag(tag);

    // The child object is made once and kept after CleanTarget, so a later mark goes onto the same
    // one.
    if (!targetObject) {
        targetObject = world.Create("TargetMark", owner->object);
        const Ref<bodies::Collider> volume = targetObject->Add<bodies::Collider>();
        volume->shape = bodies::Shape::Capsule(0.4f, 1.6f);
        volume->centre = { 0, 0.8f, 0 };
        volume->matter = bodies::Matter::Volume;
        volume->layer = uint8_t(LayerMask::NameToLayer(ConstUtility::LayerTargetTrigger));
        volume->Moved();
        targetObject->layer = volume->layer;
    }
    const Ref<TagMark> mark = targetObject->Add<TagMark>();
    mark->owner = owner;
    mark->targetController = *this;
    // A new mark starts as None, so for None this returns at once and the registration comes from
    // OnEnable.
    mark->Tag(tag);
    m_tags.push_back(mark);
}

void TargetController::CleanTarget()
{
    while (!m_tags.empty()) {
        const Ref<TagMark> mark = m_tags.front();
        // Leaves the list before it is destroyed, because OnDestroy calls OnTagDestroy, which
        // changes `m_tags` too. That is also why the loop takes the front each time and holds no
        // iterator.
        m_tags.erase(m_tags.begin());
        if (mark)
            mark->Destroy(When::Now);
    }
}

void TargetController::OnTagDestroy(const TagMark& mark)
{
    std::erase_if(m_tags, [&mark](const Ref<TagMark>& own) { return !own || own.Get() == &mark; });
}

/// Removes targets that are no longer on the field, and returns the first of the others, or null.
Ref<StageObject> TargetController::First(Marks& marks)
{
    // The shortened list is stored back, so reading a target also cleans the list. Each mark that
    // remains has an owner.
    marks = TagManager::OnField(std::move(marks));
    return marks.empty() ? nullptr : marks.front()->owner;
}

void TargetController::AimInstead(const Ref<TagMark>& before, const Ref<TagMark>& now)
{
    // Replacing keeps the position: with A and B locked, putting C in place of A gives C and B,
    // and C is now the first choice.
    for (Marks* marks : { &lockTargets, &currentAttackLockTargets, &lastAttackLockTargets })
        std::ranges::replace(*marks, before, now);
    if (m_searchTarget == before)
        m_searchTarget = now;
}

Ref<StageObject> TargetController::GetCurrentLockTarget()
{
    const Ref<StageObject> target = GetAttackLockTarget();
    return target ? target : GetLockTarget();
}

void TargetController::searchTarget(Ref<TagMark> mark)
{
    if (M_Utility::isNotNetGameOrIsServer())
        m_searchTarget = mark;
}

}
