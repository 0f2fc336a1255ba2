#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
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

/// Counts how often the battle's state is sent.
struct StateCounter : Component {
    void Count(const Ptr<room::Player>&) { ++times; }

    int32_t times = 0;
};

}

DESCRIBE(StateCounter)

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

/// A return costs pearls. Whoever is impatient asks several times, and whoever lacks pearls gets some and asks again.
TEST_F(RoomAgainstABoss, AReturnIsPaidOnceForEachFall)
{
    constexpr uint8_t paid = 2;
    NetInGameManager& battle = *NetInGameManager::I();
    const auto ask = [&](int32_t times) {
        for (int32_t i = 0; i < times; ++i)
            battle.View()->Call(To::Master, "RumqRPC_ResurrectionPlayer", 0, DataPort::user->data->uid, NetInGameManager::MyNumber(),
                battle.player->View()->Id(), paid);
        run.TheClient().Pass(1);
        return std::ranges::count(run.requests, "Relive.relive", &tour::Run::Request::name);
    };
    for (int32_t fall = 0; fall < 2; ++fall) {
        battle.player->DoKill({});
        run.TheClient().Pass(0.2);
        EXPECT_EQ(ask(1), 2 * fall) << "a hero who still falls would stand where nobody can strike it";
        run.Do({ "wait", "waitButton", "10" });
        run.refusals["Relive.relive"] = "Not enough pearls.";
        EXPECT_EQ(ask(1), 2 * fall + 1);
        EXPECT_TRUE(battle.player->IsDied());
        EXPECT_EQ(ask(3), 2 * fall + 2);
        EXPECT_FALSE(battle.player->IsDied());
    }
}

/// The battle server waits for a player who has lost the connection, each time anew.
TEST_F(RoomOfTwo, ShortSilencesDontAddUp)
{
    NetInGameManager& battle = *NetInGameManager::I();
    Rooms& rooms = run.TheClient().world.Get<Rooms>();
    battle.SetOtherPlayerAI(/*isStop=*/true);
    rooms.Me()->user = room::BattleServerUser; // only battle servers watch who is there
    for (int32_t silence = 0; silence < 2; ++silence) {
        rooms.Find(2)->isAway = true;
        run.TheClient().Pass(8);
        rooms.Find(2)->isAway = false;
        run.TheClient().Pass(1);
    }
    EXPECT_FALSE(battle.isGameEnd);
    rooms.Find(2)->isAway = true;
    run.TheClient().Pass(13);
    EXPECT_TRUE(battle.isGameEnd);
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

/// Otherwise somebody who comes and goes could cover the others' fight with notices.
TEST_F(RoomOfTwo, NoticesAboutOnePlayerHaveAnEnd)
{
    RoomListener& battle = *NetInGameManager::I();
    NetInGameManager::I()->SetOtherPlayerAI(/*isStop=*/true);
    const Ptr<room::Player> other = run.TheClient().world.Get<Rooms>().Find(2);
    other->isAway = true;
    int32_t shown = 0;
    for (int32_t i = 0; i < 15; ++i) {
        battle.OnPlayerLeft(other);
        run.TheClient().Pass(0.5);
        shown += run.FindText("Corvo has lost connection.") ? 1 : 0;
        run.TheClient().Pass(3);
    }
    EXPECT_EQ(shown, 10);
}

/// Without this, deaths by poison or traps would count for nobody.
TEST_F(RoomOfTwo, WhoeverStruckLastHasKilledWhomPoisonTakes)
{
    NetInGameManager& battle = *NetInGameManager::I();
    run.Do({ "fight", "6" });
    battle.HeroesOf(2).front()->DoKill({});
    run.TheClient().Pass(1);
    EXPECT_EQ(battle.myNetPlayerInfo()->killTimes, 1);
}

/// Otherwise a cheat could make the battle server send without end, and slow the fight down for all.
TEST_F(RoomOfTwo, WhoeverAsksAllTheTimeGetsTheStateOncePerSecond)
{
    NetInGameManager& battle = *NetInGameManager::I();
    const Ref<StateCounter> sent = run.TheClient().world.Create("counter")->Add<StateCounter>();
    battle.missed.Add(*sent, &StateCounter::Count);
    for (int32_t i = 0; i < 50; ++i) {
        battle.View()->Call(To::Master, "RumqRPC_TellMissed");
        run.TheClient().Pass(0.1);
    }
    EXPECT_NEAR(sent->times, 5, 1);
    run.TheClient().Pass(5);
    EXPECT_NEAR(sent->times, 6, 1) << "nobody asks any more";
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
