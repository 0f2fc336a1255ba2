#include "core/gameconfig.h"
#include "core/globaldata.h"
#include "core/theworld.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/base/build.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/equipment/rows.h"
#include "data/fights/fightsdata.h"
#include "data/fights/rows.h"
#include "data/gems-items/rows.h"
#include "data/guild/rows.h"
#include "data/heroes/rows.h"
#include "data/maids/rows.h"
#include "data/missions/rows.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/rows.h"
#include "data/skills/rows.h"
#include "game/singleton.h"
#include "platform/values/lists.h"

#include <gtest/gtest.h>

namespace {

/// Tests of values that row classes compute from their columns. The sample tables are open.
class Rows : public testing::Test {
protected:
    Rows() { tables::UseSource(); }

    /// Returns a row with these columns, given as a JSON object.
    template <class Row>
    static Row With(const char* columns)
    {
        Row row;
        ReadRecord(typeid(Row), &row, json::parse(columns));
        return row;
    }

    static std::string Ids(const auto& rows)
    {
        std::vector<int32_t> ids;
        for (const auto& row : rows)
            ids.push_back(row->id);
        return values::Join(ids);
    }

    World world;
    RunningWorld running { world };
};

}

TEST_F(Rows, HeroesFindTheirSkillsByCareer)
{
    const auto skills = [](const char* text, int32_t career) {
        Base_pet hero;
        hero.skillProperty = text;
        return Ids(hero.GetListSkills(career));
    };
    EXPECT_EQ(skills("1:100101,100102|2:100121", 2), "100121");
    EXPECT_EQ(skills("100102,100101,7", 1), "100102,100101"); // no skill has the id 7
    EXPECT_EQ(skills("1:100101|1:100102", 1), "100102");
    EXPECT_EQ(skills("", 1), "");
    EXPECT_THROW(skills("x:100101", 1), std::invalid_argument);

    auto hero = With<Base_pet>(R"({"name":"Red Fox","summon":"1004,,7","aoyifrom":"1:1003,1004|3:1005"})");
    EXPECT_EQ(hero.nameVertical(), "Red\nFox");
    EXPECT_EQ(hero.summonNames(), std::vector<std::string> { "Isolde" });
    EXPECT_EQ(Ids(hero.ListAoyiFrom().at(1)), "1003,1004");
    EXPECT_EQ(Base_career::GetName(2), "Archer");
    GlobalData::I()->currentLanguage(GlobalData::LanguageType::zh_CN);
    EXPECT_EQ(Base_career::GetName(2), "射手"); // the cached list is read again after a change of the language
    GlobalData::I()->currentLanguage(GlobalData::LanguageType::zh_TW);
    EXPECT_EQ(Base_career::GetName(1), "戰士");
    EXPECT_EQ(With<Base_guild_fight>(R"({"name":"风暴门"})").nameVertical(), "风\n暴\n门");
    EXPECT_THROW(With<Base_pet_star_item>(R"({"property":"a|b"})").PropertyBuyLv(2), std::out_of_range);
}

TEST_F(Rows, SkillsKnowWhatTheNextLevelCosts)
{
    auto skill
        = With<Base_skill>(R"({"fight":"-5,3","upneedgold":"100,200,300","upneeditem":"i_1001:3,wh:10|i_1002:05","upgetlv":"10,2.5"})");
    EXPECT_EQ(skill.fightBase(), 0);
    EXPECT_EQ(skill.fightUp(), 3);
    for (const auto& [level, gold] : std::map<int32_t, int32_t> { { 0, 100 }, { 1, 100 }, { 3, 300 }, { 9, 300 } })
        EXPECT_EQ(skill.GoldGet(level), gold) << level;
    EXPECT_EQ(skill.ResourcesGet(1, 1024), "i_1001:3,wh_1024:10");
    EXPECT_EQ(skill.ResourcesGet(2, 1024), "i_1002:5");
    EXPECT_EQ(skill.ExpGet(2), 12);
    skill.type = 5;
    EXPECT_EQ(skill.GoldGet(1), 200);
}

/// A fighter strikes with the greater of its two attack values. So enemies with magic skills need a greater magic attack, or armour would
/// protect against their spells.
TEST_F(Rows, EnemiesStrikeWithTheAttackOfTheirSkills)
{
    constexpr int32_t lv = 25; // all kinds of enemies appear at this level
    for (const auto& enemy : DBH().SelectDB<Base_enemy>("base_enemy"))
        for (const auto& blow : enemy->listAtks()) {
            const Property at(*enemy, lv);
            EXPECT_EQ(blow->atk_type == 1, at.mAtk > at.pAtk) << enemy->name;
        }
}

TEST_F(Rows, PricesGoUpInSteps)
{
    const auto goods = With<Base_box_score_shop>(R"({"info":"1,5,10|1,2,3|100,90,80"})");
    for (const auto& [purchase, step] :
        std::map<int32_t, std::array<int32_t, 2>> { { 1, { 1, 100 } }, { 4, { 1, 100 } }, { 5, { 2, 90 } }, { 12, { 3, 80 } } })
        EXPECT_EQ(goods.numOrScore(purchase), step) << purchase;
    const auto tries = With<Base_copyactivity_num>(R"({"cost":"spar:10,spar:20,gold:50"})");
    EXPECT_EQ(tries.moneyNum(0), 10);
    EXPECT_EQ(tries.moneyNum(7), 50);
    EXPECT_EQ(tries.moneyType(7), "gold");
    EXPECT_EQ(Base_cost_get::GetBase(1, 2)->num, 3);
    EXPECT_EQ(Base_cost_get::GetBase(1, 99)->num, 18);
    EXPECT_FALSE(Base_cost_get::GetBase(77, 1));
}

TEST_F(Rows, StarMissionsNameEnemiesAndSkills)
{
    const auto missions = CopyMission_Vo::ListOf("1#12:enemy_2101#16:3,skill_100101");
    ASSERT_EQ(missions.size(), 3u);
    EXPECT_EQ(missions[0]->info, "Win the fight");
    EXPECT_EQ(missions[1]->info, "Defeat Claw the Elder");
    EXPECT_EQ(missions[2]->info, "Use Lantern Swing 3 times");
    EXPECT_EQ(missions[2]->values, (std::vector<std::string> { "3", "skill_100101" }));
}

TEST_F(Rows, StagesDescribeTheirFights)
{
    const FightsData fights(json::parse(R"({"fights":[{"wave":[
        {"enemys":[{"eid":7,"delay":5},{"eid":8,"delay":"0","boss":1},{"eid":7,"delay":5,"num":3},{"eid":9,"delay":12,"posOffsets":"3,4"}]},
        {"wId":4,"bgm":"Calm","enemys":[],"selfbuildings":[{"eid":1}]}]}, {"wave":[],"isCameraLockEnemy":1,"resources":["fog","rain"]}]})")
            .as_object());
    ASSERT_EQ(fights.listFights.size(), 2u);
    const FightWave& wave = *fights.listFights[0]->listWave[0];
    EXPECT_EQ(wave.parts, (std::vector<float> { 0, 5, 12 }));
    EXPECT_EQ(wave.listEnemy[3]->part, 2);
    EXPECT_EQ(wave.listEnemy[3]->posOffsets, glm::vec3(3, 4, 0));
    EXPECT_EQ(wave.numEnemy, 6);
    EXPECT_EQ(wave.bgm, "BgmBoss0");
    EXPECT_EQ(fights.listFights[0]->bossId(), 8);
    EXPECT_FALSE(fights.listFights[0]->isCameraLockEnemy); // false by default in a tower defence, where the player has buildings
    EXPECT_TRUE(fights.listFights[1]->isCameraLockEnemy);
    EXPECT_EQ(fights.listFights[1]->resources, (std::vector<std::string> { "fog", "rain" }));
    EXPECT_THROW(FightsData(json::parse(R"({"scene":"x"})").as_object()), std::exception);
    for (const auto& stage : DBH().SelectDB<Base_copy>("base_copy"))
        EXPECT_FALSE(stage->fData()->jData()->listFights.at(0)->listWave.empty()) << stage->id;
}

TEST_F(Rows, ModesOpenByTheServersClock)
{
    // 9 January 2026 is a Friday.
    const auto isOpen = [](const char* time, const char* start, const char* end, const char* week = "5") {
        Singleton::Instance()->curServerTime(int32_t(Base_activity::changeTimer(std::string("2026-01-09 ") + time)));
        Base_exercise mode;
        mode.show = 1;
        mode.starttime = start, mode.endtime = end, mode.week = week;
        return mode.isOpenTime() && mode.isOpenWeek();
    };
    EXPECT_TRUE(isOpen("12:00:00", "12.00", "14.30"));
    EXPECT_TRUE(isOpen("14:30:59", "12.00", "14.30"));
    EXPECT_FALSE(isOpen("14:31:00", "12.00", "14.30"));
    EXPECT_TRUE(isOpen("01:59:00", "22.00", "2.00"));
    EXPECT_FALSE(isOpen("12:00:00", "22.00", "2.00"));
    EXPECT_TRUE(isOpen("20:00:00", "8.00,19.00", "9.00,21.00"));
    EXPECT_TRUE(isOpen("03:00:00", "8.00", "8.00"));
    EXPECT_FALSE(isOpen("03:00:00", "8.00", "8.00", "123467"));
    GameConfig::TIMEZONE = 0;
    EXPECT_EQ(Base_activity::changeTimer(" 1970-01-02 00:00:01 "), 86401);
    GameConfig::TIMEZONE = 8;
    EXPECT_EQ(Base_activity::changeTimer("1970-01-02 08:00:00"), 86400);
    EXPECT_THROW(Base_activity::changeTimer("2026-02-30 00:00:00"), std::invalid_argument);
}

TEST_F(Rows, ServerRowsFollowTheirUpdates)
{
    Base_activity activity;
    activity.SetData(json::parse(R"({"id":3,"name":"Fair","time_e":"x","property":"{\"0\":{\"a\":1},\"1\":2}","openType":true})"));
    EXPECT_EQ(activity.propertyDataOnce().at("a"), 1);
    activity.SetData(json::parse(R"({"name":null,"property":"{\"0\":5,\"1\":6}"})"));
    EXPECT_EQ(activity.name, "Fair");
    EXPECT_EQ(activity.openType, 1);
    EXPECT_EQ(activity.propertyDataOnce(), 5);
    EXPECT_THROW(activity.SetData(json::parse(R"({"sort":"1"})")), std::invalid_argument);

    Base_charge charge;
    charge.SetData(json::parse(R"({"id":"7","price":"6.99","showPos":true})"));
    EXPECT_FLOAT_EQ(charge.price, 6.99f);
    EXPECT_TRUE(charge.showPos);

    Base_shop goods;
    EXPECT_THROW(goods.SetData(json::parse(R"({"id":"5","award":"i_1:1","payType":"gold","hot":0,"isShow":1})")), std::invalid_argument);
    const Base_planSnatch snatch("5#i_100:2#300#10#0");
    EXPECT_EQ(snatch.price, 300);
    EXPECT_THROW(Base_planSnatch("5#300#10#0"), std::out_of_range);
}

TEST_F(Rows, ServerSettingsKeepTheirDefaults)
{
    const int32_t highest = GameConfig::PET_LV_MAX;
    Base_init settings;
    settings.SetData(json::parse(R"({"pokeLove":5,"pokeSpar":100,"bossMove":2,"maxUserLv":80,"npcheart":"1,,2",
        "netGameConfig":{"1v1_OfflineMode":"1","offlineModeWaiteTime":"3,9"}})"));
    EXPECT_EQ(settings.gold_equip_coe, 3.5f);
    EXPECT_TRUE(settings.isShowFaceBook);
    EXPECT_EQ(settings.pokeLove, "love:5");
    EXPECT_EQ(settings.pokeSpar, "spar:100");
    EXPECT_EQ(settings.npcheart.size(), 2u);
    EXPECT_EQ(GameConfig::PET_LV_MAX, 80);
    EXPECT_FALSE(GlobalData::I()->netPvePlayMoveIntro);
    EXPECT_TRUE(GlobalData::I()->netGamePVP1v1_OfflineMode);
    EXPECT_EQ(GlobalData::I()->offlineModeWaiteTime, (std::vector<int32_t> { 3, 9 }));
    settings.SetData(json::parse(R"({"netGameConfig":{"offlineModeWaiteTime":""},"blackNum":"7","pokeLove":"i_1:5","pokeSpar":9})"));
    EXPECT_EQ(settings.blackNum, 7);
    EXPECT_EQ(settings.pokeLove + ' ' + settings.pokeSpar, "i_1:5 spar:9");
    GameConfig::PET_LV_MAX = highest;
}

TEST_F(Rows, SmallValuesAndWrongOnes)
{
    EXPECT_EQ(With<Base_achieve>(R"({"name":"# of #","goal":5})").nameRep(), "5 of 5");
    EXPECT_EQ(With<Base_equip>(R"({"star":"/6"})").getStarBigSort(), (Base_equip::Pair { 6, 0 }));
    EXPECT_EQ(With<Base_mission>(R"({"c_num":5,"property":"{\"num\":\"12\"}"})").C_Num(), 12);
    EXPECT_EQ(With<Base_mission>(R"({"c_num":5})").C_Num(), 5);
    EXPECT_EQ(With<Base_exp>(R"({"cost":"0|gold:100,spar:5"})").Cost().at(1), "gold:100,spar:5");
    EXPECT_EQ(With<Base_herotype>(R"({"upType":"1,2","upValue":"1.5","downType":"3","downValue":"0.5"})").GetValue(2), 1.5f);
    EXPECT_EQ(With<Base_herotype>(R"({"downType":"3","downValue":"0.5"})").GetValue(4), 1);
    EXPECT_EQ(With<Base_science_person_lv>(R"({"property":"a|b","property2":"c|d"})").propertyData(1, 1), "d");
    EXPECT_EQ(With<Base_science_person_lv>(R"({"property":"a|b"})").propertyData(2), "");
    EXPECT_EQ(With<Base_maidExp>(R"({"proRole":"{\"pAtk\":50,\"hp\":300}"})").getProInfo(), "Attack +50  Health +300  ");
    EXPECT_EQ(With<Base_skill_open>(R"({"upgrade":2})").InfoSkillIcon(), "Stars: 2");
    EXPECT_EQ(With<Base_skill_open>("{}").InfoTip(), "");
    EXPECT_EQ(With<Base_formula>(R"({"link":"4,5"})").GetLink(false), 5);
    EXPECT_EQ(With<Base_formula>(R"({"link":"4,5,6"})").GetLink(true), -1);
    EXPECT_THROW(With<Base_gem_compose>(R"({"gpoint":"10:1,10:2"})").GemComposeData(), std::invalid_argument);
    EXPECT_THROW(With<Base_buyback>(R"({"cost":"300"})").money(), std::out_of_range);
}
