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

/// The behaviour tree of a fighter. It is a component of a child object, and runs in physics steps.
class AiTree : public task::BehaviourTree {
public:
    AiTree() { timing = Timing::Step; }

    Ref<AiController> controller;
    Ptr<AIData> data; // null while the tree is disabled
    uint32_t lives = 0; // how often the tree was enabled
};

/// Creates, starts, stops and changes the behaviour trees of a fighter, and sends events between the trees of one wave. Enemies and
/// summoned fighters have one tree; heroes can have several, of which one runs. Trees are defined in battle/ai/content as `tree Melee ...`.
/// The rows of base_ai refer to them by name.
class AiController : public Component, public FighterMind {
public:
    void Prepare(std::string message, std::vector<glm::vec3> guidePositions, const std::string& effect) override;
    void Init(const std::string& tree) override;
    void InitPlayer(const std::string& tree) override;
    void ChangeAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void DespawnAI() override;
    /// Stops the tree after a delay, without sending the events of SetDespawnCallData.
    Routine DespawnAi(float delaySecond);
    void AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now) override;
    void Drive(bool isOn) override;

    /// Adds an event that is sent to the trees of the fighter's wave when the fighter is gone.
    void SetDespawnCallData(std::string event, std::string key, std::string value);
    /// Sends an event to the trees of all living fighters of the wave, including this one.
    void CallWaveAI(std::string_view event, const std::string& key, const std::string& value);
    void CallOwnAI(std::string_view event, const std::string& key, const std::string& value);

    /// Hides all effects in `effectDic`.
    void ResetEffectDic();
    /// Shows or hides an effect of `effectDic`. Called on all machines of a room.
    void RumqRPC_ShowEffect(std::string name, bool isShown);

    const Ref<NavMeshDriver>& Driver() const { return driver_; }

    Ref<AiTree> CurBehaviorTree;
    std::map<std::string, Ref<GameObject>, std::less<>> effectDic; // by name; the task SetScenode shows them
    std::vector<glm::vec3> guidePosList; // where the fighter patrols
    std::string aiMessage; // text from the fighter's formation; the tree reads it when it starts
    bool isInit = false; // true: the values of the base_ai row have been copied to the tree's variables

private:
    struct CallData {
        std::string aiEvent, aiKey, aiValue;
    };

    Ref<AiTree> Make(const std::string& tree);
    void ReleaseTree();
    void SendDespawnCalls();
    void OnCreate() override;
    void OnDisable() override { isInit = false; }

    Ref<AiTree> ownTree_; // the tree of an enemy or summoned fighter
    std::vector<Ref<AiTree>> playerAiList_;
    std::vector<CallData> despawnCallDatas_;
    Ref<NavMeshDriver> driver_;
    Ref<Tidewell::TidewellEnemyTracker> tracker_;
};

}
