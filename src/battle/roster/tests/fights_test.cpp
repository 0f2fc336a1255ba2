#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/net/utility.h"
#include "battle/roster/tests/fightertest.h"
#include "data/skills/records.h"
#include "platform/room/rooms.h"

using namespace M;
using BaseClass::StageObjectTag;

namespace {

class RosterTest : public FighterTest {
protected:
    static void Strike(Battle::Character& attacker, Battle::Character& struck, float damage)
    {
        const auto hit = New<Hit>();
        hit->owner = attacker;
        hit->hitScenodeInfo = New<Battle::HitStageObjectInfo>();
        hit->damageValue.damageType = DamageType::FixedValue;
        hit->damageValue.damageOnHit = damage;
        hit->realPushForce = { 0, 0, 140 };
        struck.GetHit(attacker, { hit, 0, {} });
    }
    /// Plays a move once in front of an enemy who doesn't fight back. Returns what is wrong with it, or an empty text.
    std::string Try(const std::string& kind, Enums::CombatStances stance, const std::string& name)
    {
        const auto fighter = Make(kind, nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
        fighter->MoveSetScript()->ChangeMoveStances(stance);
        const Ptr<MoveInfo> move = fighter->GetMove(name);
        if (!move)
            return "can't be played";
        const float far = std::clamp(move->attackDistance * 0.6f, 0.9f, 3.f);
        const auto dummy = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, far }, 180);
        client.Pass(0.2);
        fighter->AddlockTarget(*dummy);
        const float life = dummy->CurrentLifePoints();
        fighter->CastMove(move, true);
        bool hasBegun = false, isOver = false;
        for (int i = 0; i < 200 && !isOver; ++i) {
            client.Pass(0.04);
            hasBegun |= fighter->currentMoveName() == name;
            isOver = hasBegun && fighter->currentMoveName() != name;
        }
        client.Pass(1.5); // for projectiles that are still flying
        std::string wrong = !hasBegun ? "doesn't begin" : !isOver ? "never ends" : "";
        const auto harms = [](const auto& hit) { return hit.hitConfirmType != Enums::HitConfirmType::HelpOrBuff; };
        const auto harmsAnybody = [&harms](const Hit& hit) { return harms(hit) && hit.opponentConditions.possibleMoveStates.empty(); };
        const bool isHarmful = std::ranges::any_of(move->hits, harmsAnybody) || std::ranges::any_of(move->projectiles, harms);
        if (wrong.empty() && isHarmful && dummy->CurrentLifePoints() >= life)
            wrong = "hurts nobody";
        if (wrong.empty() && std::ranges::any_of(fighter->HitBoxes()->hitBoxes, &HitBox::hide))
            wrong = "leaves its fighter invulnerable";
        for (const auto& each : { fighter, dummy })
            each->object->Destroy();
        client.Pass(0.1);
        return wrong;
    }
};

}

/// This test finds all fighters and moves in the content by itself, including new ones.
TEST_F(RosterTest, EveryMoveOfEveryFighterBeginsStrikesAndEnds)
{
    std::set<std::pair<std::string, std::string>> tried;
    for (const auto& [kind, info] : fighters.All()) {
        for (const MoveSetData& stance : info->moves) {
            for (const MoveInfo& move : moveSets.Get(stance.moveSetData)->attackMoves) {
                const auto& states = move.selfConditions.possibleMoveStates;
                const bool isForOthers = !states.empty()
                    && std::ranges::find(states, Enums::PossibleStates::Stand, &PossibleMoveStates::possibleState) == states.end();
                const bool isConditional = isForOthers || move.moveName == "Thrown"; // can't be played by a fighter who just stands there
                if (!isConditional && tried.insert({ stance.moveSetData, move.moveName }).second)
                    EXPECT_EQ(Try(kind, stance.combatStance, move.moveName), "")
                        << kind << " " << stance.moveSetData << " " << move.moveName;
            }
        }
    }
    EXPECT_GT(tried.size(), 40u);
}

/// A move that changes the frames of the one on which it is based easily keeps those of its sounds.
TEST_F(RosterTest, BlowsAreHeardWhenTheyStrike)
{
    for (const auto& [kind, info] : fighters.All()) {
        for (const MoveSetData& stance : info->moves) {
            for (const MoveInfo& move : moveSets.Get(stance.moveSetData)->attackMoves) {
                if (move.hits.empty() || move.hits.front().hitConfirmType == Enums::HitConfirmType::HelpOrBuff)
                    continue;
                const int32_t strikes = move.hits.front().activeFramesBegin;
                const auto isNear = [=](const SoundEffect& sound) { return std::abs(sound.castingFrame - strikes) <= 4; };
                EXPECT_TRUE(std::ranges::any_of(move.soundEffects, isNear)) << kind << " " << move.moveName << " at frame " << strikes;
            }
        }
    }
}

/// A projectile hits each target only once. If it first met a part that is only for throws, it would do no damage.
TEST_F(RosterTest, PartsForThrowsLieWithinOthers)
{
    using enum Enums::CollisionType;
    for (const auto& [kind, info] : fighters.All()) {
        for (const HitBox& box : info->hitBoxes) {
            const auto holds = [&box](const HitBox& other) {
                return other.collisionType == bodyCollider && other.bone == box.bone && other.radius >= box.radius;
            };
            if (box.collisionType == throwCollider)
                EXPECT_TRUE(std::ranges::any_of(info->hitBoxes, holds)) << kind;
        }
    }
}

/// A killed fighter must leave the battle even if the clip of its death is missing, or if hits can't interrupt its present move.
TEST_F(RosterTest, WhoeverIsKilledLeavesTheBattle)
{
    for (const bool isThrown : { false, true }) {
        SCOPED_TRACE(isThrown);
        const auto killer = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
        const auto victim = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 2 }, 180);
        client.Pass(0.2);
        if (isThrown) {
            victim->CastMove(victim->GetMove(victim->MoveSetScript()->moves.front()->moveName), true);
            client.Pass(0.1);
            ASSERT_TRUE(victim->currentMove());
            victim->currentMove()->hitAnimationOverride = true;
        }
        victim->MoveSetScript()->basicMoves->diedFromStanding.clip1.clear();
        Strike(*killer, *victim, 1e6f);
        EXPECT_TRUE(victim->IsDied());
        EXPECT_TRUE(victim->ControlsScript()->diedDestoryRoutine.Running());
        client.Pass(8);
        EXPECT_FALSE(victim->isActivated());
        EXPECT_FALSE(victim->ControlsScript()->diedDestoryRoutine.Running());
        for (const auto& each : { killer, victim })
            each->object->Destroy();
        client.Pass(0.1);
    }
}

/// Buildings can be damaged even while they are invincible, no blow moves them, and their ruins stay in the battle.
TEST_F(RosterTest, BuildingsTakeEveryBlowWhereTheyStand)
{
    const auto attacker = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    for (const bool isBuilding : { false, true }) {
        SCOPED_TRACE(isBuilding);
        const auto struck = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 2 }, 180, isBuilding);
        client.Pass(0.2);
        const glm::vec3 place = struck->transform->position;
        const float life = struck->CurrentLifePoints();
        struck->ControlsScript()->SetInvincable(0.5f, false, 0);
        Strike(*attacker, *struck, 1);
        EXPECT_EQ(struck->CurrentLifePoints() < life, isBuilding);
        client.Pass(0.7);
        Strike(*attacker, *struck, 1);
        EXPECT_LT(struck->CurrentLifePoints(), life);
        client.Pass(1.5);
        EXPECT_EQ(struck->transform->position == place, isBuilding);
        Strike(*attacker, *struck, 1e6f);
        client.Pass(8);
        EXPECT_TRUE(struck->IsDied());
        EXPECT_EQ(struck->isActivated(), isBuilding);
        struck->object->Destroy();
        client.Pass(0.1);
    }
}

/// In a room, the fight is simulated on another machine, which receives the player's setting as a key of the player.
TEST_F(RosterTest, TurnsToItsTargetIfItsPlayerWantsThat)
{
    Rooms& rooms = world.Get<Rooms>();
    rooms.PlayOffline();
    rooms.Create("", { { .places = 2 } });
    const auto player = New<room::Player>(room::Player { 2, "9", "other" });
    rooms.AddLocal(player);
    const auto hero = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    hero->RumqRPC_SetNetOwnerID(player->number);
    M_Utility::SetNetPlayerProperties(player, { { "np30", false } });
    EXPECT_FALSE(hero->attactAutoRotateToTarger());
    M_Utility::SetNetPlayerProperties(player, { { "np4", true } });
    EXPECT_TRUE(hero->attactAutoRotateToTarger()) << "a robot has no switch";
    M_Utility::SetNetPlayerProperties(player, { { "np4", false } });
    hero->attactAutoRotateToTarger(true);
    EXPECT_TRUE(M_Utility::GetNetPlayerProperties(player, "np30", false));
}

/// A ring of 1.3 metres shows where a leap will land. The hero steps back when it appears.
TEST_F(RosterTest, WhoeverLeavesTheRingOfALeapIsntStruck)
{
    for (const char* kind : { "crab", "rat", "wolf", "barnaclehound" }) {
        for (const bool leaves : { false, true }) {
            const auto leaper = Make(kind, nullptr, StageObjectTag::Opponent, { 0, 0, 0 }, 0);
            const auto hero = Make("Warrior", nullptr, StageObjectTag::Player, { 0, 0, 1.3f }, 180);
            client.Pass(0.2);
            leaper->AddlockTarget(*hero);
            const float life = hero->CurrentLifePoints();
            leaper->CastMove(leaper->GetMove("Attack2"), true);
            client.Pass(0.3);
            if (leaves)
                hero->PhysicsScript()->actorController->SetPosition({ 0, 0, 2.9f });
            client.Pass(1);
            EXPECT_EQ(hero->CurrentLifePoints() < life, !leaves) << kind;
            for (const auto& each : { leaper, hero })
                each->object->Destroy();
            client.Pass(0.1);
        }
    }
}
