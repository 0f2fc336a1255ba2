#include "features/guild/server/guilds.h"
#include "net/socketcontroller.h"
#include "testing/run.h"

// Commands for tours that change the player's guild.

namespace {

const server::Answers moves { { "Testing.joinGuild", "id number", [](server::Player& player, const json::object& params) -> json::object {
                                   if (player.Has("gid") > 0)
                                       guilds::Guild::Of(player).Leave(player);
                                   guilds::Guild::ById(player, params.at("id").to_number<int64_t>()).Join(player);
                                   return {};
                               } } };

const tour::Words words { { "join GUILD", "the player belongs to that guild from now on: `join 12`",
    [](tour::Run& run, const tour::Args& args) {
        SocketController::api("Testing.joinGuild", { { "id", int64_t(args.Number(0)) } });
        run.TheClient().Pass(1);
    } } };

}
