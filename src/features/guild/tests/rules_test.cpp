/*
 * Feeds small server replies as JSON into the data ports and compares what the guild fight map and
 * the guild boss make of them with expected values. The cases sit at the edges of each rule, so a
 * shifted limit shows up at the exact case. One test puts a stub in place of the server's answers,
 * because it is only about the line-up that is chosen on the way to a fight.
 */
#include "data/fights/fightstart.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "data/heroes/port.h"
#include "features/guild/model/guildboss.h"
#include "features/guild/model/war.h"
#include "testing/ports.h"

// Tests of the rules for guild fights that screens use.

namespace {

using Phase = User_guild_fight_period::Phase;

class GuildFights : public PortsTest { };

TEST_F(GuildFights, ACityTellsWhyNobodyCanEnter)
{
    Load(R"({ "updateUser": { "gid": 5 }, "user_guild_fight_period": { "id": 3, "bout": 1, "city": 2 },
        "user_guild_fight_city": [{ "gid": 4, "city": 1, "point": 3 }, { "gid": 5, "city": 1, "point": 8 }] })");
    const auto city = [](int32_t id, int32_t sort, int32_t phase) {
        const auto row = New<Base_guild_fight>();
        row->id = id;
        row->openSort = sort;
        return GuildFightMapCell_VO(row, phase, 2);
    };
    constexpr int32_t notOpen = 18536, isTaken = 18537, isFree = 18538, isCounting = 18539;
    // A refusal of 0 means that the city can be entered. City 1 has rows of two guilds in the
    // loaded data and counts as taken, while city 9 has the same sort but no rows and counts as
    // free.
    const struct {
        int32_t id, sort, phase, refusal;
    } cases[] { { 3, 3, Phase::Fighting, notOpen }, { 1, 1, Phase::Fighting, isTaken }, { 9, 1, Phase::Fighting, isFree },
        { 2, 2, Phase::Over, notOpen }, { 2, 2, Phase::Waiting, notOpen }, { 2, 2, Phase::Ready, 0 }, { 2, 2, Phase::Fighting, 0 },
        { 2, 2, Phase::Counting, isCounting } };
    for (const auto& each : cases)
        EXPECT_EQ(city(each.id, each.sort, each.phase).Refusal(), each.refusal) << each.id << " in phase " << each.phase;
    // Guild 5 leads with 8 points against 3, and it is also the player's guild, so both fields
    // tell of the same row.
    EXPECT_EQ(city(1, 1, 0).cityFirst->gid, 5);
    EXPECT_EQ(city(1, 1, 0).cityMy->point, 8);
}

TEST_F(GuildFights, BossesOpenOneAfterTheOther)
{
    // The first boss has no life left, which opens the second. That one still has 35, so the third
    // stays closed.
    Load(R"({ "user_guild": { "id": 5, "bossblood": "0,35,100" } })");
    EXPECT_TRUE(GuildBoss::IsOpen(0));
    EXPECT_TRUE(GuildBoss::IsOpen(1));
    EXPECT_FALSE(GuildBoss::IsOpen(2));
    EXPECT_EQ(GuildBoss::LifeLeft(1), 35);
    EXPECT_EQ(GuildBoss::LifeLeft(7), 100) << "the server doesn't tell of that one";
}

TEST_F(GuildFights, BossesAndStagesAreFoughtWithTheUsualLineUp)
{
    SocketController::answersOffline = [](std::string_view, const json::object&, const SocketController::Answered& done) {
        Guard(nullptr, "the fight, whose scene isn't here", [&] { done({}); });
        return true;
    };
    for (const bool isStage : { false, true }) {
        // Set again in each round, as the first round leaves NORMAL behind and the second would
        // then pass without doing anything.
        DataPort::pet->currFormation = FormationType::REWARD; // the player has looked at the line-up for bounties
        if (isStage)
            New<FightStartCommon>();
        else
            GuildBoss::Fight(GuildBoss::Chain().front());
        EXPECT_EQ(DataPort::pet->currFormation, FormationType::NORMAL) << isStage;
    }
}

TEST_F(GuildFights, TheBossRestsForTheLastQuarterOfTheServersDay)
{
    // The closed time includes its first second, 900 before midnight, and excludes midnight
    // itself.
    constexpr int32_t midnight = 1'799'942'400; // midnight on the server, which is eight hours ahead of UTC
    EXPECT_FALSE(GuildBoss::IsClosed(midnight - 901));
    EXPECT_TRUE(GuildBoss::IsClosed(midnight - 900));
    EXPECT_TRUE(GuildBoss::IsClosed(midnight - 1));
    EXPECT_FALSE(GuildBoss::IsClosed(midnight));
}

}
