/*
 * Runs small simulated fights and checks what fighters visibly do: walk around a wall, strike,
 * heal, roll away, rage or win a stage. All tests but the one that plays a whole stage build a
 * Yard, whose constructor sets up the shared managers and the scene before a fighter is made. A
 * fighter with an empty tree name serves as a passive target or is driven by hand, while a named
 * tree acts on its own. Time moves when a test calls Pass or PassUntil, so conditions and move
 * callbacks are evaluated while the client advances. Loops create a new Yard per case, so wounds
 * and positions don't carry over.
 */
#include "battle/actors/tagmanager.h"
#include "battle/ai/aicontroller.h"
#include "battle/ai/navmeshdriver.h"
#include "battle/ai/siegecontroller.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "data/fights/fightrolevo.h"
#include "data/options/gamesetting.h"

#include "core/scene/scenecomponents.h"
#include "data/fights/rows.h"
#include "data/heroes/rolelooks.h"
#include "platform/bodies/collider.h"
#include "platform/ui/templates.h"
#include "testing/client.h"
#include "testing/players.h"

#include <gtest/gtest.h>

#include <set>

using namespace M::Battle;
using M::BaseClass::StageObjectTag;

namespace {

/// Flat ground with a wall in the middle, and fighters who are controlled by the AI.
struct Yard {
    Yard()
    {
        // The managers come before the scene and the fighters because tasks reach them through
        // their instance, as HasTarget does with the TagManager.
        M::Ostrel::CreateInstance();
        M::BaseClass::TagManager::CreateInstance();
        M::Buff::BuffManager::CreateInstance();
        // The scene stays inactive until the ground, the wall and the navigation controller have
        // been added, so whatever activation starts finds them complete.
        const Ref<GameObject> scene = client.world.Create("Yard", {}, Born::Inactive);
        // The ground is 1 high and centred at -0.5, so its surface lies at height 0 and fighters
        // can be placed at y = 0. It reaches from -15 to 15 along x and z.
        Solid(scene, { 0, -0.5f, 0 }, { 30, 1, 30 }, 1);
        // The wall covers x from -4 to 4 and z from -0.5 to 0.5. A way between the two sides has
        // to lead around one of its ends.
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

    // Places a fighter and prepares it in a fixed order: side and character info first, then its
    // properties, and the AI last, so that the tree starts on a finished fighter. Changes to
    // `data` belong before this call. An empty `tree` gives a fighter who doesn't act by itself.
    Ref<Character> Fighter(
        const char* templet, StageObjectTag side, const glm::vec3& place, const char* tree, const Ptr<FightRoleVo>& data = nullptr)
    {
        const Ref<GameObject> made = templates.Make(templet, client.world);
        made->transform->position = place;
        const Ref<Character> fighter = made->Find<Character>();
        fighter->m_stageObjectTag = side;
        fighter->SetLocalIsActivated(true);
        // This is a copy, so the look set below stays with this one fighter and doesn't alter the
        // shared entry.
        M::CharacterInfo info = *M::fighters.Get(fighter->fighter);
        if (made->Find<Player>())
            info.look = RoleLooks::Of(1001);
        fighter->SetCharacterInfo(info);
        fighter->Initialize();
        fighter->InitCharacterProperty(data);
        fighter->ControlsScript()->introPlayed = true;
        fighter->InitAI(tree);
        fighter->ResetAI();
        return fighter;
    }

    /// Creates a hero who does nothing and survives every blow.
    Ref<Character> Victim()
    {
        const Ref<Character> hero = Fighter("sailor", StageObjectTag::Player, { 0, 0, 4 }, "");
        hero->LifePoints(1e7f);
        hero->CurrentLifePoints(1e7f);
        return hero;
    }

    Client client;
};

/// Calls back with the name of each move that the fighter begins.
void OnMoves(Character& fighter, std::function<void(const std::string&)> seen)
{
    // The callback itself is copied into the handler, but what it captures by reference is not.
    // Such counters and sets must outlive the time that the test lets pass.
    fighter.ControlsScript()->OnMoveEnter.Add(Action<M::CharacterInfo&, M::ControlsScript::Move>(
        [seen](M::CharacterInfo&, const M::ControlsScript::Move& move) { seen(move->moveName); }));
}

}

TEST(Ai, AFighterFindsTheWayToItsEnemyAndStrikes)
{
    Yard yard;
    const Ref<Character> hero = yard.Fighter("Maren", StageObjectTag::Player, { 0, 0, -3 }, "");
    const Ref<Character> wolf = yard.Fighter("wolf", StageObjectTag::Opponent, { 0, 0, 4 }, "Melee");
    EXPECT_TRUE(yard.client.PassUntil([&] { return hero->GetHpPercent() < 1; }, 15));
    EXPECT_LT(wolf->transform->WorldPosition().z, 0) << "it came around the wall";
    EXPECT_EQ(wolf->GetLockTarget(), Ref<M::BaseClass::StageObject>(hero));
}

TEST(Ai, AFighterWithoutAWayStandsStillUntilThereIsOne)
{
    Yard yard;
    const Ref<Character> wolf = yard.Fighter("wolf", StageObjectTag::Opponent, { -8, 0, 4 }, "");
    NavMeshDriver& driver = *wolf->object->Find<NavMeshDriver>();
    const auto distance = [&wolf](const glm::vec3& from) { return glm::distance(wolf->transform->WorldPosition(), from); };
    driver.IsEnabled(true);
    driver.TargetPosition({ 8, 0, 4 });
    yard.client.Pass(1);
    // Proves that the driver does walk when there is a way. Without this, standing still further
    // down would prove nothing.
    EXPECT_GT(distance({ -8, 0, 4 }), 1);
    // The new target hangs 50 above the ground, where no way leads. The fighter gets half a second
    // to halt before its position is taken.
    driver.TargetPosition({ 8, 50, 4 });
    yard.client.Pass(0.5f);
    const glm::vec3 stopped = wolf->transform->WorldPosition();
    yard.client.Pass(1);
    EXPECT_LT(distance(stopped), 0.1f);

    // This one starts 12 above the ground, so its driver receives the target before the fighter
    // stands anywhere it could walk.
    const Ref<Character> thrown = yard.Fighter("wolf", StageObjectTag::Opponent, { -8, 12, 8 }, "");
    NavMeshDriver& other = *thrown->object->Find<NavMeshDriver>();
    other.IsEnabled(true);
    other.TargetPosition({ 0, 0, 8 });
    EXPECT_TRUE(yard.client.PassUntil([&other] { return other.HasArrived(); }, 15)) << "it walks once it has come down";
}

TEST(Ai, EveryTreeMakesItsFighterStrike)
{
    // The first pair is spelled out because the type of the list can't be deduced from nested
    // braces alone; the others take their type from it.
    for (const auto& [tree, templet] :
        { std::pair("Player1", "Maren"), { "Player2", "Isolde" }, { "2000", "Tobin" }, { "Melee", "raider" }, { "Ranged", "gull" },
            { "Patrol", "crab" }, { "Follower", "rat" }, { "Escort", "Maren" }, { "Keeper", "Maren" }, { "Boss", "drownedking" } }) {
        Yard yard;
        const Ref<Character> enemy = yard.Fighter("wolf", StageObjectTag::Opponent, { 2, 0, 8 }, "");
        yard.Fighter(templet, StageObjectTag::Player, { 0, 0, 3 }, tree);
        EXPECT_TRUE(yard.client.PassUntil([&] { return enemy->GetHpPercent() < 1; }, 15)) << tree;
    }
}

TEST(Ai, AHeroWhoFightsByItselfHealsOnlyTheWounded)
{
    for (const char* tree : { "Player2", "2000", "3001" }) {
        Yard yard;
        const Ref<Character> enemy = yard.Fighter("wolf", StageObjectTag::Opponent, { 2, 0, 8 }, "");
        // The enemy needs this much life to last through the long wait for three skills.
        enemy->LifePoints(1e7f);
        enemy->CurrentLifePoints(1e7f);
        const Ptr<FightRoleVo> data = GameInfo::GetEnemyFightData(1009, 30, 0, "Role");
        data->IgnoreGauge = true;
        const Ref<Character> hero = yard.Fighter("Candle", StageObjectTag::Player, { 0, 0, 4 }, tree, data);
        const Ref<Character> other = yard.Fighter("Maren", StageObjectTag::Friend, { 1, 0, 4 }, "");
        int32_t skills = 0, healings = 0;
        OnMoves(*hero, [&](const std::string& move) {
            // A comparison adds 1 when it is true. Skill2 is the healing move and counts in both
            // sums.
            skills += move.starts_with("Skill");
            healings += move == "Skill2";
        });
        // Three skills must have begun first, otherwise zero healings could just mean that the
        // hero had not used any skill yet.
        EXPECT_TRUE(yard.client.PassUntil([&skills] { return skills >= 3; }, 60)) << tree;
        EXPECT_EQ(healings, 0) << tree;
        other->CurrentLifePoints(other->LifePoints() / 2);
        EXPECT_TRUE(yard.client.PassUntil([&healings] { return healings > 0; }, 15)) << tree;
    }
}

/// Some enemies strike so fast that an archer would be interrupted each time before drawing the bow.
TEST(Ai, AHeroWhoFightsByItselfRollsOutOfBlowAfterBlow)
{
    for (const char* tree : { "Player1", "Player2" }) {
        Yard yard;
        yard.Fighter("wolf", StageObjectTag::Opponent, { 0, 0, 7 }, "");
        const Ref<Character> hero = yard.Fighter("Tobin", StageObjectTag::Player, { 0, 0, 4 }, tree);
        yard.client.Pass(0.5f);
        // The stun time of 6 is longer than the 5 allowed below, so the roll has to come out of
        // the stun and not after it.
        hero->StunTime1(6);
        hero->currentSubState(M::Enums::SubStates::Stunned);
        EXPECT_TRUE(yard.client.PassUntil([&hero] { return hero->currentMoveName() == "Roll"; }, 5)) << tree;
    }
}

/// The special attack of this boss can be avoided by standing close to it. A hero who is out of its reach anyway must not run there.
TEST(Ai, AHeroRunsUpOnlyToABossWhoCanReachIt)
{
    for (const float away : { 5.f, 9.f }) {
        Yard yard;
        const Ref<Character> boss = yard.Fighter("harbourmaster", StageObjectTag::Opponent, { -10, 0, 8 }, "");
        // The wolf stands 1.5 beside the hero in both cases, so the hero has an enemy at hand and
        // needn't approach the boss to find one.
        yard.Fighter("wolf", StageObjectTag::Opponent, { away - 8.5f, 0, 8 }, "");
        const Ref<Character> hero = yard.Fighter("Maren", StageObjectTag::Player, { away - 10, 0, 8 }, "Player1");
        boss->CastMove(boss->GetMove("Signature"), true);
        yard.client.Pass(1.6);
        // Both sides of the comparison must agree. From 5 away the hero has to end up closer than
        // 4; from 9 away it must not.
        EXPECT_EQ(glm::distance(hero->transform->WorldPosition(), boss->transform->WorldPosition()) < 4, away < 6) << away;
    }
}

TEST(Ai, AHeroWhoFightsByItselfAvoidsWhatBossesAnnounce)
{
    std::vector<std::string> struck;
    for (const char* tree : { "Player1", "3001" })
        for (const char* templet : { "clawelder", "harbourmaster", "kraken", "stormcrow" }) {
            Yard yard;
            const Ref<Character> boss = yard.Fighter(templet, StageObjectTag::Opponent, { 0, 0, 7 }, "");
            const Ref<Character> hero = yard.Fighter("Maren", StageObjectTag::Player, { 0, 0, 4.5f }, tree);
            yard.client.Pass(1.5); // the hero is in the middle of its blows
            // The boss has no tree, so the test locks the hero and casts the move in its place.
            // The lock comes first so that the move begins with a target.
            boss->AddlockTarget(*hero);
            boss->CastMove(boss->GetMove("Signature"), true);
            // Waits for the whole move, counted at 30 frames a second: 90 frames would take 3
            // seconds.
            yard.client.Pass(float(boss->GetMove("Signature")->totalFrames) / 30);
            if (hero->GetHpPercent() < 1)
                struck.push_back(fmt::format("{} by {}", tree, templet));
        }
    EXPECT_LE(struck.size(), 1u) << testing::PrintToString(struck) << ": once in a hundred fights, chance is against the hero";
}

TEST(Ai, ABossRagesOnceAtHalfItsLife)
{
    Yard yard;
    const Ref<Character> hero = yard.Fighter("sailor", StageObjectTag::Player, { 0, 0, 4 }, "");
    const Ref<Character> boss = yard.Fighter("drownedking", StageObjectTag::Opponent, { 0, 0, 7 }, "Boss");
    const auto stance = [&boss] { return boss->characterInfo->currentCombatStance(); };
    yard.client.Pass(4);
    EXPECT_EQ(stance(), M::Enums::CombatStances::Stance1);
    boss->CurrentLifePoints(boss->LifePoints() * 0.4f);
    // Waiting until no move is running lets the rage that comes with the new stance finish, so the
    // counter added below sees only further ones.
    EXPECT_TRUE(yard.client.PassUntil([&] { return stance() == M::Enums::CombatStances::Stance2 && !boss->currentMove(); }, 15));
    int32_t rages = 0;
    OnMoves(*boss, [&rages](const std::string& move) { rages += move == "Rage"; });
    // Life is refilled so that the next check needs a new blow, struck after the change of stance.
    hero->CurrentLifePoints(hero->LifePoints());
    EXPECT_TRUE(yard.client.PassUntil([&] { return hero->GetHpPercent() < 1; }, 15)) << "it knows the moves of its new stance";
    yard.client.Pass(10);
    EXPECT_EQ(rages, 0);
}

TEST(Ai, ABossFightsAsItsRowSays)
{
    Yard yard;
    yard.Victim();
    const Ptr<FightRoleVo> data = GameInfo::GetEnemyFightData(2103, 1, 0, "enemy");
    data->IgnoreGauge = true;
    // The row has to be in place before the fighter is created, since its tree is started there.
    data->aiData = New<Base_ai>();
    data->aiData->data = R"({"ChooseAction":{"Skill2":"100"}})";
    const Ref<Character> boss = yard.Fighter("mothmother", StageObjectTag::Opponent, { 0, 0, 7 }, "Boss", data);
    std::set<std::string> seen;
    OnMoves(*boss, [&seen](const std::string& move) { seen.insert(move); });
    yard.client.Pass(20);
    // Equality demands two things: Skill2 was used at least once, and no other move was begun.
    // Repeated uses leave the set unchanged.
    EXPECT_EQ(seen, std::set<std::string> { "Skill2" });
}

TEST(Ai, AFamousHeroUsesAllItsSkills)
{
    Yard yard;
    yard.Victim();
    const Ptr<FightRoleVo> data = GameInfo::GetEnemyFightData(1010, 1, 0, "enemy");
    const Ref<Character> famous = yard.Fighter("famoushalvard", StageObjectTag::Opponent, { 0, 0, 7 }, "Boss", data);
    std::set<std::string> missing { "Attack1", "Skill1", "Skill2", "Skill3" };
    OnMoves(*famous, [&missing](const std::string& move) { missing.erase(move); });
    // The message is built only if the check fails, and then the set still holds a name, so
    // reading its first element is valid.
    EXPECT_TRUE(yard.client.PassUntil([&missing] { return missing.empty(); }, 90)) << *missing.begin();
}

TEST(Ai, AWideBossBites)
{
    Yard yard;
    const Ref<Character> hero = yard.Fighter("sailor", StageObjectTag::Player, { 0, 0, 4 }, "");
    const Ref<Character> boss = yard.Fighter("clawelder", StageObjectTag::Opponent, { 0, 0, 8 }, "Boss");
    // This condition also changes the fight. Whenever the boss isn't performing Attack1, the
    // hero's life is refilled, so damage from other moves is wiped out and only a wound dealt
    // during Attack1 can end the wait.
    const auto isBitten = [&] {
        const auto move = boss->currentMove();
        if (!move || move->moveName != "Attack1")
            hero->CurrentLifePoints(hero->LifePoints());
        return hero->GetHpPercent() < 1;
    };
    EXPECT_TRUE(yard.client.PassUntil(isBitten, 120)) << "its short blow reaches whom its body touches";
}

TEST(Ai, AHeroOnItsOwnWinsTheFirstStage)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    // The mode is set before the stage is entered, so the hero fights without input from the first
    // moment.
    M::Settings::GameSetting::AutoAiMode(2);
    run.Do({ "battle", "stage", "101" });
    EXPECT_TRUE(run.TheClient().PassUntil(GameInfo::isFightEnd, 120));
    EXPECT_TRUE(GameInfo::isWin());
}

TEST(Fighter, WhatShortensCooldownsNeverLocksAMove)
{
    Yard yard;
    const Ref<Character> hero = yard.Fighter("Maren", StageObjectTag::Player, { 0, 0, -3 }, "");
    hero->buff->cd = -1; // shortens cooldowns by more than a plain blow has
    EXPECT_TRUE(hero->HasEnoughCD("Attack1"));
    // An unknown move must be refused, which shows that the check above doesn't simply accept
    // every name.
    EXPECT_FALSE(hero->HasEnoughCD("NoSuchMove"));
}
