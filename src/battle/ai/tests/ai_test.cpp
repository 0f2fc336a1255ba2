#include "battle/ai/aicontroller.h"
#include "battle/ai/navmeshdriver.h"
#include "battle/ai/siegecontroller.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/player.h"
#include "battle/fighter/ostrel.h"
#include "battle/actors/tagmanager.h"

#include "core/scene/scenecomponents.h"
#include "features/heroes/model/rolelooks.h"
#include "platform/bodies/collider.h"
#include "platform/ui/templates.h"
#include "testing/client.h"

using namespace M::Battle;
using M::BaseClass::StageObjectTag;

namespace {

/// Even ground with a wall across the way, and fighters who think.
struct Yard {
    Yard()
    {
        M::Ostrel::CreateInstance();
        M::BaseClass::TagManager::CreateInstance();
        M::Buff::BuffManager::CreateInstance();
        const Ref<GameObject> scene = client.world.Create("Yard", {}, Born::Inactive);
        Solid(scene, { 0, -0.5f, 0 }, { 30, 1, 30 }, 1);
        Solid(scene, { 0, 1, 0 }, { 8, 2, 1 }, 2);
        scene->Add<M::Common::NavigationController>()->replaceSceneNavMeshData = true;
        scene->Active(true);
        M::Ostrel::StartFight();
    }

    void Solid(const Ref<GameObject>& scene, const glm::vec3& place, const glm::vec3& size, uint8_t layer)
    {
        const Ref<GameObject> part = client.world.Create("part", scene);
        part->transform->position = place;
        const Ref<bodies::Collider> collider = part->Add<bodies::Collider>();
        collider->shape = bodies::Shape::Box(size);
        collider->matter = bodies::Matter::FixedSolid;
        collider->layer = layer;
    }

    Ref<Character> Fighter(const char* templet, StageObjectTag side, const glm::vec3& place, const char* tree)
    {
        const Ref<GameObject> made = templates.Make(templet, client.world);
        made->transform->position = place;
        const Ref<Character> fighter = made->Find<Character>();
        fighter->m_stageObjectTag = side;
        fighter->SetLocalIsActivated(true);
        M::CharacterInfo info = *M::fighters.Find(fighter->fighter);
        if (info.look.empty() && side == StageObjectTag::Player)
            info.look = RoleLooks::Of(1001, 0, 1);
        fighter->SetCharacterInfo(info);
        fighter->Initialize();
        fighter->InitCharacterProperty(nullptr);
        fighter->InitAI(tree);
        fighter->ResetAI();
        return fighter;
    }

    Client client;
};

}

TEST(Ai, AFighterFindsTheWayToItsEnemyAndStrikes)
{
    Yard yard;
    const Ref<Character> hero = yard.Fighter("Maren", StageObjectTag::Player, { 0, 0, -3 }, "");
    const Ref<Character> wolf = yard.Fighter("wolf", StageObjectTag::Opponent, { 0, 0, 4 }, "Melee");
    for (int i = 0; i < 30; ++i) {
        yard.client.Pass(0.1);
        const auto tree = wolf->object->Find<AiController>()->CurBehaviorTree;
        const auto at = wolf->transform->WorldPosition();
        const auto driver = wolf->object->Find<NavMeshDriver>();
        std::cerr << at.x << " " << at.z << " over " << tree->Over() << " on " << tree->Enabled() << " data " << bool(tree->data) << " me "
                  << (tree->data && tree->data->myCharacter) << " seen " << (tree->data ? tree->data->SeeObjectList.size() : 99) << " move "
                  << wolf->currentMoveName() << " driver " << driver->IsEnabled() << driver->IsTargetSet() << driver->Agent()->HasPath()
                  << " axis " << wolf->horizontalDirection.z << " can " << wolf->CanControlMovement() << " y " << at.y << " state " << int(wolf->currentState()) << " sub "
                  << int(wolf->currentSubState()) << " now " << yard.client.world.clock.StepNow() << " buff " << wolf->buff->canMovement
                  << wolf->IsDied() << wolf->PhysicsScript()->isTakingOff << wolf->PhysicsScript()->isLanding << wolf->freeze()
                  << wolf->isBlocking() << wolf->blockStunned() << wolf->ControlsScript()->MoveSet()->basicMoves->moveEnabled << "\n";
    }
    EXPECT_TRUE(yard.client.PassUntil([&] { return hero->GetHpPercent() < 1; }, 15));
    EXPECT_LT(wolf->transform->WorldPosition().z, 0) << "it came around the wall";
    EXPECT_EQ(wolf->GetLockTarget(), Ref<M::BaseClass::StageObject>(hero));
}

TEST(Ai, EveryTreeMakesItsFighterStrike)
{
    for (const auto& [tree, templet] : { std::pair("Player1", "Maren"), { "Player2", "Isolde" }, { "2000", "Tobin" }, { "Melee", "raider" },
             { "Ranged", "gull" }, { "Boss", "drownedking" } }) {
        Yard yard;
        const Ref<Character> enemy = yard.Fighter("wolf", StageObjectTag::Opponent, { 2, 0, 8 }, "");
        const Ref<Character> fighter = yard.Fighter(templet, StageObjectTag::Player, { 0, 0, 3 }, tree);
        EXPECT_TRUE(yard.client.PassUntil([&] { return enemy->GetHpPercent() < 1; }, 15)) << tree;
    }
}
