/*
 * Plays traps, obstacles, areas, waves and items in a small world with one hero, and checks what
 * they do to him and to the scene. `Put` creates a thing with its fields already set.
 * `client.Pass` then lets the given number of seconds go by, and the tests compare life points,
 * positions or flags before and after. Many checks depend on how these times add up against the
 * intervals and delays of the things, so a changed wait can move a check to the wrong side of an
 * event.
 */
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/items/pickups.h"
#include "battle/actors/tests/floortest.h"
#include "battle/actors/tests/neighbour.h"
#include "battle/actors/things/areas.h"
#include "battle/actors/things/obstacles.h"
#include "battle/actors/things/trap.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/charactercontroller.h"
#include "battle/fighter/player.h"
#include "battle/net/utility.h"
#include "platform/audio/mixer.h"
#include "platform/bodies/freebody.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "plot/plot.h"

using namespace M;
using namespace M::Battle;
using BaseClass::StageObjectTag;

namespace {

class ThingsTest : public FloorTest {
protected:
    // The hero gets no position here, and the tests place things relative to the origin, where he
    // stands. The short wait at the end gives him time to start before a test reads his life
    // points.
    ThingsTest()
    {
        hero = world.Create("hero")->Add<Battle::Player>();
        hero->fighter = "Warrior";
        hero->m_stageObjectTag = StageObjectTag::Player;
        hero->SetLocalIsActivated(true);
        hero->Initialize();
        hero->InitCharacterProperty(nullptr);
        client.Pass(0.2);
    }

    // Sets position and fields while the object is still inactive, because components read them
    // when they start: `BaseTrap::OnStart`, for one, checks `autoExecute`. `prepare` is called
    // before `Put` returns, so it may capture locals by reference. Without it, the thing keeps its
    // defaults.
    template <class T>
    Ref<T> Put(const glm::vec3& at, const std::function<void(T&)>& prepare = {})
    {
        const auto made = world.Create("thing", {}, Born::Inactive);
        made->transform->position = at;
        const Ref<T> thing = made->Add<T>();
        if (prepare)
            prepare(*thing);
        made->Active(true);
        return thing;
    }

    Ref<Battle::Player> hero;
};

}

TEST_F(ThingsTest, TrapsHurtWhoeverIsNearUntilTheyAreClosed)
{
    const float life = hero->CurrentLifePoints();
    const auto trap = Put<BaseTrap>({ 0, 0, 0 }, [](BaseTrap& each) {
        each.attackMove = "SpikeThrust";
        each.attackInterval = 1.5f;
    });
    // `Open` sets the first attack to 0 + 1.5 seconds, so 1.4 seconds end just before it.
    client.Pass(1.4);
    EXPECT_EQ(hero->CurrentLifePoints(), life) << "its first attack comes after the interval";
    client.Pass(2);
    const float hurt = hero->CurrentLifePoints();
    EXPECT_LT(hurt, life);
    // `Close` ends the running move and clears the activation that `OnStep` asks for, so the next
    // 4 seconds, more than two intervals, must do no harm.
    trap->Close();
    client.Pass(4);
    EXPECT_EQ(hero->CurrentLifePoints(), hurt);
}

TEST_F(ThingsTest, AGrateBurnsWhoeverStaysThreeTimes)
{
    const float life = hero->CurrentLifePoints();
    templates.Make("FireGrate", world);
    client.Pass(4.5);
    // Three hits leave .913 of his life. Two would leave .941 and four .885, both outside the
    // tolerance of .005.
    EXPECT_NEAR(hero->CurrentLifePoints() / life, 0.97 * 0.97 * 0.97, 0.005);
}

TEST_F(ThingsTest, ALooseTrapFallsWhenItOpens)
{
    const auto lamp = Put<BaseTrap>({ 0, 5, 0 }, [](BaseTrap& each) {
        each.attackMove = "LampFire";
        each.autoExecute = false;
        each.excuteOnActive = true;
        // The trap needs this component before it starts, as it looks for it in `OnStart`. There,
        // falling is switched off until `Open`, which is why the lamp first stays at 5.
        each.object->Add<bodies::FreeBody>();
    });
    client.Pass(0.5);
    EXPECT_NEAR(lamp->transform->WorldPosition().y, 5, 0.1f);
    const float life = hero->CurrentLifePoints();
    lamp->Open();
    client.Pass(1.5);
    EXPECT_NEAR(lamp->transform->WorldPosition().y, 0, 0.1f);
    EXPECT_LT(hero->CurrentLifePoints(), life);
}

TEST_F(ThingsTest, AGroupPutsATrapAtEachOfItsPoints)
{
    const auto group = world.Create("traps", {}, Born::Inactive);
    for (const float x : { -4.f, 0.f })
        world.Create("point", group)->Add<TrapPoint>()->transform->position = { x, 0, 0 };
    const auto traps = group->Add<TrapController>();
    traps->templet = "SpikePlate";
    // The points have to exist by now: the controller collects them once, in `OnStart`, and makes
    // a trap at each.
    group->Active(true);
    client.Pass(0.1);
    const auto made = group->FindAll<BaseTrap>();
    ASSERT_EQ(made.size(), 2u);
    EXPECT_EQ(made[0]->transform->WorldPosition(), glm::vec3(-4, 0, 0));
    const float life = hero->CurrentLifePoints();
    client.Pass(4);
    const float hurt = hero->CurrentLifePoints();
    EXPECT_LT(hurt, life);
    traps->Close();
    client.Pass(4);
    EXPECT_EQ(hero->CurrentLifePoints(), hurt);
}

/// The waves roll over the left side, the middle and the right side in turn, and then sink below the ground.
TEST_F(ThingsTest, WavesLeaveRoomBesideThem)
{
    templates.Make("Breakers", world);
    // Measures how much life the hero loses at `x` within 7 seconds, starting from full life. Time
    // runs on between the calls, so the third one covers seconds 14 to 21. That is why the left
    // side is hit in the first call and spared in the last.
    const auto lossAt = [this](float x) {
        hero->PhysicsScript()->actorController->SetPosition({ x, 0, 0 });
        hero->CurrentLifePoints(hero->LifePoints());
        client.Pass(7);
        return hero->LifePoints() - hero->CurrentLifePoints();
    };
    EXPECT_GT(lossAt(-8.4f), 0);
    EXPECT_GT(lossAt(0), 0);
    EXPECT_EQ(lossAt(-8.4f), 0);
    EXPECT_THROW(Corner::Read("0 8"), std::invalid_argument);
}

/// Waves return below the field.
TEST_F(ThingsTest, TrapsBelowTheGroundAreSilent)
{
    // `IsSunk` looks for ground up to 100 above the trap. At 0 it finds none and the sound plays;
    // at -5 the floor is above it.
    for (const float y : { 0.f, -5.f }) {
        const auto grate = templates.Make("FireGrate", world);
        grate->transform->position.y = y;
        client.Pass(1.5);
        EXPECT_EQ(world.Get<audio::Mixer>().IsPlaying("Fire"), y == 0) << y;
        grate->Destroy();
        // Gives the first grate's sound time to end, or the second round could still hear it.
        client.Pass(1.5);
    }
}

TEST_F(ThingsTest, CratesBreakUnderTheBlowsOfFighters)
{
    const auto crate = Put<BaseObstacles>({ 0, 0, 1.2f }, [](BaseObstacles& each) {
        each.damageType = ThingDamage::Times;
        each.times = 2;
    });
    client.Pass(0.1);
    // The crate must survive the first blow and be gone after the second. The wait keeps the two
    // attacks apart.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(crate) << i;
        hero->CastMove(hero->GetMove("Attack1"), true);
        client.Pass(1.2);
    }
    EXPECT_FALSE(crate);
}

TEST_F(ThingsTest, AnAreaOpensTheNextSpawnersWhenThePlayerWalksIn)
{
    const auto next = Put<Tidewell::TidewellScript>({ 0, 0, 20 }, [](auto& each) { each.spawnIndex = 7; });
    const auto area = Put<AlarmController>({ 0, 0, 5 }, [](AlarmController& each) {
        each.mSize = { 4, 4, 4 };
        each.nextSpawns = "7";
        each.OpenSpawnOnCheck = true;
    });
    client.Pass(0.5);
    EXPECT_FALSE(next->isActive);
    EXPECT_TRUE(area);
    hero->PhysicsScript()->actorController->SetPosition({ 0, 0, 5 });
    client.Pass(0.5);
    EXPECT_TRUE(next->isActive);
    EXPECT_FALSE(area) << "it has nothing left to wait for";
}

TEST_F(ThingsTest, AWaveWaitsForItsPlotAndItsScene)
{
    const auto plot = world.Create("plot", {}, Born::Inactive)->Add<Plot::Plot>();
    plot->plotID = "gate";
    plot->talk = "FirstLamp";
    plot->object->Active(true);
    const auto wave = Put<Tidewell::TidewellScript>({ 0, 0, 20 }, [](auto& each) {
        each.plot = "gate";
        each.sceneName = "Cellar";
        // Without automatic loading, the wave waits until the story tells of the scene, which the
        // test does itself further down.
        each.autoLoadScene = false;
        each.isOpen = each.isActive = true;
    });
    client.Pass(0.8);
    EXPECT_FALSE(plot->IsInPlot()) << "it waits a second first";
    client.Pass(0.5);
    EXPECT_TRUE(plot->IsInPlot());
    EXPECT_FALSE(wave->plotIsPlayed);
    // Switching the plot's object off counts as its end. The wave still mustn't start, since its
    // scene isn't loaded yet.
    plot->object->Active(false);
    client.Pass(0.5);
    EXPECT_TRUE(wave->plotIsPlayed);
    EXPECT_FALSE(wave->isStartSpawn);
    world.Find<story::Story>()->Tell("Level Cellar Load");
    client.Pass(0.1);
    EXPECT_TRUE(wave->isStartSpawn);
}

TEST_F(ThingsTest, WavesShowAndHideThings)
{
    const auto gate = world.Create("gate");
    const auto event = Put<BaseSpawnEvent>({ 0, 0, 0 }, [&gate](BaseSpawnEvent& each) {
        each.objs = { gate };
        // The gate is hidden at the start, shown .5 seconds after the wave begins and hidden again
        // .5 seconds after it ends.
        each.ActiveOnStart = false;
        each.useBegin = each.SetOnBegin = each.useEnd = true;
        each.waitTime = 0.5f;
    });
    client.Pass(0.1);
    EXPECT_FALSE(gate->Active());
    event->OnSpawnBegin();
    client.Pass(0.2);
    EXPECT_FALSE(gate->Active());
    client.Pass(0.5);
    EXPECT_TRUE(gate->Active());
    event->OnSpawnEnd();
    client.Pass(0.7);
    EXPECT_FALSE(gate->Active());
}

TEST_F(ThingsTest, BunsHealOnceAndComeBackLater)
{
    // At 30 % of full life, a gain of 25 % isn't cut off by the maximum.
    hero->CurrentLifePoints(hero->LifePoints() * 0.3f);
    const float before = hero->CurrentLifePoints();
    const auto walk = [this](float z) {
        hero->PhysicsScript()->actorController->SetPosition({ 0, 0, z });
        client.Pass(0.3);
    };
    Put<Item::BunsItem>({ 0, 0, 5 }, [](Item::BunsItem& each) {
        each.type = Buff::ValeType::Percentage;
        each.value = 25;
        each.refreshTime = 3;
        const auto volume = each.object->Add<bodies::Collider>();
        volume->shape = bodies::Shape::Sphere(0.7f);
        volume->matter = bodies::Matter::Volume;
    });
    client.Pass(0.3);
    EXPECT_EQ(hero->CurrentLifePoints(), before);
    walk(5);
    const float healed = hero->CurrentLifePoints();
    EXPECT_NEAR(healed, before + hero->LifePoints() * 0.25f, 2);
    // The hero is back after .6 seconds, well before the 3 of `refreshTime`. His next visit comes
    // after that time.
    walk(-5);
    walk(5);
    EXPECT_EQ(hero->CurrentLifePoints(), healed) << "it isn't there";
    walk(-5);
    client.Pass(3);
    walk(5);
    EXPECT_GT(hero->CurrentLifePoints(), healed);
}

TEST_F(ThingsTest, CoalsBurnAsLongAsSomebodyStandsOnThem)
{
    const auto coals = Put<Item::BurningItem>({ 0, 0, 0 }, [](Item::BurningItem& each) {
        each.value = -10;
        each.spacing = 0.5f;
        each.exitDuration = 0;
        const auto volume = each.object->Add<bodies::Collider>();
        volume->shape = bodies::Shape::Sphere(1.2f);
        volume->matter = bodies::Matter::Volume;
    });
    const float before = hero->CurrentLifePoints();
    client.Pass(2.2);
    const float burnt = hero->CurrentLifePoints();
    EXPECT_LT(burnt, before - 25);
    // The hero stays where he is; only the coals go. The .3 seconds after this let a last burn
    // take effect before the measurement.
    coals->object->Active(false);
    client.Pass(0.3);
    const float after = hero->CurrentLifePoints();
    client.Pass(2);
    EXPECT_EQ(hero->CurrentLifePoints(), after);
}

TEST_F(ThingsTest, LightBelongsToWhoeverComesFirstAndIsSomewhereElseLater)
{
    hero->CurrentGaugePoints(0);
    const auto light = Put<Item::GaugeItem>({ 0, 0, 0 }, [this](Item::GaugeItem& each) {
        each.value = 5;
        each.spacing = 0.2f;
        each.exitDuration = 0;
        each.refreshTime = 2;
        each.randomSpawn = false;
        each.item = world.Create("item", each.object);
        for (const float z : { 0.f, 6.f }) {
            const auto place = world.Create("place", each.object);
            place->transform->position = { 0, 0, z };
            each.itemSpawns.push_back(place->Add<Item::ItemSpawn>());
        }
        // Marks the first place as taken, so that the light must go to the second, at z = 6.
        each.itemSpawns[0]->item = hero->object;
        const auto volume = each.object->Add<bodies::Collider>();
        volume->shape = bodies::Shape::Sphere(1.2f);
        volume->matter = bodies::Matter::Volume;
    });
    client.Pass(0.3);
    EXPECT_NEAR(light->transform->WorldPosition().z, 6, 0.01f) << "the first place is taken";
    hero->PhysicsScript()->actorController->SetPosition({ 0, 0, 6 });
    client.Pass(1);
    EXPECT_FALSE(light->item->Active());
    const float gained = hero->CurrentGaugePoints();
    EXPECT_GT(gained, 10);
    hero->PhysicsScript()->actorController->SetPosition({ 0, 0, -6 });
    client.Pass(0.5);
    // The light was taken at most 1.5 seconds ago, less than its `refreshTime` of 2.
    EXPECT_FALSE(light->item->Active());
    client.Pass(2);
    EXPECT_TRUE(light->item->Active());

    hero->PhysicsScript()->actorController->SetPosition({ 0, 0, 6 });
    client.Pass(0.5);
    // Frees the first place while the hero still stands at the second, so the light has somewhere
    // else to return to.
    light->itemSpawns[0]->item = nullptr;
    client.Pass(2.5);
    EXPECT_NEAR(light->transform->WorldPosition().z, 0, 0.01f) << "it comes back elsewhere while its owner still stands there";
    hero->PhysicsScript()->actorController->SetPosition({ 0, 0, -6 });
    client.Pass(0.5);
    EXPECT_FALSE(hero->buff->FindBuff<Buff::GaugeAdvancedBuff>(1));
}

TEST_F(ThingsTest, InARoomTrapsThatHangOnAHeroShowThemselves)
{
    Rooms& rooms = world.Get<Rooms>();
    rooms.PlayOffline();
    rooms.Create("", {});
    // From here on, `Tell` asks for a room view with a number above 0. The hero gets one in the
    // next line.
    M_Utility::isNetGame = true;
    hero->object->Add<RoomView>()->Id(9979);
    const auto ring = templates.Make("EmberRing", world, hero->object)->Find<BaseTrap>();
    ring->executeAttack = true;
    client.Pass(0.3);
    // `OnStart` hides the particles and `SetParticles` shows them when the attack state arrives,
    // so seeing them means that the message got through.
    EXPECT_TRUE(ring->trapParticle->Active());
}

/// A thing may have changed before a player has loaded the battle.
TEST_F(ThingsTest, WhoeverComesLateIsToldWhereThingsLie)
{
    Neighbour neighbour(client);
    // Both worlds get coals with the same view number, 600, which ties the two copies together.
    // They start at different places, so the position sent can be told from the old one.
    const auto make = [](World& where, const glm::vec3& at) {
        const auto made = where.Create("coals", {}, Born::Inactive);
        made->transform->position = at;
        made->Add<RoomView>()->Id(600);
        where.Create("part", made);
        made->Active(true);
        return made->Add<Item::BurningItem>();
    };
    const auto taken = make(world, { 3, 0, 1 }), seen = make(neighbour.world, { 0, 0, 0 });
    neighbour.Pass();
    // Called directly, not through the room, so the neighbour has to learn of it from the state
    // sent in the next line.
    taken->RumqRPC_SetItemActive(false);
    taken->SendStateTo(world.Get<Rooms>().Find(neighbour.rooms.Me()->number));
    neighbour.Pass();
    EXPECT_FALSE(seen->transform->Child(0)->Active());
    EXPECT_NEAR(seen->transform->WorldPosition().x, 3, 0.01f);
}

TEST_F(ThingsTest, BlowsPassOverFloorPlates)
{
    for (const char* plate : { "SpikePlate", "StrikePlate" }) {
        const Ref<BaseTrap> trap = templates.Make(plate, world)->Find<BaseTrap>();
        // The crate stood at this distance when `Attack1` broke it, so the blow would reach a
        // plate if it could.
        trap->transform->position = { 0, 0, 1.2f };
        trap->executeAttack = false;
        client.Pass(0.1);
        hero->CastMove(hero->GetMove("Attack1"), true);
        client.Pass(1);
        EXPECT_EQ(trap->currentTimes, trap->times) << plate;
        EXPECT_EQ(trap->currentLifePoints, trap->lifePoints) << plate;
        trap->object->Destroy();
    }
}

TEST_F(ThingsTest, FeetSlideOnSpilledSoup)
{
    const Ref<CharacterController> feet = hero->object->Find<CharacterController>();
    const auto slidesOn = [&] {
        // Twenty moves of .08, each followed by .02 seconds, make a run of 4 per second. What
        // counts is how far the hero drifts in the half second after the last move.
        for (int32_t i = 0; i < 20; ++i) {
            feet->Move({ 0, 0, 0.08f });
            client.Pass(0.02);
        }
        const float before = hero->transform->WorldPosition().z;
        client.Pass(0.5);
        return hero->transform->WorldPosition().z - before;
    };
    EXPECT_LT(slidesOn(), 0.1f);
    // With a height of 1, the box ends at .02, just above the floor, so the hero's feet touch the
    // box instead.
    Put<bodies::Collider>({ 0, -0.48f, 0 }, [](bodies::Collider& spill) {
        spill.matter = bodies::Matter::FixedSolid;
        spill.layer = 1;
        spill.shape = bodies::Shape::Box({ 40, 1, 40 });
        spill.friction = 0.02f;
        spill.grip = bodies::Grip::Least;
    });
    EXPECT_GT(slidesOn(), 0.3f);
}
