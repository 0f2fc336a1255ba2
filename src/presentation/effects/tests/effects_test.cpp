#include "presentation/effects/flyingeffect.h"

#include "battle/net/utility.h"
#include "platform/room/rooms.h"
#include "presentation/effects/effectcontroller.h"
#include "presentation/effects/effectmanager.h"
#include "testing/game.h"

using M::Effect::EffectManager, M::Effect::FlyingEffect;

TEST_F(GameTest, AShotFliesOnEveryMachineOfARoom)
{
    Rooms& rooms = world.Get<Rooms>();
    rooms.PlayOffline();
    rooms.Create("", { { .places = 2 } });
    M_Utility::isNetGame = true;
    const Ref<Transform> shot = world.Create("shot")->transform;
    const Ref<EffectManager> effects = EffectManager::CreateInstance();
    // an effect without a parent stays at its place, so it needs no FlyingEffect
    EXPECT_FALSE(effects->Create("Quake", { .isForAll = true })->Find<FlyingEffect>());
    const Ref<FlyingEffect> own = effects->Create("Quake", { .parent = shot, .lifeTime = 60, .isForAll = true })->Find<FlyingEffect>();
    ASSERT_TRUE(own);

    const Ref<FlyingEffect> copy = world.Create("copy")->Add<FlyingEffect>(); // the effect on another machine in the room
    for (int i = 0; i < 20; ++i) {
        shot->position.z += 1;
        client.Pass(0.1);
        room::StateWriter state;
        own->WriteState(state);
        room::StateReader read(state.Bytes());
        copy->ReadState(read);
    }
    EXPECT_NEAR(copy->transform->WorldPosition().z, 20, 1.5);
    client.Pass(0.1);
    EXPECT_NEAR(copy->transform->WorldPosition().z, 21, 1.5);
}

TEST_F(GameTest, AHiddenFighterMayGetAnEffect)
{
    const Ref<GameObject> fighter = world.Create("fighter");
    fighter->Active(false);
    const Ref<EffectManager> effects = EffectManager::CreateInstance();
    const Ref<GameObject> quake = effects->Create("Quake", { .parent = fighter->transform, .lifeTime = 0.5 });
    fighter->Active(true);
    client.Pass(1);
    EXPECT_FALSE(quake) << "it has ended";
}

TEST_F(GameTest, ALastingEffectShowsItsEndAndGoes)
{
    const Ref<EffectManager> effects = EffectManager::CreateInstance();
    const Ref<GameObject> shield = effects->Create("Shielded", {}), mark = effects->Create("LockMark", {}),
                          stone = effects->Create("Cracked", {});
    client.Pass(5);
    ASSERT_TRUE(shield && mark && stone);
    effects->EndEffect(shield);
    effects->EndEffect(mark); // has no animation for its end, so it disappears at once
    stone->Find<M::Effect::EffectController>()->SetCheckLoop(false);
    client.Pass(0.1);
    EXPECT_TRUE(shield) << "it breaks";
    EXPECT_FALSE(mark || stone);
    client.Pass(2);
    EXPECT_FALSE(shield);
}
