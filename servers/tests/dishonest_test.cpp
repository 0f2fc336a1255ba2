#include "core/log.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/registry.h"
#include "servers/tests/gametest.h"

// What a dishonest client can do with any request. New requests are tested automatically, since their arguments are described.

namespace {

using server::Player;
using Argument = server::Arguments::Argument;

class Dishonest : public GameServerTest {
protected:
    Dishonest()
    {
        spdlog::set_level(spdlog::level::off);
        for (const char* name : { "anna", "clara" })
            Enter(name, 42);
        Enter("ben");
        Ask("anna", "Ladder.InitLadder");
    }
    ~Dishonest() override { spdlog::set_level(spdlog::level::info); }

    static std::vector<std::string> Requests()
    {
        std::vector<std::string> names;
        for (const auto& [name, request] : server::Known().answers)
            if (!name.starts_with("Test") && !name.starts_with("Bench"))
                names.push_back(name);
        return names;
    }
    static const std::vector<Argument>& ArgumentsOf(const std::string& request) { return server::Known().answers.at(request).takes.All(); }

    /// Returns a value that the argument allows, such as the id of a row of the player's own.
    json::value Allowed(Player& player, const Argument& argument)
    {
        constexpr std::array<int64_t, 8> ids { 0, 1, 2, 3, 101, 102, 1001, 1012 };
        const int64_t id = argument.name.starts_with("gid") ? player.Has("gid")
            : argument.name == "city"                       ? values::LongIn(player.Record("user_guild_fight_period"), "city")
                                                            : ids[dice.Below(ids.size())];
        // Counts at which the product with a round price overflows 32 bits, and would be next to nothing.
        constexpr std::array<int64_t, 8> borders { INT32_MIN, INT32_MAX, INT32_MAX - 1, 42'949'673, 85'899'346, 71'582'789, 214'748'365,
            8'589'935 };
        switch (argument.type) {
        case Argument::Number:
            return std::clamp(dice.Below(4) == 0 ? borders[dice.Below(borders.size())] : id, argument.least, argument.most);
        case Argument::Flag: return dice.Below(2) == 0;
        case Argument::Share: return 0.5;
        case Argument::List: return json::array();
        case Argument::Somebody: return game->Find(dice.Below(2) == 0 ? "clara" : "ben").Uid();
        case Argument::Object: return json::object();
        case Argument::Own: {
            const json::value* rows = player.All().if_contains(argument.rows);
            const json::array none, &all = rows ? rows->as_array() : none;
            return all.empty() ? json::value(1) : all[dice.Below(all.size())].at(argument.column);
        }
        default: return json::value(std::to_string(argument.name == "uids" ? player.Uid() : id));
        }
    }
    json::object AllAllowed(Player& player, const std::string& request)
    {
        json::object params;
        for (const Argument& argument : ArgumentsOf(request))
            if (!argument.mayLack || dice.Below(2) == 0)
                params[argument.name] = Allowed(player, argument);
        return params;
    }

    /// Returns values that must be refused for this argument.
    static json::array Forbidden(const Argument& argument)
    {
        const double endless = std::numeric_limits<double>::infinity();
        json::array values { json::object { { "a", json::array { 1 } } }, "\xC3" };
        const bool isNumber = argument.type == Argument::Number || argument.type == Argument::Somebody || argument.type == Argument::Own;
        if (isNumber)
            values.insert(values.end(), { "x", "", -7'000'000'000, INT64_MAX, endless, 0.5, json::array { 1 } });
        if (argument.type == Argument::Number)
            values.insert(values.end(), { argument.least - 1, argument.most + 1 });
        if (argument.type == Argument::Share)
            values.emplace_back("nan");
        if (argument.type == Argument::Ids)
            values.insert(values.end(), { "7,7", "-1", "x" });
        if (argument.type == Argument::Text)
            values.emplace_back(std::string(size_t(argument.most) + 1, 'a'));
        if (argument.type == Argument::Object)
            values = { 1, "x" };
        return values;
    }

    /// Returns the number of everything that the player owns and that can be counted.
    static std::map<std::string, int64_t> Owned(Player& player)
    {
        std::map<std::string, int64_t> owned;
        for (const char* currency : { "gold", "spar", "badge", "reiki", "action", "soul", "love", "chip", "food", "point", "consCoin",
                 "rankingIcon", "ticket", "strength", "devote" })
            owned[currency] = player.Has(currency);
        for (const auto& [rows, number] : { std::pair("user_item", "num"), { "user_gem", "num" }, { "user_rune", "num" },
                 { "user_pet", "card" }, { "user_equip_chip", "num" }, { "user_dress_pieces", "num" } })
            for (const json::value& row : player.Rows(rows))
                owned[fmt::format("{} {}", rows, row.at("id").to_number<int64_t>())] = row.at(number).to_number<int64_t>();
        for (const char* rows : { "user_equip", "user_dress", "user_ride", "user_pet_star_item" })
            owned[rows]
                = std::ranges::count_if(player.Rows(rows), [](const json::value& row) { return !row.as_object().contains("remove"); });
        return owned;
    }
    /// Returns whether the player has gained something without losing anything.
    static bool IsGift(const std::map<std::string, int64_t>& before, const std::map<std::string, int64_t>& now)
    {
        const auto was = [&](const std::string& thing) { return before.contains(thing) ? before.at(thing) : 0; };
        return std::ranges::any_of(now, [&](const auto& each) { return each.second > was(each.first); })
            && std::ranges::none_of(now, [&](const auto& each) { return each.second < was(each.first); });
    }
    static bool IsRefusal(const json::object& reply) { return reply.contains("err1") || reply.contains("err"); }

    Random dice;
};

}

TEST_F(Dishonest, NothingButWhatIsDescribedReachesAnAnswer)
{
    Player& anna = game->Find("anna");
    for (const std::string& request : Requests())
        for (const Argument& argument : ArgumentsOf(request)) {
            json::object params = AllAllowed(anna, request);
            json::array values = Forbidden(argument);
            if (!argument.mayLack)
                values.emplace_back(nullptr);
            const json::object before = anna.All(), others = game->Find("clara").All();
            for (const json::value& value : values) {
                params[argument.name] = value;
                EXPECT_TRUE(IsRefusal(Ask("anna", request, params))) << request << json::serialize(params);
            }
            EXPECT_EQ(anna.All(), before) << request;
            EXPECT_EQ(game->Find("clara").All(), others) << request;
        }
}

/// Two requests in turn, such as beginning and ending a fight, must not bring something again and again. Each feature is tested with a new
/// player.
TEST_F(Dishonest, GetsNothingForEverByTwoRequestsInTurn)
{
    constexpr int tries = 2, often = 120;
    const auto featureOf = [](const std::string& request) { return request.substr(0, request.find('.')); };
    const std::vector<std::string> requests = Requests();
    for (const std::string& first : requests)
        for (const std::string& second : requests) {
            const std::string name = featureOf(first);
            if (first == second || name != featureOf(second))
                continue;
            Player& player = Enter(name, 42);
            for (int i = 0; i < tries; ++i) {
                const json::object begin = AllAllowed(player, first), end = AllAllowed(player, second);
                const auto isGiven = [&] {
                    const auto before = Owned(player);
                    Ask(name, first, begin);
                    return !IsRefusal(Ask(name, second, end)) && IsGift(before, Owned(player));
                };
                int gifts = 0;
                while (gifts < often && isGiven())
                    ++gifts;
                EXPECT_LT(gifts, often) << first << json::serialize(begin) << ", " << second << json::serialize(end);
            }
        }
}

/// An account without a role may be removed. Whoever makes the next one of that name must begin like everybody else.
TEST_F(Dishonest, DoesNothingBeforeTheChoiceOfARole)
{
    for (const std::string& request : Requests())
        if (request != "Main.test" && request != "Main.socket_hold_link")
            EXPECT_TRUE(IsRefusal(Ask("dora", request, AllAllowed(game->Find("dora"), request)))) << request;
    EXPECT_TRUE(Ask("dora", "Main.test").contains("newuser"));
    for (int day = 0; day < 2; ++day, now += 86'400) {
        const json::object login = Ask("dora", "Main.test", { { "name", "Dora" }, { "roleId", 1001 } });
        EXPECT_TRUE(login.contains("user_pet")) << json::serialize(login).substr(0, 300);
        for (const char* screen : { "Ladder.InitLadder", "Social.Get", "Mail.MyMails", "Plan.getData" })
            EXPECT_FALSE(IsRefusal(Ask("dora", screen))) << screen;
    }
}

TEST_F(Dishonest, SaysNoMoreByConnectingAgain)
{
    int said = 0;
    for (int i = 0; i < 60; ++i) {
        said += IsRefusal(Ask("anna", "Chat.privateChat", { { "fid", game->Find("clara").Uid() }, { "msg", "hi" } })) ? 0 : 1;
        if (i % 10 == 0)
            game->Leave(game->Find("anna"));
    }
    EXPECT_EQ(said, 20);
}

/// A person with thirty accounts must not push everybody else's lines out of the world's chat.
TEST_F(Dishonest, LeavesTheChatToOthers)
{
    std::vector<std::string> crowd;
    for (int i = 0; i < 30; ++i)
        Enter(crowd.emplace_back(fmt::format("crowd{}", i)));
    int said = 0;
    const auto speak = [this](const std::string& who, const char* line) {
        return !Ask(who, "Chat.worldChat", { { "isWorldTalk", 0 }, { "msg", line } }).contains("ChatErr");
    };
    constexpr int seconds = 120, settled = 60;
    for (int second = 0; second < seconds; ++second, ++now)
        for (const std::string& each : crowd)
            said += speak(each, "Spam") && second >= settled;
    EXPECT_LT(said, 3 * (seconds - settled));
    EXPECT_TRUE(speak("clara", "Hello?"));
    now += 60;
    EXPECT_EQ(Ask("anna", "Chat.worldChat", { { "isWorldTalk", 0 }, { "msg", "a\n\nb" } }).at("msg"), "a  b");
}

/// Whatever a player requests fifty times within a second, a friend in the same guild gets few messages about it. Only steps in town are
/// all sent.
TEST_F(Dishonest, TellsOthersOnlySoMuch)
{
    constexpr int often = 50, most = 25, few = 10; // if a friend isn't notified by the first few requests, the others don't do so either
    const int64_t anna = game->Find("anna").Uid(), clara = game->Find("clara").Uid();
    Ask("anna", "Social.makeFriendAskFor", { { "fid", clara } });
    const json::object asked = Ask("clara", "Social.Get").at("askForList").at("uApplyforNotice").as_array().back().as_object();
    Ask("clara", "Social.AskForPass", { { "id", values::TextForm(asked.at("id")) } });
    Ask("anna", "Guild.createGuild", { { "name", "Owls" }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } });
    Ask("clara", "Guild.applyGuild", { { "gid", game->Find("anna").Has("gid") } });
    Ask("anna", "Guild.Audit", { { "type", 1 } });
    game->Find("anna").Give("spar:1000000");
    ASSERT_EQ(game->Find("clara").Has("gid"), game->Find("anna").Has("gid"));
    ASSERT_GT(game->Find("anna").Has("gid"), 0);
    ASSERT_TRUE(values::NamesId(values::TextForm(game->Find("clara").Record("user_social")["fids"]), int32_t(anna)));
    for (const std::string& request : Requests()) {
        if (request == "W.B")
            continue;
        for (const char* each : { "anna", "clara" })
            Ask(each, "W.B", { { "d", "1|3|0|3||,,,||0|90|0|2" } });
        std::map<std::string, int> told;
        for (int i = 0; i < (told.empty() ? few : often); ++i)
            for (const auto& message : game->Ask("anna", request, AllAllowed(game->Find("anna"), request)).messages)
                if (message.account == "clara")
                    ++told[message.name + (message.content.contains("sigType") ? json::serialize(message.content.at("sigType")) : "")];
        for (const auto& [what, times] : told)
            EXPECT_LE(times, most) << request << " " << what;
        now += 60;
    }
}

/// Lists of invitations show only some entries. A person with a hundred accounts must not push all others out, or make the list move under
/// the finger.
TEST_F(Dishonest, PushesNobodyOutOfWhatOthersAreAsked)
{
    const int64_t clara = game->Find("clara").Uid();
    const auto asks = [&](const std::string& who) {
        now += 5;
        Ask(who, "Social.makeFriendAskFor", { { "fid", clara } });
    };
    const auto waiting = [this] { return Ask("clara", "Social.getMakeFriendNotice").at("uApplyforNotice").as_array(); };
    const auto isAsking = [&](const std::string& who) {
        const json::array all = waiting();
        return std::ranges::any_of(all, [&](const json::value& each) { return each.at("apply_id") == game->Find(who).Uid(); });
    };
    asks("ben");
    now += 2 * 86'400;
    Enter("dora");
    now += 86'400;
    for (int i = 0; i < 120; ++i) {
        const std::string stranger = fmt::format("stranger{}", i);
        Enter(stranger);
        asks(stranger);
    }
    EXPECT_TRUE(isAsking("ben"));
    const json::value first = waiting().at(10);
    asks("dora");
    EXPECT_TRUE(isAsking("dora"));
    Player& emil = Enter("emil");
    emil.Record("user_social")["fids"] = game->Find("clara").Record("user_social")["fids"] = std::to_string(game->Find("anna").Uid());
    asks("emil");
    json::array all = waiting();
    // in the order in which clients show them
    std::ranges::sort(all, {}, [](const json::value& each) { return each.at("id").to_number<int64_t>(); });
    EXPECT_EQ(all.at(2).at("apply_id"), emil.Uid()) << "a friend of a friend stands behind two residents, but before all strangers";
    EXPECT_EQ(waiting().at(10).at("id"), first.at("id"));
}

/// Players who begin on the same day share the stock of an offer, of which each may buy two.
TEST_F(Dishonest, BuysNothingAwayFromOthers)
{
    Player& clara = game->Find("clara");
    clara.Give("spar:1000");
    const json::array plans = Ask("clara", "Plan.getData").at("list").as_array();
    const auto plan = std::ranges::find(plans, json::value(16), [](const json::value& each) { return each.at("type"); });
    ASSERT_NE(plan, plans.end());
    const int64_t offer = plan->at("id").to_number<int64_t>() * 100 + 14;
    clara.Shared("sevenSales")[fmt::format("{} {}", offer, std::string_view(plan->at("time_s").as_string()))] = 200;
    clara.Shared("sevenSales")[std::to_string(offer)] = 3; // the key under which earlier versions noted it
    for (const bool isLeft : { true, true, false }) {
        const json::object shop
            = Ask("clara", "PlanSevenAct.open", { { "pid", plan->at("id") } }).at("user_plan_seven_shop").at(0).as_object();
        EXPECT_EQ(shop.at("cur").to_number<int64_t>() < 200, isLeft);
        EXPECT_EQ(IsRefusal(Ask("clara", "PlanSevenAct.getAward", { { "id", offer }, { "index", 0 } })), !isLeft);
    }
}

/// Somebody with free pearls may send flowers all night. The number must stay small enough for the client of the player who gets them.
TEST_F(Dishonest, GivesNobodyMoreThanClientsCanRead)
{
    Player& clara = game->Find("clara");
    clara.Record("user")["flower"] = INT32_MAX - 5;
    EXPECT_FALSE(IsRefusal(Ask("anna", "Social.giveFlower", { { "fid", clara.Uid() }, { "id", 2 } })));
    EXPECT_EQ(clara.Has("flower"), INT32_MAX);
}

/// Residents react to a person with a hundred accounts, but other players must not wait for all of these reactions.
TEST_F(Dishonest, KeepsNobodyWaitingForWhatResidentsDo)
{
    Player& anna = game->Find("anna");
    for (Player& each : anna.Everybody())
        for (int i = 0; each.IsResident() && i < 20; ++i)
            each.Later(1, "Chat.privateChat", { { "fid", anna.Uid() }, { "msg", std::to_string(i) } });
    ++now;
    EXPECT_LE(game->Pass().size(), 30u);
    EXPECT_FALSE(game->Pass().empty()) << "the others follow";
    EXPECT_FALSE(IsRefusal(Ask("clara", "Mail.MyMails")));
}

/// A player with enough pearls must not be able to keep residents busy with sending flowers back, until nobody else gets an answer.
TEST_F(Dishonest, LeavesResidentsTimeForOthers)
{
    const Player& wren = game->Named("Wren");
    game->Find("anna").Give("spar:100000");
    for (int second = 0; second < 20; ++second, ++now)
        EXPECT_FALSE(IsRefusal(Ask("anna", "Social.giveFlower", { { "fid", wren.Uid() }, { "id", 2 } })));
    EXPECT_EQ(json::parse(game->Keeper()->Read(wren.Uid(), server::Archive::Notes, "errands").Text()).as_array().size(), 1u);
}

/// Hundreds of accounts may ask all residents for something again and again. Other players must still get into guilds and get help.
TEST_F(Dishonest, KeepsNobodyFromWhatResidentsDoWithManyAccounts)
{
    constexpr int accounts = 120;
    Player& wren = game->Named("Wren");
    for (int i = 0; i < accounts; ++i) {
        Ask(fmt::format("account {}", i), "Main.test");
        for (const char* name : { "Wren", "Corvo" })
            game->Named(name).Later(1, "Chat.privateChat", { { "fid", game->Find("anna").Uid() }, { "msg", std::to_string(i) } });
    }
    Ask("ben", "Social.makeFriendAskFor", { { "fid", wren.Uid() } });
    now += 5;
    for (int pass = 0; pass <= accounts / 10; ++pass) // each account gets one reaction before any gets a second
        game->Pass();
    EXPECT_TRUE(Ask("ben", "Social.IsFriend", { { "fid", wren.Uid() } }).at("is").as_bool());
}

/// Everything that is stored for a request is read and written together with the player's other data, for ever. So repeating a request must
/// not store more and more.
TEST_F(Dishonest, KeepsNoMoreHoweverOftenSomethingIsAsked)
{
    constexpr int often = 15;
    constexpr size_t most = 150; // ten characters for each request
    Player& anna = game->Find("anna");
    const auto size = [&anna] { return json::serialize(json::object(anna.All())).size(); };
    const auto isNumber = [](const Argument& argument) { return argument.type == Argument::Number && argument.most == INT32_MAX; };
    for (const std::string& request : Requests()) {
        if (std::ranges::none_of(ArgumentsOf(request), isNumber))
            continue;
        const auto ask = [&](int64_t first) {
            json::object params = AllAllowed(anna, request);
            for (int64_t number = first; number < first + often; ++number) {
                for (const Argument& argument : ArgumentsOf(request))
                    if (isNumber(argument))
                        params[argument.name] = number;
                Ask("anna", request, params);
            }
        };
        ask(0);
        const size_t before = size();
        ask(1'000'000'000);
        EXPECT_LT(size(), before + most) << request;
    }
}

/// A position that other clients can't read would keep everybody who arrives from seeing the town.
TEST_F(Dishonest, StandsNowhereThatIsNoPlace)
{
    for (const char* move : { "1|0|0|0|||0|0|0|0|x", "1|nan|0|0|||0|0|0|0|2", "1|1e30|0|0|||0|0|0|0|2", "1|0|0" })
        EXPECT_TRUE(IsRefusal(Ask("anna", "W.B", { { "d", move } }))) << move;
    EXPECT_FALSE(IsRefusal(Ask("clara", "W.B", { { "d", "1|3|0|3||,,,||0|90|0|2" } })));
}

/// Each arrival in town makes all other clients load the figure, so their number is limited.
TEST_F(Dishonest, ComesAndGoesOnlySoOften)
{
    const json::object here { { "d", "1|3|0|3||,,,||0|90|0|2" } };
    Ask("clara", "W.B", here);
    const auto isShown = [&] { return !game->Ask("anna", "W.B", here).messages.empty(); };
    int shown = 0;
    for (int i = 0; i < 100; ++i, Ask("anna", "W.L"))
        shown += isShown();
    EXPECT_EQ(shown, 10);
    now += 5;
    EXPECT_TRUE(isShown());
}

/// Residents begin to walk when somebody comes into town. Arriving again and again must not start more and more walks.
TEST_F(Dishonest, MakesNobodyWalkTwiceAtATime)
{
    const json::object here { { "d", "1|3|0|3||,,,||0|90|0|2" } };
    Ask("clara", "W.B", here);
    for (int i = 0; i < 100; ++i) {
        Ask("anna", "W.B", here);
        Ask("anna", "W.L");
    }
    size_t steps = 0;
    for (int second = 0; second < 30; ++second, ++now)
        steps += game->Pass().size();
    EXPECT_GT(steps, 10u);
    EXPECT_LT(steps, 60u) << "five residents, with three seconds between two steps";
}

/// Sends every request many times. It must neither take anything from other players nor bring something without end, and the world must
/// work afterwards, also on the next day and after a restart.
TEST_F(Dishonest, TakesNothingFromOthersAndGetsNothingForEver)
{
    constexpr int tries = 15, often = 120;
    Player& anna = game->Find("anna");
    const auto clara = Owned(game->Find("clara")), ben = Owned(game->Find("ben"));
    for (const std::string& request : Requests())
        for (int i = 0; i < tries; ++i) {
            const json::object params = AllAllowed(anna, request);
            auto before = Owned(anna);
            int gifts = 0;
            while (gifts < often && !IsRefusal(Ask("anna", request, params))) {
                auto now = Owned(anna);
                if (!IsGift(std::exchange(before, now), now))
                    break;
                ++gifts;
            }
            EXPECT_LT(gifts, often) << request << json::serialize(params) << " gives something for ever";
        }
    for (const auto& [name, owned] : { std::pair("clara", clara), { "ben", ben } })
        for (const auto& [thing, count] : Owned(game->Find(name)))
            EXPECT_GE(count, owned.contains(thing) ? owned.at(thing) : 0) << name << " has lost " << thing;
    for (int day = 0; day < 3; ++day, now += 86'400) {
        Restart();
        for (const char* name : { "clara", "ben", "dora" }) {
            const json::object login = Ask(name, "Main.test", { { "name", "Dora" }, { "roleId", 1001 } });
            EXPECT_TRUE(login.contains("user_pet")) << json::serialize(login).substr(0, 300);
            for (const char* screen : { "Ladder.InitLadder", "Social.Get", "WorldBoss.init", "Chat.getWorldChat", "Chat.getPrivateChat",
                     "NewRank.init", "Tower.RefreshRank", "Guild.open", "LadderHigh.openRank", "Matching.getRank" })
                EXPECT_FALSE(IsRefusal(Ask(name, screen, { { "idstr", "" } }))) << screen;
            for (const char* type : { "Lv", "Fight", "Pk", "Flower", "Copy2" })
                EXPECT_TRUE(Ask(name, "Ranking.getRanking", { { "type", type } }).contains("ranking")) << type;
        }
    }
}

/// Two friends play the same evenings twice: alone, and beside somebody whose accounts send them everything possible. They must be able to
/// do and see the same both times. Only rankings and the world's chat may differ.
TEST_F(Dishonest, ChangesNothingInTheEveningsOfFriends)
{
    constexpr size_t cheats = 12, atOnce = 10;
    const auto live = [&](bool isAlone) {
        game.reset();
        std::filesystem::remove_all(folder);
        now = 1'700'000'000;
        salt = 0;
        Restart();
        dice.Seed(1);
        Player &clara = Enter("clara", 39), &ben = Enter("ben", 39);
        clara.Record("user_social")["fids"] = std::to_string(ben.Uid());
        ben.Record("user_social")["fids"] = std::to_string(clara.Uid());
        clara.Give("spar:5000");
        Ask("clara", "Guild.createGuild", { { "name", "Friends" }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } });
        Ask("ben", "Guild.applyGuild", { { "gid", clara.Has("gid") } });
        Ask("clara", "Guild.Audit", { { "type", 1 } });
        for (size_t i = 0; i < cheats && !isAlone; ++i)
            Enter(fmt::format("cheat{}", i), 39).Give("spar:100000,i_1043:99");
        const std::vector<std::string> requests = Requests();
        const auto fightFor = [this](Player& cheat) {
            const json::array offered = game->Ask(cheat, "Ladder.InitLadder", {}).reply.at("user_ladder").at("players").as_array();
            const json::value& best = offered.front().at("uid");
            game->Ask(cheat, "Ladder.ReadyFight", { { "puid", best } });
            game->Ask(cheat, "Ladder.fightEnd", { { "puid", best }, { "isWin", 1 } });
        };
        const auto disturb = [&] {
            if (!isAlone)
                fightFor(game->Find(fmt::format("cheat{}", dice.Below(cheats))));
            for (size_t i = 0; i < atOnce && !isAlone; ++i) {
                Player& cheat = game->Find(fmt::format("cheat{}", dice.Below(cheats)));
                const std::string& request = requests[dice.Below(requests.size())];
                game->Ask(cheat, request, AllAllowed(cheat, request));
            }
        };
        std::set<std::string> allowed;
        for (const char* evening : { "first", "second" }) {
            for (const auto& [who, other] : { std::pair("clara", &ben), { "ben", &clara } }) {
                const json::value uid = other->Uid();
                const json::value rival = Ask(who, "Ladder.InitLadder").at("user_ladder").at("players").at(0).at("uid");
                const std::pair<const char*, json::object> wishes[] { { "Main.test", {} }, { "Mail.OneKeyGetAll", {} },
                    { "Social.Get", {} }, { "Social.giveAction", { { "fids", uid } } }, { "Social.AskForAction", {} },
                    { "Social.giveFlower", { { "fid", uid }, { "id", 1 } } }, { "Social.Search", { { "keys", uid } } },
                    { "Chat.privateChat", { { "fid", uid }, { "msg", "Hello!" } } }, { "Chat.getPrivateChat", {} },
                    { "Chat.worldChat", { { "isWorldTalk", 0 }, { "msg", "Hello!" } } }, { "Oplayer.OplayerData", { { "ouid", uid } } },
                    { "Ladder.ReadyFight", { { "puid", rival } } }, { "Guild.open", { { "idstr", "" } } }, { "Guild.sign", {} },
                    { "Guild.devote", { { "type", 0 } } }, { "Guild.donation", { { "id", 1 } } },
                    { "Chat.guildChat", { { "isGuildTalk", 0 }, { "msg", "Hello!" } } }, { "Chat.getGuildChat", {} },
                    { "Embrave.embrave", {} }, { "Guild_manito.init", {} }, { "GuildBoss.config", {} },
                    { "GuildBoss.fightBegin", { { "id", 1 } } }, { "GuildBoss.fightEnd", { { "num", 1000 } } },
                    { "Ladder.fightEnd", { { "puid", rival }, { "isWin", 1 } } }, { "GuildBoss.GetRank", { { "type", 0 } } },
                    { "GuildFight.readyFight", {} }, { "TeamBoss.readyFight", {} }, { "WorldBoss.invite", { { "fid", uid } } },
                    { "WorldBoss.accept", { { "fid", uid } } }, { "WorldBoss.endfight", { { "fid", uid }, { "hurt", 1000 } } },
                    { "WorldBoss.accept_self", {} }, { "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1000 } } },
                    { "LadderHigh.battleBegin", {} }, { "LadderHigh.endBattle", { { "win", 1 } } }, { "Matching.beginFight", {} },
                    { "Matching.endFight", { { "win", 1 } } }, { "W.B", { { "d", "1|3|0|3||,,,||0|90|0|2" } } } };
                for (const auto& [request, params] : wishes) {
                    disturb();
                    now += 2;
                    game->Pass();
                    const json::object reply = Ask(who, request, params);
                    const std::string what = fmt::format("{} {} on the {} evening", who, request, evening);
                    if (!IsRefusal(reply))
                        allowed.insert(what);
                    // the ranking decides whether the friend is the rival
                    const bool isRanked = request == std::string_view("Ladder.ReadyFight");
                    if (!isRanked && json::serialize(reply).find(std::to_string(other->Uid())) != std::string::npos)
                        allowed.insert(what + " shows the friend");
                }
            }
            now += 86'400;
        }
        return allowed;
    };
    const std::set<std::string> alone = live(true), beside = live(false);
    EXPECT_GT(alone.size(), 150u);
    for (const std::string& each : alone)
        EXPECT_TRUE(beside.contains(each)) << each;
}

/// The client reports how fights ended. Each kind of fight must pay once for each fight that was begun, and nothing without one.
TEST_F(Dishonest, IsPaidOnceForEachFight)
{
    Player& anna = game->Find("anna");
    const auto first = [&anna](const char* rows, const char* column) { return anna.Rows(rows).at(0).at(column); };
    const json::value stage = first("user_copy", "copyID"), trial = first("user_copyActivity", "copyID"),
                      tale = first("user_copyactivity_outcast", "cid"), campaign = first("user_copyactivity_campaign", "cid"),
                      rival = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("players").at(0).at("uid"),
                      mask = json::value(values::Split(anna.Record("user_flourish")["fight"].as_string()).at(0));
    const json::object famous = Ask("anna", "CopyActivityCombat.init");
    const json::array& calendar = famous.at("user_copyactivity_famous_show").as_array();
    const json::value hero = calendar.at(calendar.at(0).at("nowday").to_number<size_t>() - 1).at("cid");
    struct Fight {
        const char* begin;
        json::object what;
        const char* end;
        json::object result;
    };
    const Fight fights[] {
        { "Copy.goFight", { { "cid", stage } }, "Copy.endFight", { { "cid", stage }, { "win", 1 }, { "star", "1,1,1" } } },
        { "CopyActivity.goFight", { { "cid", trial } }, "CopyActivity.endFight", { { "cid", trial }, { "win", 1 }, { "star", "1,1,1" } } },
        { "CopyActivityCombat.start", { { "cid", tale }, { "type", 0 } }, "CopyActivityCombat.end",
            { { "cid", tale }, { "type", 0 }, { "win", 1 }, { "star", "1,1,1" } } },
        { "CopyActivityCombat.start", { { "cid", hero }, { "type", 1 } }, "CopyActivityCombat.end",
            { { "cid", hero }, { "type", 1 }, { "win", 1 } } },
        { "CopyActivityCombat.start", { { "cid", campaign }, { "type", 2 } }, "CopyActivityCombat.end",
            { { "cid", campaign }, { "type", 2 }, { "win", 1 }, { "star", "1,1,1" }, { "awards", 100 } } },
        { "Tower.StartFight", {}, "Tower.EndFight", { { "isWin", true } } },
        { "RewardOrder.startFight", {}, "RewardOrder.endFight", { { "isWin", "1,1" }, { "formation", "0,0" } } },
        { "Flourish.startFight", { { "fid", mask } }, "Flourish.endFight", { { "isWin", 1 }, { "idx", 0 } } },
        { "Ladder.ReadyFight", { { "puid", rival } }, "Ladder.fightEnd", { { "puid", rival }, { "isWin", 1 } } },
        { "LadderHigh.battleBegin", {}, "LadderHigh.endBattle", { { "win", 1 } } },
        { "Matching.beginFight", {}, "Matching.endFight", { { "win", 1 } } },
        { "PK.startPVE", { { "cid", 11 } }, "PK.endPVE", { { "cid", 11 }, { "win", 1 } } },
        { "GuildBoss.fightBegin", { { "id", 1 } }, "GuildBoss.fightEnd", { { "num", 1000 } } },
        { "WorldBoss.accept_self", {}, "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1000 } } },
    };
    const auto owned = [&anna] {
        auto all = Owned(anna);
        all["exp"] = anna.Has("lv") * 1'000'000 + anna.Has("exp");
        for (const json::value& each : anna.Rows("user_pet"))
            all["fuel"] += each.at("wh").to_number<int64_t>();
        all["points"] = values::LongIn(anna.Record("highladder"), "highCount") + values::LongIn(anna.Notes("ranked"), "showScore");
        return all;
    };
    std::set<std::string> known { "GuildFight.endFight", "PK.fightOver" }; // only battle servers report the ends of these
    for (const Fight& fight : fights) {
        const auto pays = [&] {
            const auto before = owned();
            Ask("anna", fight.end, fight.result);
            return IsGift(before, owned());
        };
        EXPECT_FALSE(pays()) << fight.end << " without a fight";
        const json::object begun = Ask("anna", fight.begin, fight.what);
        EXPECT_FALSE(IsRefusal(begun)) << fight.begin << json::serialize(begun);
        EXPECT_TRUE(pays()) << fight.end;
        EXPECT_FALSE(pays()) << fight.end << " once more";
        known.insert(fight.end);
    }
    for (const std::string& request : Requests())
        for (const Argument& argument : ArgumentsOf(request))
            if (argument.name == "win" || argument.name == "isWin")
                EXPECT_TRUE(known.contains(request)) << request << " isn't in the table";
}

/// There may be hundreds of players in the world. A request may look through data of all of them, but must not copy, save or send more for
/// that: lists and rankings show only the first places, and objects of which there may be many are stored separately.
TEST_F(Dishonest, CostsTheHostNoMoreInACrowdedWorld)
{
    constexpr int64_t crowd = 250;
    constexpr size_t mostOwners = 100, mostLetters = 50'000, mostOfAReply = 150'000;
    for (int64_t i = 0; i < crowd; ++i) {
        const std::string name = fmt::format("crowd{}", i);
        Player& player = Enter(name);
        json::object& user = player.Record("user");
        for (const char* number : { "lv", "flower", "copy2" })
            user[number] = 20 + i % 40;
        player.Give("spar:10000");
        Ask(name, "Guild.createGuild", { { "name", name }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } });
        const std::string uid = std::to_string(player.Uid()), longText(100, '1');
        const json::value city = player.Record("user_guild_fight_period")["city"];
        const json::object room = Ask(name, "GuildFight.setRoom",
            { { "room_id", name }, { "gid", player.Has("gid") }, { "city", city }, { "uids", uid }, { "roleids", longText },
                { "icons", longText }, { "lvs", longText }, { "names", longText }, { "fights", longText }, { "status", 0 } });
        ASSERT_FALSE(IsRefusal(room)) << json::serialize(room);
        for (const char* request : { "Ladder.InitLadder", "LadderHigh.open", "Matching.open", "Tower.Open", "Matching.beginFight" })
            Ask(name, request);
        Ask(name, "W.B", { { "d", "1|2|0|3||,,,||0|90|0|2" } });
    }
    std::set<std::string> features; // each feature is tested with a player who hasn't used another one
    for (const std::string& request : Requests()) {
        features.insert(request.substr(0, request.find('.')));
        const std::string who = fmt::format("crowd{}", features.size());
        for (int i = 0; i < 3; ++i) {
            const json::object params = AllAllowed(game->Find(who), request);
            game->Pass();
            const server::Game::Effort before = game->Saved();
            const size_t length = json::serialize(Ask(who, request, params)).size();
            const server::Game::Effort now = game->Saved();
            EXPECT_LT(now.owners - before.owners, mostOwners) << request << json::serialize(params);
            EXPECT_LT(now.letters - before.letters, mostLetters) << request << json::serialize(params);
            EXPECT_LT(length, mostOfAReply) << request << json::serialize(params);
        }
    }
}
