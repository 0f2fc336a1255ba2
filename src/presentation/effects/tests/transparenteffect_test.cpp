#include "presentation/effects/transparenteffect.h"

#include "battle/fighter/physicsscript.h"
#include "battle/flow/gameinfo.h"
#include "battle/roster/tests/fightertest.h"
#include "platform/stage/set.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

using namespace M;

class TransparentBossTest : public FighterTest { };

/// Players must see what the boss does, even if it stands close beside the hero.
TEST_F(TransparentBossTest, OnlyWhereItCoversTheHero)
{
    const auto camera = world.Create("camera"), rig = world.Create("rig", camera);
    world.Create("eye", world.Create("shaken", rig))->Add<stage::Eye>();
    rig->Add<Battle::Cameras::OrbitRig>();
    rig->transform->position = { 0, 3.5f, -7 };
    const auto boss = Make(
        "harbourmaster", Battle::GameInfo::GetEnemyFightData(2102, 20, 0, "enemy"), BaseClass::StageObjectTag::Opponent, { 0, 0, 0 }, 0);
    const auto seen = boss->object->Add<Effect::CharacterTransparentEffect>();
    const auto hero
        = Make("Warrior", Battle::GameInfo::GetEnemyFightData(1002, 20, 0, "Role"), BaseClass::StageObjectTag::Player, { 0, 0, 2 }, 180);
    camera->Add<Battle::InGameCameraManager>()->cameraTarget = hero;
    client.Pass(1);
    EXPECT_LT(seen->CurrentAlphaValue(), 1);
    hero->PhysicsScript()->actorController->SetPosition({ 1.5f, 0, 1 });
    client.Pass(1);
    EXPECT_EQ(seen->CurrentAlphaValue(), 1);
}
