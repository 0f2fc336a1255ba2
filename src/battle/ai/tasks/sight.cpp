#include "battle/ai/aiutility.h"
#include "battle/ai/tasks/aitask.h"
#include "core/constutility.h"

#include "battle/flow/fightrolevo.h"

using M::Battle::AIData, M::Battle::Character;
namespace AIUtility = M::Battle::AIUtility;

namespace task {

/// Looks around, at most once in `UpdateInterval` seconds. In between it fails.
class SightTask : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        canSee_ = UpdateInterval <= 0 || Now() - lastLook_ > UpdateInterval;
        if (canSee_)
            lastLook_ = Now();
    }

    Target returnedObject; // whom it sees
    Target targetObject; // only this one, if there is one
    Target viewCenter; // the eye, instead of the fighter
    bool useTargetType = true; // whoever is of those kinds; otherwise whatever stands on those layers
    M::BaseClass::GetTargetType targetType
        = M::BaseClass::GetTargetType::Opponent | M::BaseClass::GetTargetType::NoSelf | M::BaseClass::GetTargetType::Target;
    std::vector<std::string> objectLayers;
    std::vector<std::string> sightLayers { ConstUtility::LayerWall, ConstUtility::LayerCharacterController }; // what can hide a target
    bool seeCanAttack = false; // passes over those who lie on the ground
    bool noSight = false; // nothing hides anybody
    Var<float> fieldOfViewAngle = 90.f, bestFieldOfViewAngle = -1.f;
    Var<float> viewDistance = 1000.f, bestViewDistance = 1.f;
    Var<glm::vec3> offset, targetOffset;
    float UpdateInterval = 0.1f;

protected:
    bool CanLook() const { return canSee_ && Me(); }
    AIUtility::View Eye() const
    {
        AIUtility::View view;
        view.from = *viewCenter ? (*viewCenter)->transform : Self()->transform;
        view.offset = *offset;
        view.targetOffset = *targetOffset;
        view.angle = *fieldOfViewAngle;
        view.bestAngle = *bestFieldOfViewAngle;
        view.distance = *viewDistance;
        view.bestDistance = *bestViewDistance;
        view.noSight = noSight;
        view.sightLayers = noSight ? 0 : AIUtility::LayersOf(sightLayers);
        return view;
    }
    Ref<M::BaseClass::TagMark> Looker() const { return Me()->m_targetController->CurrentTag(); }

private:
    bool canSee_ = true;
    double lastLook_ = -1000;
};

/// Sees the best target.
class CanSeeObject : public SightTask {
public:
    Status OnTick() override
    {
        if (!CanLook())
            return Status::Failure;
        const AIUtility::View view = Eye();
        returnedObject = *targetObject ? AIUtility::WithinSight(view, *targetObject)
            : useTargetType            ? AIUtility::WithinSight(view, Looker(), targetType, seeCanAttack)
                                       : AIUtility::WithinSight(view, AIUtility::LayersOf(objectLayers));
        return Result(bool(*returnedObject));
    }
};

/// Sees everybody, for the tasks that ask whom the fighter sees, and picks one of them.
class CanSeeObjectList : public SightTask {
public:
    Status OnTick() override
    {
        if (!CanLook())
            return Status::Failure;
        AIData& data = *Data();
        data.SeeObjectList.clear();
        returnedObject = Ref<GameObject>();
        const AIUtility::View view = Eye();
        if (*targetObject)
            returnedObject = AIUtility::WithinSight(view, *targetObject);
        else if (useTargetType)
            AIUtility::WithinSightList(data.SeeObjectList, view, Looker(), targetType, seeCanAttack);
        else
            returnedObject = AIUtility::WithinSight(view, AIUtility::LayersOf(objectLayers));
        if (!*returnedObject)
            returnedObject = Pick(data);
        return Result(bool(*returnedObject));
    }

    bool useRandom = false, useNearest = false; // otherwise the first
    bool cleanIgnore = false; // if it would ignore everybody, it ignores nobody any more

private:
    Ref<GameObject> Pick(AIData& data)
    {
        data.CleanIgnoreList();
        found_.clear();
        std::ranges::copy_if(data.SeeObjectList, std::back_inserter(found_),
            [&ignored = data.IgnoreObjectList](const Ref<GameObject>& seen) { return std::ranges::find(ignored, seen) == ignored.end(); });
        if (found_.empty() && cleanIgnore) {
            data.IgnoreObjectList.clear();
            found_ = data.SeeObjectList;
        }
        if (found_.empty())
            return nullptr;
        if (useRandom)
            return found_[Chance().Below(found_.size())];
        if (!useNearest)
            return found_.front();
        const glm::vec3 own = Place();
        return *std::ranges::min_element(
            found_, {}, [&own](const Ref<GameObject>& seen) { return glm::distance(seen->transform->WorldPosition(), own); });
    }

    std::vector<Ref<GameObject>> found_;
};

/// Of all in sight, the fighter with that id in its tables. Its row may name another one.
class ChooseTarget : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* id = Setting())
            targetId = values::TextForm(*id);
        if (targetId.empty() || !Data())
            return;
        for (const Ref<GameObject>& seen : Data()->SeeObjectList) {
            if (IdOf(FighterOf(seen)) == targetId) {
                target = seen;
                return;
            }
        }
    }
    Status OnTick() override { return Result(bool(*target)); }

    Target target;
    std::string targetId;

private:
    static std::string IdOf(const Ref<Character>& fighter)
    {
        const Ptr<FightRoleVo> fight = fighter ? fighter->fightRoleVo() : nullptr;
        return fight ? std::to_string(fight->eid) : fighter && fighter->characterInfo ? fighter->characterInfo->dataId : "";
    }
};

}

DESCRIBE(task::SightTask, returnedObject, targetObject, viewCenter, useTargetType, targetType, objectLayers, sightLayers, seeCanAttack,
    noSight, fieldOfViewAngle, bestFieldOfViewAngle, viewDistance, bestViewDistance, offset, targetOffset, UpdateInterval)
DESCRIBE(task::CanSeeObject)
DESCRIBE(task::CanSeeObjectList, useRandom, useNearest, cleanIgnore)
DESCRIBE(task::ChooseTarget, target, targetId)
