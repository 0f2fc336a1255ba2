#include "battle/ai/aiutility.h"
#include "battle/ai/tasks/aitask.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"

using M::Battle::AIData, M::Battle::Character;
namespace AIUtility = M::Battle::AIUtility;

namespace task {

/// Base class of the tasks that search the fighter's field of view. They search at most once in `UpdateInterval` seconds, and fail in
/// between.
class SightTask : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        canSee_ = UpdateInterval <= 0 || Now() - lastLook_ > UpdateInterval;
        if (canSee_)
            lastLook_ = Now();
    }

    Target returnedObject; // the object that was found
    Target targetObject; // if set, only this object is tested
    Target viewCenter; // the object from which to look; by default the fighter
    bool useTargetType = true; // true: searches for fighters of `targetType`; false: for objects on `objectLayers`
    M::BaseClass::GetTargetType targetType
        = M::BaseClass::GetTargetType::Opponent | M::BaseClass::GetTargetType::NoSelf | M::BaseClass::GetTargetType::Target;
    std::vector<std::string> objectLayers;
    std::vector<std::string> sightLayers { ConstUtility::LayerWall, ConstUtility::LayerCharacterController }; // layers that block the sight
    bool seeCanAttack = false; // true: skips fighters who lie stunned on the ground
    bool noSight = false; // true: nothing blocks the sight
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

/// Finds the best target in view.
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

/// Stores all fighters in view in SeeObjectList, which other tasks use, and returns one of them.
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

    bool useRandom = false, useNearest = false; // which one to return; by default the first
    bool cleanIgnore = false; // true: clears the list of ignored targets if it would leave nobody

private:
    /// Chooses one of the fighters in view, without those that are ignored.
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

/// Chooses the fighter in sight with the id `targetId`. The fighter's row in base_ai can set another id.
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
