#include "core/globaldata.h"
#include "data/dots/redtype.h"
#include "data/guild/records.h"
#include "data/player/records.h"
#include "features/guild/model/guildrules.h"
#include "features/guild/server/guilds.h"
#include "platform/values/convert.h"
#include "servers/people.h"
#include "servers/residents.h"
#include "servers/tests/gametest.h"

namespace {

using server::Player;

/// Tests of the local server with players whose level is high enough for guilds.
class Guilds : public GameServerTest {
protected:
    Player& Enter(const std::string& account) { return GameServerTest::Enter(account, 25); }
    json::object Found(const std::string& account, const std::string& name)
    {
        return Ask(account, "Guild.createGuild", { { "name", name }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } });
    }
    /// Returns a resident without a guild.
    Player& FreeResident()
    {
        const server::Players all = game->Find("anna").Everybody();
        return *std::ranges::find_if(all, [](Player& each) { return each.IsResident() && each.Has("gid") < 1; });
    }
    static std::string Field(Player& player, std::string_view field) { return values::TextForm(player.Record("user_guild")[field]); }
};

}

TEST_F(Guilds, LiveOnAfterTheirFounder)
{
    const int32_t anna = Enter("anna").Uid(), bob = Enter("bob").Uid();
    ASSERT_TRUE(Found("anna", "Owls").contains("user_guild"));
    const json::value gid = game->Find("anna").Record("user")["gid"];
    Ask("bob", "Guild.applyGuild", { { "gid", gid } });
    Restart();
    const json::object accepted = Ask("anna", "Guild.Audit", { { "fid", bob }, { "type", 1 } });
    EXPECT_EQ(accepted.at("adduid"), json::value(std::to_string(bob)));
    EXPECT_EQ(Field(game->Find("bob"), "name"), "Owls") << "members read the same record";
    EXPECT_EQ(Field(game->Find("bob"), "num"), "2");

    EXPECT_EQ(Ask("anna", "Guild.exitGuild", { { "gid", gid } }).at("deletguild"), 0);
    EXPECT_EQ(Field(game->Find("bob"), "leadername"), "bob");
    EXPECT_TRUE(Ask("anna", "Guild.applyGuild", { { "gid", gid } }).contains("err1")) << "who has left waits for a day";
    now += 86'400;
    EXPECT_FALSE(Ask("anna", "Guild.applyGuild", { { "gid", gid } }).contains("err1"));
    EXPECT_EQ(Ask("bob", "Guild.exitGuild", { { "gid", gid } }).at("deletguild"), 1);
    EXPECT_TRUE(Ask("anna", "Guild.search", { { "id", gid } }).contains("err1"));
    EXPECT_NE(anna, bob);
}

TEST_F(Guilds, HaveNamesOfTheirOwn)
{
    Enter("anna");
    Enter("bob");
    Found("anna", "Owls");
    for (const char* name : { "Owls", "Owl", "The wise old Owls", "Admins", "系x统" })
        EXPECT_TRUE(Found("bob", name).contains("err1")) << name;
}

/// Records can be lost if the host was able to recover only a part of a damaged file.
TEST_F(Guilds, GoOnWithoutMembersWhoseRecordsWereLost)
{
    constexpr int32_t lost = 99;
    Player& anna = Enter("anna");
    Enter("bob");
    Found("anna", "Owls");
    const std::string gid = values::TextForm(anna.Record("user")["gid"]);
    json::object& guild = anna.Shared("guild", anna.Has("gid"));
    guild["members"].as_object()["uids"].as_array().insert(guild["members"].at("uids").as_array().begin(), json::value(lost));
    guild["record"].as_object()["createuid"] = lost;
    guilds::OwnRow(anna)["duty"] = int64_t(guilds::Ordinary); // the lost member was the leader
    for (const int64_t day : { 0, 86'400 }) {
        now += day;
        EXPECT_TRUE(Ask("anna", "Guild.open", { { "idstr", "" } }).contains("user_guild"));
        EXPECT_TRUE(Ask("bob", "Guild.open", { { "idstr", "" } }).contains("guildlist"));
    }
    EXPECT_EQ(guilds::DutyOf(game->Find("anna")), guilds::Leader);
    EXPECT_EQ(Field(game->Find("anna"), "num"), "1");

    anna.Shared("guild", anna.Has("gid")).clear(); // now the guild's own record is lost
    now += 86'400;
    EXPECT_TRUE(Ask("anna", "Guild.open", { { "idstr", "" } }).contains("guildlist"));
}

TEST_F(Guilds, FindTheirBossesAliveAndTheirPrizesInTheMorning)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    Enter("bob");
    Found("bob", "Newts");
    Ask("anna", "Guild_manito.init");
    Ask("anna", "GuildBoss.config");
    EXPECT_FALSE(IsRefused("anna", "GuildBoss.fightBegin", { { "id", 1 } }));
    Ask("anna", "GuildBoss.fightEnd", { { "num", 1000 } });
    json::object& record = anna.Shared("guild", anna.Has("gid")).at("record").as_object();
    record["bosshp"] = "0,0,0,0,0";
    record["bossblood"] = "0,100,100,100,100";
    const auto isRisingStar = [this] { // in the first place, before the guilds of residents, who have done less
        const json::value guilds = Ask("bob", "NewRank.init").at("rankList").at(1);
        return !guilds.as_array().empty() && guilds.at(0).at("gname") == "Owls";
    };
    EXPECT_TRUE(isRisingStar());
    game->Leave(anna);
    now += 86'400;
    Ask("bob", "GuildBoss.config");
    EXPECT_FALSE(isRisingStar());
    EXPECT_FALSE(IsRefused("anna", "GuildBoss.fightBegin", { { "id", 1 } }));
    const std::string letters = json::serialize(game->Find("anna").Mails());
    for (const char* earned : { "Guild boss chests", "Your damage earned you rank 1", "Your guild has reached", "your guild's strongest" })
        EXPECT_NE(letters.find(earned), std::string::npos) << earned;
}

TEST_F(Guilds, DoNotInheritWhatADissolvedOneHasSaid)
{
    Enter("anna");
    Enter("bob");
    Found("anna", "Owls");
    Ask("anna", "Chat.guildChat", { { "name", "" }, { "msg", "Between us" }, { "isGuildTalk", 0 } });
    ASSERT_EQ(Ask("anna", "Chat.getGuildChat").at("list").as_array().size(), 1u);
    const json::value gid = game->Find("anna").Record("user")["gid"];
    Ask("anna", "Guild.exitGuild", { { "gid", gid } });
    Found("bob", "Larks");
    EXPECT_NE(game->Find("bob").Record("user")["gid"], gid);
    EXPECT_TRUE(Ask("bob", "Chat.getGuildChat").at("list").as_array().empty());
}

TEST_F(Guilds, PayTheirFirstMembersForTheWorship)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    Ask("anna", "Guild_manito.init");
    const auto prizes = [&] {
        return std::ranges::count(
            anna.Mails(), json::value("gold:50000,spar:100"), [](const json::value& mail) { return mail.at("prizes"); });
    };
    for (const int64_t days : { 1, 2 }) {
        now += 86'400;
        Ask("anna", "Guild_manito.init");
        EXPECT_EQ(prizes(), days);
    }
}

TEST_F(Guilds, AnswerRequestsAndInvitationsOnce)
{
    Enter("anna");
    const json::value bob = Enter("bob").Uid(), carl = Enter("carl").Uid(), anna = game->Find("anna").Uid();
    Found("anna", "Owls");
    const json::value gid = game->Find("anna").Record("user")["gid"];
    for (int32_t times = 0; times < 2; ++times)
        Ask("anna", "Social.guildInvite", { { "fid", bob } });
    EXPECT_EQ(Ask("bob", "Social.Get").at("guildApply").at("uGuildApply").as_array().size(), 1u);
    Ask("bob", "Social.handleInvite", { { "fid", anna }, { "type", 1 } });
    EXPECT_TRUE(IsRefused("bob", "Social.handleInvite", { { "fid", anna }, { "type", 0 } })) << "bob has said no";
    EXPECT_EQ(game->Find("bob").Has("gid"), 0);

    Ask("carl", "Guild.applyGuild", { { "gid", gid } });
    Found("carl", "Larks");
    EXPECT_EQ(Ask("anna", "Guild.Audit", { { "fid", carl }, { "type", 1 } }).at("deleteuid"), json::value(std::to_string(carl.as_int64())))
        << "the request is gone, and so its row goes";
    EXPECT_TRUE(IsRefused("anna", "Social.guildInvite", { { "fid", carl } })) << "carl has a guild";

    Ask("carl", "Main.ResetName", { { "rename", "Carla" }, { "isInit", 1 } });
    EXPECT_EQ(Ask("bob", "Guild.search", { { "id", game->Find("carl").Has("gid") } }).at("guild").at("leadername"), "Carla");
}

TEST_F(Guilds, RefuseWhatAMemberMayNotDo)
{
    Enter("anna");
    const int32_t bob = Enter("bob").Uid(), carl = Enter("carl").Uid();
    Found("anna", "Owls");
    const json::value gid = game->Find("anna").Record("user")["gid"];
    for (const char* account : { "bob", "carl" })
        Ask(account, "Guild.applyGuild", { { "gid", gid } });
    Ask("anna", "Guild.Audit", { { "type", 1 } });

    const struct {
        const char *account, *request;
        json::object params;
    } refused[] {
        { "bob", "Guild.manageGuild", { { "type", 3 }, { "fid", carl }, { "gid", gid } } },
        { "bob", "Guild.manageGuild", { { "type", 0 }, { "fid", bob }, { "gid", gid } } },
        { "bob", "Guild.changeNote", { { "note", "Mine!" }, { "gid", gid } } },
        { "bob", "Guild.applyMember", { { "gid", gid } } },
        { "bob", "Guild.AddAward", { { "index", 3 } } },
        { "bob", "Guild.AddAward", { { "index", -1 } } },
        { "anna", "Guild.changeIcon", { { "iconid", 15 }, { "gid", gid } } }, // needs a guild of level 5
        { "anna", "Guild.changeIcon", { { "iconid", 21 }, { "gid", gid } } }, // this is a border, not an icon
        { "anna", "Guild.updatePlv", { { "index", 99 } } },
        { "anna", "Guild.donation", { { "id", 99 }, { "gid", gid } } },
        { "anna", "Guild.createGuild", { { "name", "Twice" }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } } },
    };
    for (const auto& [account, request, params] : refused)
        EXPECT_TRUE(Ask(account, request, params).contains("err1")) << account << " " << request;
    EXPECT_EQ(Field(game->Find("anna"), "num"), "3");
    EXPECT_EQ(Field(game->Find("anna"), "note"), "");
}

TEST_F(Guilds, KeepNobodyFromOthersByRemovingThem)
{
    Enter("anna");
    Enter("carl");
    Player& bob = Enter("bob");
    Found("anna", "Owls");
    Found("carl", "Larks");
    const int64_t owls = game->Find("anna").Has("gid"), larks = game->Find("carl").Has("gid");
    for (const bool hasSigned : { false, true }) {
        Ask("bob", "Guild.applyGuild", { { "gid", owls } });
        Ask("anna", "Guild.Audit", { { "type", 1 } });
        ASSERT_EQ(bob.Has("gid"), owls);
        if (hasSigned)
            Ask("bob", "Guild.sign");
        Ask("anna", "Guild.manageGuild", { { "type", 3 }, { "fid", bob.Uid() } });
        EXPECT_EQ(IsRefused("bob", "Guild.applyGuild", { { "gid", larks } }), hasSigned);
    }
    now = bob.DayZero() + 86'400;
    EXPECT_FALSE(IsRefused("bob", "Guild.applyGuild", { { "gid", larks } })) << "a new day";
}

/// Without the leader's consent, a member with hundreds of accounts could fill the guild.
TEST_F(Guilds, AskTheirLeadersWhomMembersBring)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    Enter("bob");
    const auto invite = [this](const char* member, const char* other) {
        Player& guest = Enter(other);
        Ask(member, "Social.guildInvite", { { "fid", guest.Uid() } });
        const json::object reply = Ask(other, "Social.handleInvite", { { "fid", game->Find(member).Uid() }, { "type", 0 } });
        EXPECT_EQ(reply.contains("activeCodeInfo"), guest.Has("gid") < 1) << "who has to wait reads why";
        return guest.Has("gid") > 0;
    };
    EXPECT_TRUE(invite("anna", "bob")) << "by the leader";
    EXPECT_FALSE(invite("bob", "carl"));
    social::MakeFriends(anna, Enter("dora"));
    EXPECT_TRUE(invite("bob", "dora")) << "the leader knows her";
    EXPECT_EQ(Ask("anna", "Guild.Audit", { { "type", 1 } }).at("adduid"), json::value(std::to_string(game->Find("carl").Uid())));

    Ask("anna", "Guild.changeClaim", { { "auto", 1 } });
    EXPECT_TRUE(invite("bob", "emil")) << "everybody is welcome";
    Ask("anna", "Guild.changeClaim", { { "lv", 60 } });
    EXPECT_FALSE(invite("bob", "fritz")) << "only strong ones are";
    guilds::Guild::Of(anna).Join(FreeResident(), guilds::Elder); // a resident, who never answers requests
    now += 8 * 86'400;
    EXPECT_TRUE(invite("bob", "gustav")) << "nobody has been there to answer for a week";
}

/// Somebody with hundreds of accounts could fill all guilds. The next player then gets a new one.
TEST_F(Guilds, HaveAPlaceForWhoeverComesLater)
{
    Player& anna = Enter("anna");
    const auto fill = [&] {
        for (guilds::Guild& guild : guilds::Guild::All(anna))
            guild.Record()["num"] = 70;
    };
    const auto join = [&](const char* account) {
        Enter(account);
        const json::array list = Ask(account, "Guild.open", { { "idstr", "" } }).at("guildlist").as_array();
        Ask(account, "Guild.oneKeyApplyGuild");
        return std::pair(list.size(), game->Find(account).Has("gid"));
    };
    const size_t before = join("bob").first;
    std::set<int64_t> found;
    for (const char* each : { "n1", "n2", "n3", "n4", "n5", "n6", "n7", "n8", "n9", "n10", "n11", "n12" }) {
        fill();
        const auto [count, gid] = join(each);
        EXPECT_EQ(count, before + found.size() + 1);
        EXPECT_TRUE(gid > 0 && found.insert(gid).second) << each;
    }
    EXPECT_EQ(join("late"), std::pair(before + found.size(), *found.rbegin())) << "there is room";
    std::set<std::string> names;
    for (const guilds::Guild& guild : guilds::Guild::All(anna))
        EXPECT_TRUE(names.insert(guild.Text("name")).second) << guild.Text("name");
    for (const char* each : { "n1", "n2", "n3", "n12", "late" })
        EXPECT_EQ(guilds::DutyOf(game->Find(each)), guilds::Ordinary) << "nobody may send the others away";

    const int64_t first = *found.begin(), unknown = 987'654;
    anna.Shared("guild", first)["members"].as_object()["uids"].as_array().emplace_back(unknown); // a member whose records were lost
    now += 86'400;
    EXPECT_EQ(guilds::Guild::ById(anna, first).Number("num"), 1);
    EXPECT_EQ(guilds::DutyOf(game->Find("n1")), guilds::Ordinary);
}

/// Residents join every guild that invites them, and can become its leaders. New players must still find a guild.
TEST_F(Guilds, HaveAPlaceThoughSomebodyHasAllFreeResidents)
{
    Player& anna = Enter("anna");
    Found("anna", "Traps");
    const int64_t traps = anna.Has("gid");
    Player* leader = nullptr;
    for (Player& each : anna.Everybody())
        if (each.IsResident() && each.Has("gid") < 1) {
            guilds::Guild::Of(anna).Join(each);
            leader = &each;
        }
    for (guilds::Guild& guild : guilds::Guild::All(anna))
        if (guild.Id() != traps)
            guild.Record()["num"] = 70;
    for (const int32_t handsOver : { 0, 1 }) {
        if (handsOver)
            Ask("anna", "Guild.manageGuild", { { "type", 0 }, { "fid", leader->Uid() } });
        const std::string account = handsOver ? "carl" : "bob";
        Enter(account);
        Ask(account, "Guild.oneKeyApplyGuild");
        EXPECT_GT(game->Find(account).Has("gid"), traps);
    }
}

/// Leaders can remove the other members, so nobody should be able to buy the leadership.
TEST_F(Guilds, AreLedByWhoeverWasThereFirst)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    const int64_t owls = anna.Has("gid");
    for (const char* each : { "away", "bob", "carl" }) {
        now += 60;
        Enter(each);
        Ask(each, "Guild.applyGuild", { { "gid", owls } });
        Ask("anna", "Guild.Audit", { { "type", 1 } });
        ASSERT_EQ(game->Find(each).Has("gid"), owls);
    }
    game->Leave(game->Find("away"));
    now += 20 * 86'400;
    for (const char* each : { "anna", "bob", "carl" })
        Ask(each, "Guild.open", { { "idstr", "" } });
    guilds::OwnRow(game->Find("carl"))["devote"] = 1'000'000; // can be bought with pearls
    Ask("anna", "Guild.exitGuild");
    EXPECT_EQ(guilds::DutyOf(game->Find("bob")), guilds::Leader);

    Player& resident = FreeResident();
    guilds::Guild::Of(game->Find("bob")).Join(resident);
    guilds::OwnRow(resident)["timeJoin"] = 1;
    game->Leave(game->Find("carl"));
    now += 20 * 86'400;
    Ask("bob", "Guild.exitGuild");
    EXPECT_EQ(guilds::DutyOf(game->Find("away")), guilds::Leader) << "who may come back";
}

TEST_F(Guilds, PayWhoeverLeavesOnce)
{
    Enter("anna");
    Player& bob = Enter("bob");
    Found("anna", "Owls");
    const int64_t owls = game->Find("anna").Has("gid");
    const auto join = [&] {
        guilds::OwnRow(bob)["exitTime"] = 0;
        Ask("bob", "Guild.applyGuild", { { "gid", owls } });
        Ask("anna", "Guild.Audit", { { "type", 1 } });
        ASSERT_EQ(bob.Has("gid"), owls);
    };
    const auto letters = [&] {
        return std::ranges::count(
            bob.Mails(), json::value("What you left behind"), [](const json::value& mail) { return mail.at("title"); });
    };
    join();
    for (const char* each : { "anna", "bob" })
        Ask(each, "Guild.sign");
    Ask("bob", "GuildBoss.config");
    Ask("bob", "GuildBoss.fightBegin", { { "id", 1 } });
    Ask("bob", "GuildBoss.fightEnd", { { "num", 400'000 } });
    Ask("bob", "Guild_manito.init"); // chooses the members who are worshipped, which are both of them
    const auto damage = [this] { return Ask("anna", "GuildBoss.config").at("guildHurt").to_number<int64_t>(); };
    const int64_t done = damage();
    EXPECT_GT(done, 0);
    for (const bool isSentAway : { false, true }) {
        isSentAway ? Ask("anna", "Guild.manageGuild", { { "type", 3 }, { "fid", bob.Uid() } }) : Ask("bob", "Guild.exitGuild");
        EXPECT_TRUE(std::ranges::any_of(bob.Mails(), [](const json::value& mail) { return mail.at("title") == "The worship"; }));
        EXPECT_EQ(letters(), 2) << "the boxes of the sign-ins and of the bosses";
        EXPECT_EQ(damage(), done) << "the guild keeps what he has done for it";
        join();
    }
    EXPECT_TRUE(IsRefused("bob", "Guild.AddAward", { { "index", 0 } }));
    EXPECT_TRUE(IsRefused("bob", "GuildBoss.getBloodAward", { { "id", 1 }, { "index", 0 } }));

    Ask("bob", "Guild.exitGuild");
    now += 86'400;
    EXPECT_EQ(damage(), 0);
    EXPECT_NE(json::serialize(game->Find("anna").Mails()).find("Your guild has reached rank 1"), std::string::npos);
}

/// Whoever has been removed without taking part in anything may join again at once. Two accounts could do that all day.
TEST_F(Guilds, PayForTheirBossesOnceHoweverOftenSomebodyJoins)
{
    Player& anna = Enter("anna");
    Player& bob = Enter("bob");
    Found("anna", "Owls");
    Ask("anna", "GuildBoss.fightBegin", { { "id", 1 } });
    Ask("anna", "GuildBoss.fightEnd", { { "num", 200'000 } });
    const auto letters = [&](const char* text) {
        return std::ranges::count_if(
            bob.Mails(), [text](const json::value& mail) { return json::serialize(mail).find(text) != std::string::npos; });
    };
    int boxes = 0, fights = 0;
    for (int i = 0; i < 4; ++i) {
        Ask("bob", "Guild.applyGuild", { { "gid", anna.Has("gid") } });
        Ask("anna", "Guild.Audit", { { "type", 1 } });
        ASSERT_EQ(bob.Has("gid"), anna.Has("gid"));
        Ask("anna", "Guild_manito.init"); // the first time, this chooses the members who are worshipped
        boxes += !IsRefused("bob", "GuildBoss.getBloodAward", { { "id", 1 }, { "index", 0 } });
        fights += !IsRefused("bob", "GuildBoss.fightBegin", { { "id", 1 } });
        Ask("anna", "Guild.manageGuild", { { "type", 3 }, { "fid", bob.Uid() } });
        Ask("bob", "GuildBoss.fightEnd", { { "num", 1000 } });
        Ask("bob", "GuildBoss.getBossRank", { { "id", 1 } }); // also answered without a guild
    }
    EXPECT_EQ(boxes, 1);
    EXPECT_EQ(fights, 2);
    EXPECT_EQ(letters("Guild boss chests"), 1) << "the second box, which he hasn't opened";
    EXPECT_EQ(letters("your guild's strongest"), 1);
}

TEST_F(Guilds, TellAbsentMembersWhatTheyHaveMissed)
{
    Player& anna = Enter("anna");
    Player& bob = Enter("bob");
    Found("anna", "Owls");
    Ask("bob", "Guild.applyGuild", { { "gid", anna.Has("gid") } });
    Ask("anna", "Guild.Audit", { { "type", 1 } });
    Ask("anna", "Guild.sign"); // opens a box for all members
    game->Leave(bob);
    const auto letters = [&](const char* text) {
        return std::ranges::count_if(
            bob.Mails(), [text](const json::value& mail) { return json::serialize(mail).find(text) != std::string::npos; });
    };
    for (int days = 0; days < 3; ++days) {
        now += 86'400;
        Ask("anna", "Guild.sign");
    }
    EXPECT_EQ(letters("Guild check-in chests"), 1) << "only those of the day on which he was here";
    Ask("anna", "Guild.manageGuild", { { "type", 3 }, { "fid", bob.Uid() } });
    EXPECT_EQ(letters("You no longer belong to the guild."), 1);
    EXPECT_EQ(letters("Guild check-in chests"), 1);
}

/// Residents never hand a guild over.
TEST_F(Guilds, AreLedByTheFirstPlayerWhoComesBack)
{
    Player& anna = Enter("anna");
    Enter("bob");
    Found("anna", "Owls");
    const int64_t owls = anna.Has("gid");
    Player& resident = FreeResident();
    guilds::Guild::Of(anna).Join(resident);
    Ask("anna", "Guild.exitGuild");
    ASSERT_EQ(guilds::DutyOf(resident), guilds::Leader);
    now += 86'400;
    for (const char* each : { "anna", "bob" }) {
        Ask(each, "Guild.applyGuild", { { "gid", owls } });
        game->Ask(guilds::DutyOf(resident) == guilds::Leader ? resident : anna, "Guild.Audit", { { "type", 1 } });
        EXPECT_EQ(game->Find(each).Has("gid"), owls);
    }
    EXPECT_EQ(guilds::DutyOf(anna), guilds::Leader);
    EXPECT_EQ(guilds::DutyOf(resident), guilds::Ordinary);
    EXPECT_EQ(guilds::DutyOf(game->Find("bob")), guilds::Ordinary);
}

/// Residents can lead guilds whose players have come back.
TEST_F(Guilds, AreReturnedToTheirPlayers)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    guilds::Guild owls = guilds::Guild::Of(anna);
    owls.Join(Enter("bob"));
    owls.Join(FreeResident());
    owls.Lead(owls.Members().back());
    ASSERT_EQ(guilds::DutyOf(anna), guilds::Ordinary);
    now += 86'400;
    Ask("bob", "Guild.openSign");
    EXPECT_EQ(guilds::DutyOf(anna), guilds::Leader);
    EXPECT_EQ(Field(anna, "leadername"), "anna");
    owls.Lead(owls.Members().back());
    now += 20 * 86'400;
    guilds::Guild::ById(Enter("carl"), owls.Id());
    EXPECT_EQ(guilds::DutyOf(anna), guilds::Ordinary) << "the resident answers applicants while no player comes";

    Player& dora = GameServerTest::Enter("dora", 42); // is in a guild that residents have founded
    ASSERT_GT(dora.Has("gid"), 0);
    now += 86'400;
    Ask("dora", "Guild.openSign");
    EXPECT_EQ(guilds::DutyOf(dora), guilds::Ordinary);
}

TEST_F(Guilds, TakeNobodyBackByThemselvesWhomTheyHaveSentAway)
{
    const int32_t anna = Enter("anna").Uid();
    Enter("carl");
    Player& bob = Enter("bob");
    Found("anna", "Owls");
    const int64_t owls = game->Find("anna").Has("gid");
    Ask("anna", "Guild.changeClaim", { { "auto", 1 } });
    for (const char* each : { "bob", "carl" })
        Ask(each, "Guild.applyGuild", { { "gid", owls } });
    ASSERT_EQ(bob.Has("gid"), owls);
    Ask("anna", "Guild.manageGuild", { { "type", 3 }, { "fid", bob.Uid() } });
    const auto isCalledBackBy = [&](const char* member) {
        Ask("bob", "Guild.applyGuild", { { "gid", owls } });
        Ask(member, "Social.guildInvite", { { "fid", bob.Uid() } });
        Ask("bob", "Social.handleInvite", { { "fid", game->Find(member).Uid() }, { "type", 0 } });
        return bob.Has("gid") == owls;
    };
    EXPECT_FALSE(isCalledBackBy("carl"));
    EXPECT_EQ(Ask("anna", "Guild.applyMember").at("applylist").as_array().size(), 1u) << "the leader may still decide otherwise";
    EXPECT_TRUE(isCalledBackBy("anna"));

    const int32_t carl = game->Find("carl").Uid(), dora = Enter("dora").Uid();
    Ask("anna", "Guild.changeClaim", { { "auto", 0 } });
    for (const bool leaves : { false, true }) {
        Ask("anna", "Guild.manageGuild", { { "type", 2 }, { "fid", carl } });
        ASSERT_EQ(guilds::DutyOf(game->Find("carl")), guilds::Elder);
        Ask("carl", "Social.guildInvite", { { "fid", dora } });
        leaves ? Ask("carl", "Guild.exitGuild") : Ask("anna", "Guild.manageGuild", { { "type", 1 }, { "fid", carl } });
        Ask("dora", "Guild.applyGuild", { { "gid", owls } });
        EXPECT_EQ(game->Find("dora").Has("gid"), 0) << "who called her is no elder any more";
    }
    Ask("anna", "Social.guildInvite", { { "fid", dora } });
    Ask("anna", "Guild.manageGuild", { { "type", 0 }, { "fid", bob.Uid() } });
    Ask("dora", "Guild.applyGuild", { { "gid", owls } });
    EXPECT_EQ(game->Find("dora").Has("gid"), 0) << "who called her has handed the guild over";
    EXPECT_NE(anna, bob.Uid());
}

TEST_F(Guilds, CountTheDay)
{
    Player& anna = Enter("anna");
    const int32_t bob = Enter("bob").Uid();
    Found("anna", "Owls");
    Ask("bob", "Guild.applyGuild", { { "gid", anna.Has("gid") } });
    Ask("anna", "Guild.Audit", { { "fid", bob }, { "type", 1 } });
    EXPECT_TRUE(Ask("anna", "Guild.sign", { { "gid", 1 } }).contains("addWards"));
    EXPECT_TRUE(Ask("anna", "Guild.sign", { { "gid", 1 } }).contains("err1")) << "once a day";
    EXPECT_TRUE(Ask("anna", "Guild.AddAward", { { "index", 0 } }).contains("addWards"));
    EXPECT_TRUE(Ask("anna", "Guild.AddAward", { { "index", 0 } }).contains("err1"));
    EXPECT_EQ(Field(anna, "todayExp"), "40");
    Ask("bob", "Guild.sign", { { "gid", 1 } });
    now += 3 * 86'400;
    Ask("bob", "Guild.openSign"); // his request begins the guild's new day
    Ask("anna", "Guild.openSign");
    const auto letter
        = std::ranges::find(anna.Mails(), json::value("What you left behind"), [](const json::value& mail) { return mail.at("title"); });
    ASSERT_NE(letter, anna.Mails().end());
    const std::string_view prizes = letter->at("prizes").as_string();
    EXPECT_NE(prizes.find("consCoin:20"), prizes.npos) << "the second box, which stood open";
    EXPECT_EQ(Field(anna, "signNum"), "0");
    EXPECT_EQ(Field(anna, "todayExp"), "0");
    EXPECT_TRUE(Ask("anna", "Guild.sign", { { "gid", 1 } }).contains("addWards"));
}

TEST_F(Guilds, GrowByWhatTheirResidentsDo)
{
    constexpr int64_t lanterns = 7;
    Player& anna = Enter("anna");
    const auto experience = [&] { return guilds::Guild::ById(anna, lanterns).Number("exp"); };
    const int64_t before = experience();
    now += 86'400;
    EXPECT_GT(experience(), before);
}

TEST_F(Guilds, CountGiftsOfPearlsBeyondTheDaysLimit)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    anna.Give("spar:1000");
    const auto gift = [this](const char* account, int32_t type) {
        return std::string(Ask(account, "Guild.devote", { { "type", type } }).at("addWards").as_string());
    };
    guilds::Guild guild = guilds::Guild::Of(anna);
    guild.Record()["todayExp"] = 1'000'000;
    for (int32_t i = 0; i < 2; ++i)
        EXPECT_NE(gift("anna", 2).find("gexp:4000"), std::string::npos);
    EXPECT_EQ(gift("anna", 0).find("gexp"), std::string::npos) << "gold counts as far as the day allows";
}

TEST_F(Guilds, WearABossDownTogether)
{
    Player& anna = Enter("anna");
    const int32_t bob = Enter("bob").Uid();
    Found("anna", "Owls");
    Ask("bob", "Guild.applyGuild", { { "gid", anna.Has("gid") } });
    Ask("anna", "Guild.Audit", { { "fid", bob }, { "type", 1 } });
    const auto begins
        = [this](const char* account, int32_t boss = 1) { return !IsRefused(account, "GuildBoss.fightBegin", { { "id", boss } }); };
    const auto ends = [this](const char* account, int64_t damage) {
        return Ask(account, "GuildBoss.fightEnd", { { "num", damage }, { "atkMax", 0 } });
    };
    const auto hit = [&](const char* account, int64_t damage) {
        begins(account);
        return ends(account, damage);
    };
    EXPECT_FALSE(hit("anna", 150'000).contains("err1"));
    EXPECT_EQ(hit("bob", 200'000).at("rank"), 1);
    EXPECT_EQ(Field(anna, "bosshp"), "150000,1000000,1500000,2000000,2500000");
    EXPECT_EQ(Field(anna, "bossblood"), "30,100,100,100,100");
    EXPECT_TRUE(Ask("anna", "GuildBoss.getBloodAward", { { "id", 1 }, { "index", 2 } }).contains("addWards")) << "60 percent";
    EXPECT_TRUE(Ask("anna", "GuildBoss.getBloodAward", { { "id", 1 }, { "index", 2 } }).contains("err1")) << "once";
    EXPECT_TRUE(Ask("anna", "GuildBoss.getBloodAward", { { "id", 1 }, { "index", 3 } }).contains("err1")) << "80 percent";
    EXPECT_FALSE(begins("anna", 2)) << "the first one stands";
    EXPECT_TRUE(begins("anna"));
    EXPECT_TRUE(begins("bob"));
    ends("anna", 999'999);
    EXPECT_EQ(Field(anna, "bossblood"), "0,100,100,100,100") << "the next one isn't hurt by what is left over";
    ends("bob", 100'000);
    EXPECT_EQ(Field(anna, "bossblood"), "0,100,100,100,100") << "nor by who has fought the first one at the same time";
    EXPECT_EQ(game->Find("bob").Record("uboss").at("count"), 300'000) << "but that damage counts";
    EXPECT_TRUE(ends("bob", 1000).contains("err1")) << "once for each fight";
    EXPECT_FALSE(begins("anna", 2)) << "two fights a day";
    const auto unclaimed = [&] {
        return std::ranges::count_if(anna.Mails(),
            [](const json::value& mail) { return mail.at("content").as_string().find("Guild boss chests") != json::string::npos; });
    };
    EXPECT_EQ(unclaimed(), 0);

    now += 86'400;
    Ask("anna", "GuildBoss.config");
    EXPECT_EQ(Field(anna, "bossblood"), "");
    const auto prize
        = std::ranges::find(anna.Mails(), json::value("The guild bosses"), [](const json::value& mail) { return mail.at("title"); });
    ASSERT_NE(prize, anna.Mails().end());
    EXPECT_EQ(prize->at("content"), "Your damage earned you rank 1 in the guild.\nYour guild has reached rank 1.")
        << "one for each ranking";
    EXPECT_EQ(unclaimed(), 1) << "four boxes of the first boss";
    EXPECT_FALSE(hit("anna", 1000).contains("err1"));
    EXPECT_TRUE(begins("anna"));
    EXPECT_FALSE(begins("anna")) << "a fight that was left is used up";
    now += 86'400;
    Ask("anna", "Main.socket_hold_link");
    EXPECT_EQ(unclaimed(), 1) << "once, and none of the second day";
    EXPECT_NE(ends("anna", 1000).at("addWards"), "") << "that fight went on over midnight";

    EXPECT_TRUE(begins("anna"));
    anna.Shared("guild", anna.Has("gid")).at("record").as_object()["bosshp"] = "0,0,0,0,0";
    EXPECT_NE(ends("anna", 1000).at("addWards"), "") << "others have killed the last boss meanwhile";

    Ask("anna", "GuildBoss.config");
    Ask("bob", "GuildBoss.config");
    for (const char* account : { "anna", "bob" }) {
        Player& player = game->Find(account);
        player.Give("spar:100");
        const int64_t before = player.Has("spar");
        Ask(account, "Embrave.embrave");
        EXPECT_EQ(before - player.Has("spar"), 10) << "both saw the first price";
    }
}

/// At midnight, all bosses have their full life again, and only the first one can be attacked.
TEST_F(Guilds, HurtTheFirstBossAfterMidnight)
{
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    Ask("anna", "GuildBoss.config");
    anna.Shared("guild", anna.Has("gid")).at("record").as_object()["bosshp"] = "0,0,0,0,10";
    EXPECT_FALSE(IsRefused("anna", "GuildBoss.fightBegin", { { "id", 5 } }));
    now += 86'400;
    EXPECT_GE(Ask("anna", "GuildBoss.fightEnd", { { "num", 100'000 } }).at("hurt").to_number<int64_t>(), 100'000);
    EXPECT_TRUE(Field(anna, "bosshp").ends_with(",1000000,1500000,2000000,2500000")) << Field(anna, "bosshp");
}

/// Clients calculate the red dot themselves when they have the player's record, which the first look at the bosses creates.
TEST_F(Guilds, TellWhoeverJoinsThatBoxesWait)
{
    Player& anna = Enter("anna");
    Enter("bob");
    Found("anna", "Owls");
    Ask("anna", "GuildBoss.fightBegin", { { "id", 1 } });
    Ask("anna", "GuildBoss.fightEnd", { { "num", 200'000 } });
    Ask("bob", "Guild.applyGuild", { { "gid", anna.Has("gid") } });
    const auto tells = [this](const char* list, const char* account, const char* request, const json::object& params) {
        const auto messages = game->Ask(account, request, params).messages;
        return std::ranges::any_of(messages, [list](const auto& message) {
            const auto kinds = values::Numbers(values::TextIn(message.content, list));
            return message.account == "bob" && std::ranges::count(kinds, int32_t(RedMessage::RedNodeType::Guild_Act_Enemy)) > 0;
        });
    };
    EXPECT_TRUE(tells("came", "anna", "Guild.Audit", { { "type", 1 } }));
    EXPECT_TRUE(tells("gone", "bob", "GuildBoss.config", {}));
    now += 86'400;
    Ask("anna", "GuildBoss.fightBegin", { { "id", 1 } });
    EXPECT_FALSE(tells("came", "anna", "GuildBoss.fightEnd", { { "num", 200'000 } }));
}

/// Otherwise a leader could leave all fights to the residents.
TEST_F(Guilds, LetResidentsFightABossOnceADay)
{
    Enter("anna");
    Player& corvo = game->Named("Corvo");
    const auto fights = [&] { return !game->Ask(corvo, "GuildBoss.fightEnd", { { "num", 1000 } }).reply.contains("err1"); };
    fights(); // refused if he has fought already this morning
    EXPECT_FALSE(fights());
}

/// Residents can't be in two rooms, so each team that looks for an opponent gets another one. Only members are put into a guild's room,
/// whatever ids a client sends.
TEST_F(Guilds, CallOtherRivalsForEachTeam)
{
    std::vector<std::string> rivals;
    std::string everybody;
    for (size_t i = 0; i < server::Residents().size(); ++i)
        everybody += fmt::format("{}{}", i ? "," : "", server::firstResident + int32_t(i));
    for (const char* account : { "cheat", "known", "known2" }) {
        Player& player = GameServerTest::Enter(account, 42);
        const json::value city = player.Record("user_guild_fight_period")["city"];
        const bool isCheat = account == std::string_view("cheat");
        json::object team { { "room_id", account }, { "gid", player.Has("gid") }, { "city", city },
            { "uids", isCheat ? everybody : fmt::format("{},200004,200017", player.Uid()) } }; // the last two belong to another guild
        team["status"] = 0;
        for (const char* member : { "roleids", "icons", "lvs", "names", "fights" })
            team[member] = "";
        for (const auto& message : game->Ask(account, "GuildFight.setRoom", team).messages)
            if (message.name == "rooms" && !isCheat)
                rivals.push_back(values::TextForm(message.content.at("user")));
    }
    EXPECT_GE(rivals.size(), 2u);
    EXPECT_EQ(std::set(rivals.begin(), rivals.end()).size(), rivals.size());
}

/// Absent players also get the letters about the guild war, but not for evenings before their guild was founded.
TEST_F(Guilds, ArePaidForEachEveningOfTheWar)
{
    constexpr int64_t day = 86'400;
    Player& anna = Enter("anna");
    Found("anna", "Owls");
    const auto ranking = [&] { return Ask("anna", "GuildFight.rank").at("user_guild_fight_ranking").at(0).at("point"); };
    EXPECT_EQ(ranking(), 0);
    const auto letters
        = [&] { return std::ranges::count_if(anna.Mails(), [](const json::value& mail) { return mail.at("title") == "The guild war"; }); };
    anna.Did("guild war", 5000, anna.Has("gid")); // the guild takes a city this evening, and with it the first place of the bout
    now += 12 * day; // longer than a bout
    Ask("anna", "Main.socket_hold_link");
    ASSERT_EQ(letters(), 1) << "for the whole absence";
    const json::value letter
        = *std::ranges::find(anna.Mails(), json::value("The guild war"), [](const json::value& mail) { return mail.at("title"); });
    const std::string_view told = letter.at("content").as_string();
    EXPECT_NE(told.find("Your guild has taken"), told.npos);
    EXPECT_NE(told.find("The war is over"), told.npos);
    Ask("anna", "Main.socket_hold_link");
    EXPECT_EQ(letters(), 1) << "once";
}

TEST_F(Guilds, PayWhoeverStaysAwayForTwoWeeks)
{
    Player& anna = GameServerTest::Enter("anna", 42); // is in a guild, like Bert
    GameServerTest::Enter("bert", 42);
    Ask("anna", "Guild_manito.init");
    std::map<std::string, std::string> prizes;
    const auto live = [&](int32_t days) {
        for (int32_t i = 0; i < days; ++i) {
            now += 86'400;
            Ask("bert", "Main.socket_hold_link");
        }
        for (const json::value& mail : anna.Mails())
            if (const std::string title = values::TextForm(mail.at("title")); title.starts_with("The ") && title != "The arena")
                prizes[title] += values::TextForm(mail.at("prizes"));
        return std::exchange(prizes, {});
    };
    const auto ofTwoWeeks = live(16);
    EXPECT_EQ(ofTwoWeeks.size(), 3u) << "the bosses, the worship and the war";
    EXPECT_EQ(live(14), ofTwoWeeks);
}

TEST_F(Guilds, TellTheirHistoryInTheLanguageOfWhoeverAsks)
{
    Enter("anna");
    Found("anna", "Owls");
    const auto line
        = [&](int32_t language) { return Ask("anna", "Guild.guildLog", { { "lang", language } }).at("user_guild_log").at(0).at("info"); };
    const auto code = [](GlobalData::LanguageType language) { return int32_t(language); };
    EXPECT_EQ(line(code(GlobalData::LanguageType::en)), "anna founded the guild.");
    EXPECT_EQ(line(code(GlobalData::LanguageType::zh_CN)), "anna创建了公会");
    EXPECT_EQ(line(code(GlobalData::LanguageType::zh_TW)), "anna建立了公會");
}

TEST(GuildRules, SayWhyAPlayerCannotJoin)
{
    using GuildRules::Objection;
    const Base_guild level { .max = 20 };
    User_guild guild;
    guild.SetData(json::parse(R"({ "num": 19, "lvclaim": 30, "fightclaim": 5000 })"));
    User player;
    for (const auto& [lv, fight, objection] :
        { std::tuple(30, 5000, Objection::None), std::tuple(29, 9000, Objection::Level), std::tuple(40, 4999, Objection::Power) }) {
        player.lv = lv;
        player.fight = fight;
        EXPECT_EQ(GuildRules::ObjectionTo(guild, &level, player), objection) << lv << " " << fight;
    }
    guild.num = 20;
    EXPECT_EQ(GuildRules::ObjectionTo(guild, &level, player), Objection::Full);
}

TEST(GuildRules, SayWhichBoxesAndEmblemsAreOpen)
{
    EXPECT_EQ(GuildRules::BoxStates("1,0,0", "5,10,20", 12), "2,1,0");
    EXPECT_EQ(GuildRules::BoxStates("0,0,x", "5", 12), "1,0,x") << "fewer numbers than boxes";
    EXPECT_EQ(GuildRules::Notice("a\nb\nc\nd\n"), "a\nb\nc d ") << "its box has three lines";

    User_guild guild;
    guild.SetData(json::parse(R"({ "lv": 3, "slv": "0,0,0,0,2" })"));
    const struct {
        int32_t type, lv;
        bool isOpen, isOpenToFounders;
    } parts[] { { 0, 1, true, true }, { 0, 3, true, false }, { 0, 4, false, false }, { 5, 2, true, false }, { 5, 3, false, false },
        { 9, 0, false, false } };
    for (const auto& [type, lv, isOpen, isOpenToFounders] : parts) {
        const Base_guildIcon part { .type = type, .lv = lv };
        EXPECT_EQ(GuildRules::IsUnlocked(part, &guild), isOpen) << type << " " << lv;
        EXPECT_EQ(GuildRules::IsUnlocked(part, nullptr), isOpenToFounders) << type << " " << lv;
    }
}
