#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/moves/movesetscript.h"
#include "core/log.h"

using M::Battle::AIActionData, M::Battle::AIData, M::Battle::AIMoveData, M::Battle::Character;

namespace task {

/// An entry of ChooseAction. In text it is written as `Attack|60|0.5`: the action, its weight, and the seconds to wait.
struct ActionItem {
    static ActionItem Read(std::string_view text)
    {
        const std::vector<std::string> parts = Parts(std::string(text), '|');
        ActionItem item;
        item.aStr = parts.empty() ? "" : parts[0];
        item.aFraction = parts.size() > 1 ? values::ParsedInt(json::value(parts[1])) : 100;
        item.aWaitTime = parts.size() > 2 ? values::ParsedFloat(json::value(parts[2])) : 0;
        return item;
    }
    std::string Write() const { return fmt::format("{}|{}|{}", aStr, aFraction, aWaitTime); }

    std::string aStr;
    int32_t aFraction = 100;
    float aWaitTime = 0;
};

/// Chooses a random action by weight, among those that are possible now. The fighter's row in base_ai can replace the list:
/// `"ChooseAction":{"Attack":"60|0.5","Skill1":"40"}`.
class ChooseAction : public AiTask {
public:
    void OnStart() override;
    Status OnTick() override;

    Var<std::string> actionStr; // the chosen action
    Var<float> actionWait; // seconds to wait, from the chosen entry
    std::vector<ActionItem> actions;
    // chooses among all actions of the fighter except limitedActionStrs; those in `randomActions` have the weights given there
    bool randomAction = false;
    std::vector<ActionItem> randomActions;
    std::vector<std::string> limitedActionStrs;
    Var<float> waitAfter; // seconds that the task keeps running after the choice
    bool ignoreStartCheck = false; // true: also chooses actions that aren't possible now
    bool resetActionStr = false; // true: clears the last choice first
    bool checkHasMove = false; // true: succeeds if the fighter has this action at all
    bool checkUpdate = false; // true: succeeds only while the chosen action is possible

private:
    bool CheckAction(const std::string& name) const;
    void FillAtRandom();
    void Draw();
    void TellChoice(int32_t total, int32_t drawn) const;

    std::vector<ActionItem> items_;
    std::vector<size_t> candidates_; // indices in items_
    bool isFilled_ = false, result_ = false;
    double waitEnd_ = -1;
};

/// Reads the list of actions, which the fighter's row in base_ai can replace, and chooses one of them.
void ChooseAction::OnStart()
{
    Note(*this, "Debug : ");
    if (items_.empty())
        items_ = actions;
    if (const json::value* own = Setting(); own && own->is_object() && !own->get_object().empty()) {
        items_.clear();
        for (const auto& [name, value] : own->get_object())
            items_.push_back(ActionItem::Read(fmt::format("{}|{}", std::string_view(name), values::TextForm(value))));
    }
    if (randomAction && Data() && !std::exchange(isFilled_, true))
        FillAtRandom();
    result_ = false;
    waitEnd_ = -1;
    if (Me() && !items_.empty())
        Draw();
}

/// Lists all actions of the fighter with their weights, except the excluded ones.
void ChooseAction::FillAtRandom()
{
    items_.clear();
    Data()->RefreshActions();
    for (const auto& [name, action] : Data()->ActionDic) {
        if (std::ranges::find(limitedActionStrs, name) != limitedActionStrs.end())
            continue;
        const auto special = std::ranges::find(randomActions, name, &ActionItem::aStr);
        items_.push_back(special == randomActions.end() ? ActionItem { name } : *special);
    }
}

/// Whether the fighter can begin one of the action's moves now.
bool ChooseAction::CheckAction(const std::string& name) const
{
    const AIActionData* action = Me() ? Data()->FindAction(name) : nullptr;
    const Ref<M::MoveSetScript> moves = action ? Me()->MoveSetScript() : nullptr;
    return moves && std::ranges::any_of(action->moveList, [&moves](const Ptr<M::MoveInfo>& move) {
        return moves->ValidateMoveExecutionAI(move.get(), nullptr);
    });
}

/// Draws one of the usable actions at random, weighted by their fractions.
void ChooseAction::Draw()
{
    candidates_.clear();
    int32_t total = 0;
    for (size_t i = 0; i < items_.size(); ++i) {
        if (items_[i].aFraction <= 0 || (!ignoreStartCheck && !CheckAction(items_[i].aStr)))
            continue;
        candidates_.push_back(i);
        total += items_[i].aFraction * 100;
    }
    if (resetActionStr) {
        actionStr = std::string();
        actionWait = 0.f;
    }
    const auto drawn = int32_t(Chance().Below(size_t(total)));
    int32_t roll = drawn;
    for (const size_t at : candidates_) {
        const ActionItem& item = items_[at];
        roll -= item.aFraction * 100;
        if (roll >= 0)
            continue;
        result_ = !item.aStr.empty();
        if (result_) {
            actionStr = item.aStr;
            actionWait = item.aWaitTime;
        }
        if (result_ && AreNoted())
            TellChoice(total, drawn);
        return;
    }
}

/// Writes the choice to the log.
void ChooseAction::TellChoice(int32_t total, int32_t drawn) const
{
    std::string names, button;
    for (const size_t at : candidates_)
        names += items_[at].aStr + ",";
    if (const AIActionData* action = Data()->FindAction(*actionStr); action && !action->moveList.empty())
        button = " btn:" + action->moveList.front()->moveName;
    spdlog::info("{} {} {} total:{} init:{} action:{}{}", Me()->object->name, title, names, total, drawn, *actionStr, button);
}

/// Returns the result of the choice after `waitAfter` seconds.
Status ChooseAction::OnTick()
{
    if (checkHasMove && Data())
        result_ = Data()->FindAction(*actionStr) != nullptr;
    if (checkUpdate && Me())
        result_ = CheckAction(*actionStr);
    if (*waitAfter > 0 && waitEnd_ < 0)
        waitEnd_ = Now() + *waitAfter;
    return Now() < waitEnd_ ? Status::Running : Result(result_);
}

// Tasks that choose from the lists of attacks and skills

/// Base class of the tasks that choose a skill.
class SkillTask : public AiTask {
public:
    void OnCreate() override { defaultDis_ = *SkillDis; }
    Status OnTick() override { return Result(!SkillStr->empty()); }

    Target targetObj;
    Var<std::string> SkillStr; // name of the button
    Var<float> SkillDis; // distance at which the skill reaches the target; the initial value is used for skills without a distance
    Var<float> SkillWait; // seconds to wait after the skill

protected:
    const std::vector<AIMoveData>& Attacks() const { return Data()->AttackList; }
    const std::vector<AIMoveData>& Skills() const { return Data()->SkillList; }

    /// The skills that the fighter can use now.
    std::vector<const AIMoveData*> Usable() const
    {
        std::vector<const AIMoveData*> usable;
        for (const AIMoveData& skill : Skills()) {
            const Ptr<M::MoveInfo> move = skill.name.empty() ? nullptr : Me()->GetMove(skill.name);
            if (move && Me()->ValidateMoveExecution(move.get(), nullptr))
                usable.push_back(&skill);
        }
        return usable;
    }

    /// Chooses a random move with `chance` as its weight. If all chances are 0, all moves are equally likely.
    const AIMoveData& Draw(const std::vector<const AIMoveData*>& from) const
    {
        const AIMoveData& any = *from[Chance().Below(from.size())];
        float sum = 0;
        for (const AIMoveData* each : from)
            sum += each->chance / 100;
        return std::abs(sum) < 1e-6f ? any : Walk(from, Between(0, sum), any);
    }
    // Subtracts the chances one after the other from `drawn`, and returns the move at which it is used up. If that never happens, returns
    // `otherwise`.
    static const AIMoveData& Walk(const std::vector<const AIMoveData*>& from, float drawn, const AIMoveData& otherwise)
    {
        for (const AIMoveData* each : from) {
            if (drawn < each->chance / 100)
                return *each;
            drawn -= each->chance / 100;
        }
        return otherwise;
    }

    // Sets the distance at which the chosen skill reaches the target.
    void Reach(const AIMoveData* chosen, bool ignoreBodyRadius = false)
    {
        const Ref<Character> enemy = ignoreBodyRadius ? nullptr : FighterOf(*targetObj);
        const float distance = chosen && chosen->distance > 0 ? chosen->distance : defaultDis_;
        SkillDis = distance + (enemy ? enemy->BodyRadius() - Me()->BodyRadius() : 0);
    }

private:
    float defaultDis_ = 0;
};

/// Chooses a random skill among those that are possible now.
class CheckRollSkill : public SkillTask {
public:
    void OnStart() override
    {
        SkillStr = std::string();
        SkillDis = SkillWait = 0.f;
        const auto usable = Me() ? Usable() : std::vector<const AIMoveData*>();
        if (usable.empty())
            return;
        const AIMoveData& skill = Draw(usable);
        SkillStr = skill.button;
        SkillWait = skill.aniLength;
        Reach(&skill);
    }
};

/// Chooses a normal attack or a skill: by their chances or, with BetterChoose, the one whose reach suits the distance best.
class SkillChoose : public SkillTask {
public:
    void OnStart() override
    {
        SkillName = std::string();
        SkillStr = std::string();
        if (!Me())
            return;
        if (BetterChoose)
            Better();
        else
            Normal();
    }

    Var<std::string> SkillName; // name of the chosen move
    bool BetterChoose = false;
    bool RandomAttackWait = false;
    float MinAttackWait = 0.1f, MaxAttackWait = 0.3f;
    float ExtraWait = 0.2f; // seconds to wait after a skill, in addition to its length
    bool ignoreBodyRadius = false;

private:
    void Take(const AIMoveData& chosen, bool isSkill)
    {
        SkillName = chosen.name;
        SkillStr = chosen.button;
        SkillWait = isSkill ? chosen.aniLength + ExtraWait : RandomAttackWait ? Between(MinAttackWait, MaxAttackWait) : chosen.aniLength;
        Reach(&chosen, ignoreBodyRadius);
    }

    /// Tries a skill with the probability `SkillTotalChance`. Otherwise, or if none is possible now, draws a normal attack.
    void Normal()
    {
        const bool triesSkill = !Skills().empty() && (Attacks().empty() || Chance().Share() >= 1 - Data()->SkillTotalChance / 100);
        const auto usable = triesSkill ? Usable() : std::vector<const AIMoveData*>();
        if (!usable.empty())
            return Take(Draw(usable), /*isSkill=*/true);
        if (Attacks().empty())
            return;
        // Here `chance` is a probability in percent. The rest up to 100 % is shared equally by all attacks.
        std::vector<const AIMoveData*> all;
        for (const AIMoveData& attack : Attacks())
            all.push_back(&attack);
        Take(Walk(all, Chance().Share(), *all[Chance().Below(all.size())]), /*isSkill=*/false);
    }

    /// Chooses the move with the shortest reach that is long enough. If none is, the one with the longest reach.
    void Better()
    {
        if (!targetObj.IsBound() || !*targetObj)
            return;
        const float distance = glm::distance(Me()->transform->WorldPosition(), (*targetObj)->transform->WorldPosition());
        const AIMoveData* best = nullptr;
        bool isSkill = false;
        const auto offer = [&](const AIMoveData& each, bool skill) {
            const bool reaches = each.distance > distance, hasReach = best && best->distance > distance;
            const float most = best ? best->distance : 0;
            if (reaches ? hasReach && each.distance >= most : hasReach || each.distance <= most)
                return;
            best = &each;
            isSkill = skill;
        };
        for (const AIMoveData& attack : Attacks())
            offer(attack, /*skill=*/false);
        for (const AIMoveData* skill : Usable())
            offer(*skill, /*skill=*/true);
        if (best) {
            lastName_ = best->name;
            lastButton_ = best->button;
        }
        SkillName = lastName_;
        SkillStr = lastButton_;
        SkillWait = !isSkill && RandomAttackWait ? Between(MinAttackWait, MaxAttackWait) : (best ? best->aniLength : 0) + ExtraWait;
        Reach(best, ignoreBodyRadius);
    }

    std::string lastName_, lastButton_;
};

}

DESCRIBE(task::ChooseAction, actionStr, actionWait, actions, randomAction, randomActions, limitedActionStrs, waitAfter, ignoreStartCheck,
    resetActionStr, checkHasMove, checkUpdate)
DESCRIBE(task::SkillTask, targetObj, SkillStr, SkillDis, SkillWait)
DESCRIBE(task::CheckRollSkill)
DESCRIBE(task::SkillChoose, SkillName, BetterChoose, RandomAttackWait, MinAttackWait, MaxAttackWait, ExtraWait, ignoreBodyRadius)
