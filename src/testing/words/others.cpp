#include "net/replyloader.h"
#include "testing/run.h"

// Words that imitate what other players can do to this player's screen.

namespace tour {

namespace {

/// Returns a list with the numbers of all kinds of news, for red dots.
std::string Kinds()
{
    constexpr int32_t most = 80;
    std::string kinds;
    for (int32_t kind = 1; kind < most; ++kind)
        kinds += fmt::format("{},", kind);
    return kinds;
}

/// Returns a chat line by the resident Wren.
json::object Line(const char* channel, int32_t turn)
{
    return { { "ChatType", channel }, { "name", "Wren,12,10:00,200002,p_1001:0,0,Wren,0" }, { "msg", fmt::format("Hey {}!", turn) },
        { "jump", 0 }, { "prote", "" }, { "uid", 200'002 } };
}

/// Broadcasts that other players can cause again and again. The functions return what the server sends in each turn; null stands for a
/// broadcast that has only its name.
const std::map<std::string_view, std::vector<json::object> (*)(int32_t turn)> news {
    { "Chat", [](int32_t turn) { return std::vector { Line("worldChat", turn), Line("guildChat", turn) }; } },
    { "GuildFight", nullptr },
    { "Guild_Apply_Red", nullptr },
    { "Hunt", nullptr },
    { "Mail_Get_Red", nullptr },
    { "PlanSevenAct", nullptr },
    { "SocialApply", nullptr },
    { "SocialGone", nullptr },
    { "Wheel", [](int32_t) { return std::vector { json::object { { "wheel_log", json::array() } } }; } },
    { "redspot",
        [](int32_t turn) {
            const json::object user { { "flower", turn }, { "reds", std::to_string(turn % 2) } };
            return std::vector { json::object { { "gone", Kinds() } }, json::object { { "came", Kinds() }, { "updateUser", user } } };
        } },
    { "remindBoss", [](int32_t turn) { return std::vector { json::object { { "updateUser", { { "hitBoss", turn % 2 } } } } }; } },
    { "worldBoss", [](int32_t) { return std::vector { json::object { { "user_worldboss_invite", json::array() } } }; } },
};
/// Broadcasts that are left out here: they come only once, belong to the player, or show something that other tours test.
constexpr std::array<std::string_view, 11> others { "appQuit", "unline", "msg", "Match", "evict", "joinGuild", "radioNotable", "Chest",
    "flower999", "inviteTeamBoss", "inviteGuildFight" };

/// Gives the client one of each broadcast that other players can cause.
void TellEverything(int32_t turn)
{
    for (const std::string_view name : Broadcasts()) {
        if (std::ranges::find(others, name) != others.end())
            continue;
        const auto known = news.find(name);
        if (known == news.end())
            throw std::runtime_error(fmt::format("others may send \"{}\" without end, and words/others.cpp doesn't know it", name));
        for (json::object& push : known->second ? known->second(turn) : std::vector { json::object() }) {
            push["sigType"] = name;
            TakeBroadcast(push);
        }
    }
}

/// Lets others send messages all the time. Throws if that makes the screen send too many requests.
void Pester(Run& run, const Args&)
{
    constexpr int32_t turns = 20, mostAsked = 4; // the most requests of one name that a screen may send in these two seconds
    run.Settle();
    const size_t before = run.requests.size();
    for (int32_t turn = 0; turn < turns; ++turn) {
        TellEverything(turn);
        run.TheClient().Pass(0.1);
    }
    std::map<std::string, int32_t> asked;
    for (size_t i = before; i < run.requests.size(); ++i) {
        const Run::Request& request = run.requests[i];
        if (request.hasCurtain)
            throw std::runtime_error(fmt::format("{} keeps the player from touching anything", request.name));
        if (++asked[request.name] > mostAsked)
            throw std::runtime_error(fmt::format("{} is asked each time", request.name));
    }
}

/// Gives residents strange names, numbers and line-ups, which the server also accepts from modified clients. Screens fail if they interpret
/// a tag in a name, split a list at the commas of its entries, or expect a place in a line-up that isn't there.
void MakeStrange(Run& run, const Args&)
{
    server::Local& servers = run.TheClient().servers;
    const auto ask = [&servers](server::Player& player, std::string_view request, const json::object& params) {
        if (const json::object reply = servers.Act(player, request, params); reply.contains("err") || reply.contains("err1"))
            throw std::runtime_error(fmt::format("{}: {}", request, json::serialize(reply)));
    };
    constexpr int32_t power = 99'999'999; // residents fight the world boss with this power
    char letter = 'A';
    for (server::Player& other : servers.players.Named("Wren").Everybody()) {
        if (!other.IsResident())
            continue;
        other.Give("i_1044:1");
        ask(other, "Main.ResetName", { { "rename", fmt::format("<size=99>{{,{}", letter++) }, { "isInit", 0 } });
        ask(other, "Fight.UpdateFight", { { "fight", power }, { "lf", power } });
        ask(other, "Fight.UpdateHeroFight", { { "fight", INT32_MAX } });
        const json::value role = other.Has("roleId"), last = other.Rows("user_pet").back().at("pid");
        ask(other, "Skill.selectTactics", { { "pid", role }, { "id", INT32_MAX }, { "index", INT32_MAX } });
        for (const char* lineUp : { "adventureFormation", "challengeFormation", "towerFormation" })
            ask(other, "Formation.SetFormation",
                { { "keystr", lineUp }, { "posstr", fmt::format("{}{}", letter % 2 ? "" : "0,0,0,0,0,0,", last.as_int64()) } });
        if (letter % 8 == 0) {
            const json::value line("<size=99>{,|:#@^ <sprite name=gold><br>");
            ask(other, "Chat.worldChat", { { "isWorldTalk", 0 }, { "msg", line } });
        }
    }
}

const Words words {
    { "strange", "the others have the strangest names, numbers and line-ups that the server takes", MakeStrange },
    { "pester", "for two seconds others do all that they can; the screen goes on, and asks the server little (see Pace)", Pester },
};

}

}
