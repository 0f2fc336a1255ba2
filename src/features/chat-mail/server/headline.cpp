#include "servers/game.h"
#include "servers/greeting.h"

namespace {

using server::Player;

/// The notice for the news strip, which is valid on each day.
const server::Share news("chat-mail.news", [](Player& player) {
    player.Add("user_note",
        { { "time_s", 0 }, { "time_e", 86'400 }, { "starttime", "2020-01-01 00:00:00" }, { "endtime", "2100-01-01 00:00:00" },
            { "isSwitch", true } });
});

/// Sends the notices after the login, in the client's language. They also appear in the chat, so they are repeated only every half hour.
const server::Greeting headline([](const Player& player, json::object& reply) {
    json::array notes = player.Rows("user_note");
    for (json::value& note : notes) {
        note.as_object()["breakTime"] = 1800; // seconds until it is shown again
        note.as_object()["title"] = server::Say({ "Lantern night:", "灯火之夜：" });
        note.as_object()["content"]
            = server::Say({ "the guilds fight for a city each evening at eight.", "每晚八点，各公会争夺一座城池。" });
    }
    reply["user_note"] = std::move(notes);
});

/// Players who begin in the middle of the game have two horns, each for one announcement in the world chat.
const server::Share horns("social.horns", [](Player& player) {
    if (player.HasHeadStart() && !player.IsResident())
        player.Give("i_1043:2");
});

}
