#include "battle/ai/aiutility.h"
#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/ostrel.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"
#include "platform/bodies/space.h"

using glm::vec3;
using M::Battle::Character;
using M::Battle::AIUtility::LayersOf;

namespace task {

/// Base class of BetweenInDistance and WithinDistance. They search for an object within a distance: a certain one, one with a tag, or one
/// on some layers.
class DistanceTask : public AiTask {
public:
    Target targetObject;
    Var<std::string> targetTag;
    std::vector<std::string> objectLayers;
    Var<float> magnitude = 5.f; // the distance
    Var<bool> lineOfSight = true; // true: no other object may stand between them
    std::vector<std::string> sightLayers { ConstUtility::LayerWall, ConstUtility::LayerCharacterController }; // layers that block the sight
    Var<vec3> targetPosition; // a position to test if no object is given or found
    Target returnedObject; // the object that was found

protected:
    // Collects the objects that can be within the distance.
    void Gather(const vec3& centre)
    {
        objects_.clear();
        if (*targetObject) {
            objects_.push_back(*targetObject);
        } else if (!targetTag->empty()) {
            objects_ = Self()->world.FindTagged(*targetTag);
        } else if (const uint32_t layers = LayersOf(objectLayers)) {
            bodies::Asked asked;
            asked.layers.bits = layers;
            const bodies::Solid around(bodies::Shape::Sphere(*magnitude), centre);
            for (const Ref<bodies::Collider>& collider : Self()->world.Get<bodies::Space>().Overlap(around, asked))
                objects_.push_back(collider->object);
        }
    }

    /// Finds the first object that is near enough and, with `lineOfSight`, in sight.
    bool FindNear(const vec3& centre, float distance, const Transform& eye, const vec3& offset, const vec3& targetOffset)
    {
        for (const Ref<GameObject>& each : objects_) {
            const vec3 way = each ? each->transform->WorldPosition() - centre : vec3(0);
            if (!each || glm::dot(way, way) >= distance * distance)
                continue;
            if (*lineOfSight && !M::Battle::AIUtility::LineOfSight(eye, offset, *each, targetOffset, LayersOf(sightLayers)))
                continue;
            returnedObject = each;
            return true;
        }
        return false;
    }
    bool IsPositionNear(const vec3& centre, float distance) const
    {
        const vec3 way = *targetPosition - centre;
        return glm::dot(way, way) < distance * distance;
    }

    std::vector<Ref<GameObject>> objects_;
};

/// Succeeds if an object or position is within `magnitude` metres of the fighter.
class BetweenInDistance : public DistanceTask {
public:
    void OnStart() override { Gather(Place()); }
    Status OnTick() override
    {
        if (FindNear(Place() + *offset, *magnitude, *Self()->transform, *offset, *targetOffset))
            return Status::Success;
        return Result(!targetPosition.IsAbsent() && IsPositionNear(Place(), *magnitude));
    }

    Var<vec3> offset, targetOffset;
};

/// Like BetweenInDistance, but the distance can be measured from another object, and `relativeDistance` is added to it.
class WithinDistance : public DistanceTask {
public:
    void OnStart() override
    {
        distance_ = *magnitude + relativeDistance < 0 ? *magnitude : *magnitude + relativeDistance;
        Gather(Centre().WorldPosition());
    }
    Status OnTick() override
    {
        const Transform& centre = Centre();
        if (objects_.empty())
            return Result(*targetPosition != vec3(0) && IsPositionNear(centre.WorldPosition(), distance_));
        return Result(FindNear(centre.WorldPosition(), distance_, centre, vec3(0), vec3(0)));
    }

    float relativeDistance = 0;
    Target viewCenter;

private:
    const Transform& Centre() const { return *(*viewCenter ? (*viewCenter)->transform : Self()->transform); }

    float distance_ = 0;
};

/// Succeeds if the target is in the scene and alive.
class IsAlive : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<GameObject>& object = *target;
        if (!object)
            return waitTarget ? Status::Running : Status::Failure;
        const Ref<M::BaseClass::StageObject> stageObject = object->Find<M::BaseClass::StageObject>();
        if (!object->ActiveInScene() || (stageObject && stageObject->IsDied()))
            return Status::Failure;
        if (const Ref<Character> fighter = FighterOf(object))
            hpPercent = fighter->GetHpPercent() * 100;
        return Status::Success;
    }
    void OnComplete() override { target = Ref<GameObject>(); }

    Target target;
    Var<float> hpPercent; // the target's life in percent
    bool waitTarget = false; // true: keeps running until there is a target
};

/// Tests a boolean variable of the tree: `watch IsTrue $isHurt`.
class IsTrue : public AiCondition {
public:
    bool OnTest() override { return *value; }

    Var<bool> value;
};

/// Draws a random number.
class RandomInt : public AiTask {
public:
    Status OnTick() override
    {
        const int32_t least = *min, most = inclusive ? *max : *max - 1;
        storeResult = most > least ? Chance().Between(least, most) : least;
        return Result(!returnFalse);
    }

    Var<int32_t> min, max, storeResult;
    bool inclusive = false; // true: `max` itself is a possible result
    bool returnFalse = false;
};

/// Tests whether a variable is between two numbers. With `checkLevel`, tests instead whether it has crossed a threshold. The thresholds
/// `levels` are in descending order, such as 0.8,0.5,0.2. The fighter's row in base_ai can replace them.
template <class Number>
class BetweenShared : public AiCondition {
public:
    bool OnTest() override
    {
        if (const json::value* own = Setting()) {
            levels.clear();
            for (const std::string& part : Parts(values::TextForm(*own)))
                levels.push_back(Number(values::ParsedFloat(json::value(part))));
        }
        bool holds = *minNum <= *variable && *variable <= *maxNum;
        if (checkLevel) {
            curLevel = LevelIndex(*variable);
            holds = *preLevel != *curLevel;
        }
        return holds != invert;
    }
    void OnAwake() override { preLevel = -1; }

    Var<Number> variable, minNum, maxNum;
    std::vector<Number> levels;
    bool checkLevel = false;
    Var<int32_t> preLevel, curLevel; // the previous level, which the tree must set, and the present one
    bool invert = false;

private:
    /// Returns the index of the lowest threshold above the value; -1 if there is none, or if the value equals a threshold.
    int32_t LevelIndex(Number value) const
    {
        for (size_t i = 0; i < levels.size(); ++i) {
            if (value < levels[i] && (i + 1 == levels.size() || levels[i + 1] < value))
                return int32_t(i);
        }
        return -1;
    }
};
class BetweenSharedFloat : public BetweenShared<float> { };
class BetweenSharedInt : public BetweenShared<int32_t> { };

/// Succeeds if the fighter has dealt damage in the last `reviewTime` seconds.
class CheckAiData : public AiCondition {
public:
    bool OnTest() override { return checkReviewSelfDamage && Data() && Data()->damageDic.Since(Now() - *reviewTime) > 1; }

    Var<float> reviewTime;
    bool checkReviewSelfDamage = false;
};

/// Tests several properties of a fighter. All enabled tests must hold or, with `UseOr`, at least one.
class CheckProperty : public AiTask {
public:
    enum class Operation : int32_t { LessThan, LessThanOrEqualTo, EqualTo, NotEqualTo, GreaterThanOrEqualTo, GreaterThan };

    void OnStart() override
    {
        Note(*this, "Debug : ");
        startDis_ = Distance();
        closeEnd_ = Now() + closeTime;
    }
    Status OnTick() override;

    bool UseOr = false, Invert = false;
    Target target; // the object for the tests of distance
    Target character; // the fighter to test; by default this fighter
    bool ostrelLockInput = false, ostrelLockMove = false; // test whether the battle has locked all input, or all movement
    float HpRatio = 0, MpRatio = 0; // compared with the fighter's life and energy, from 0 to 1; 0 disables the test
    Operation HpOperation {}, MpOperation {};
    bool checkHasMove = false;
    bool checkInAttackDis = false; // tests whether the target was in reach of the present move when the task started
    bool checkIsInvincable = false;
    bool checkCareer = false, checkPossibleStates = false, checkSubStates = false, checkMoveMode = false;
    int32_t career = 0;
    M::Enums::PossibleStates possibleStates {};
    M::Enums::SubStates subStates {};
    std::string moveMode;
    bool checkIsClose = false; // tests whether the target has come nearer after `closeTime` seconds
    float closeTime = 0;
    bool waitProperty = false; // true: keeps running until the tests hold
    bool searchInSight = false; // true: searches all fighters in sight for one who passes the tests, and stores it in `character`

private:
    static bool CompareResult(float value, float ratio, Operation operation)
    {
        switch (operation) {
        case Operation::LessThan: return value < ratio;
        case Operation::LessThanOrEqualTo: return value <= ratio;
        case Operation::EqualTo: return value == ratio;
        case Operation::NotEqualTo: return value != ratio;
        case Operation::GreaterThanOrEqualTo: return value >= ratio;
        case Operation::GreaterThan: return value > ratio;
        }
        return false;
    }
    float Distance() const { return *target ? glm::distance((*target)->transform->WorldPosition(), Place()) : 0; }
    void TestFighter(const Character& fighter, bool& result) const;
    Status Search();
    // Combines `result` with one test, if that is enabled.
    void Join(bool isAsked, bool holds, bool& result) const
    {
        if (isAsked)
            result = UseOr ? result || holds : result && holds;
    }

    float startDis_ = 0;
    double closeEnd_ = 0;
};

/// Combines all conditions that the task's settings ask for into `result`.
void CheckProperty::TestFighter(const Character& fighter, bool& result) const
{
    if (const Ptr<M::GlobalInfo>& rules = M::Ostrel::config) {
        Join(ostrelLockInput, rules->lockInputs, result);
        Join(ostrelLockMove, rules->lockMovements, result);
    }
    const auto share = [](float now, float most) { return most > 0 ? now / most : 0; };
    Join(HpRatio > 0, CompareResult(share(fighter.CurrentLifePoints(), fighter.LifePoints()), HpRatio, HpOperation), result);
    Join(MpRatio > 0, CompareResult(share(fighter.CurrentGaugePoints(), fighter.GaugePoints()), MpRatio, MpOperation), result);
    const Ptr<M::MoveInfo> move = fighter.currentMove();
    Join(checkHasMove, bool(move), result);
    Join(checkInAttackDis && move && *target, move && startDis_ < move->attackDistance, result);
    Join(checkIsInvincable, fighter.IsInvincable(), result);
    if (checkCareer)
        Join(/*isAsked=*/true, fighter.fightRoleVo() && fighter.fightRoleVo()->career == career, result);
    Join(checkPossibleStates, fighter.currentState() == possibleStates, result);
    Join(checkSubStates, fighter.currentSubState() == subStates, result);
    Join(checkMoveMode, move && !moveMode.empty() && move->moveMode == moveMode, result);
}

/// Stores the first living fighter in sight that meets the conditions.
Status CheckProperty::Search()
{
    for (const Ref<GameObject>& seen : Data() ? Data()->SeeObjectList : std::vector<Ref<GameObject>>()) {
        const Ref<Character> fighter = FighterOf(seen);
        bool result = !UseOr;
        if (!fighter || fighter->IsDied())
            continue;
        TestFighter(*fighter, result);
        if (result == Invert)
            continue;
        character = seen;
        return Status::Success;
    }
    return Status::Failure;
}

/// Tests the fighter or, with `searchInSight`, searches one who passes the tests.
Status CheckProperty::OnTick()
{
    if (searchInSight)
        return Search();
    bool result = !UseOr;
    if (const Ref<Character> fighter = character.IsAbsent() ? Me() : FighterOf(*character)) {
        TestFighter(*fighter, result);
        if (checkIsClose && *target && Now() < closeEnd_)
            return Status::Running;
        Join(checkIsClose, *target && Distance() < startDis_, result);
        if (waitProperty && !result)
            return Status::Running;
    }
    return Result(result != Invert);
}

}

DESCRIBE(task::DistanceTask, targetObject, targetTag, objectLayers, magnitude, lineOfSight, sightLayers, targetPosition, returnedObject)
DESCRIBE(task::BetweenInDistance, offset, targetOffset)
DESCRIBE(task::WithinDistance, relativeDistance, viewCenter)
DESCRIBE(task::IsAlive, target, hpPercent, waitTarget)
DESCRIBE(task::IsTrue, value)
DESCRIBE(task::RandomInt, min, max, storeResult, inclusive, returnFalse)
DESCRIBE(task::BetweenShared<float>, variable, minNum, maxNum, levels, checkLevel, preLevel, curLevel, invert)
DESCRIBE(task::BetweenShared<int32_t>, variable, minNum, maxNum, levels, checkLevel, preLevel, curLevel, invert)
DESCRIBE(task::BetweenSharedFloat)
DESCRIBE(task::BetweenSharedInt)
DESCRIBE(task::CheckAiData, reviewTime, checkReviewSelfDamage)
DESCRIBE(task::CheckProperty, UseOr, Invert, target, character, ostrelLockInput, ostrelLockMove, HpRatio, HpOperation, MpRatio, MpOperation,
    checkHasMove, checkInAttackDis, checkIsInvincable, checkCareer, career, checkPossibleStates, possibleStates, checkSubStates, subStates,
    checkMoveMode, moveMode, checkIsClose, closeTime, waitProperty, searchInSight)
