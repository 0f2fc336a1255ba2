#include "battle/actors/hits/hit.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/tests/neighbour.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/net/utility.h"
#include "battle/roster/tests/fightertest.h"
#include "platform/ui/templates.h"

using namespace M;
using BaseClass::StageObjectTag;
using Battle::Character;

namespace {

/// Creates moves from texts like those of the game's heroes. The first one is played in front of an enemy.
class CraftTest : public FighterTest {
protected:
    Ref<Character> Hero(const std::string& kind, std::string_view moves)
    {
        const auto fighter = world.Create(kind)->Add<Battle::Player>();
        fighter->fighter = kind;
        fighter->m_stageObjectTag = StageObjectTag::Player;
        fighter->SetLocalIsActivated(true);
        fighter->SetCharacterInfo(*fighters.Get(kind));
        for (const text::Line& line : text::ReadLines(moves, "test"))
            text::Fill(fighter->characterInfo->moves.front().AttackMoves().emplace_back(), line, 1);
        fighter->Initialize();
        fighter->InitCharacterProperty(nullptr);
        return fighter;
    }

    static float Ahead(const Character& fighter) { return fighter.transform->WorldPosition().z; }
};

}

TEST_F(CraftTest, TextsBuildMovesOfManyKinds)
{
    templates.LoadText("test.xml", "<Object name='TestField'><bodies.Collider shape='sphere 1.5' matter='Volume'/></Object>");
    struct Case {
        const char* what;
        const char* moves;
        glm::vec3 foe; // position of the enemy
        std::function<bool(Character& own, Character& foe, float life)> isDone; // must become true within three seconds
    };
    const auto isHurt = [](Character&, Character& foe, float life) { return foe.CurrentLifePoints() < life; };
    const Case cases[] {
        { "a throw",
            R"(move Seize like=Craft animationClip=thrust
  hits 6 14 hitConfirmType=Throw techable=false throwMove=Toss
    hurtBoxes rightHand radius=1.2
move Toss like=Thrown)",
            { 0, 0, 1 }, [](Character&, Character& foe, float life) { return Ahead(foe) > 2.5f && foe.CurrentLifePoints() < life; } },
        { "a hook that draws near",
            R"(move Hook like=Craft animationClip=thrust
  hits 8 12 hitStunOnHit=0.6
    hurtBoxes root shape=box size=0.8,2,12 offSet=0,1,5
    pullEnemyIn speed=60 characterBodyPart=upperTorso enemyBodyPart=upperTorso targetDistance=1)",
            { 0, 0, 6 }, [](Character&, Character& foe, float) { return Ahead(foe) < 2.5f; } },
        { "a line to swing along",
            R"(move Grapple like=Craft animationClip=thrust
  hits 8 12 hitStunOnHit=0.6
    hurtBoxes root shape=box size=0.8,2,12 offSet=0,1,5
    pullSelfIn speed=60 characterBodyPart=upperTorso enemyBodyPart=upperTorso targetDistance=1)",
            { 0, 0, 6 }, [](Character& own, Character&, float) { return Ahead(own) > 3.5f; } },
        { "a shot that draws near",
            R"(move Harpoon like=Craft animationClip=shoot
  projectiles castingFrames=6 projectileTemplet=Lance speed=0,0,20 duration=1 positionOffSet=0,0.9,0.6 hitStunOnHit=0.8 hitStunType=Seconds pushForce=0,0,-420
    hurtBox shape=sphere radius=0.5)",
            { 0, 0, 6 }, [](Character&, Character& foe, float) { return Ahead(foe) < 4.5f; } },
        { "an arrow at somebody who stands body to body",
            R"(move Near like=Craft animationClip=shoot applyRootMotion=false
  projectiles castingFrames=6 projectileTemplet=Arrow speed=0,0,30 duration=0.45 positionOffSet=0,0.9,0.6
    hurtBox shape=sphere radius=0.3)",
            { 0, 0, 0.6f }, isHurt },
        { "a guided shot",
            R"(move Whistler like=Craft animationClip=shoot autoRotateToTargetFrames=
  projectiles castingFrames=6 projectileTemplet=Orb speed=0,0,9 duration=2.5 moveToTarget=true angleSpeed=220 spawnProjectileTargetType=LockTarget positionOffSet=0,0.9,0.6
    hurtBox shape=sphere radius=0.5)",
            { 5, 0, 5 }, isHurt },
        { "a trap that waits",
            R"(move Snare like=Craft animationClip=cast
  projectiles castingFrames=6 projectileTemplet=Fire duration=6 delayHit=1 positionOffSet=0,0,3 stickGround=true
    hurtBox shape=sphere radius=0.8)",
            { 0, 0, 8 },
            [](Character& own, Character& foe, float life) {
                if (!own.currentMove()) // the enemy only walks into the trap after the move
                    foe.PhysicsScript()->actorController->SetPosition({ 0, 0, 3 });
                return !own.currentMove() && foe.CurrentLifePoints() < life;
            } },
        { "a field that outlives its move",
            R"(move Thicket like=Craft animationClip=cast totalFrames=18
  hits 6 9 totalHits=9 totalAllHits=90 spaceBetweenHits=Custom customSpaceBetweenHits=0.3
    hitTriggers triggerTemplet=TestField duration=2.5 castingOffSet=0,0,3)",
            { 0, 0, 3 },
            [](Character& own, Character& foe, float life) { return !own.currentMove() && foe.CurrentLifePoints() < life - 3; } },
        { "a way into the air, and a blow from there",
            R"(move Rise like=Craft animationClip=leap totalFrames=40 applyRootMotion=false
  appliedForces 4 force=0,560,60 resetPreviousVertical=true
  frameLinks 14 40 ignoreInputs=true ignorePlayerConditions=true linkableMoves=Dive
move Dive like=AirBlow previousMoves=Rise)",
            { 0, 0, 1.5f },
            [](Character& own, Character&, float) { return own.currentMoveName() == "Dive" && own.transform->WorldPosition().y > 0.5f; } },
        { "a parry that answers",
            R"(move Turn like=Craft animationClip=guard totalFrames=44 frameLinks=
  frameLinks 0 45 linkType=CounterMove linkableMoves=Answer ignoreInputs=true
move Answer like=Riposte previousMoves=Turn)",
            { 0, 0, 1 },
            [](Character& own, Character& foe, float) {
                if (own.currentMoveName() == "Turn" && !foe.currentMove())
                    foe.CastMove(foe.GetMove("Attack1"), true);
                return own.currentMoveName() == "Answer" && own.CurrentLifePoints() == own.LifePoints();
            } },
        { "a blow of a marked part",
            R"(move Tail like=Craft animationClip=spin
  hits 4 20
    hurtBoxes customPart=handL radius=1.2)",
            { 0, 0, 1 }, isHurt },
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        const auto own = Hero("Warrior", each.moves);
        const auto foe = Make("raider", nullptr, StageObjectTag::Opponent, each.foe, 180);
        foe->characterInfo->HitRecover(0); // without poise, each hit interrupts the enemy
        foe->characterInfo->currentHitRecover(0);
        client.Pass(0.2);
        own->AddlockTarget(*foe);
        const float life = foe->CurrentLifePoints();
        const std::string first = text::ReadLines(each.moves, "test").front().words.at(1);
        own->CastMove(own->GetMove(first), true);
        bool isDone = false;
        for (int i = 0; i < 90 && !isDone; ++i) {
            client.Pass(1 / 30.0);
            isDone = each.isDone(*own, *foe, life);
        }
        EXPECT_TRUE(isDone) << "own " << Ahead(*own) << " " << own->currentMoveName() << ", foe " << Ahead(*foe) << ", life "
                            << foe->CurrentLifePoints() << " of " << life;
        for (const auto& fighter : { own, foe })
            fighter->object->Destroy();
        client.Pass(0.1);
    }
}

TEST_F(CraftTest, WhoeverIsFrozenStrikesNobody)
{
    const auto own = Hero("Hero", "move Whirl like=Maelstrom");
    const auto foe = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 2 }, 180);
    client.Pass(0.2);
    own->CastMove(own->GetMove("Whirl"), true);
    const auto isHurt = [&foe, life = foe->CurrentLifePoints()] { return foe->CurrentLifePoints() < life; };
    ASSERT_TRUE(client.PassUntil(isHurt, 1));
    constexpr int32_t ice = 90102;
    own->buff->AddBuff(own->buff->CreateBuff(Buff::SourceType::Skill, Buff::BuffData { .id = ice, .duration = 1.5f }), ice);
    client.Pass(0.1);
    const float life = foe->CurrentLifePoints();
    client.Pass(1.2);
    EXPECT_EQ(foe->CurrentLifePoints(), life);
    client.Pass(1);
    EXPECT_LT(foe->CurrentLifePoints(), life) << "the ice is gone";
}

TEST_F(CraftTest, AStanceBringsOtherMoves)
{
    const auto own = Hero("Hero", R"(move Sheathe like=Craft animationClip=guard totalFrames=12
  stanceChanges 4 newStance=Stance2)");
    client.Pass(0.2);
    EXPECT_TRUE(own->GetMove("Skill2")->projectiles.empty());
    own->CastMove(own->GetMove("Sheathe"), true);
    client.Pass(1);
    EXPECT_FALSE(own->GetMove("Skill2")->projectiles.empty()) << "it is the archer's now";
}

TEST_F(CraftTest, InAMirrorTheOtherHandStrikes)
{
    const auto own = Hero("Warrior", "");
    const auto hand = [&own](bool isMirrored, Enums::BodyPart part) {
        AnmorphControl& clips = own->MoveSetScript()->anmorphControl();
        clips.RumqRPC__playAnimation("Attack1", 0, 0, isMirrored);
        clips.DoFixedUpdate(0.25f);
        return own->GetPosition(part);
    };
    const glm::vec3 right = hand(false, Enums::BodyPart::rightHand), left = hand(true, Enums::BodyPart::leftHand);
    EXPECT_NEAR(glm::distance(right, left * glm::vec3(-1, 1, 1)), 0, 0.01f);
    EXPECT_GT(std::abs(right.x), 0.1f);
}

/// The hand may catch somebody else than the target on its way. Then that fighter must be thrown.
TEST_F(CraftTest, AThrowTakesWhomItHasCaught)
{
    const auto own = Make("Barnaby", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    const auto caught = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 1 }, 180);
    const auto aimedAt = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 4 }, 180);
    caught->characterInfo->HitRecover(0); // without poise, each hit interrupts the fighter
    caught->characterInfo->currentHitRecover(0);
    client.Pass(0.2);
    own->AddlockTarget(*aimedAt);
    own->CastMove(own->GetMove("Skill3"), true);
    const float life = caught->CurrentLifePoints();
    bool isOtherHeld = false;
    for (int i = 0; i < 45; ++i) {
        client.Pass(1 / 30.0);
        isOtherHeld |= aimedAt->currentSubState() == Enums::SubStates::Stunned;
    }
    EXPECT_GT(Ahead(*caught), 2);
    EXPECT_LT(caught->CurrentLifePoints(), life);
    EXPECT_FALSE(isOtherHeld);
}

TEST_F(CraftTest, WhoeverRollsOutOfAHoldIsntThrown)
{
    for (const auto& [kind, grip] : { std::pair("Barnaby", "Skill3"), { "drownedking", "Grab" } }) {
        const auto own = Make(kind, nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
        const auto caught = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 1.2f }, 180);
        client.Pass(0.2);
        own->AddlockTarget(*caught);
        own->CastMove(own->GetMove(grip), true);
        ASSERT_TRUE(client.PassUntil([&own] { return own->currentMoveName() == "Thrown"; }, 3)) << kind;
        client.Pass(0.1);
        caught->PhysicsScript()->actorController->SetPosition({ 0, 0, 5 });
        const float life = caught->CurrentLifePoints();
        client.Pass(1.2);
        EXPECT_EQ(caught->CurrentLifePoints(), life) << kind;
        own->object->Destroy();
        caught->object->Destroy();
        client.Pass(0.1);
    }
}

/// Players can switch off that blows turn to the target at their beginning. Turns in the middle of a move are part of it and always happen.
TEST_F(CraftTest, LaterTurnsOfAMoveHaveNoSwitch)
{
    const auto own = Hero("Hero", R"(move Early like=Craft animationClip=thrust
move Late like=Craft animationClip=thrust autoRotateToTargetFrames=
  autoRotateToTargetFrames 6 8)");
    const auto foe = Make("raider", nullptr, StageObjectTag::Opponent, { 4, 0, 0 }, 0);
    own->attactAutoRotateToTarger(false);
    client.Pass(0.2);
    own->AddlockTarget(*foe);
    for (const auto& [move, turns] : { std::pair("Early", false), { "Late", true } }) {
        own->CastMove(own->GetMove(move), true);
        client.Pass(0.5);
        const glm::vec3 ahead = own->transform->rotation * glm::vec3(0, 0, 1);
        EXPECT_EQ(ahead.x > 0.8f, turns) << move;
        client.Pass(1);
    }
}

/// The kraken's arms strike a second after it has called them. If they hit, it usually plays another move, which it must not do when it has
/// been killed meanwhile.
TEST_F(CraftTest, ASlainKrakenStaysDown)
{
    const auto kraken = Make("kraken", nullptr, StageObjectTag::Opponent, { 0, 0, 0 }, 0);
    const auto victim = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 5 }, 180);
    client.Pass(0.2);
    kraken->AddlockTarget(*victim);
    kraken->CastMove(kraken->GetMove("Signature"), true);
    client.Pass(1);
    kraken->DoKill(victim);
    const float life = victim->CurrentLifePoints();
    for (int i = 0; i < 60; ++i) {
        client.Pass(1 / 30.0);
        EXPECT_EQ(kraken->currentMoveName(), "");
    }
    EXPECT_LT(victim->CurrentLifePoints(), life);
}

/// Both attackers hit in each step. Only the first one may pull the fighter.
TEST_F(CraftTest, OneOfTwoWhoPullAtOnceKeepsThePrey)
{
    const auto prey = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 0 }, 0);
    std::vector<std::pair<Ref<Character>, Ptr<Hit>>> pulls;
    for (const float x : { -6.f, 6.f }) {
        const Ref<Character> attacker = Make("raider", nullptr, StageObjectTag::Player, { x, 0, 0 }, 0);
        const auto hit = New<Hit>();
        hit->owner = attacker;
        hit->hitStunOnHit = 1;
        hit->pullEnemyIn = New<PullIn>();
        hit->pullEnemyIn->speed = 2;
        hit->pullEnemyIn->characterBodyPart = hit->pullEnemyIn->enemyBodyPart = Enums::BodyPart::upperTorso;
        hit->hitScenodeInfo = New<Battle::HitStageObjectInfo>();
        pulls.emplace_back(attacker, hit);
    }
    client.Pass(0.2);
    for (int i = 0; i < 20; ++i) {
        for (const auto& [attacker, hit] : pulls)
            prey->GetHit(*attacker, { hit, 0, {} });
        client.Pass(0.02);
    }
    EXPECT_LT(prey->transform->WorldPosition().x, -1);
}

/// Throws, counter-attacks and escapes begin without the press of a button, so they must be sent to the other machines, too.
TEST_F(CraftTest, AThrowIsSeenOnEveryMachineOfARoom)
{
    Neighbour neighbour(client);
    const auto make = [](World& where) {
        const auto fighter = where.Create("Barnaby")->Add<Battle::Enemy>();
        fighter->fighter = "Barnaby";
        fighter->object->Add<RoomView>()->Id(500);
        fighter->SetLocalIsActivated(true);
        fighter->Initialize();
        fighter->InitCharacterProperty(nullptr);
        fighter->RumqRPC_SetNetControl(true);
        return fighter;
    };
    const Ref<Character> thrower = make(world), seen = make(neighbour.world);
    thrower->CastMove(thrower->GetMove("Thrown"), true);
    neighbour.Pass();
    ASSERT_TRUE(seen->currentMove());
    EXPECT_EQ(seen->currentMove()->moveName, "Thrown");
}
