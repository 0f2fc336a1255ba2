#include "battle/ai/aicontroller.h"

#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawner.h"
#include "battle/ai/navmeshdriver.h"
#include "battle/fighter/character.h"
#include "core/log.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(M::Battle::AiTree)
DESCRIBE(M::Battle::AiController)
REMOTE(M::Battle::AiController, RumqRPC_ShowEffect, Master, std::string, bool)

namespace M::Battle {

Ref<FighterMind> FighterMind::Of(GameObject& fighter)
{
    const Ref<FighterMind> known = fighter.Find<FighterMind>();
    return known ? known : Ref<FighterMind>(fighter.Add<AiController>());
}

void AiController::OnCreate()
{
    driver_ = object->Find<NavMeshDriver>();
    if (!driver_)
        driver_ = object->Add<NavMeshDriver>();
}

/// Sets what the fighter's tree can use: messages for the story, a path for patrols, and an effect, which is hidden at first.
void AiController::Prepare(std::string message, std::vector<glm::vec3> guidePositions, const std::string& effect)
{
    aiMessage = std::move(message);
    guidePosList = std::move(guidePositions);
    if (!effect.empty() && !effectDic.contains(effect) && templates.Has(effect)) {
        const Ref<GameObject> made = templates.Make(effect, world);
        made->transform->Parent(object, Placement::KeepLocal);
        effectDic[effect] = made;
    }
    ResetEffectDic();
}

/// Creates a tree for the fighter, without starting it.
Ref<AiTree> AiController::Make(const std::string& tree)
{
    const Ref<AiTree> made = world.Create("AI", object)->Add<AiTree>();
    made->Enabled(false);
    made->controller = *this;
    made->Behaviour(tree);
    return made;
}

/// Sets the only tree of an enemy or friend, without starting it. An empty name removes it.
void AiController::Init(const std::string& tree)
{
    despawnCallDatas_.clear();
    StopAI();
    CurBehaviorTree = nullptr;
    if (tree.empty())
        return;
    if (!task::trees.Has(tree)) {
        spdlog::error("{} can't think: there is no tree '{}'", object->name, tree);
        return;
    }
    // Setting the tree again resets it for a fighter that is reused from the pool.
    if (ownTree_)
        ownTree_->Behaviour(tree);
    else
        ownTree_ = Make(tree);
    CurBehaviorTree = ownTree_;
}

/// Sets the tree of a hero, without starting it. Earlier trees are kept for `ChangeAI`.
void AiController::InitPlayer(const std::string& tree)
{
    if (tree.empty())
        return;
    if (!task::trees.Has(tree)) {
        spdlog::error("{} can't think: there is no tree '{}'", object->name, tree);
        return;
    }
    StopAI();
    const auto known = std::ranges::find_if(playerAiList_, [&tree](const Ref<AiTree>& each) { return each->Behaviour() == tree; });
    CurBehaviorTree = known == playerAiList_.end() ? playerAiList_.emplace_back(Make(tree)) : *known;
}

/// Switches to a tree that `InitPlayer` has created. If there is none of that name, the current one is only reset.
void AiController::ChangeAI(const std::string& tree)
{
    if (tree.empty() || (CurBehaviorTree && CurBehaviorTree->Behaviour() == tree))
        return;
    StopAI();
    const auto known = std::ranges::find_if(playerAiList_, [&tree](const Ref<AiTree>& each) { return each->Behaviour() == tree; });
    if (known != playerAiList_.end())
        CurBehaviorTree = *known;
    ResetAI();
}

/// Restarts the current tree from its root.
void AiController::ResetAI()
{
    if (!CurBehaviorTree)
        return;
    CurBehaviorTree->Enabled(false);
    CurBehaviorTree->Enabled(true);
}

void AiController::StopAI()
{
    if (CurBehaviorTree)
        CurBehaviorTree->Enabled(false);
}

/// Stops an enemy's tree and hides its effects. Heroes keep their trees for their next life.
void AiController::ReleaseTree()
{
    if (!ownTree_)
        return;
    StopAI();
    CurBehaviorTree = nullptr;
    const Ref<Character> fighter = object->Find<Character>();
    for (const auto& [name, effect] : effectDic) { // hide all effects that the tree has shown
        if (effect && effect->Active() && fighter)
            fighter->Everywhere(*this, &AiController::RumqRPC_ShowEffect, name, /*isShown=*/false);
    }
}

/// Called when the fighter dies or leaves. Releases its tree, and sends the events of `SetDespawnCallData`.
void AiController::DespawnAI()
{
    ReleaseTree();
    SendDespawnCalls();
}

Routine AiController::DespawnAi(float delaySecond)
{
    if (delaySecond > 0)
        co_await Seconds(delaySecond);
    ReleaseTree();
    co_await NextFrame();
}

/// Replaces one target by another everywhere in the data of the behaviour tree.
void AiController::AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now)
{
    if (!CurBehaviorTree || !CurBehaviorTree->data)
        return;
    CurBehaviorTree->data->AimInstead(before, now);
    task::Variables& variables = CurBehaviorTree->Vars();
    for (const task::Variables::Variable& each : variables.List()) {
        if (auto* object = variables.Get<Ref<GameObject>>(each.name); object && *object == before)
            *object = now;
    }
}

/// Enables or disables the fighter's navigation.
void AiController::Drive(bool isOn)
{
    if (driver_)
        driver_->IsEnabled(isOn);
}

// Events

void AiController::SetDespawnCallData(std::string event, std::string key, std::string value)
{
    despawnCallDatas_.push_back({ std::move(event), std::move(key), std::move(value) });
}

/// Sends the events of `SetDespawnCallData` to the fighter's wave, once.
void AiController::SendDespawnCalls()
{
    for (const CallData& call : std::exchange(despawnCallDatas_, {}))
        CallWaveAI(call.aiEvent, call.aiKey, call.aiValue);
}

void AiController::CallWaveAI(std::string_view event, const std::string& key, const std::string& value)
{
    if (!tracker_)
        tracker_ = object->Find<Tidewell::TidewellEnemyTracker>();
    if (!tracker_ || !tracker_->spawner)
        return;
    for (const Ref<Character>& comrade : std::vector(tracker_->spawner->SpawnItemList)) {
        const Ref<AiController> other = comrade && !comrade->IsDied() ? comrade->object->Find<AiController>() : nullptr;
        if (other)
            other->CallOwnAI(event, key, value);
    }
}

void AiController::CallOwnAI(std::string_view event, const std::string& key, const std::string& value)
{
    if (CurBehaviorTree)
        CurBehaviorTree->Send(event, key, value);
}

void AiController::RumqRPC_ShowEffect(std::string name, bool isShown)
{
    const auto known = effectDic.find(name);
    if (known != effectDic.end() && known->second)
        known->second->Active(isShown);
}

void AiController::ResetEffectDic()
{
    for (const auto& [name, effect] : effectDic) {
        if (effect)
            effect->Active(false);
        else
            spdlog::error("{} ai effect key:{} is nll", object->name, name);
    }
}

}
