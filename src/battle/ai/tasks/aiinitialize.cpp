#include "battle/ai/tasks/aitask.h"

#include "battle/fighter/moves/messages.h"
#include "battle/flow/fightrolevo.h"
#include "battle/net/utility.h"
#include "core/log.h"
#include "core/messagebus.h"
#include "data/tables/fights.h"

using M::Battle::AIData;

namespace task {

/// The first task of every tree: waits until the fighter is ready, and finds out what it can do. From its row it takes values for the
/// tree's variables.
class AiInitialize : public AiTask {
public:
    void OnAwake() override;
    Status OnTick() override;
    void OnComplete() override;

    bool checkFightData = false; // attacks and skills must be among those of its tables
    bool storeReduceHp = true; // remembers what damage it deals
    bool CleanTarget = true; // at the end it has no target any more
    Var<glm::vec3> origPos; // where it stood at the beginning

private:
    void OnCharacterHit(const Message& message);
    void InitJson();
};

void AiInitialize::OnAwake()
{
    M::Battle::AiTree& tree = Mind();
    tree.data = New<AIData>();
    tree.data->life = ++tree.lives;
    if (storeReduceHp)
        MessageBus::AddListener(ConstUtility::MESSAGECHARACTERHIT, *this, &AiInitialize::OnCharacterHit);
}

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

/// A tree that starts again keeps what its tasks have made of its variables.
void AiInitialize::InitJson()
{
    const json::value* values = Mind().controller->isInit ? nullptr : Setting();
    if (!values || !values->is_object())
        return;
    for (const auto& [name, value] : values->get_object())
        SetVariable(Tree().Vars(), name, values::TextForm(value));
}

void AiInitialize::OnCharacterHit(const Message& message)
{
    const auto* hit = message.data.Value<com::Oxbrel::Messages::CharacterOnHitEveneMessage>();
    AIData* data = Data();
    if (!hit || !data || !hit->hit || hit->hit != data->myCharacter || hit->hurtValue <= 0)
        return;
    // Of several hits in one step, the first counts.
    if (data->damageDic.hits.empty() || data->damageDic.hits.back().first != Now())
        data->damageDic.Add(Now(), hit->hurtValue);
}

void AiInitialize::OnComplete()
{
    if (storeReduceHp)
        MessageBus::RemoveListener(ConstUtility::MESSAGECHARACTERHIT, *this, &AiInitialize::OnCharacterHit);
    const Ref<M::Battle::Character> fighter = Me();
    if (CleanTarget && fighter && !M_Utility::isNetGameAndNotServer()) { // in a room its master chooses targets
        M::BaseClass::TargetController& targets = *fighter->m_targetController;
        targets.searchTarget(nullptr);
        targets.lockTargets.clear();
        targets.currentAttackLockTargets.clear();
    }
    Mind().data = nullptr;
}

}

DESCRIBE(task::AiInitialize, checkFightData, storeReduceHp, CleanTarget, origPos)
