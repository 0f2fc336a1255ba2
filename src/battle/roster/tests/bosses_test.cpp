#include "battle/actors/formulas.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/net/netcharacter.h"
#include "battle/roster/tests/fightertest.h"
#include "presentation/effects/effectmanager.h"

using namespace M;
using BaseClass::StageObjectTag;
using Battle::Character;

namespace {

void Stand(Character& hero, const glm::vec3& at) { hero.PhysicsScript()->actorController->SetPosition(at); }

/// Plays the special attack of a boss against a hero who stands in front of it.
class BossesTest : public FighterTest {
protected:
    BossesTest() { RPN::RPNManager::CreateInstance(); }

    struct Outcome {
        float lost = 0; // as a part of the hero's whole life
        bool isOpened = false, hasFallen = false; // the boss and the hero
    };
    /// What the hero does. It is called in each step with the seconds that have passed.
    using Answer = std::function<void(Character& hero, Character& boss, float now)>;

    Outcome Play(const std::string& kind, int32_t id, const glm::vec3& at, const Answer& answer, const std::string& heroKind = "Warrior",
        const char* move = "Signature")
    {
        const auto boss = Make(kind, Battle::GameInfo::GetEnemyFightData(id, 20, 0, "enemy"), StageObjectTag::Opponent, { 0, 0, 0 }, 0);
        const auto hero = Make(heroKind, Battle::GameInfo::GetEnemyFightData(1002, 20, 0, "Role"), StageObjectTag::Player, at, 180);
        hero->fightRoleVo()->hitRecover = hero->fightRoleVo()->hitRecoverMax = 120; // no hero has more poise
        client.Pass(0.2);
        boss->AddlockTarget(*hero);
        hero->AddlockTarget(*boss);
        const float life = hero->CurrentLifePoints();
        boss->CastMove(boss->GetMove(move), true);
        Outcome seen;
        for (float now = 0; now < 5; now += 0.05f) {
            if (answer)
                answer(*hero, *boss, now);
            client.Pass(0.05);
            seen.isOpened |= boss->currentMoveName() == "Opened";
            seen.hasFallen |= hero->currentState() == Enums::PossibleStates::Down;
        }
        seen.lost = (life - hero->CurrentLifePoints()) / hero->LifePoints();
        boss->object->Destroy();
        hero->object->Destroy();
        client.Pass(0.1);
        return seen;
    }
};

}

/// A tip in the game promises this, so it must be true for every hero, whatever the hero's skills look like.
TEST_F(BossesTest, AnySkillOrHeldBlowBreaksTheCallOfTheSea)
{
    const std::pair<const char*, const char*> blows[] { { "Keeper", "Skill1" }, { "Keeper", "Skill3" }, { "Keeper", "Force" },
        { "Isolde", "Skill1" }, { "Juno", "Skill1" }, { "Juno", "Force" }, { "Maren", "Skill1" }, { "Halvard", "Skill3" } };
    for (const auto& [kind, move] : blows) {
        SCOPED_TRACE(fmt::format("{} {}", kind, move));
        const Answer strike = [move](Character& hero, Character&, float now) {
            if (now >= 0.8f && now < 0.85f)
                hero.CastMove(hero.GetMove(move), true);
        };
        const Outcome seen = Play("drownedking", 2105, { 0, 0, 1.9f }, strike, kind);
        EXPECT_EQ(seen.lost, 0);
        EXPECT_TRUE(seen.isOpened);
    }
}

/// The ring on the ground in front of these bosses has a radius of 3.8 metres.
TEST_F(BossesTest, StrikeOnlyWhereTheirMarksLie)
{
    for (const auto& [kind, id] : { std::pair("harbourmaster", 2102), { "sluicekeeper", 2106 }, { "nightadmiral", 2107 } }) {
        EXPECT_GT(Play(kind, id, { 0, 0, 3 }, {}, "Warrior", "Attack1").lost, 0) << kind;
        EXPECT_EQ(Play(kind, id, { 0, 0, 4.4f }, {}, "Warrior", "Attack1").lost, 0) << kind;
    }
}

/// The room's master turns a boss within a moment, while its copies on the players' machines turn smoothly.
TEST_F(BossesTest, ShowTheirMarksOnOtherMachinesWhereTheyStrike)
{
    const Ref<Effect::EffectManager> effects = Effect::EffectManager::CreateInstance();
    const auto data = Battle::GameInfo::GetEnemyFightData(2102, 20, 0, "enemy");
    const auto master = Make("harbourmaster", data, StageObjectTag::Opponent, { 9, 0, 0 }, 90);
    const auto boss = Make("harbourmaster", data, StageObjectTag::Opponent, { 0, 0, 0 }, 0);
    const Ref<Battle::NetEnemy> original = master->object->Add<Battle::NetEnemy>(), copy = boss->object->Add<Battle::NetEnemy>();
    boss->RumqRPC_SetNetControl(true);
    client.Pass(0.5); // a new copy doesn't move at first
    boss->ControlsScript()->RumqRPC_ResolveMoveSetMove("Attack1", 0);
    room::StateWriter state;
    original->WriteState(state);
    room::StateReader read(state.Bytes());
    copy->ReadState(read);
    client.Pass(0.3);
    const Ref<GameObject> mark = effects->transform->Find("GiantWarning");
    ASSERT_TRUE(mark);
    const glm::vec3 way = mark->transform->WorldPosition() - boss->transform->WorldPosition();
    EXPECT_NEAR(glm::degrees(std::atan2(way.x, way.z)), 90, 5);
}

/// A hero who reacts correctly isn't hurt, and the boss is open to attacks afterwards. Any other hero loses much life, but not all, and
/// most bosses throw that hero down.
TEST_F(BossesTest, HaveAnAttackThatCanBeAnswered)
{
    struct Case {
        const char* kind;
        int32_t id;
        glm::vec3 at;
        Answer right, wrong {};
        bool throwsDown = true;
    };
    const auto goTo = [](const glm::vec3& to) {
        return [to](Character& hero, Character&, float now) {
            if (now > 0.6f && now < 0.62f + 0.05f)
                Stand(hero, to);
        };
    };
    const auto cast = [](const char* move, float when) {
        return [move, when](Character& hero, Character&, float now) {
            if (now >= when && now < when + 0.05f)
                hero.CastMove(hero.GetMove(move), true);
        };
    };
    const auto walk = [](Character& hero, Character&, float) { hero.horizontalDirection = { 1, 0, 0 }; };
    const auto wander = [](Character& hero, Character&, float now) { Stand(hero, { 4 * std::sin(now), 0, 4 + 4 * std::cos(now) }); };
    const auto runRound = [](Character& hero, Character&, float now) { // stays a quarter of a turn ahead of the jet
        const float angle = glm::radians(std::clamp((now - 1.2f) * 112, 0.f, 350.f));
        Stand(hero, { 1.9f * std::sin(angle), 0, 1.9f * std::cos(angle) });
    };
    const auto stepOver = [](Character& hero, Character&, float now) { Stand(hero, { now > 0.6f && now < 2 ? 2.f : 0.f, 0, 2.4f }); };
    const Case cases[] {
        { "clawelder", 2101, { 0, 0, 2.6f }, goTo({ 3.2f, 0, 0.5f }) },
        { "harbourmaster", 2102, { 0, 0, 4.5f }, goTo({ 0, 0, 1.8f }) },
        { "oldkettle", 2104, { 0, 0, 1.9f }, {}, cast("Attack1", 1.2f) },
        { "drownedking", 2105, { 0, 0, 1.9f }, cast("Skill3", 1), cast("Attack1", 1), false },
        { "sluicekeeper", 2106, { 0, 0, 1.9f }, runRound },
        { "nightadmiral", 2107, { 0, 0, 2.4f }, stepOver },
        { "kraken", 2201, { 0, 0, 5 }, wander, {}, false },
        { "stormcrow", 2202, { 0, 0, 3 }, cast("Roll", 1.85f) },
        { "lighthouse", 2203, { 0, 0, 2 }, goTo({ 2.8f, 0, -1.7f }) },
        { "famousisolde", 1004, { 0, 0, 3 }, goTo({ 0, 0, 7 }) },
        { "famouscorvin", 1007, { 0, 0, 5 }, goTo({ 0, 0, 0.9f }) },
        { "famoushalvard", 1010, { 0, 0, 3 }, goTo({ 0, 0, -2 }) },
        { "famousnim", 1011, { 0, 0, 4 }, {}, walk, false },
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.kind);
        const Outcome right = Play(each.kind, each.id, each.at, each.right), wrong = Play(each.kind, each.id, each.at, each.wrong);
        EXPECT_EQ(right.lost, 0);
        EXPECT_TRUE(right.isOpened);
        EXPECT_GT(wrong.lost, 0.1f);
        EXPECT_LT(wrong.lost, 0.65f);
        EXPECT_EQ(wrong.hasFallen, each.throwsDown);
    }
}
