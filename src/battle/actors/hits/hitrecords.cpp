#include "battle/actors/hits/hitrecords.h"

#include "battle/actors/hits/hit.h"
#include "battle/actors/stageobject.h"
#include "battle/fighter/moves/moveinfo.h"
#include "core/theworld.h"

namespace M::Battle {

float BattleUtility::GetSpaceBetweenHits(Enums::Sizes size, float custom)
{
    switch (size) {
    case Enums::Sizes::Small: return 1.1f;
    case Enums::Sizes::Medium: return 1.3f;
    case Enums::Sizes::High: return 1.7f;
    case Enums::Sizes::Custom: return custom;
    default: return 1;
    }
}

/// Returns the clock that measures the pauses between hits: for a move's own hits that of the attacker, which continues while the attacker
/// slows everybody else; for shots that of the world.
static double Now(const Hit& hit)
{
    const MoveInfo* move = hit.currentMoveInfo;
    const bool isBlow = move && std::ranges::any_of(move->hits, [&hit](const Hit& own) { return &own == &hit; });
    return isBlow && hit.owner ? hit.owner->OwnTime() : TheWorld().clock.StepNow();
}

/// Returns the record of this hit and this target. The first call creates it.
HitStageObjectInfo::Record& HitStageObjectInfo::Find(const Hit& hit, const Object& target)
{
    const auto found
        = std::ranges::find_if(records_, [&](const Record& record) { return record.hit == &hit && record.target == target.Id(); });
    return found != records_.end() ? *found : records_.emplace_back(&hit, target.Id(), hit.totalHits, hit.totalHits);
}

bool HitStageObjectInfo::IsSpaced(const Hit& hit, const Object& target) { return Now(hit) < Find(hit, target).freeFrom; }

void HitStageObjectInfo::Space(const Hit& hit, const Object& target)
{
    if (hit.continuousHit || currentHits(hit, target) > 1)
        Find(hit, target).freeFrom
            // tolerance for rounding errors
            = Now(hit) + double(BattleUtility::GetSpaceBetweenHits(hit.spaceBetweenHits, hit.customSpaceBetweenHits)) - 1e-4;
}

int32_t HitStageObjectInfo::Total(const Hit& hit) const
{
    int32_t all = 0;
    for (const Record& record : records_)
        all += record.hit == &hit ? std::max(record.total - record.left, 0) : 0;
    return all;
}

bool HitStageObjectInfo::IsOver(const Hit& hit) const { return !hit.continuousHit && Total(hit) >= hit.totalAllHits; }

void HitStageObjectInfo::Forget(const Hit& hit)
{
    std::erase_if(records_, [&hit](const Record& record) { return record.hit == &hit; });
}

}
