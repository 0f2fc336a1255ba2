#include "features/guild/server/founders.h"

#include "features/guild/server/guilds.h"
#include "servers/residents.h"

namespace guilds {

namespace {

/// A guild of residents, who are played by the server. The first member is the leader, the second an elder.
struct Founding {
    int64_t id;
    server::Words name, note; // worlds store the English note, and NoteOf finds the Chinese one by it, so it stays as it is
    int32_t lv, iconid, border, bg;
    bool isOpen; // whether all applicants are accepted automatically
    int32_t lvclaim, fightclaim;
    std::vector<size_t> members; // indices in server::Residents()
};

/// Returns the guilds that exist from the beginning.
const std::vector<Founding>& Foundings()
{
    static const std::vector<Founding> all {
        { 7, { "The Lanterns", "灯火人间" }, { "Light for everyone.", "让每个人都有灯。" }, 4, 11, 21, 31, false, 0, 0,
            { 0, 2, 15, 21, 11, 25 } },
        { 12, { "Night Tide", "夜潮" }, { "We sail when others sleep.", "别人入睡，我们启航。" }, 8, 15, 25, 35, false, 60, 90'000,
            { 7, 12, 24, 4 } },
        { 15, { "Salt and Silk", "丝盐商会" }, { "Traders first, fighters when we must.", "先做买卖，必要时才动手。" }, 6, 14, 24, 33,
            false, 45, 0, { 3, 16, 28, 20, 10 } },
        { 21, { "The Long Pier", "长堤人家" }, { "New here? So were we. Pull up a crate.", "新来的？谁没新来过。搬个箱子坐下吧。" }, 2, 13,
            22, 34, true, 0, 0, { 17, 22, 5, 14 } },
        { 30, { "Harbour Cats", "海港猫咪" }, { "Fish on Fridays.", "每逢周五吃鱼。" }, 1, 12, 23, 32, true, 25, 0, { 26, 27 } },
    };
    return all;
}

int32_t UidOf(size_t resident) { return server::firstResident + int32_t(resident); }

/// Returns the record of a residents' guild. The levels of its fields of research depend on the guild's level.
json::object RecordOf(const Founding& founding)
{
    const int32_t science = founding.lv / 2;
    return { { "id", founding.id }, { "name", server::Say(founding.name) }, { "createuid", UidOf(founding.members[0]) },
        { "lv", founding.lv }, { "exp", 1200 * founding.lv }, { "iconid", founding.iconid }, { "border", founding.border },
        { "bg", founding.bg }, { "funds", 5000 * founding.lv }, { "note", founding.note.en }, { "num", int64_t(founding.members.size()) },
        { "auto", founding.isOpen }, { "lvclaim", founding.lvclaim }, { "fightclaim", founding.fightclaim },
        { "slv", fmt::format("{0},{0},{0}", science) }, { "sexp", "120,40,0" },
        { "leadername", server::Say(server::Residents()[founding.members[0]].name) } };
}

/// Creates the player's membership: none for players, and for residents the one in their guild.
const server::Share membership("guild.members", [](Player& player) {
    player.Rows("user_guild_member").clear();
    json::object& user = player.Record("user");
    user["gid"] = 0;
    user["exitTime"] = 0;
    if (!player.IsResident())
        return;
    for (const Founding& founding : Foundings())
        for (size_t i = 0; i < founding.members.size(); ++i)
            if (UidOf(founding.members[i]) == player.Uid()) {
                user["gid"] = founding.id;
                json::object& row = OwnRow(player);
                row["gid"] = founding.id;
                row["duty"] = i == 0 ? Leader : i == 1 ? Elder : Ordinary;
                row["timeJoin"] = player.Now() - foundedAgo;
                row["devote"] = 400 + 90 * player.Has("lv");
                row["todayDevote"] = player.IsHere() ? 10 * (player.Uid() % 7) : 0;
                row["active"] = player.IsHere() ? "1,1,0,0,0" : "0,0,0,0,0";
            }
});

}

json::object NewGuild(json::object record)
{
    json::object whole { { "id", 0 }, { "name", "" }, { "createuid", 0 }, { "lv", 1 }, { "exp", 0 }, { "todayExp", 0 }, { "iconid", 0 },
        { "border", 0 }, { "bg", 0 }, { "funds", 0 }, { "note", "" }, { "num", 0 }, { "auto", false }, { "lvclaim", 0 },
        { "fightclaim", 0 }, { "slv", "0,0,0" }, { "sexp", "0,0,0" }, { "signNum", 0 }, { "leadername", "" }, { "embrave", "" },
        { "bossblood", "" }, { "bosshp", "" }, { "newicon", false }, { "manitoTime", 0 } };
    for (auto& [field, value] : record)
        whole[field] = std::move(value);
    return { { "record", std::move(whole) }, { "notes", json::object() },
        { "members", { { "uids", json::array() }, { "lines", json::array() }, { "day", 0 } } } };
}

std::string NoteOf(const server::Player& reader, int64_t id, const std::string& note)
{
    for (const Founding& founding : Foundings())
        if (founding.id == id && founding.note.en == note)
            return reader.Say(founding.note);
    return note;
}

/// Writes a made-up history into the log of a residents' guild, the latest entry first.
static void WriteHistory(json::array& lines, const Founding& founding, int64_t now)
{
    const auto write = [&](const server::Words& words, std::string_view name, Line kind, int64_t ago) {
        lines.insert(lines.begin(),
            json::object { { "id", int64_t(lines.size()) + 1 }, { "zoneid", 1 }, { "gid", founding.id }, { "info", words.en },
                { "zh", words.zh }, { "name", name }, { "level", founding.lv }, { "time", now - ago }, { "type", int32_t(kind) } });
    };
    int64_t ago = foundedAgo;
    const auto name = [&](size_t i) { return server::Say(server::Residents()[founding.members[i]].name); };
    write({ "{} founded the guild.", "{}创建了公会" }, name(0), Line::Plain, ago);
    for (size_t i = 1; i < founding.members.size(); ++i) // one after the other, some days apart; there is time for up to nine members
        write({ "{} has joined the guild.", "{}加入公会" }, name(i), Line::Joined, ago -= 90'000 + 31'000 * int64_t(i));
    if (founding.lv > 1)
        write({ "{0}The guild has reached level {1}.", "{0}公会升至{1}级" }, "", Line::Grown, ago / 3);
}

std::vector<std::pair<int64_t, json::object>> ResidentsGuilds(int64_t now)
{
    std::vector<std::pair<int64_t, json::object>> guilds;
    for (const Founding& founding : Foundings()) {
        json::object guild = NewGuild(RecordOf(founding));
        json::array& uids = guild["members"].at("uids").as_array();
        for (const size_t resident : founding.members)
            uids.emplace_back(UidOf(resident));
        WriteHistory(guild["members"].at("lines").as_array(), founding, now);
        guilds.emplace_back(founding.id, std::move(guild));
    }
    return guilds;
}

}
