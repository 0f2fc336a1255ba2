#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/controls/controlsscript.h"
#include "core/log.h"
#include "data/fights/fightrolevo.h"

using M::Battle::AIData, M::Battle::Character, M::Battle::HateData;

namespace task {

/// Chooses a target in the hate table, which lists those who have hurt the fighter or whom it sees. If several rules are enabled, the last
/// one that finds a target decides.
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
    bool useRandom = false; // chooses a random fighter, of the career `reviewCarrer` if that is set
    bool useReview = false; // chooses whoever dealt the most damage in the last `reviewTime` seconds
    bool useTimes = false; // chooses whoever has hit most often
    bool useDamage = false; // chooses whoever has dealt the most damage in all
    /// Succeeds if at least `reviewAmount` attackers of the career `reviewCarrer` have struck in the last `reviewTime` seconds.
    bool useReviewCarrer = false;
    int32_t reviewCarrer = 0, reviewAmount = 0;
    Var<float> reviewTime;
    Var<float> reviewStartTime; // if set, the time from which hits count, instead of the last `reviewTime` seconds
    bool cleanHate = false; // removes `targetObj` from the hate table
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

    // Tests whether enough fighters of the wanted career have hit this one lately.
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

/// Listens for hits on the fighter until the tree ends. Updates the hate table and stores the last attacker.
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

    Target hurtTarget; // the last attacker
    Var<bool> IsHurt;

private:
    /// Called when somebody hits the fighter. Records the damage and the attacker.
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

/// Decides whether the fighter changes its target to whoever has just hit it. Each hit is tested only once.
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
        if (returnState.IsBound() && *returnState >= 0) // the tree prescribes the result
            return Result(*returnState >= 1);
        if (!*hurtTarget || (*target && (*target == *hurtTarget || Between(0, 100) >= hurtChance)))
            return Status::Failure;
        tempHurtTarget = *hurtTarget;
        return Status::Success;
    }
    void OnEnd() override { hurtTarget = Ref<GameObject>(); }
    void OnComplete() override { target = hurtTarget = tempHurtTarget = Ref<GameObject>(); }

    Target target; // the present target
    Target hurtTarget; // the last attacker
    Target tempHurtTarget; // the new target
    float hurtChance = 50; // probability of the change, in percent
    float waitTime = 0;
    Var<int32_t> returnState; // fixed result: 0 fails, 1 succeeds; below 0 the task decides by itself

private:
    double waitEnd_ = 0;
};

/// Finds out who keeps hitting the fighter while it attacks somebody else. It always fails, so that the tree continues with its next task.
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
    Target seeHurtTarget; // that attacker
    float changeTime = 3; // seconds without a hit by the present target, after which another attacker is stored

private:
    double lastSame_ = 0;
};

}

DESCRIBE(task::HateProcess, returnObj, useRandom, useReview, useTimes, useDamage, useReviewCarrer, reviewCarrer, reviewAmount, reviewTime,
    reviewStartTime, cleanHate, targetObj)
DESCRIBE(task::HurtAction, hurtTarget, IsHurt)
DESCRIBE(task::HurtCheck, target, hurtTarget, tempHurtTarget, hurtChance, waitTime, returnState)
DESCRIBE(task::HurtTarget, target, hurtTarget, seeHurtTarget, changeTime)
