#include "data/dots/redtype.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/people.h"
#include "servers/tests/gametest.h"

using server::Player;
using FameTest = GameServerTest;

TEST_F(FameTest, ATitleIsWornWhenItIsEarned)
{
    Player& anna = Enter("anna");
    EXPECT_TRUE(IsRefused("anna", "Title.EquipTitle", { { "tid", 201 }, { "equip", 1 } }));
    anna.Record("user")["vip"] = 3;
    EXPECT_FALSE(IsRefused("anna", "Title.EquipTitle", { { "tid", 201 }, { "equip", 1 } }));
}

TEST_F(FameTest, AHiddenProfileShowsOnlyInBattles)
{
    const json::value anna = Enter("anna", 42).Uid();
    Enter("bob", 42);
    const auto heroes = [&](const char* asking) {
        std::set<size_t> counts;
        for (const char* request : { "PK.getPlayersData", "PK.getPvPPlayersData" }) {
            const json::object card = Ask(asking, request, { { "fid", anna }, { "pid", 1005 } }).at("player").as_object();
            counts.insert(card.contains("equips") ? card.at("pets").as_array().size() : 0);
        }
        EXPECT_EQ(counts.size(), 1u);
        return *counts.begin();
    };
    const size_t all = heroes("bob");
    EXPECT_GT(all, 1u);
    Ask("anna", "Options.setPersonal", { { "on_off", false } });
    EXPECT_EQ(heroes("bob"), 0u);
    EXPECT_EQ(heroes("anna"), all) << "the battle server asks in her name";
    game->areInBattle = [](const std::string&, const std::string&) { return true; };
    EXPECT_EQ(heroes("bob"), all);
}

/// The reply to the login is created before the titles are updated, so the client must be notified of a new title separately.
TEST_F(FameTest, ATitleThatFriendsHaveBroughtIsToldAfterTheLogin)
{
    constexpr int64_t inBloom = 221;
    Player& anna = Enter("anna");
    anna.Record("user")["flower"] = 99;
    Ask("anna", "Main.test");
    const json::object next = Ask("anna", "Main.socket_hold_link");
    ASSERT_TRUE(next.contains("user_title"));
    EXPECT_TRUE(std::ranges::any_of(next.at("user_title").as_array(),
        [&](const json::value& title) { return title.at("tid") == inBloom && title.at("status") == 1 && title.at("isGet") == 0; }));
}

TEST_F(FameTest, WhoIsBlockedCannotBecomeAFriend)
{
    Player& anna = Enter("anna");
    const json::value bob = Enter("bob").Uid();
    Ask("bob", "Social.makeFriendAskFor", { { "fid", anna.Uid() } });
    ASSERT_EQ(Ask("anna", "Social.getMakeFriendNotice").at("uApplyforNotice").as_array().size(), 1u);
    Ask("anna", "Social.addBlack", { { "fid", bob } });
    EXPECT_TRUE(Ask("anna", "Social.getMakeFriendNotice").at("uApplyforNotice").as_array().empty());
    EXPECT_TRUE(
        game->Ask("bob", "TeamBoss.inviteFight", { { "invite_uid", anna.Uid() }, { "type", 1 }, { "room_id", "" } }).messages.empty());
    EXPECT_TRUE(IsRefused("anna", "Social.makeFriendAskFor", { { "fid", bob } }));
    Ask("anna", "Social.removeBlack", { { "fid", bob } });

    Ask("anna", "Social.makeFriendAskFor", { { "fid", bob } });
    const json::object waiting = Ask("bob", "Social.getMakeFriendNotice");
    Ask("anna", "Social.addBlack", { { "fid", bob } });
    EXPECT_TRUE(IsRefused("bob", "Social.AskForPass", { { "id", waiting.at("uApplyforNotice").at(0).at("id") } }));
    EXPECT_FALSE(social::AreFriends(anna, bob.to_number<int32_t>()));
}

/// A stored world may have a longer list than is allowed now.
TEST_F(FameTest, AFullListOfBlockedPlayersTakesNobodyElse)
{
    Player& anna = Enter("anna");
    const json::value bob = Enter("bob").Uid(), cora = Enter("cora").Uid(), dave = Enter("dave").Uid();
    Ask("anna", "Social.addBlack", { { "fid", bob } });
    Ask("anna", "Social.addBlack", { { "fid", cora } });
    anna.Record("baseInit")["blackNum"] = 1;
    EXPECT_TRUE(IsRefused("anna", "Social.addBlack", { { "fid", dave } }));
    EXPECT_FALSE(IsRefused("anna", "Social.addBlack", { { "fid", bob } })) << "who is blocked stays so";
    Ask("anna", "Social.removeBlack", { { "fid", bob } });
    EXPECT_TRUE(IsRefused("anna", "Social.addBlack", { { "fid", dave } }));
    Ask("anna", "Social.removeBlack", { { "fid", cora } });
    EXPECT_FALSE(IsRefused("anna", "Social.addBlack", { { "fid", dave } }));
}

/// A friend's friend may be a cheat with many accounts. So friends can always invite a player into a guild, but only a few invitations of
/// their friends are kept.
TEST_F(FameTest, FriendsInviteIntoTheirGuildThoughFriendsOfFriendsDoSoWithoutEnd)
{
    Player &anna = Enter("anna"), &bob = Enter("bob"), &cora = Enter("cora");
    social::MakeFriends(anna, bob);
    social::MakeFriends(anna, cora);
    const auto invite = [&](Player& from, const std::string& account, int32_t guild) {
        from.Record("user")["gid"] = guild;
        Ask(account, "Social.guildInvite", { { "fid", anna.Uid() } });
    };
    auto inviteMany = [&, made = 0](int count) mutable {
        for (const int end = made + count; made < end; ++made) {
            const std::string account = fmt::format("many{}", made);
            social::MakeFriends(cora, Enter(account));
            invite(Enter(account), account, 10 + made);
        }
    };
    inviteMany(6);
    invite(bob, "bob", 1);
    inviteMany(6);
    const json::array waiting = Ask("anna", "Social.Get").at("guildApply").at("uGuildApply").as_array();
    EXPECT_EQ(waiting.size(), 4u);
    EXPECT_TRUE(std::ranges::any_of(waiting, [&](const json::value& each) { return each.at("fid") == bob.Uid(); }));
}

/// A cheat may have created accounts for weeks, and enters another zone with all of them on the day on which Bob joins. Bob's request must
/// still reach Anna.
TEST_F(FameTest, WhoComesTodayIsHeardThoughManyEnterAnotherZone)
{
    constexpr int many = 120, aDay = 30;
    const int32_t anna = Enter("anna").Uid();
    for (int i = 0; i < many; ++i) {
        now += i % aDay == 0 ? 86'400 : 0;
        Enter(fmt::format("many{}", i));
    }
    now += 86'400;
    const auto ask = [&](const std::string& account) {
        Enter(account);
        now += 30; // players who write a lot have to wait longer
        Ask(account, "Social.makeFriendAskFor", { { "fid", anna } });
    };
    for (int i = 0; i < many; ++i)
        ask(fmt::format("many{}@2", i));
    ask("bob");
    const json::array waiting = Ask("anna", "Social.getMakeFriendNotice").at("uApplyforNotice").as_array();
    EXPECT_TRUE(std::ranges::any_of(waiting, [&](const json::value& each) { return each.at("apply_id") == Enter("bob").Uid(); }));
}

/// Some flowers cost nothing, and a cheat may have a hundred accounts. The flowers of friends must stay in the list.
TEST_F(FameTest, FlowersOfFriendsStayOnTheList)
{
    Player &anna = Enter("anna"), &bob = Enter("bob");
    social::MakeFriends(anna, bob);
    const auto send = [&](const std::string& account) {
        Enter(account);
        now += 30;
        return !IsRefused(account, "Social.giveFlower", { { "fid", anna.Uid() }, { "id", 1 } });
    };
    EXPECT_TRUE(send("bob"));
    for (int i = 0; i < 60; ++i)
        EXPECT_TRUE(send(fmt::format("many{}", i)));
    const json::value list = Ask("anna", "Social.getUserFlower").at("user_social_flower").at("flowerlist");
    EXPECT_EQ(list.as_array().size(), 50u);
    const auto isBobs = [&](const json::value& line) { return line.at("fid") == bob.Uid(); };
    EXPECT_TRUE(std::ranges::any_of(list.as_array(), isBobs));
    now += 8 * 86'400;
    EXPECT_TRUE(send("carl") && send("dora"));
    const json::value later = Ask("anna", "Social.getUserFlower").at("user_social_flower").at("flowerlist");
    EXPECT_TRUE(std::ranges::none_of(later.as_array(), isBobs)) << "which are older than a week";
}

TEST_F(FameTest, PlayersAreFoundHoweverTheirNameIsWritten)
{
    Enter("anna"), Enter("Bob"), Enter("bob");
    const auto found = [&](const char* keys) {
        const json::object reply = Ask("anna", "Social.Search", { { "keys", keys } });
        return reply.contains("socialRandUsers") ? json::value_to<std::string>(reply.at("socialRandUsers").at(0).at("name")) : "";
    };
    EXPECT_EQ(found("bob"), "bob");
    EXPECT_EQ(found("Bob"), "Bob");
    EXPECT_NE(found("BOB "), "");
    EXPECT_EQ(found("Bo"), "");
}

/// An invitation covers the other player's screen, so friends can send one only now and then.
TEST_F(FameTest, FriendsAreCalledNowAndThen)
{
    Player &anna = Enter("anna"), &bob = Enter("bob");
    const auto calls = [&] {
        return game->Ask("bob", "TeamBoss.inviteFight", { { "invite_uid", anna.Uid() }, { "type", 1 }, { "room_id", "" } }).messages.size();
    };
    EXPECT_EQ(calls(), 0u) << "a stranger";
    social::MakeFriends(anna, bob);
    EXPECT_EQ(calls(), 1u);
    EXPECT_EQ(calls(), 0u);
    now += 10;
    EXPECT_EQ(calls(), 1u);

    int64_t called = 0;
    for (int i = 0; i < 20; ++i) { // All these accounts belong to one cheat, who has joined Anna's guild with them.
        const std::string name = fmt::format("member{}", i);
        Enter(name).Record("user")["gid"] = 21;
        anna.Record("user")["gid"] = 21;
        const auto heard = game->Ask(name, "TeamBoss.inviteFight", { { "invite_uid", anna.Uid() }, { "type", 1 }, { "room_id", "" } });
        called
            += std::ranges::count_if(heard.messages, [](const auto& message) { return message.content.at("sigType") == "inviteTeamBoss"; });
    }
    EXPECT_EQ(called, 1);
    now += 10;
    EXPECT_EQ(calls(), 1u) << "a friend is heard beside them";
}

/// Dozens of friends may answer each request, and the server would keep everybody else waiting.
TEST_F(FameTest, FriendsAreAskedForStaminaOnceAMinute)
{
    Player &anna = Enter("anna"), &bob = Enter("bob");
    social::MakeFriends(anna, bob);
    const auto calls = [&] {
        return std::ranges::count_if(game->Ask("bob", "Social.AskForAction", {}).messages,
            [](const auto& message) { return message.content.at("sigType") == "SocialApply"; });
    };
    EXPECT_EQ(calls(), 1);
    EXPECT_EQ(calls(), 0);
    now += 60;
    EXPECT_GT(calls(), 0);
}

TEST_F(FameTest, TwoWhoAskEachOtherHaveNothingLeftToAnswer)
{
    const json::value anna = Enter("anna").Uid(), bob = Enter("bob").Uid();
    Ask("bob", "Social.makeFriendAskFor", { { "fid", anna } });
    Ask("anna", "Social.makeFriendAskFor", { { "fid", bob } });
    const json::object waiting = Ask("anna", "Social.getMakeFriendNotice");
    Ask("anna", "Social.AskForPass", { { "id", waiting.at("uApplyforNotice").at(0).at("id") } });
    EXPECT_TRUE(Ask("bob", "Social.getMakeFriendNotice").at("uApplyforNotice").as_array().empty());
}

TEST_F(FameTest, NobodyHasMoreFriendsThanThereIsRoomFor)
{
    Player& anna = Enter("anna");
    Player& bob = Enter("bob");
    Ask("anna", "Social.makeFriendAskFor", { { "fid", bob.Uid() } });
    std::string many = "1";
    for (int i = 2; i <= 30; ++i)
        many += fmt::format(",{}", i);
    anna.Record("user_social")["fids"] = many;
    const json::value ask = Ask("bob", "Social.getMakeFriendNotice").at("uApplyforNotice").at(0).at("id");
    EXPECT_TRUE(Ask("bob", "Social.AskForPass", { { "id", values::TextForm(ask) } }).contains("frimax"));
    EXPECT_TRUE(IsRefused("anna", "Social.makeFriendAskFor", { { "fid", 200'001 } }));
    anna.Record("user_social")["fids"] = "";
    EXPECT_EQ(Ask("bob", "Social.AskForPass", { { "id", values::TextForm(ask) } }).at("addid"), json::value(std::to_string(anna.Uid())))
        << "the question has waited";
}

/// Each week, the players in the ranking get a prize. The first three also get a title, which they lose at the end of the next week.
TEST_F(FameTest, FlowersPayEachWeek)
{
    constexpr int64_t week = 7 * 86'400;
    Player& anna = Enter("anna");
    anna.Record("user")["flower"] = 9999;
    for (int i = 0; i < 2; ++i) {
        now = values::LongIn(Ask("anna", "Social.Open"), "awardTime") - 1;
        EXPECT_TRUE(IsRefused("anna", "Social.GetAward")) << "the week isn't over";
        ++now;
        EXPECT_EQ(Ask("anna", "Social.GetAward")["boxaward"], "spar:200");
        EXPECT_FALSE(IsRefused("anna", "Title.EquipTitle", { { "tid", 62 }, { "equip", 1 } }));
        EXPECT_LE(values::LongIn(Ask("anna", "Social.Open"), "awardTime"), now + week);
    }
    anna.Record("user")["flower"] = 0;
    now += week;
    EXPECT_EQ(Ask("anna", "Ranking.getRanking", { { "type", "Flower" } })["myRank"], 0);
    EXPECT_EQ(anna.Has("tid"), 0) << "it was taken off";
    EXPECT_TRUE(IsRefused("anna", "Title.EquipTitle", { { "tid", 62 }, { "equip", 1 } }));
}

TEST_F(FameTest, TheRankingOfFlowersThatStaysOpenMovesThePlayerToo)
{
    Enter("anna").Record("user")["flower"] = 9999;
    Enter("bert").Record("user")["flower"] = 1;
    Ask("anna", "Social.Open");
    game->Find("bert").Record("user")["flower"] = 10'000;
    EXPECT_EQ(Ask("anna", "Social.RefreshRank").at("user").at("flowerRank"), 2);
}

TEST_F(FameTest, TheChampionWearsTheTitleAsLongAsThePlaceIsHeld)
{
    constexpr int64_t day = 86'400;
    Player& anna = Enter("anna");
    json::array& places = anna.Shared("arena")["places"].as_array();
    std::swap(places.front(), *std::ranges::find(places, json::value(anna.Uid())));
    now += day;
    EXPECT_FALSE(IsRefused("anna", "Title.EquipTitle", { { "tid", 61 }, { "equip", 1 } }));
    now += day;
    Ask("anna", "Main.socket_hold_link");
    EXPECT_EQ(anna.Has("tid"), 61);
    json::array& held = anna.Shared("arena")["places"].as_array();
    std::swap(held.front(), held.back());
    now += day;
    Ask("anna", "Main.socket_hold_link");
    EXPECT_EQ(anna.Has("tid"), 0);
}

TEST_F(FameTest, TheProfileAndTheArenasRankingFollowTheFights)
{
    Player& anna = Enter("anna");
    anna.Record("user")["lv"] = 30;
    const auto place = [&] { return Ask("anna", "Ranking.getRanking", { { "type", "Pk" } })["myRank"]; };
    const json::object opponents = Ask("anna", "Ladder.InitLadder").at("user_ladder").as_object();
    const json::value first = opponents.at("players").at(0).at("uid"), rank = opponents.at("players").at(0).at("rank");
    EXPECT_NE(place(), rank);
    for (const int isWin : { 0, 1, 1 }) {
        if (place() != rank)
            Ask("anna", "Ladder.ReadyFight", { { "puid", first } });
        Ask("anna", "Ladder.fightEnd", { { "puid", first }, { "isWin", isWin } }); // the third request has no fight to end
    }
    EXPECT_EQ(place(), rank);
    EXPECT_EQ(anna.Has("stagenum"), 2);
    EXPECT_EQ(anna.Has("winNum"), 1);
    EXPECT_EQ(anna.Has("comNum"), 1);
}

/// Gifts and flowers from others must cause red dots, and chat lines with links to them, until the player has seen them.
TEST_F(FameTest, FlowersAndGiftsAreTold)
{
    using RedMessage::RedType;
    Player& anna = Enter("anna");
    Player& bob = Enter("bob");
    const auto isLit = [&](RedType entry) {
        Ask("anna", "Main.socket_hold_link");
        return values::Entry(values::TextForm(anna.Record("user")["reds"]), size_t(entry)) == "1";
    };
    social::MakeFriends(anna, bob);
    EXPECT_FALSE(isLit(RedType::Flower1) || isLit(RedType::FriendAction));
    Ask("bob", "Social.giveFlower", { { "fid", anna.Uid() }, { "id", 1 } });
    Ask("bob", "Social.giveAction", { { "fids", std::to_string(anna.Uid()) } });
    EXPECT_TRUE(isLit(RedType::Flower1) && isLit(RedType::FriendAction));
    const json::object talks = Ask("anna", "Chat.getPrivateChat");
    EXPECT_EQ(talks.at("Chat").at(1).at("Chat").at(0).at("jump"), 1) << "leads to the small flowers";
    Ask("anna", "Social.getUserFlower");
    const json::object gifts = Ask("anna", "Social.getActionNotice");
    Ask("anna", "Social.getActionGift", { { "ids", values::TextForm(gifts.at("uActionNotice").at(0).at("id")) } });
    EXPECT_FALSE(isLit(RedType::Flower1) || isLit(RedType::FriendAction));
}

TEST_F(FameTest, AGiftOfStaminaWaitsForAWeek)
{
    Player& anna = Enter("anna");
    social::MakeFriends(anna, Enter("bob"));
    Ask("bob", "Social.giveAction", { { "fids", std::to_string(anna.Uid()) } });
    const auto waiting = [this] { return Ask("anna", "Social.getActionNotice").at("uActionNotice").as_array().size(); };
    now += 7 * 86'400 - 1;
    EXPECT_EQ(waiting(), 1u);
    ++now;
    EXPECT_EQ(waiting(), 0u) << "it ends in the middle of a day";
}

TEST_F(FameTest, ANameBelongsToOnePlayer)
{
    Player& anna = Enter("anna");
    for (const char* name : { "bob", "Jörg", "Steffi", "Kira", "Modern" })
        Enter(name);
    Ask("eve", "Main.test", { { "name", "bob " }, { "roleId", 1001 } });
    EXPECT_EQ(game->Find("eve").Record("user")["name"], "bob 2");
    EXPECT_NE(json::serialize(json::value_from(game->Find("eve").Mails())).find("bob 2"), std::string::npos) << "a letter says so";
    for (const char* taken : { "bob", " bob", "anna", "Wren", "Wren\u3000", "\u00A0Wren", "Wren\u2800", "Wren\U0001F3FB", "Wr\u0435n",
             "Brannoch\u00A0", "W ren", "lngr\u0456d", "\U0001D5B6ren", "Wren     .", "Jo\u0308rg", "Ste\uFB00i", "\u212Aira", "Modem",
             "Wr\u1EB9n", "Wren\u0316", "VVren", "Ｗren" })
        EXPECT_TRUE(Ask("anna", "Main.ResetName", { { "rename", taken }, { "isInit", 0 } }).contains("ResetNameErr")) << taken;
    for (const char* copy : { "Harbour office", "Harbour\u00A0office", "Harb\u200Aour office", "Harb our office", "Harbour of\u05B4fice",
             "H\u0430rbour office", "HARBOUR OFF\u0406CE", "Harbour o\uFB03ce", "H\u00E1rbour office", "\u1EA0dmin", "b\u043Eb",
             "bo\u2009b", "bo\u05B4b", "bo\u3000b", "a d m i n", "The Ad min", "Admins", "小港 务局", "系統", "系x统", "x", "x ",
             "Har\u0185our office", "Ste\u0335ffi", "Ki\u20D1ra", "小\u2EE6" })
        EXPECT_TRUE(IsRefused("mallory", "Main.test", { { "name", copy }, { "roleId", 1001 } })) << copy;
    EXPECT_TRUE(IsRefused("mallory", "Main.test", { { "name", "Mallory of the very long pier" }, { "roleId", 1001 } }));
    EXPECT_TRUE(IsRefused("mallory", "Main.test", { { "name", "Mallory" }, { "roleId", 1005 } })) << "a hero is no main character";
    for (const char* own :
        { "小明Ⅱ", "小明\u3000Li", "소라Kim", "Иван", "Tiếng Việt", "Brad Minor", "น้ำฝน", "Լևոն", "灬小の★", "ＤＪ小明" }) {
        Ask(own, "Main.test", { { "name", own }, { "roleId", 1001 } });
        EXPECT_EQ(game->Find(own).Record("user")["name"], own) << "it imitates nothing";
    }
    EXPECT_FALSE(Ask("Kira", "Main.ResetName", { { "rename", "Kira" }, { "isInit", 1 } }).contains("ResetNameErr")) << "it may stay";
    for (const char* bad : { "Hannabellalisa", "系x统" })
        EXPECT_TRUE(Ask("anna", "Main.ResetName", { { "rename", bad }, { "isInit", 0 } }).contains("ResetNameErr")) << bad;
    Ask("anna", "Main.ResetName", { { "rename", " Hanna " }, { "isInit", 0 } });
    EXPECT_EQ(anna.Record("user")["name"], "Hanna");

    anna.Record("user")["lv"] = 30;
    EXPECT_TRUE(IsRefused("anna", "Main.ResetName", { { "rename", "Johanna" }, { "isInit", 1 } })) << "only the first name is free";
}

TEST_F(FameTest, OthersSeeWhenSomebodyWasHereLast)
{
    Player& anna = Enter("anna");
    now += 3600;
    game->Leave(anna);
    const int64_t left = now;
    now += 60 * 86'400;
    Ask("bert", "Main.test", { { "name", "Bert" }, { "roleId", 1001 } });
    EXPECT_EQ(social::Brief(anna).at("timeLogin"), left);
}
