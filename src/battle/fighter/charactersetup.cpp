#include "battle/fighter/character.h"

#include "battle/actors/hits/building.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/moves/skillbinding.h"
#include "battle/fighter/ostrel.h"
#include "battle/input/inputcontroller.h"
#include "battle/input/ostrelcontroller.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/skilldata.h"
#include "data/heroes/rolelooks.h"
#include "data/skills/records.h"
#include "platform/stage/body.h"

/// The part of Character that creates a fighter, resets it for another life, and destroys it.
namespace M::Battle {

/// Creates the object that marks the middle of the body, unless the template has one.
void Character::OnCreate()
{
    BattleStageObject::OnCreate();
    if (centerTransform)
        return;
    const Ref<GameObject> centre = world.Create("centerTr", object);
    centre->transform->position = { 0, 0.9f, 0 };
    centerTransform = centre->transform;
}

void Character::OnStart()
{
    BattleStageObject::OnStart();
    if (!isInitialize)
        Initialize();
}

void Character::SetCharacterInfo(const CharacterInfo& info)
{
    characterInfo = New<CharacterInfo>(info);
    characterInfo->Initialize(*this);
    MakeBody();
}

/// Creates the fighter's visible figure, or changes it to the one that its definition describes.
void Character::MakeBody()
{
    Ref<stage::Body>& body = body_;
    if (!body)
        body = object->Find<stage::Body>();
    if (!body)
        body = object->Add<stage::Body>();
    const std::string look = characterInfo->look.empty() ? RoleLooks::OfEnemy(fighter) : characterInfo->look;
    body->look = stage::FigureText(look);
    body->player.family = body->look.skeleton->clips;
    body->timing = Timing::ByHand;
    body->player.Clear(); // the last clip may belong to another kind of skeleton
    body->player.Play("idle");
    centerTransform->position = { 0, body->look.height * 0.55f, 0 };
}

void Character::Initialize()
{
    if (!characterInfo) {
        const Ptr<const CharacterInfo> known = fighters.Get(fighter);
        if (!known)
            throw std::runtime_error(fmt::format("{} is no known fighter: '{}'", LogName(), fighter));
        SetCharacterInfo(*known);
    }
    const bool isFirst = !std::exchange(isInitialize, true);
    if (isFirst) {
        SetAllKeyState(false);
        ostrelController = object->Find<OstrelController>();
        if (!ostrelController)
            ostrelController = object->Add<OstrelController>();
        Ref<InputController> human = object->Find<InputController>();
        if (!human)
            human = object->Add<InputController>();
        human->SelectInputType(InputController::Controls);
        ostrelController->humanController(human);
    }
    std::vector<AbstractInputController::Binding> bindings = StandardInputs();
    bindings.resize(3); // only the axes; the buttons are added with the moves
    ostrelController->Initialize(bindings);
    if (isFirst) {
        m_ctroScript = object->Find<M::ControlsScript>();
        if (!m_ctroScript && isBuilding)
            m_ctroScript = object->Add<ControlsScriptBuilding>();
        else if (!m_ctroScript)
            m_ctroScript = object->Add<M::ControlsScript>();
        m_ctroScript->Initialize();
    } else {
        MoveSetScript()->Initialize();
    }
    InitializePhysicsData();
    InitializeData();
    InitOwnData();
}

/// Passes the physical properties of the fighter's definition to its CharacterController.
void Character::InitializePhysicsData()
{
    const Ref<CharacterController>& body = PhysicsScript()->actorController;
    if (!body)
        return;
    const PhysicsData& data = characterInfo->physics;
    body->GroundingDistance = data.groundingDistance;
    body->MaxSlopeAngle = data.maxSlopeAngle;
    body->MaxStepHeight = data.maxStepHeight;
    body->Gravity = Ostrel::config ? Ostrel::config->gravity : body->Gravity;
    body->Mass = weight() / CharacterController::WeightOfMass;
    body->simulatedMass = simulatedMass();
    body->friction_C = friction_C();
    body->airResistance_S = airResistance_S();
    body->airResistance_C = airResistance_C();
    body->AllowPushback = data.allowPushBack;
    body->AllowOtherPushBack = data.allowOtherPushBack;
    body->PushBackWeights = data.pushBackWeights;
    body->isBuilding = isBuilding;
    if (isBuilding)
        body->Enabled(false);
}

/// Registers the fighter's buffs, and resets its controls and what only counts for one life.
void Character::InitializeData()
{
    if (Buff::BuffManager::IsValid())
        Buff::BuffManager::I()->AddBuffController(buff);
    ignoreCollisionMass1 = ignoreCollisionMass2 = false;
    ResetAxis();
    SetAllKeyState(false);
    SetNameUiActive(false);
    oneLifeOneTimesKey.clear();
}

void Character::ResetData()
{
    IsDied(false);
    InitializeData();
    m_ctroScript->ResetData();
    characterInfo->ResetData();
    buff->RemoveBuff(Buff::SourceType::Item);
    if (characterInfo->fightRoleVo) // these buffs were removed when the fighter died
        GivePassiveBuffs(*characterInfo->fightRoleVo);
    ResetInput();
}

/// Shows the figure in its default pose.
void Character::ShowDefaultClip()
{
    Clips().Play("Default"); // shown immediately, as a fighter reused from the pool still lies where it died
    Clips().DoFixedUpdate(0);
}

void Character::InitCharacterProperty(const Ptr<FightRoleVo>& data)
{
    if (characterInfo)
        characterInfo->InitCharacterData(data);
    if (!data)
        return;
    if (m_ctroScript && MoveSetScript())
        BindSkills(MoveSetScript()->moves, data.get());
    object->name = data->nameInfo.empty() ? object->name : data->nameInfo;
    GivePassiveBuffs(*data);
}

/// Adds the permanent buffs of the fighter's skills.
void Character::GivePassiveBuffs(const FightRoleVo& data)
{
    using Buff::SourceType;
    for (const auto& [id, skill] : data.skills) {
        if (!skill || !skill->us)
            continue;
        const bool isWeapon = data.skillWeapon && data.skillWeapon->us && std::to_string(data.skillWeapon->id) == id;
        for (const Ptr<User_skill_buff>& passive : skill->us->UserSkillBuffs()) {
            if (passive->Trigger() == 0) // buffs without a trigger are passive
                buff->AddBuff(SourceType::Passive | (isWeapon ? SourceType::Weapon : SourceType::Skill), *passive);
        }
    }
    for (const Ptr<User_skill_buff>& passive : data.passiveBuffs)
        buff->AddBuff(SourceType::Passive | SourceType::Skill, *passive);
}

void Character::ClearCharacterData()
{
    if (Buff::BuffManager::IsValid() && buff)
        Buff::BuffManager::I()->RemoveBuffController(buff);
    if (m_ctroScript && characterInfo) {
        m_ctroScript->ClearControlsScriptData();
        if (MoveSetScript())
            MoveSetScript()->ClearMoveSetScriptData();
        if (PhysicsScript())
            PhysicsScript()->ClearPhysicsData();
    }
    if (ostrelController)
        ostrelController->ClearInput();
    characterInfo = nullptr;
    SetLocalIsActivated(false);
}

}
