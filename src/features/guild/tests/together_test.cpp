/*
 * Plays random requests of four players against one game server and checks after each step that
 * guilds and friendships agree from all sides. DoSomething picks a player and a request, and Send
 * merges the reply into known_, the copy of the data that a client would hold. CheckClient
 * compares this copy with the server's records now and then, while Check looks only at the
 * server's data. The random choices come from dice, so its seed decides which requests are tried,
 * and log_ keeps them for the output after a failure.
 */
#include "features/guild/server/guilds.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/tests/gametest.h"

#include <set>

namespace {

using server::Player;

/// Some players of one world who found guilds, and invite, remove, befriend and block each other in random order.
class Together : public GameServerTest {
protected:
    // The first name also serves as the way to shared data: SomeGuild and Check reach the guilds
    // and the other players through "anna".
    static constexpr std::array<const char*, 4> names { "anna", "bob", "carl", "dora" };

    Together()
    {
        for (const char* name : names)
            LogIn(name);
    }

    void LogIn(const std::string& name)
    {
        Player& player = game->Find(name);
        player.FirstLevel(30);
        // The reply replaces all that was known of this player, so a login after a restart begins
        // with a fresh copy instead of merging into the old one.
        known_[name] = game->Ask(player, "Main.test", { { "name", name }, { "roleId", 1001 } }).reply;
    }

    /// Sends a request, and applies the reply to the player's known data as clients do.
    void Send(const std::string& name, const std::string& request, const json::object& params)
    {
        const json::object reply = Ask(name, request, params);
        // Logged before the assertion, so that the failing request is in the log and in the
        // message. Long replies are cut to 300 characters.
        log_.push_back(fmt::format("{} {}{} -> {}", name, request, json::serialize(params), json::serialize(reply).substr(0, 300)));
        ASSERT_FALSE(reply.contains("err")) << log_.back();
        wasRefused_ = reply.contains("err1"); // a refusal contains no new data
        json::object& known = known_[name];
        // Only keys that the player's own data has are merged; the rest of a reply is ignored. The
        // server's data also decides whether a key is a list, because a reply may bring a single
        // row of a list as a bare object.
        for (const auto& [key, value] : reply)
            if (const json::value* all = game->Find(name).All().if_contains(key))
                Take(known[key], value, all->is_array());
    }

    /// Applies a part of a reply. Rows in lists are identified by their ids. In records, fields that aren't part of the reply stay
    /// unchanged.
    static void Take(json::value& known, const json::value& news, bool isList)
    {
        // A record { a: 1, b: 2 } and the news { b: 3 } give { a: 1, b: 3 }. An empty object
        // clears the record, as merging it would change nothing.
        if (!isList && news.is_object()) {
            json::object& record = values::AsObject(known);
            if (news.get_object().empty())
                record.clear();
            for (const auto& [field, value] : news.get_object())
                record[field] = value;
            return;
        }
        // Unlike records, rows are replaced as a whole, so a field that is absent from the new row
        // is gone afterwards. Rows with an unknown id are added at the end, and none are removed
        // here.
        json::array& rows = values::AsList(known);
        for (const json::value& row : news.is_array() ? news.get_array() : json::array { news }) {
            if (json::value* before = Find(rows, row))
                *before = row;
            else
                rows.push_back(row);
        }
    }

    // Returns a pointer into `rows`, or null if there is no such row. Adding a row can invalidate
    // it, so it must be used before the list grows.
    static json::value* Find(json::array& rows, const json::value& row)
    {
        const auto found = std::ranges::find(rows, IdOf(row), &Together::IdOf);
        return found == rows.end() ? nullptr : &*found;
    }

    // A value without an id stands for itself, so lists of plain numbers work too: 7 is found by 7
    // and isn't added twice.
    static json::value IdOf(const json::value& row)
    {
        const json::value* id = row.is_object() ? row.get_object().if_contains("id") : nullptr;
        return id ? *id : row;
    }

    // Seven times out of eight this is one of the four players, possibly the one who sends the
    // request. Otherwise it is a number from 200,001 to 200,012, and nothing here checks whether
    // it belongs to anybody.
    int64_t Somebody()
    {
        return dice.Below(8) == 0 ? 200'001 + int64_t(dice.Below(12)) : game->Find(names[dice.Below(names.size())]).Uid();
    }
    // Falls back to 1 while there are no guilds, so that requests for a guild are also sent when
    // none exists.
    int64_t SomeGuild()
    {
        const auto all = game->Find("anna").AllShared("guild");
        return all.empty() ? 1 : std::next(all.begin(), ptrdiff_t(dice.Below(all.size())))->first;
    }
    // Returns the id of a random notice of this kind as text, or "1" if the player has none, in
    // which case the request refers to nothing in the list.
    std::string SomeNotice(Player& player, const char* kind)
    {
        json::array& list = values::AsList(player.Notes("social")[kind]);
        return list.empty() ? "1" : values::TextForm(list[dice.Below(list.size())].at("id"));
    }

    // Builds the whole table of requests with their parameters first and then picks one, so dice
    // is also thrown for parameters that aren't sent. A new request only needs a new row here.
    void DoSomething()
    {
        const std::string name = names[dice.Below(names.size())];
        Player& player = game->Find(name);
        const json::value who = Somebody();
        const int64_t number = int64_t(dice.Below(4)), flag = int64_t(dice.Below(2));
        // Prefers somebody who really sent an invitation, as a random player would rarely match
        // one and Social.handleInvite would hardly get beyond a refusal.
        json::value inviter = who;
        if (json::array& invitations = values::AsList(player.Notes("social")["invitations"]); !invitations.empty())
            inviter = invitations[dice.Below(invitations.size())].at("fid");
        json::value letter = 1;
        if (!player.Mails().empty())
            letter = player.Mails()[dice.Below(player.Mails().size())].at("id");
        // Requests that are listed twice are twice as likely. Some texts contain tags, braces,
        // percent signs and separators, so that characters with a meaning in some format take part
        // as well.
        const std::vector<std::pair<const char*, json::object>> all {
            { "Guild.open", { { "idstr", "" } } },
            { "Guild.applyGuild", { { "gid", SomeGuild() } } },
            { "Guild.applyGuild", { { "gid", SomeGuild() } } },
            { "Guild.oneKeyApplyGuild", {} },
            { "Guild.createGuild", { { "name", fmt::format("Owls {}", number) }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } } },
            { "Guild.createGuild", { { "name", fmt::format("Owls {}", number) }, { "iconid", 11 }, { "border", 21 }, { "bg", 31 } } },
            { "Guild.exitGuild", {} },
            { "Guild.applyMember", {} },
            { "Guild.Audit", { { "type", flag } } },
            { "Guild.Audit", { { "type", 1 }, { "fid", who } } },
            { "Guild.manageGuild", { { "fid", who }, { "type", number } } },
            { "Guild.manageGuild", { { "fid", who }, { "type", number } } },
            { "Guild.guildMember", {} },
            { "Guild.openSign", {} },
            { "Guild.sign", {} },
            { "Guild.AddAward", { { "index", number } } },
            { "Guild.changeNote", { { "note", "<b>{0} %s|#,^\n" } } },
            { "Guild.changeClaim", { { "auto", flag } } },
            { "Guild.guildLog", {} },
            { "Guild.devote", { { "type", number } } },
            { "Guild.donation", { { "id", number + 1 } } },
            { "Guild.scienceLog", {} },
            { "Guild_manito.init", {} },
            { "Guild_manito.manitoGod", { { "manito", who }, { "pos", number }, { "type", flag } } },
            { "Guild_craps.initCrops", {} },
            { "GuildBoss.config", {} },
            { "GuildBoss.fightBegin", { { "id", 1 } } },
            { "GuildBoss.fightEnd", { { "num", 1000 } } },
            { "GuildBoss.getBossRank", { { "id", 1 } } },
            { "GuildBoss.GetRank", { { "type", flag } } },
            { "GuildBoss.remind", { { "fid", who } } },
            { "Embrave.embrave", {} },
            { "GuildFight.init", {} },
            { "GuildFight.rank", {} },
            { "GuildFight.readyFight", {} },
            { "GuildFight.inviteFight", { { "invite_uid", who }, { "city", 1 }, { "room_id", "x" } } },
            { "Social.Get", {} },
            { "Social.getFriends", {} },
            { "Social.makeFriendAskFor", { { "fid", who } } },
            { "Social.makeFriendAskFor", { { "fid", who } } },
            { "Social.AskForPass", { { "id", SomeNotice(player, "asks") } } },
            { "Social.AskForPass", { { "id", SomeNotice(player, "asks") } } },
            { "Social.AskForCancel", { { "id", SomeNotice(player, "asks") } } },
            { "Social.DelFriend", { { "fid", who } } },
            { "Social.addBlack", { { "fid", who } } },
            { "Social.removeBlack", { { "fid", who } } },
            { "Social.giveAction", { { "fids", values::TextForm(who) } } },
            { "Social.AskForAction", {} },
            { "Social.getActionGift", { { "ids", SomeNotice(player, "gifts") } } },
            { "Social.guildInvite", { { "fid", who } } },
            { "Social.guildInvite", { { "fid", who } } },
            { "Social.handleInvite", { { "fid", inviter }, { "type", flag } } },
            { "Social.handleInvite", { { "fid", inviter }, { "type", 0 } } },
            { "Chat.worldChat", { { "msg", "<size=99>{0}," }, { "isWorldTalk", 0 } } },
            { "Chat.guildChat", { { "msg", "hi" }, { "isGuildTalk", flag } } },
            { "Chat.getGuildChat", {} },
            { "Chat.privateChat", { { "fid", who }, { "msg", "hi" } } },
            { "Chat.privateChat", { { "fid", who } } },
            { "Chat.getPrivateChat", {} },
            { "Chat.closeChat", { { "fid", who } } },
            { "Chat.GetChatPlayerData", { { "ouid", who } } },
            { "Oplayer.OplayerData", { { "ouid", who } } },
            { "Mail.MyMails", {} },
            { "Mail.ReadingMail", { { "id", letter } } },
            { "Mail.GetPrize", { { "id", letter } } },
            { "Mail.OneKeyGetAll", {} },
            { "Mail.Delete", { { "id", values::TextForm(letter) } } },
            { "Main.ResetName", { { "rename", fmt::format("{},{}|^", name.substr(0, 3), number) }, { "isInit", 0 } } },
            { "Ranking.getRanking", { { "type", "Lv" } } },
        };
        const auto& [request, params] = all[dice.Below(all.size())];
        Send(name, request, params);
        // Refusals don't advance the counter, so the check follows the accepted replies 5, 10, 15
        // and so on. It covers only the player who has just been answered, and it requires that
        // the replies so far also told of what others changed for that player.
        if (!wasRefused_ && ++answers_ % 5 == 0) // not after each reply, as the check takes long
            CheckClient(name, player);
    }

    // Goes from the server's data to the client's, so everything the server has must be known,
    // while additional rows on the client's side don't count as errors. Values that are neither
    // records nor lists are passed over.
    void CheckClient(const std::string& name, const Player& player)
    {
        for (const auto& [key, now] : json::object(player.All())) {
            json::value& known = known_[name][key];
            if (now.is_object())
                CheckKnown(key, known, now);
            else if (now.is_array())
                for (const json::value& row : now.get_array()) {
                    const json::value* seen = Find(values::AsList(known), row);
                    // A row that the client lacks is compared as null, so each of its fields is
                    // reported by name.
                    CheckKnown(key, seen ? *seen : json::value(), row);
                }
        }
    }

    /// Checks that the known values are up to date. Replies may contain more fields of a row than the player's own record.
    static void CheckKnown(std::string_view key, const json::value& known, const json::value& now)
    {
        for (const auto& [field, value] : now.is_object() ? now.get_object() : json::object()) {
            const json::value* seen = known.is_object() ? known.get_object().if_contains(field) : nullptr;
            // A "note" has to be there, but its text may differ.
            EXPECT_TRUE(seen && (*seen == value || std::string_view(field) == "note"))
                << key << "." << field << " is " << value << " and the client has " << (seen ? *seen : json::value());
        }
    }

    static std::vector<int32_t> FriendsOf(const Player& player)
    {
        return values::Numbers(values::TextIn(player.All().at("user_social").as_object(), "fids"));
    }

    // The first loop fills guildOf from the member lists of the guilds, and the second compares
    // each player's own record with it, so their order matters. Together they find a member whom
    // the guild doesn't list as well as a listed one who doesn't know of it.
    void Check()
    {
        Player& anna = game->Find("anna");
        std::map<int64_t, int64_t> guildOf;
        for (const auto& [id, kept] : anna.AllShared("guild")) {
            // The guild is copied, so `record` and `uids` keep referring to the same state while
            // the loop looks up other players.
            const json::object guild = *kept, &record = guild.at("record").as_object();
            const json::array& uids = guild.at("members").at("uids").as_array();
            EXPECT_EQ(values::LongIn(record, "num"), int64_t(uids.size())) << id;
            int leaders = 0;
            for (const json::value& uid : uids) {
                // Inserting fails for a uid that is already there, whether it is twice in one
                // guild or in two guilds.
                EXPECT_TRUE(guildOf.emplace(uid.to_number<int64_t>(), id).second) << uid << " twice";
                Player& member = anna.Other(uid);
                EXPECT_EQ(member.Has("gid"), id) << uid;
                if (member.All().at("user_guild_member").at(0).at("duty") != int64_t(guilds::Leader))
                    continue;
                ++leaders;
                // Players also change their names during the run, so the name in the guild's
                // record has to follow.
                EXPECT_EQ(record.at("leadername"), member.All().at("user").at("name"));
            }
            EXPECT_EQ(leaders, 1) << id;
            // Whoever joins a guild must disappear from the applications to all guilds, not only
            // from those to the new one.
            if (const json::value* notes = guild.if_contains("notes"))
                if (const json::value* all = notes->as_object().if_contains("applications"))
                    for (const json::value& each : all->at("list").as_array())
                        EXPECT_EQ(anna.Other(each.at("uid")).Has("gid"), 0) << "applies to " << id;
        }
        for (Player& player : anna.Everybody()) {
            EXPECT_EQ(player.Has("gid"), guildOf.contains(player.Uid()) ? guildOf[player.Uid()] : 0) << player.Uid();
            // Members of a guild have no open invitations left.
            EXPECT_TRUE(player.Has("gid") == 0 || values::RowsIn(std::as_const(player).Notes("social"), "invitations").empty());
            std::set<int32_t> friends;
            // Friendship is mutual: each of the two lists the other exactly once, and neither may
            // have blocked the other.
            for (const int32_t uid : FriendsOf(player)) {
                EXPECT_TRUE(friends.insert(uid).second) << "twice";
                EXPECT_TRUE(std::ranges::count(FriendsOf(anna.Other(uid)), player.Uid()) == 1) << player.Uid() << " " << uid;
                EXPECT_FALSE(player.HasRow("user_social_black", uid, "fid"));
            }
        }
    }

    Random dice;
    std::map<std::string, json::object> known_;
    // Set by Send for the latest request and read by DoSomething right after it.
    bool wasRefused_ = false;
    int answers_ = 0;
    std::vector<std::string> log_;
};

}

/// `--gtest_repeat=50 --gtest_shuffle` tests other random orders.
TEST_F(Together, AgreeWhateverTheyDoToEachOther)
{
    // Google Test's seed is 0 unless tests are shuffled, so a plain run makes the same throws each
    // time. To repeat a shuffled run, pass its seed with `--gtest_random_seed`.
    dice.Seed(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    // Stops at the first failure, so the end of the log shows the requests that led to it.
    for (int step = 0; step < 200 && !HasFailure(); ++step) {
        DoSomething();
        game->Pass();
        Check();
        // Time moves on by 0 to 19 per step, and in about one of 40 steps by 30,000 more, so long
        // pauses are part of the run too.
        now += int64_t(dice.Below(20));
        if (dice.Below(40) == 0)
            now += 30'000;
        // The state that the server comes back with has to pass the same checks in the following
        // steps.
        if (dice.Below(100) == 0) {
            Restart();
            for (const char* name : names)
                LogIn(name);
        }
    }
    // Prints nothing after success. After a failure with 200 entries it starts at 175; with only
    // 10 it starts at 0, as std::min keeps the unsigned difference from wrapping around.
    for (size_t i = log_.size() - std::min<size_t>(log_.size(), HasFailure() ? 25 : 0); i < log_.size(); ++i)
        std::cout << log_[i] << "\n";
}
