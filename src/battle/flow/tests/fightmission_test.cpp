#include "battle/flow/fightmission.h"

#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/physicsscript.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/constutility.h"
#include "data/dungeons/rows.h"
#include "platform/stage/body.h"
#include "platform/values/lists.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using namespace M::Battle;

namespace {

struct Judged {
    const char* missions;
    bool win;
    const char *result, *texts; // what the server receives, and the progress that players read
    int32_t stars;
};

}

/// The battle has lasted 75 seconds, and the hero has 40 % of its life left.
TEST(FightMission, EachKindIsJudgedByTheBattle)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    InGameManager& battle = *InGameManager::I();
    battle.GameRunTime = 75.5f;
    battle.player->CurrentLifePoints(battle.player->LifePoints() * 0.405f);

    const Judged cases[] {
        { "1#4:90#5:50", true, "1,1,0", "(1/1) (15/90) (40/50)", 2 }, { "1#4:90#5:30", false, "0,0,1", "(0/1) (15/90) (40/30)", 1 },
        { "13:80#4:60#1", false, "1,0,0", "(5/80) (0/60) (0/1)", 1 },
        { "1", true, "1,1,1", "(1/1)", 3 }, // missions that a stage lacks count as passed
        { "9:3#11:1#12:e_2003", true, "0,1,0", "(0/3) (1/1) (0/1)", 1 }, { "999", true, "0,1,1", "", 2 }, // there is no mission of kind 999
    };
    for (const Judged& one : cases) {
        FightMission::InitData(CopyMission_Vo::ListOf(one.missions));
        FightMission::OnFightEnd(one.win);
        EXPECT_EQ(FightMission::GetResult(), one.result) << one.missions;
        EXPECT_EQ(values::Join(FightMission::GetExtraInfo(), " "), one.texts) << one.missions;
        EXPECT_EQ(FightMission::GetResultNum(), one.stars) << one.missions;
    }

    // What a hero does whom the main hero has summoned counts for the main hero, too.
    const Ref<Player> called = battle.players.back();
    ASSERT_NE(called, battle.mainPlayer);
    battle.playerPetDic = { { battle.mainPlayer, called } };
    battle.hasSummonPlayer = true;
    called->characterInfo->characterBattleData->countHurt = 2;
    M::CharacterBattleData& slain = *battle.mainPlayer->characterInfo->characterBattleData;
    slain.isDied = true;
    slain.KillerId = called->characterInfo->characterBattleData->Id;
    FightMission::InitData(CopyMission_Vo::ListOf("8#11:2#14:1"));
    FightMission::OnFightEnd(true);
    EXPECT_EQ(values::Join(FightMission::GetExtraInfo(), " "), "(0/1) (0/2) (1/1)");
    EXPECT_EQ(FightMission::GetResult(), "0,0,1");
    called->IsDied(true); // the summoned hero shares its life with the main hero
    battle.SummonPlayerImmediate(true);
    EXPECT_EQ(battle.player, battle.mainPlayer);

    FightMission::Destroy();
    EXPECT_EQ(FightMission::GetResult(), "1,1,1");
    EXPECT_TRUE(FightMission::HasPassAll());
}

/// The time of the last blow counts. The battle goes on for a while after it, as the body of the last enemy still lies there.
TEST(FightMission, ATimeIsKeptByTheLastBlow)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "108" });
    run.Do({ "slay", "25", "1" });
    InGameManager& battle = *InGameManager::I();
    FightMission::InitData(CopyMission_Vo::ListOf("4:100"));
    battle.GameRunTime = 99.8f;
    for (const Ref<Character>& enemy : std::vector(battle.enemyList))
        enemy->DoKill(battle.player);
    run.Do({ "won", "10" });
    EXPECT_LT(battle.GameRunTime, 100);
    EXPECT_EQ(FightMission::GetResult(), "1,1,1");
}

/// The result counts as a success and brings rewards, but its headline doesn't call it a victory.
TEST(Battle, ASiegeThatOutlastsItsTimeIsNoVictory)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "campaign", "101" });
    run.TheClient().Pass(1);
    InGameManager::I()->GameRunTime = InGameManager::I()->GameCountDown - 0.1f;
    run.Do({ "won", "10" });
    run.TheClient().Pass(4);
    EXPECT_EQ(run.TheUi().TextOf("headline"), "The fight is over");
}

/// The last boss stays on the field, where the camera comes round to the winner's face.
TEST(Battle, NoFallenBossHidesTheWinner)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "108" });
    run.Do({ "slay", "60", "1" });
    run.TheClient().Pass(3); // the boss enters
    const InGameManager& battle = *InGameManager::I();
    const auto found = std::ranges::find(battle.enemyList, ConstUtility::TagBoss, [](const auto& each) { return each->object->tag; });
    ASSERT_NE(found, battle.enemyList.end());
    const Ref<Character> boss = *found;
    boss->DoKill(battle.player);
    run.Do({ "won", "10" });
    run.TheClient().Pass(0.5); // the camera has come round
    const glm::vec3 hero = battle.player->transform->WorldPosition();
    const glm::vec3 eye = InGameCameraManager::I()->orbitRig()->transform->WorldPosition();
    boss->PhysicsScript()->actorController->SetPosition(glm::mix(hero, { eye.x, hero.y, eye.z }, 0.5f));
    run.TheClient().Pass(0.2);
    EXPECT_LT(boss->object->Find<stage::Body>()->solid, 0.5f) << "enemies in a fight only fade to 0.55";
}

TEST(Battle, NobodyBurnsAfterVictory)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    const Ref<Player> hero = InGameManager::I()->player;
    const auto fire = New<M::Buff::HPAdvancedBuff>();
    fire->value = -10;
    fire->spacing = 0.3f;
    fire->duration = 99;
    hero->buff->AddBuff(fire, 2);
    run.TheClient().Pass(1);
    const float life = hero->CurrentLifePoints();
    EXPECT_LT(life, hero->LifePoints() - 20);
    run.Do({ "win" });
    const float left = hero->CurrentLifePoints();
    run.TheClient().Pass(2);
    EXPECT_EQ(hero->CurrentLifePoints(), left);
}

/// The body of the last enemy lies there for two seconds. Meanwhile the time runs out, and the hero burns.
TEST(Battle, NeitherTheClockNorPoisonTakesAVictoryAway)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "108" });
    run.Do({ "slay", "25", "1" });
    InGameManager& battle = *InGameManager::I();
    for (const Ref<Character>& enemy : std::vector(battle.enemyList))
        enemy->DoKill(battle.player);
    run.TheClient().Pass(0.1); // the battle must be decided before the fire, which hurts at once
    const auto fire = New<M::Buff::HPAdvancedBuff>();
    fire->value = -10'000'000;
    fire->spacing = 0.5f;
    fire->duration = 99;
    battle.player->buff->AddBuff(fire, 2);
    battle.GameRunTime = battle.GameCountDown - 0.4f;
    run.Do({ "won", "10" });
    EXPECT_FALSE(battle.player->IsDied());
}

TEST(Battle, TheLastEnemyLiesThereWhileTheWordsAboutItShow)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    Ref<Character> last;
    const auto areShown = [&] {
        for (const Ref<Character>& enemy : std::vector(InGameManager::I()->enemyList)) {
            if (!enemy->IsDied()) {
                last = enemy;
                enemy->DoKill(InGameManager::I()->player);
            }
        }
        return InGameUIManager::I()->IsPlayingKillEffect();
    };
    ASSERT_TRUE(run.TheClient().PassUntil(areShown, 60));
    while (areShown()) {
        ASSERT_TRUE(last && last->object->ActiveInScene());
        run.TheClient().Pass(0.02);
    }
    run.TheClient().Pass(0.1);
    EXPECT_FALSE(last && last->object->ActiveInScene());
}
