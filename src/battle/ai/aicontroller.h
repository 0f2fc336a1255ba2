#pragma once

#include "battle/ai/aidata.h"
#include "battle/ai/fightermind.h"

#include "platform/behaviour/tree.h"

namespace Tidewell {
class TidewellEnemyTracker;
}

namespace M::Battle {

class AiController;
class NavMeshDriver;

/// A fighter's behaviour tree. It stands on an object of its own that goes with the fighter, and runs in physics steps.
class AiTree : public task::BehaviourTree {
public:
    AiTree() { timing = Timing::Step; }

    Ref<AiController> controller;
    Ptr<AIData> data; // null while the tree is off
    uint32_t lives = 0; // how often it was switched on
};

/// Owns the trees of a fighter: makes, starts, stops and changes them, and carries events between the trees of one wave.
///
/// Enemies and summoned fighters have one tree. Heroes keep several, of which one runs. Trees are texts: `tree Melee ...` in
/// battle/ai/content, which the rows of base_ai name.
class AiController : public Component, public FighterMind {
public:
    void Prepare(std::string message, std::vector<glm::vec3> guidePositions, const std::string& effect) override;
    void Init(const std::string& tree) override;
    void InitPlayer(const std::string& tree) override;
    void ChangeAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void DespawnAI() override;
    /// Takes the tree after so many seconds, and tells nobody.
    Routine DespawnAi(float delaySecond);
    void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now) override;
    void Drive(bool isOn) override;

    /// An event that the fighter's wave hears when the fighter is gone.
    void SetDespawnCallData(std::string event, std::string key, std::string value);
    /// Sends an event to every tree of the fighter's wave, its own included.
    void CallWaveAI(std::string_view event, const std::string& key, const std::string& value);
    void CallOwnAI(std::string_view event, const std::string& key, const std::string& value);

    /// Hides every effect that belongs to its trees.
    void ResetEffectDic();
    /// Shows or hides one of them, on each machine.
    void RumqRPC_ShowEffect(std::string name, bool isShown);

    const Ref<NavMeshDriver>& Driver() const { return driver_; }

    Ref<AiTree> CurBehaviorTree;
    std::map<std::string, Ref<GameObject>, std::less<>> effectDic; // by name; the task SetScenode shows them
    std::vector<glm::vec3> guidePosList; // where the fighter patrols
    std::string aiMessage; // what its wave gives it to tell
    bool isInit = false; // the row's values stand in the tree's variables

private:
    struct CallData {
        std::string aiEvent, aiKey, aiValue;
    };

    Ref<AiTree> Make(const std::string& tree);
    void ReleaseTree();
    void SendDespawnCalls();
    void OnCreate() override;
    void OnDisable() override { isInit = false; }

    Ref<AiTree> ownTree_; // of a fighter that has only one
    std::vector<Ref<AiTree>> playerAiList_;
    std::vector<CallData> despawnCallDatas_;
    Ref<NavMeshDriver> driver_;
    Ref<Tidewell::TidewellEnemyTracker> tracker_;
};

}
