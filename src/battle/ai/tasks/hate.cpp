#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/flow/fightrolevo.h"
#include "core/log.h"

using M::Battle::AIData, M::Battle::Character, M::Battle::HateData;

namespace task {

/// Chooses a target among those who have hurt the fighter or whom it sees. Of several rules, the last that finds anybody counts.
class HateProcess : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        hasResult_ = false;
        returnObj = Ref<GameObject>();
        if (!Data())
            return;
        Data()->CleanHateData();
        Data()->InitHateData();
        const std::vector<HateData>& table = Data()->hateDataList;
        if (useRandom)
            RandomTarget(table);
        if (useReview) {
            const double begin = ReviewStart();
            for (const HateData& entry : table) {
                if (AreNoted() && entry.obj)
                    spdlog::info("HateProcess:{} review:{}", entry.obj->name, entry.damageDic.Since(begin));
            }
            Most(table, [begin](const HateData& entry) { return entry.damageDic.Since(begin); });
        }
        if (useTimes) {
            Data()->SortDamageTimes();
            if (!table.empty())
                returnObj = table.front().obj;
        }
        if (useDamage)
            Most(table, [](const HateData& entry) { return entry.totalDamageValue; });
        if (useReviewCarrer)
            ReviewCarrer(table);
        if (cleanHate && !targetObj.IsAbsent()) {
            Data()->CleanHateData(*targetObj);
            hasResult_ = true;
        }
    }
    Status OnTick() override { return Result(*returnObj || hasResult_); }

    Target returnObj;
    bool useRandom = false; // any fighter of the hate table, or any of the career `reviewCarrer` if that is set
    bool useReview = false; // the most damage in the last `reviewTime` seconds
    bool useTimes = false; // the most hits
    bool useDamage = false; // the most damage at all
    /// Succeeds if at least `reviewAmount` attackers of the career `reviewCarrer` have struck in the last `reviewTime` seconds.
    bool useReviewCarrer = false;
    int32_t reviewCarrer = 0, reviewAmount = 0;
    Var<float> reviewTime;
    Var<float> reviewStartTime; // if set, the time from which hits count, instead of the last `reviewTime` seconds
    bool cleanHate = false; // forgets `targetObj`
    Target targetObj;

private:
    bool HasStart() const { return reviewStartTime.IsBound() && *reviewStartTime > 0.001f; }
    double ReviewStart() const { return HasStart() ? *reviewStartTime : Now() - *reviewTime; }
    bool HasCareer(const HateData& entry) const
    {
        const Ptr<FightRoleVo> fight = entry.character ? entry.character->fightRoleVo() : nullptr;
        return fight && fight->career == reviewCarrer;
    }

    void RandomTarget(const std::vector<HateData>& table)
    {
        std::vector<Ref<GameObject>> found;
        for (const HateData& entry : table) {
            if (reviewCarrer < 1 || HasCareer(entry))
                found.push_back(entry.obj);
        }
        if (!found.empty())
            returnObj = found[Chance().Below(found.size())];
    }

    /// Chooses whoever has dealt the most damage, or the first one if nobody has dealt any.
    template <class Damage>
    void Most(const std::vector<HateData>& table, const Damage& damage)
    {
        if (!table.empty())
            returnObj = std::ranges::max_element(table, {}, damage)->obj;
    }

    void ReviewCarrer(const std::vector<HateData>& table)
    {
        if (table.empty() || reviewCarrer <= 0)
            return;
        const double begin = HasStart() || *reviewTime > 0 ? ReviewStart() : 0;
        const auto count = std::ranges::count_if(table, [&](const HateData& entry) {
            return HasCareer(entry) && !entry.damageDic.hits.empty() && entry.damageDic.hits.back().first > begin;
        });
        hasResult_ = count >= std::max(1, reviewAmount);
    }

    bool hasResult_ = false;
};

/// From now on the tree knows who strikes the fighter.
class HurtAction : public AiTask {
public:
    Status OnTick() override
    {
        if (!controls_ && Me()) {
            controls_ = Me()->ControlsScript();
            controls_->OnGetHit.Add({ *this, &HurtAction::GetHurt });
        }
        return Result(bool(controls_));
    }
    void OnComplete() override
    {
        if (controls_)
            controls_->OnGetHit.Remove({ *this, &HurtAction::GetHurt });
        controls_ = nullptr;
    }

    Target hurtTarget; // the last one
    Var<bool> IsHurt;

private:
    void GetHurt(M::CharacterInfo& from, M::CharacterInfo& to)
    {
        if (!from.character)
            return;
        if (Data())
            Data()->UpdateHateData(from, to, Now());
        hurtTarget = from.character->object;
        IsHurt = true;
    }

    Ref<M::ControlsScript> controls_;
};

/// Decides whether the fighter turns to the one who has just struck it. Every blow is judged once.
class HurtCheck : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        tempHurtTarget = Ref<GameObject>();
        waitEnd_ = Now() + waitTime;
    }
    Status OnTick() override
    {
        if (waitTime > 0 && Now() < waitEnd_)
            return Status::Running;
        if (returnState.IsBound() && *returnState >= 0)
            return Result(*returnState >= 1);
        if (!*hurtTarget || (*target && (*target == *hurtTarget || Between(0, 100) >= hurtChance)))
            return Status::Failure;
        tempHurtTarget = *hurtTarget;
        return Status::Success;
    }
    void OnEnd() override { hurtTarget = Ref<GameObject>(); }
    void OnComplete() override { target = hurtTarget = tempHurtTarget = Ref<GameObject>(); }

    Target target; // the present one
    Target hurtTarget; // who struck last
    Target tempHurtTarget; // to whom it turns
    float hurtChance = 50; // percent
    float waitTime = 0;
    Var<int32_t> returnState; // 0 and 1 decide instead; below 0 not

private:
    double waitEnd_ = 0;
};

/// Notes who keeps striking the fighter while it is after somebody else. It always fails, so that the tree goes on.
class HurtTarget : public AiTask {
public:
    Status OnTick() override
    {
        if (*target && *hurtTarget) {
            if (*target == *hurtTarget)
                lastSame_ = Now();
            else if (Now() - lastSame_ > changeTime)
                seeHurtTarget = *hurtTarget;
            hurtTarget = Ref<GameObject>();
        }
        return Status::Failure;
    }

    Target target, hurtTarget;
    Target seeHurtTarget; // the other one
    float changeTime = 3; // seconds

private:
    double lastSame_ = 0;
};

}

DESCRIBE(task::HateProcess, returnObj, useRandom, useReview, useTimes, useDamage, useReviewCarrer, reviewCarrer, reviewAmount, reviewTime,
    reviewStartTime, cleanHate, targetObj)
DESCRIBE(task::HurtAction, hurtTarget, IsHurt)
DESCRIBE(task::HurtCheck, target, hurtTarget, tempHurtTarget, hurtChance, waitTime, returnState)
DESCRIBE(task::HurtTarget, target, hurtTarget, seeHurtTarget, changeTime)
