#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "core/constutility.h"
#include "platform/room/rooms.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using namespace M::Battle;

namespace {

/// A battle in an offline room with robots.
class BattleInARoom : public testing::Test {
protected:
    explicit BattleInARoom(const char* kind)
    {
        run.Do({ "player", "raised", "42" });
        run.Do({ "wait", "Main", "60" });
        run.Do({ "room", kind });
        run.Do({ "fighting", "60" });
    }

    const Tour::Settings settings;
    tour::Run run { settings };
};

struct RoomAgainstABoss : BattleInARoom {
    RoomAgainstABoss()
        : BattleInARoom("PvE")
    {
    }
};

struct RoomOfTwo : BattleInARoom {
    RoomOfTwo()
        : BattleInARoom("1v1")
    {
    }
};

struct RoomWithRounds : BattleInARoom {
    RoomWithRounds()
        : BattleInARoom("1v1_3P")
    {
    }
};

}

/// The battle server may begin the fight while some players still see the countdown. It may also revive somebody while a player's
/// connection is lost.
TEST_F(RoomAgainstABoss, ACountdownThatWasCutShortLeavesNoNumber)
{
    NetInGameUIManager::I()->UpdateBeginCD(3);
    run.TheClient().Pass(0.5);
    EXPECT_TRUE(run.TheUi().Find("beginCD"));
    run.TheClient().Pass(2);
    EXPECT_FALSE(run.TheUi().Find("beginCD"));

    for (const auto& comrade : run.TheClient().world.Get<Rooms>().Members())
        MessageBus::SendMessage(ConstUtility::MESSAGESHOWRESURRECTIONTIME, ResurrectionTimeMessage { comrade->number, 0, 7 });
    run.TheClient().Pass(0.5);
    EXPECT_TRUE(run.TheUi().Find("dieTime"));
    run.TheClient().Pass(2.5);
    EXPECT_FALSE(run.TheUi().Find("dieTime"));
}

TEST_F(RoomAgainstABoss, NobodyPaysForAReturnOnceTheFightIsDecided)
{
    InGameManager& battle = *InGameManager::I();
    battle.player->DoKill({});
    run.Do({ "wait", "waitButton", "10" });
    battle.OnWavesOver(); // the boss is dead, but the battle goes on for a while
    run.TheClient().Pass(0.3);
    EXPECT_FALSE(run.TheUi().Find("waitButton"));
}

/// All players see the same grades, also the one whose machine leads the room once the battle server has left.
TEST_F(RoomAgainstABoss, ACombosEndAfterTheFightChangesNoGrade)
{
    NetInGameManager& battle = *NetInGameManager::I();
    const auto me = battle.myNetPlayerInfo();
    battle.FightEnd(true, me->m_camp, -1);
    run.Until([&] { return battle.states.CurrentStateNo() == InGameManager::State::GAME_OVER; }, 10);
    const int32_t score = me->skillScore;
    battle.player->comboAttack(11);
    battle.player->comboAttack(0);
    EXPECT_EQ(me->skillScore, score);
}

/// The battle server doesn't know the power of a player who has left while the match was loaded. The victory must not bring less for that.
TEST_F(RoomOfTwo, WhoeverHasLeftEarlyCountsAsEquallyStrong)
{
    run.TheClient().world.Get<Rooms>().Me()->user = room::BattleServerUser; // only battle servers report results
    GameInfo::netUserPet.erase(2);
    NetInGameManager::I()->FightEnd(/*isWin=*/true, /*camp=*/0, -1);
    run.TheClient().Pass(0.5);
    const auto told = std::ranges::find(run.requests, "PK.fightOver", &tour::Run::Request::name);
    ASSERT_NE(told, run.requests.end());
    EXPECT_GT(told->parameters.at("power").to_number<int64_t>(), 0);
    EXPECT_EQ(told->parameters.at("power"), told->parameters.at("enemyPower"));
}

TEST_F(RoomWithRounds, WhenTheTimeIsUpTheWeakerHeroLoses)
{
    NetInGameManager& battle = *NetInGameManager::I();
    battle.SetOtherPlayerAI(/*isStop=*/true);
    for (const int32_t round : { 2, 3 }) {
        const Ref<Player> weaker = battle.player;
        run.Do({ "hurt", "hero", "99" });
        battle.GameRunTime = float(battle.GameCountDown) - 0.5f;
        run.Do({ "counting", "10" });
        run.Do({ "fighting", "30" });
        EXPECT_EQ(battle.battleRound, round);
        EXPECT_FALSE(weaker->object->Active());
        EXPECT_TRUE(battle.HeroesOf(2).front()->object->Active());
    }
}

/// The battle server may call the next round while a slow machine still counts down. Who has fallen meanwhile stands in the room's keys.
TEST_F(RoomWithRounds, ASlowMachineCatchesUp)
{
    NetInGameManager& battle = *NetInGameManager::I();
    const Ref<Player> first = battle.player;
    run.Do({ "slay", "0.4" });
    run.Do({ "counting", "10" });
    run.TheClient().world.Get<Rooms>().SetRoom(
        { { NetInGameManager::CalledRound, 3 }, { NetInGameManager::FallenHeroes, std::vector { first->View()->Id() } } });
    run.Do({ "fighting", "30" });
    EXPECT_EQ(battle.battleRound, 3);
    EXPECT_FALSE(first->object->Active());
    EXPECT_TRUE(battle.player != first && battle.player->object->Active());

    const Ref<Player> second = battle.player;
    run.Do({ "slay", "0.4" });
    run.Do({ "wait", "LadderBegin", "10" }); // the heroes stand there already
    run.TheClient().world.Get<Rooms>().SetRoom({ { NetInGameManager::FallenHeroes, std::vector { second->View()->Id() } } });
    run.Do({ "fighting", "30" });
    EXPECT_FALSE(second->object->Active());
}
