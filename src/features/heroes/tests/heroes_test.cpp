#include "data/base/dbhandle.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runeport.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/vipport.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/social/titleport.h"
#include "data/social/titlerecords.h"
#include "features/heroes/model/fusion.h"
#include "platform/values/lists.h"
#include "testing/ports.h"

class HeroesTest : public PortsTest {
protected:
    static std::string Names(const PetPort::Heroes& heroes) { return PetPort::GetPidStr(heroes); }
    static Ptr<User_pet> Hero(int32_t pid) { return DataPort::pet->GetUserPetPID(pid); }
};

TEST_F(HeroesTest, WhoFightsFollowsTheLineUp)
{
    struct Case {
        const char *lineup, *fight, *helps;
    };
    Enter("known");
    for (const auto& [lineup, fight, helps] :
        { Case { "1001,1002,1003,1004", "1001,1002,1003", "1004" }, { "1001,0,1003,0", "1001,1003", "" }, { "0,0,0,0", "1001", "" },
            { "", "1001", "" }, { "1002,9999,1003,0", "1002,1003", "" } }) {
        Load(json::object { { "user", { { "adventureFormation", lineup } } } });
        EXPECT_EQ(Names(DataPort::pet->GetUserPetsForFight()), fight) << lineup;
        EXPECT_EQ(Names(DataPort::pet->GetUserPetsForFightFollow()), helps) << lineup;
    }
}

TEST_F(HeroesTest, CardsSummonRaiseAndFeedAHero)
{
    Enter("anna");
    AnswerRequestsOf("anna");
    server::Player& anna = client.game.Find("anna");
    constexpr int32_t pid = 1003;
    const auto& row = DataPort::pet->SelectFirstBase(pid);
    anna.Give(fmt::format("pf_{}:{}", pid, row->need + 10));
    anna.Give("i_1000:20");
    Enter("anna");
    ASSERT_TRUE(Hero(pid));
    for (const auto& [cards, isEnough] : { std::pair(row->need - 1, false), std::pair(row->need, true), std::pair(row->need + 10, true) }) {
        Hero(pid)->card = cards;
        EXPECT_EQ(PetPort::IsPetCanCallUp(*Hero(pid)), isEnough) << cards;
    }
    ASSERT_TRUE(DataPort::pet->CallPetToAPI(pid, {}));
    EXPECT_EQ(Hero(pid)->lv, 1);
    EXPECT_EQ(Hero(pid)->card, 10);
    EXPECT_EQ(Hero(pid)->Skills().size(), 4u) << "ready for a battle";
    EXPECT_FALSE(DataPort::pet->CallPetToAPI(pid, {})) << "nothing is sent for who is here";

    const int32_t before = Hero(pid)->FightPower();
    SocketController::api("Pet.Upgrow", { { "pid", pid } });
    EXPECT_EQ(Hero(pid)->grow, 2);
    EXPECT_GT(Hero(pid)->FightPower(), before);
    EXPECT_LT(Hero(pid)->card, 10);

    anna.Record("user")["lv"] = 9;
    SocketController::api("Pet.UpPetLv", { { "id", Hero(pid)->id }, { "iid", "1000" }, { "num", "20" } });
    EXPECT_GT(Hero(pid)->lv, 1);
    EXPECT_LE(Hero(pid)->lv, 9);
}

TEST_F(HeroesTest, AnotherPlayersHeroDrawsOnWhatCameWithIt)
{
    Enter("known");
    const json::object player = json::parse(R"({ "uid": 55, "name": "Wren", "lv": 40, "coe": "1,1,1,1,1", "pets": [
        { "id": 9, "uid": 55, "pid": 1002, "lv": 30, "grow": 3, "upgrade": 0, "blood": 100, "rune": "0,0", "card": 0, "position": 1, "revival": 0, "exp": 0,
          "property": "", "skillnormal": "1:9,9,9,9#0,1,2,3", "skillaoyi": "1:0#0", "skillawake": "1:0,0,0#0,0,0" },
        { "pid": 99999 } ] })")
                                    .as_object();
    const PetPort::Heroes heroes = OtherHeroes::GetUserPetsFromJson(player);
    ASSERT_EQ(heroes.size(), 1u) << "nobody knows the other one";
    EXPECT_FALSE(heroes[0]->IsPlayer());
    EXPECT_GT(heroes[0]->FightPower(), 0);
    EXPECT_EQ(Hero(1002)->uid, DataPort::user->data->uid) << "the player's own is somebody else";
}

/// Tests special cases of the rules.
TEST_F(HeroesTest, WhatCountsForAttributesAndPower)
{
    Enter("known");
    json::object row = json::parse(
        R"({ "id": 9, "uid": 55, "pid": 1002, "lv": 30, "grow": 3, "upgrade": 0, "blood": 100, "rune": "0,0", "card": 0, "position": 0,
        "revival": 0, "exp": 0, "property": "", "skillnormal": "1:9,9,9,9#0,1,2,3", "skillaoyi": "1:0#0", "skillawake": "1:0,0,0#0,0,0" })")
                           .as_object();
    const auto robot = NewRecord<User_pet>(row);
    const float attack = robot->Property().pAtk, health = robot->Property().hp;
    robot->isRobot = true;
    robot->coe = "2,1,1,1,1";
    EXPECT_FLOAT_EQ(robot->Property().pAtk, 2 * attack);
    EXPECT_FLOAT_EQ(robot->Property().hp, health);
    robot->fightRobot = 5000;
    EXPECT_EQ(robot->FightPower(), 5000);

    const auto preview = New<User_pet>();
    preview->SetEmptyData(1002);
    EXPECT_EQ(preview->lv, 0);
    EXPECT_EQ(preview->Skills().size(), 4u) << "at level 1, to look at";

    User_pet& own = *Hero(1002);
    const int32_t power = own.FightPower();
    own.aoyistatus = 1;
    own.UpdateData();
    EXPECT_EQ(own.aoyistatus, 1) << "what was paid for stays open";
    EXPECT_EQ(own.FightPower(), power);
    EXPECT_TRUE(DataPort::pet->GetRoleMain()->AutoReleaseSkill().empty());
}

TEST_F(HeroesTest, HeroesOfOthersComeFromTheServer)
{
    Enter("known");
    AnswerRequestsOf("known");
    Ptr<User_pet> hero;
    const auto found = [&](Ptr<User_pet> one) { hero = std::move(one); };
    OtherHeroes::GetFighertUserPets(200'001, 0, found);
    ASSERT_TRUE(hero);
    EXPECT_TRUE(hero->IsRole());
    EXPECT_GT(hero->Skills().size(), 3u);
    EXPECT_GT(hero->FightPower(), 0);
    OtherHeroes::GetFighertUserPets2(200'001, 1002, found);
    EXPECT_EQ(hero->pid, 1002);

    Ptr<FightPlayerVO> robot;
    OtherHeroes::GetRobotPlayer([&](Ptr<FightPlayerVO> one) { robot = std::move(one); });
    ASSERT_TRUE(robot);
    EXPECT_EQ(robot->listUserPets.size(), 3u);
    EXPECT_GT(robot->fight, 0);
}

TEST_F(HeroesTest, PartsOfOneHeroMakeASet)
{
    Load(R"({ "user_pet_star_item": [ { "id": 1, "uid": 7, "sid": 10041, "pos": 1, "refine_lv": 0, "add_success": 0 },
        { "id": 2, "uid": 7, "sid": 10042, "pos": 2, "refine_lv": 1, "add_success": 0 },
        { "id": 3, "uid": 7, "sid": 10043, "pos": 0, "refine_lv": 0, "add_success": 0 } ] })");
    const PetStarPort::Parts worn = PetStarPort::GetEquip(DataPort::petStar->GetUserAll());
    ASSERT_EQ(worn.size(), 2u);
    EXPECT_EQ(PetStarPort::GetEquipProperty(worn).at(0)->num, 2);
    EXPECT_EQ(PetStarPort::GetPropertyAll(worn, StarProperty::Add).hp, 240 + 360 + 200) << "two parts, and what two give together";
}

TEST_F(HeroesTest, SixCardsOfAQualityMakeOneOfTheNext)
{
    EXPECT_EQ(fusion::Fusions({ 0, 0, 13, 0, 0, 0 }, 2), 2);
    EXPECT_EQ(fusion::Fusions({ 0, 36, 0, 0, 0, 0 }, 2), 1) << "what comes out goes in again";
    EXPECT_EQ(fusion::Fusions({ 0, 0, 0, 0, 0, 60 }, 5), 0);
}

TEST_F(HeroesTest, OnlySoManyHeroesAreNamedInADay)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("pf_1003:200,gold:900000");
    const auto fuse = [&](int32_t times, int32_t wished, const char* cards = "1003:1,1003:1,1003:1,1003:1") {
        return client.game.Ask("anna", "FurnaceNew.ordinaryFuse", { { "cardlist", cards }, { "num", times }, { "assignation", wished } })
            .reply;
    };
    const int32_t wished = fusion::Candidates(DataPort::pet->SelectFirstBase(1003)->quality, { 1003 }).at(0)->id;
    const int32_t limit = DataPort::vip->SelectFirstBase(1)->melting_num;
    EXPECT_FALSE(fuse(limit + 1, wished).contains("addWards"));
    EXPECT_FALSE(fuse(1, wished, "1003:1,1003:1,1003:1").contains("addWards")) << "three cards bring somebody by chance";
    EXPECT_TRUE(fuse(limit, wished).contains("addWards"));
    EXPECT_FALSE(fuse(1, wished).contains("addWards"));
    EXPECT_TRUE(fuse(1, 0).contains("addWards")) << "whoever may come out is no choice";
    const int64_t left = anna.Has("pf_1003");
    fuse(20, 0);
    EXPECT_EQ(anna.Has("pf_1003"), left - 80) << "somebody else comes out";
}

TEST_F(HeroesTest, WhoJoinsBringsItsBondsAndKeepsWhatWasCollected)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Record("user")["lv"] = 30;
    anna.Give("wh_1004:7,p_1004:1,p_1029:1");
    EXPECT_EQ(anna.Has("wh_1004"), 7);
    for (const int32_t pid : { 1004, 1029 })
        anna.Row("user_pet", pid, "pid")["grow"] = 3;
    client.game.Ask("anna", "Pet.exchangeRole", { { "pid", anna.Has("roleId") == 1001 ? 3000 : 1001 } });
    EXPECT_EQ(values::Entry(anna.Record("user_fetters")["lv"].as_string(), 8), "1") << "three voices, one sea";
}

TEST_F(HeroesTest, RunesFillSlotsOnceThereAreEnough)
{
    Enter("known");
    User_pet& hero = *Hero(1002);
    const auto tier = DataPort::rune->SelectFirstBaseRuneUpgrade(hero.upgrade + 1, hero.BasePet()->heroType);
    hero.rune.assign(6, "0");
    const auto held = DataPort::rune->getUserRune(tier->runeIdList()[0]);
    ASSERT_TRUE(held);
    held->num = tier->runeNumList()[0];
    EXPECT_EQ(PetPort::RuneSlotOf(hero, 0), PetPort::RuneSlot::CanWear);
    --held->num;
    EXPECT_NE(PetPort::RuneSlotOf(hero, 0), PetPort::RuneSlot::CanWear);
    hero.rune[0] = std::to_string(tier->runeIdList()[0]);
    EXPECT_EQ(PetPort::RuneSlotOf(hero, 0), PetPort::RuneSlot::Nothing) << "it is worn";
}

TEST_F(HeroesTest, ASecondMainRoleFightsInTheFirstOnesPlaces)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:20000");
    constexpr int32_t first = 1001, second = 3000;
    for (int joinsAndPlays = 0; joinsAndPlays < 2; ++joinsAndPlays)
        client.game.Ask("anna", "Pet.exchangeRole", { { "pid", second } });
    EXPECT_EQ(anna.Record("user")["adventureFormation"], "3000,1002,0,0");
    EXPECT_EQ(anna.Row("user_pet", second, "pid")["position"], 1);
    EXPECT_EQ(anna.Row("user_pet", first, "pid")["position"], 0);
    EXPECT_TRUE(anna.HasRow("user_equip", second, "position")) << "nobody comes naked";
    anna.Give("exp:5000");
    for (const int32_t role : { first, second })
        EXPECT_EQ(anna.Row("user_pet", role, "pid")["lv"], anna.Has("lv"));
    const json::object reply
        = client.game.Ask("anna", "Formation.SetFormation", { { "keystr", "adventureFormation" }, { "posstr", "0,0,0,0" } }).reply;
    EXPECT_TRUE(reply.contains("err1")) << "somebody has to fight";
}

TEST_F(HeroesTest, TheOtherMainRoleShowsThePowerThatItHasOncePlayed)
{
    AnswerRequestsOf("known");
    constexpr int32_t second = 3000;
    Enter("known");
    SocketController::api("Pet.exchangeRole", { { "pid", second } }); // the second role joins the player
    const auto power = [] { return Hero(second)->FightPowerNow(); };
    const int32_t shown = power();
    SocketController::api("Pet.exchangeRole", { { "pid", second } }); // the player now plays the second role
    ASSERT_EQ(DataPort::pet->GetRoleMain()->pid, second);
    EXPECT_EQ(power(), shown);
}

/// Only the highest earned title of each chain counts, whether it is worn or not.
TEST_F(HeroesTest, EarnedTitlesStrengthenAllHeroes)
{
    struct Case {
        const char* rows;
        float hp;
    };
    Enter("known");
    const float before = Hero(1002)->Property().hp - DataPort::title->GetOwnUserProperty().hp;
    for (const auto& [rows, hp] : { Case { R"([])", 0 }, Case { R"([[101,1],[102,0]])", 200 }, Case { R"([[101,1],[102,1],[103,0]])", 400 },
             Case { R"([[201,1],[202,0],[61,1],[211,0]])", 1000 }, Case { R"([[201,1],[202,1],[301,1],[302,0]])", 600 } }) {
        DataPort::title->user_title_manager->Destroy();
        json::array titles;
        const json::value all = json::parse(rows);
        for (const json::value& row : all.as_array())
            titles.push_back({ { "tid", row.at(0) }, { "status", row.at(1) }, { "isGet", 1 } });
        Load(json::object { { "user_title", titles } });
        EXPECT_EQ(DataPort::title->GetOwnUserProperty().hp, hp) << rows;
        if (!titles.empty())
            EXPECT_FLOAT_EQ(Hero(1002)->Property().hp, before + hp) << rows;
    }
}

/// The page with a hero's attributes has its own, shorter texts for skills.
TEST_F(HeroesTest, SkillsAreListedAsTheyAre)
{
    for (const auto& listed : DBH().SelectDB<Base_pet_skill>("base_pet_skill")) {
        const auto skill = DBH().SelectFirstDB<Base_skill>("base_skill", "name = ?", "", { listed->name });
        ASSERT_TRUE(skill) << listed->name;
        EXPECT_EQ(std::to_string(skill->id / 100), listed->id) << listed->name;
        EXPECT_TRUE(listed->info.ends_with(fmt::format("Cooldown: {}\u00a0s.", skill->cd))) << listed->name;
    }
}
