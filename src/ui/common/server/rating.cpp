#include "servers/game.h"
#include "servers/greeting.h"

namespace {

/// Tells the client whether, and at which levels, to ask players how they like the game. Players who have said yes aren't asked again.
void AskOrNot(server::Player& player, json::object& reply)
{
    reply["ratingInit"] = { { "open", player.Notes("rating").contains("given") ? 0 : 1 }, { "lv", "8,20,35" } };
}
const server::Greeting question(&AskOrNot);

const server::Answers answers {
    { "Rating.open", "",
        [](server::Player& player, const json::object&) -> json::object {
            const bool hasAward = !player.Notes("rating").contains("given"); // the player gets an award only for the first yes
            return { { "rating",
                { { "url", "" }, { "awards", hasAward ? "spar:50" : "" },
                    { "content1", server::Say({ "Do you like the game?", "你喜欢这个游戏吗？" }) },
                    { "content2", server::Say({ "Thank you. We'll make it better.", "谢谢，我们会继续改进。" }) },
                    { "btnYes", server::Say({ "Yes!", "喜欢！" }) }, { "btnNo", server::Say({ "Not yet", "还不太喜欢" }) } } } };
        } },
    { "Rating.getAward", "",
        [](server::Player& player, const json::object&) -> json::object {
            json::object& notes = player.Notes("rating");
            if (notes.contains("given"))
                return {};
            notes["given"] = true;
            json::object reply { { "addWards", player.Give("spar:50") } };
            AskOrNot(player, reply);
            return reply;
        } },
    { "Rating.cancel", "", [](server::Player&, const json::object&) -> json::object { return {}; } },
};

}
