#include "battle/ai/tasks/aitask.h"

#include "battle/fighter/moves/messages.h"
#include "battle/net/utility.h"
#include "core/log.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"

using M::Battle::AIData;

namespace task {

/// The first task of every tree. Waits until the fighter is ready, creates the data that all other tasks use, and sets variables of the
/// tree from the fighter's row in base_ai.
class AiInitialize : public AiTask {
public:
    void OnAwake() override;
    Status OnTick() override;
    void OnComplete() override;

    bool checkFightData = false; // only attacks and skills of the fighter's combat data count
    bool storeReduceHp = true; // records the damage that the fighter deals
    bool CleanTarget = true; // clears the fighter's targets when the tree ends
    Var<glm::vec3> origPos; // the fighter's position at the beginning

private:
    void OnCharacterHit(const Message& message);
    void InitJson();
};

/// Called when the tree is enabled. Creates the data that its tasks share.
void AiInitialize::OnAwake()
{
    M::Battle::AiTree& tree = Mind();
    tree.data = New<AIData>();
    tree.data->life = ++tree.lives;
    if (storeReduceHp)
        MessageBus::AddListener(ConstUtility::MESSAGECHARACTERHIT, *this, &AiInitialize::OnCharacterHit);
}

/// Waits until the fighter is complete, and then fills the data that the other tasks of the tree use.
Status AiInitialize::OnTick()
{
    M::Battle::AiController& controller = *Mind().controller;
    const Ref<M::Battle::Character> fighter = controller.object->Find<M::Battle::Character>();
    if (!fighter || !fighter->characterInfo || !fighter->ControlsScript() || fighter->BodyRadius() < 1e-4f)
        return Status::Running;
    origPos = Place();
    AIData& data = *Data();
    data.myObj = Self();
    data.myCharacter = fighter;
    data.bodyRadius = fighter->BodyRadius();
    data.message = controller.aiMessage;
    data.guidePosList = controller.guidePosList;
    data.SearchSkill(checkFightData);
    if (const Ptr<FightRoleVo> fight = fighter->fightRoleVo(); fight && fight->aiData) {
        data.InitJson(fight->aiData->data);
        InitJson();
    }
    controller.isInit = true;
    return Status::Success;
}

/// Sets the tree's variables only at its first start. Later the tasks may have changed them.
void AiInitialize::InitJson()
{
    const json::value* values = Mind().controller->isInit ? nullptr : Setting();
    if (!values || !values->is_object())
        return;
    for (const auto& [name, value] : values->get_object())
        SetVariable(Tree().Vars(), name, values::TextForm(value));
}

/// Records the damage that the fighter deals.
void AiInitialize::OnCharacterHit(const Message& message)
{
    const auto* hit = message.data.Value<com::Oxbrel::Messages::CharacterOnHitEveneMessage>();
    AIData* data = Data();
    if (!hit || !data || !hit->hit || hit->hit != data->myCharacter || hit->hurtValue <= 0)
        return;
    // If there are several hits in one step, only the first is recorded.
    if (data->damageDic.hits.empty() || data->damageDic.hits.back().first != Now())
        data->damageDic.Add(Now(), hit->hurtValue);
}

/// Called when the tree ends. Clears the fighter's targets, and the data that the tasks have shared.
void AiInitialize::OnComplete()
{
    if (storeReduceHp)
        MessageBus::RemoveListener(ConstUtility::MESSAGECHARACTERHIT, *this, &AiInitialize::OnCharacterHit);
    const Ref<M::Battle::Character> fighter = Me();
    if (CleanTarget && fighter && !M_Utility::isNetGameAndNotServer()) { // in a room, only the master changes targets
        M::BaseClass::TargetController& targets = *fighter->m_targetController;
        targets.searchTarget(nullptr);
        targets.lockTargets.clear();
        targets.currentAttackLockTargets.clear();
    }
    Mind().data = nullptr;
}

}

DESCRIBE(task::AiInitialize, checkFightData, storeReduceHp, CleanTarget, origPos)
