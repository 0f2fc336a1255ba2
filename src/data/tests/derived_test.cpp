#include "data/activities/signrecords.h"
#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/records.h"
#include "data/guild/personalrecords.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/warrecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/missions/records.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/matchrecords.h"
#include "data/pvp/rows.h"
#include "data/skills/records.h"
#include "data/social/rows.h"
#include "data/social/titlerecords.h"
#include "game/singleton.h"
#include "testing/game.h"

#include <fstream>
#include <unistd.h>

namespace {

/// Records whose tables have only a few rows, written by this class.
class RecordsOverTables : public GameTest {
protected:
    RecordsOverTables()
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "content");
        for (const auto& [table, rows] : std::initializer_list<std::pair<const char*, const char*>> {
                 { "base_equip",
                     "id\tquality\ttype\tgrade\tstar\tstrength\tproperty\tpropertyUp\tprice\n"
                     "7\t3\t2\t1\t1\t1\t{\"hp\":100}\t{\"hp\":10}\tgold:5\n" },
                 { "base_equip_lv", "id\tquality\tslot\tgrow\n1\t3\t2\t2\n" },
                 { "base_equip_refine", "id\tquality\trank\texp\tcoe\n1\t3\t1\t100\t0.1|0.2|0.3|0.4|0.5\n" },
                 { "base_equip_exp", "lv\tstar\tstrength\texp\taddexp\n1\t1\t1\t10\t3\n2\t1\t1\t20\t4\n" },
                 { "base_gem", "id\tproperty\n5012\t{\"pAtk\":5}\n" },
                 { "base_item", "id\ttype\tproperty\n8\t6\t{\"exp\":120,\"type\":2,\"multiple\":\"1.5\"}\n" },
                 { "base_skill",
                     "id\tdata_type\tdata\tdata_up\tcd\tbuffIds\tinfo\n"
                     "1\t0\t0.5\t0.1\t8\t2\t#s_atk# in #s_cd#\n3\t2\t1\t0\t0\t\t#s_atk#\n" },
                 { "base_skill_buff",
                     "id\tratio\tduration\tdata\tdata_up\tinfo\n"
                     "2\t0.25\t\t{\"x\":10,\"kind\":\"fire\",\"y\":1}\t{\"x\":2,\"kind\":\"ice\"}\t#ratio#% #x# #kind# #z#\n" },
                 { "base_guild_boss", "id\tsort\tblood\n5\t1\t30,60,90\n" }, { "base_guild_science", "id\tcount\n3\t10,20,30,40,50\n" },
                 { "base_dress",
                     "id\tsex\texpirydays\tproperty\tcollectProperty\n"
                     "5\t0\t-1\t{\"hp\":10}\t{\"hp\":7}\n6\t1\t-1\t{\"hp\":100}\t{\"hp\":70}\n" },
                 { "base_guild_craps", "type\tvalue\nCRAPS_TIMES\t5\n" }, { "base_pk_match_exp", "lv\texp\n2\t100\n1\t0\n3\t300\n" },
                 { "base_ride", "id\tisShow\tproperty\tpropertyUp\tpropertyGradeUp\n4\t1\t{\"hp\":1000}\t{\"hp\":1}\t{\"hp\":100}\n" },
                 { "base_ride_exp", "grow\tlv\n21\t10\n31\t11\n" }, { "base_title", "id\tname\n1\tNovice\n2\tHero\n" },
                 { "base_exp", "lv\texp2\n11\t900\n" },
                 { "base_pet",
                     "id\tisShow\tlead\tcareer\thp\thpAdvanceRate\tskillProperty\tskillAoyiProperty\tskillAwakeProperty\n"
                     "1002\t1\t0\t2\t100\t10\t1:1|2:1,3\t2:1\t1:3\n1003\t1\t1\t2\t100\t10\t\t\t\n" },
                 { "base_grow", "grow\tgrowUp\n6\t1.5\n" }, { "base_power_award", "lv\taward\n4\t{\"hp\":1000}\n" },
                 { "base_game_data", "name\tdata\npropertyCoefficient3\t2,0,0,0,0,0,0,0,0,50\n" } })
            std::ofstream(folder / "content" / (std::string(table) + ".tsv")) << rows;
        tables::Build({ folder / "content" }, folder / "tables.db");
        DBH().Open(folder / "tables.db");
        Singleton::Instance()->curServerTime(now);
        DataPort::Reset(); // removes the data of earlier tests
        DataPort::user->Load(json::parse(R"({"uid":100,"gid":1,"tid":2,"lv":10})"));
    }

    ~RecordsOverTables() override { std::filesystem::remove_all(folder); }

    template <class T> static Ptr<T> Row(std::string_view row) { return NewRecord<T>(json::parse(row)); }

    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("records-{}", getpid());
    static constexpr int32_t now = 1'800'000'000;
};

}

TEST_F(RecordsOverTables, APieceDrawsOnItsRowGemsAndLevel)
{
    const auto piece = Row<User_equip>(R"({"id":1,"uid":100,"eid":"7","lv":11,"energy":50,"rank":1,"position":0,"gem":"5012,1",
        "exp":4,"growth":"2,150,0|-1,0,0|9,30,1"})");
    EXPECT_EQ(piece->GemData(), (User_equip::Gemslots { "5012", "1", "0" }));
    EXPECT_TRUE(piece->HasEmptySlot());
    EXPECT_EQ(piece->Property().hp, 200);
    EXPECT_EQ(piece->Property().pAtk, 5);
    EXPECT_FLOAT_EQ(piece->RankCoefficient(), 0.3f) << "half of the way is the third step";
    EXPECT_EQ(piece->TotalExp(), 34);
    ASSERT_EQ(piece->DicUserEquipGrow().size(), 1u) << "two lines at this quality, one of them empty";
    EXPECT_EQ(piece->DicUserEquipGrow()[0]->GetProperty().pAtk, 150);
    EXPECT_EQ(piece->sellValue(), "e_7");

    const auto ball = New<User_item>(8, 3);
    EXPECT_EQ(ball->EquipStrengthenExp(), 120);
    EXPECT_EQ(ball->EquipStrengthenPartExpEx(), 1.5f);
    EXPECT_TRUE(piece->IsEquipStrengthenTypeSame(*ball));

    piece->SetData(json::parse(R"({"id":1,"uid":100,"eid":7,"lv":1,"energy":0,"rank":0,"position":0,"gem":"","exp":4})"));
    EXPECT_EQ(piece->Property().hp, 100);
    EXPECT_EQ(piece->RankCoefficient(), 0);
    EXPECT_EQ(piece->TotalExp(), 4);
}

TEST_F(RecordsOverTables, SkillsAreDescribedAtTheirLevel)
{
    User_skill skill(3, 0, 1, 1);
    EXPECT_TRUE(skill.Info().starts_with("<color=yellow>70%</color> in <color=yellow>8")) << skill.Info();
    EXPECT_EQ(skill.BuffInfo(), "<color=yellow>25</color>% <color=yellow>14</color> <color=yellow>fire</color> #z#  ");
    EXPECT_EQ(skill.UserSkillBuffs()[0]->Duration(), -1);
    EXPECT_EQ(User_skill(1, 0, 3, 1).Info(), "#s_atk#");
    EXPECT_EQ(User_skill(1, 0, 99, 1).Info(), "");
    EXPECT_EQ(User_skill(1, 0, 99, 1).CD(), -1);

    User_skill_buff other(1, 2);
    other.ReSetData(R"({"x":7})");
    EXPECT_EQ(other.Values().At("x").to_number<float>(), 7);
    EXPECT_EQ(User_skill_buff(1, 2).Values().At("x").to_number<float>(), 10) << "the table's row is everybody's";
}

TEST_F(RecordsOverTables, AHerosPowerComesFromLevelGrowthAndSkills)
{
    const char* row = R"({"id":1,"uid":100,"pid":1002,"lv":3,"grow":6,"upgrade":0,"blood":"100","rune":"0,0","card":0,"position":0,
        "revival":0,"exp":0,"property":"","skillnormal":"1:9|2:2,0#1,0","skillaoyi":"2:4#1","skillawake":"1:0"})";
    const Ptr<User_pet> hero = Row<User_pet>(row);
    EXPECT_EQ(hero->Property().hp, 180); // (100 + 2 levels of 10) x 1.5
    ASSERT_EQ(hero->Skills().size(), 3u) << "of its own career, with the ultimate that is put on";
    EXPECT_TRUE(hero->Skills()[1]->useless);
    EXPECT_EQ(hero->SkillsAoyi().at(0)->lv, 4);
    DataPort::user->data->fightlv = 4;
    EXPECT_EQ(hero->FightPower(), 360);

    hero->position = 1;
    EXPECT_EQ(hero->FightPower(), 360) << "kept until somebody says what changed";
    hero->UpdateData({ "pet1002" });
    EXPECT_EQ(hero->FightPower(), 2360);

    const Ptr<User_pet> copy = hero->Copy();
    copy->lv = 0;
    EXPECT_EQ(copy->Property().hp, 100);
    User_pet empty;
    empty.SetEmptyData(1002);
    EXPECT_EQ(empty.skillNormal, "1:1#0|2:1,1#0,0");
}

TEST_F(RecordsOverTables, AMountRisesToTheNextStarEachTenthLevel)
{
    const struct {
        int32_t lv, grow;
        float now, next;
    } cases[] = { { 7, 0, 1206, 1207 }, { 10, 20, 1209, 1309 }, { 10, 30, 1209, 1310 }, { 10, 40, 1209, 1309 } };
    for (const auto& [lv, grow, current, next] : cases) {
        User_ride ride;
        ride.SetData(json::object { { "rid", 4 }, { "lv", lv }, { "grow", grow }, { "starAdd", 2 } });
        EXPECT_EQ(ride.Property().hp, current) << lv << " " << grow;
        EXPECT_EQ(ride.PropertyNextLV().hp, next) << lv << " " << grow;
    }
}

TEST_F(RecordsOverTables, CostumesGiveToAllHeroesWhatFitsTheMainRole)
{
    DataPort::dress->Load(json::parse(R"([{"did":5,"isgain":true,"isequip":true},{"did":6,"isgain":true}])"));
    EXPECT_EQ(User_dress::PerminentProperty().hp, 0) << "there is no main role yet";
    DataPort::user->Load(json::parse(R"({"roleId":1003})"));
    DataPort::pet->Load(json::parse(R"({"id":1,"uid":100,"pid":1003,"lv":3,"grow":6,"upgrade":0,"blood":"100","rune":"0,0","card":0,
        "position":0,"revival":0,"exp":0,"property":"","skillnormal":"","skillaoyi":"","skillawake":""})"));
    DataPort::pet->UpdateRolePet({ "pet1003" });
    EXPECT_EQ(User_dress::PerminentProperty().hp, 17);

    DataPort::dress->LoadUserLimit(json::parse(R"([{"discount":10},{"discount":"30"},{"discount":20}])"));
    EXPECT_EQ(DataPort::dress->userDressDiscount->discount, 30);
}

TEST_F(RecordsOverTables, AGuildBossPaysForEachStageOnce)
{
    User_guild guild;
    guild.SetData(json::parse(R"({"bossblood":"100,40","slv":"3,0,5","sexp":"10,0","manitoTime":-1500,"embrave":"112,13"})"));
    for (const auto& [states, wanted] :
        std::initializer_list<std::pair<const char*, bool>> { { "1|1,0,0", true }, { "0|1,1,0", false }, { "0", false }, { "", false } }) {
        DataPort::guild->userGuildBoss = Row<User_guild_boss>(fmt::format(R"({{"bossaward":"{}"}})", states));
        EXPECT_EQ(guild.GetAwardInfo(5), wanted) << states;
    }
    EXPECT_EQ(guild.ListGuildScience().at(2)->sid, 3);
    EXPECT_EQ(guild.ListGuildScience().at(2)->exp, 0) << "a list that is too short";
    EXPECT_EQ(guild.GetUserGuildScience(GuildScienceType::MEMBER), nullptr);
    EXPECT_FALSE((User_guild_science { 3, 4 }).IsLvTop());
    EXPECT_TRUE((User_guild_science { 3, 5 }).IsLvTop());
    EXPECT_EQ(guild.manitoTime, -1);
    EXPECT_FALSE(guild.HasEmbraved(12));
}

TEST_F(RecordsOverTables, LevelsAndCountsAreWorkedOut)
{
    const auto match = Row<User_pk_match>(R"({"id":1,"uid":1,"win":"1:5,2:3","totalnum":"","exp":"1:0,2:250,3:300,4:500"})");
    EXPECT_EQ(match->GetWin(2), 3);
    EXPECT_EQ(match->GetWin(3), 0);
    for (const auto& [career, lv] : std::initializer_list<std::pair<int32_t, int32_t>> { { 1, 1 }, { 2, 2 }, { 3, 3 }, { 4, 3 } })
        EXPECT_EQ(match->CurrBaseByCareer(career)->lv, lv) << career;
    const ExpInfo bar = User_pk_match::GetExpInfo(150);
    EXPECT_EQ((std::vector { bar.lv, bar.max, bar.exp }), (std::vector { 2, 300, 50 }));

    for (const auto& [num, left] : std::initializer_list<std::pair<int32_t, int32_t>> { { 3, 4 }, { 7, 0 }, { 9, 0 } })
        EXPECT_EQ(Row<User_gameGuess>(fmt::format(R"({{"num":{},"extraNum":2}})", num))->GetLeastCount(), left);

    for (const auto& [ago, days] : std::initializer_list<std::pair<int32_t, int32_t>> { { 0, 1 }, { 86400, 1 }, { 86401, 2 } })
        EXPECT_EQ(Row<User_buyback>(fmt::format(R"({{"stime":{}}})", now - ago))->Days(), days);

    const auto sign = Row<User_sign>(R"({"statusWeek":"1,1,3,0","statusMonth":"1,1,0,3"})");
    EXPECT_EQ(sign->weekSignNum, 2);
    EXPECT_EQ(sign->mthSignNum, 3);
    EXPECT_FALSE(sign->GetHasBuLingBuyMth()) << "the open day lies behind the first three";
    EXPECT_EQ(sign->GetStatusWeekBuyDay(5), -1);

    User_guild_fight_period period;
    period.SetData(json::object { { "fight_stime", now + 600 }, { "fight_etime", now + 1600 }, { "prize_time", now + 2600 } });
    const struct {
        int32_t after;
        User_guild_fight_period::Phase phase;
    } phases[] = { { -1, User_guild_fight_period::Waiting }, { 0, User_guild_fight_period::Ready },
        { 600, User_guild_fight_period::Fighting }, { 1600, User_guild_fight_period::Counting }, { 2600, User_guild_fight_period::Over } };
    for (const auto& [after, phase] : phases) {
        Singleton::Instance()->curServerTime(now + after);
        EXPECT_EQ(period.statusTime(), phase) << after;
    }
}

TEST_F(RecordsOverTables, TitlesAreKeptOncePerKind)
{
    User_title_Manager titles;
    titles.SetData(json::parse(
        R"([{"tid":2,"status":1,"isGet":1,"progress":1},{"tid":9,"status":0},{"tid":1},{"tid":2,"status":1,"isGet":1,"progress":5}])"));
    ASSERT_EQ(titles.ListUserTitleData().size(), 2u) << "there is no title 9";
    EXPECT_EQ(titles.ListUserTitleData()[0]->progress, 5);
    EXPECT_EQ(titles.UserSpecialTitle()->baseTitle()->name, "Hero");
}

namespace {

class UserListener : public Component {
public:
    void OnData(const std::vector<std::string>& keys) { told += fmt::format("{} ", fmt::join(keys, "+")); }
    void OnSpar() { told += "spar! "; }
    void OnReds(const std::vector<int32_t>& reds) { told += fmt::format("reds {} ", reds.size()); }
    void OnPickUp(const std::string& state, const int32_t& time) { told += fmt::format("{}@{} ", state, time); }

    std::string told;
};

}

DESCRIBE(UserListener)

TEST_F(RecordsOverTables, ThePlayersRecordTellsWhatChanged)
{
    const Ptr<User> user = DataPort::user->data;
    const Ref<UserListener> listener = world.Create("listener")->Add<UserListener>();
    user->OnDataChange.Add(*listener, &UserListener::OnData);
    user->OnSparChange.Add(*listener, &UserListener::OnSpar);
    user->OnRedNew.Add(*listener, &UserListener::OnReds);
    user->OnActionGetNew.Add(*listener, &UserListener::OnPickUp);

    const struct {
        const char* update;
        const char* told;
    } cases[] = {
        { R"({"spar":5000000000,"gold":7,"vip":0})", "spar! spar+gold+vip " },
        { R"({"spar":"9"})", "spar! " },
        { R"({"gold":7,"reds":"3,5"})", "reds 2 " },
        { R"({"reds":"3,5"})", "" },
        { R"({"actGet":"1,0"})", "1,0@0 " },
        { R"({"actGetTime":60})", "1,0@60 " },
        { R"({"chip":"4","lively":2})", "lively+chip " },
    };
    for (const auto& [update, told] : cases) {
        listener->told.clear();
        user->SetData(json::parse(update));
        EXPECT_EQ(listener->told, told) << update;
    }
    EXPECT_EQ(user->spar, 5000000000);
    EXPECT_ANY_THROW(user->SetData(json::parse(R"({"reds":"7","strength":"much"})")));
    EXPECT_EQ(user->ListReds(), std::vector<int32_t> { 7 });

    user->SetData(json::parse(R"({"exp":5,"roleId":1001,"town_roleID":7})"));
    EXPECT_EQ(user->expMax, 900);
    EXPECT_EQ(user->town_roleID, 7); // read from the server's record, so the hero who walks in the town stays the same after a restart

    const int32_t midnight = 20000 * 86400 - 8 * 3600; // midnight in the server's time zone (UTC+8)
    user->createtime = midnight + 86399;
    for (const auto& [time, day] : std::initializer_list<std::pair<int32_t, int32_t>> { { 86399, 1 }, { 86400, 2 }, { 3 * 86400, 4 } }) {
        Singleton::Instance()->curServerTime(midnight + time);
        EXPECT_EQ(user->CreateDay(), day) << time;
    }
}
