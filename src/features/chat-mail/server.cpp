#include "servers/game.h"

namespace {

using server::Player;

json::object Talk(int32_t uid, const char* name, json::value lines)
{
    return { { "userName", name }, { "lv", "44" }, { "vip", "2" }, { "state", 1 }, { "pet", 1001 }, { "channel", std::to_string(uid) },
        { "dressid", "0" }, { "Chat", std::move(lines) } };
}

json::object Line(const char* name, const char* text, int32_t uid, int64_t time)
{
    return { { "name", name }, { "msg", text }, { "type", "1" }, { "channel", std::to_string(uid) }, { "time", time }, { "jump", 0 },
        { "isread", "false" }, { "uid", std::to_string(uid) } };
}

const server::Answers answers {
    { "Chat.getPrivateChat",
        [](Player& player, const json::object&) -> json::object {
            if (!player.IsKnown())
                return { { "Chat", "none" } };
            return { { "Chat",
                json::array {
                    Talk(200'001, "Corvo", json::array { Line("Corvo", "Tide's in. Are you coming?", 200'001, player.Now() - 600) }) } } };
        } },
    { "Chat.privateChat",
        [](Player& player, const json::object& wish) -> json::object {
            const json::value& fid = wish.at("fid");
            const auto uid = fid.is_string() ? std::atoi(fid.get_string().c_str()) : fid.to_number<int32_t>();
            json::object talk = Talk(uid, uid == 200'002 ? "Wren" : "Corvo", json::array());
            talk["time"] = player.Now();
            return talk;
        } },
    { "Chat.refushStatue", [](Player&, const json::object&) { return json::object(); } },
};

const server::Share news("chat-mail.news", [](Player& player) {
    player.Add("user_note",
        { { "title", "Lantern night:" }, { "content", "the harbour sells lamp oil for half the price until dawn." }, { "breakTime", 300 },
            { "time_s", 0 }, { "time_e", 86'400 }, { "starttime", "2020-01-01 00:00:00" }, { "endtime", "2100-01-01 00:00:00" },
            { "isSwitch", true } });
});

}
