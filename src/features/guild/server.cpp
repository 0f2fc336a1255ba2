#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/guild.h"

namespace {

using server::Player;

constexpr int32_t Lanterns = 7, Corvo = 200'001, Wren = 200'002;

json::object Member(int32_t id, int32_t uid, const json::value& name, int32_t duty, int64_t now)
{
    return { { "id", id }, { "gid", Lanterns }, { "uid", uid }, { "name", name }, { "lv", 40 + id }, { "duty", duty }, { "devote", 900 },
        { "todayDevote", 20 }, { "timeLogin", now - 3600 * id }, { "exitTime", 0 }, { "signTime", now - 90'000 },
        { "timeJoin", now - 2'000'000 }, { "signAward", "0,0,0,0" }, { "active", "1,0,0,0,0" }, { "num", 1 }, { "thumbs", "" },
        { "score", "0" }, { "fight", 120'000 }, { "devotenum", 1 } };
}

json::object Guild()
{
    return { { "id", Lanterns }, { "name", "The Lanterns" }, { "createuid", Corvo }, { "lv", 4 }, { "exp", 1200 }, { "todayExp", 90 },
        { "iconid", 1 }, { "border", 1 }, { "bg", 1 }, { "funds", 20'000 }, { "note", "Light for everyone." }, { "num", 3 },
        { "auto", true }, { "slv", "2,1,1,1" }, { "sexp", "10,0,0,0" }, { "signNum", 12 }, { "leadername", "Corvo" }, { "embrave", "" },
        { "bossblood", "" }, { "bosshp", "" } };
}

const server::Answers answers {
    { "Guild.open",
        [](Player& player, const json::object& wish) -> json::object {
            if (player.IsKnown())
                return { { "user_guild", player.Record("user_guild") }, { "user_guild_member", player.Rows("user_guild_member") } };
            const bool isFirstPage = wish.at("idstr").as_string().empty();
            return { { "guildlist", isFirstPage ? json::array { Guild() } : json::array() } };
        } },
};

const server::Share guild("guild", [](Player& player) {
    json::object& user = player.Record("user");
    user["gid"] = player.IsKnown() ? Lanterns : 0;
    user["exitTime"] = 0;
    std::string levels;
    for (size_t i = 0; i < DBH().SelectDB<Base_science_person>("base_science_person").size(); ++i)
        levels += player.IsKnown() ? "2," : "0,";
    user["plv"] = levels;
    if (!player.IsKnown())
        return;
    const json::value name = user["name"];
    player.Record("user_guild") = Guild();
    player.Rows("user_guild_member") = { Member(1, Corvo, "Corvo", 2, player.Now()), Member(2, Wren, "Wren", 1, player.Now()),
        Member(3, player.Uid(), name, 0, player.Now()) };
    player.Rows("user_guild_log") = { json::object { { "id", 1 }, { "zoneid", 1 }, { "gid", Lanterns },
        { "info", "Corvo founded the guild." }, { "time", player.Now() - 2'000'000 }, { "type", 1 } } };
    player.Record("uboss") = { { "gid", Lanterns }, { "uid", player.Uid() }, { "name", name }, { "count", 0 }, { "num", 2 }, { "rank", 0 },
        { "challenge", "" }, { "bossaward", "" } };
    player.Record("user_craps") = { { "num", 1 }, { "win", 1 }, { "serialWin", 1 }, { "award", "gold:300" }, { "awardMax", 0 },
        { "extraNum", 0 }, { "awardToday", 300 }, { "name", "" } };
    player.Record("user_guild_fight_period") = { { "id", 3 }, { "fight_stime", player.Now() + 3600 },
        { "fight_etime", player.Now() + 7200 }, { "prize_time", player.Now() + 7800 }, { "status", 0 }, { "city", 1 }, { "bout", 2 } };
    player.Rows("user_guild_fight_ranking") = { json::object { { "id", 1 }, { "gid", Lanterns }, { "name", "The Lanterns" }, { "rank", 4 },
        { "period", 3 }, { "point", 120 }, { "win", 5 }, { "total", 8 } } };
    player.Rows("user_guild_fight_city") = { json::object { { "id", 1 }, { "name", "The Lanterns" }, { "gid", Lanterns }, { "city", 1 },
        { "period", 3 }, { "point", 40 }, { "win", 2 }, { "total", 3 } } };
});

}
