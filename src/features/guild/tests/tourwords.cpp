/*
 * Lets a tour put the player into a guild by its id. The word `join` sends a request that exists
 * only for tests, and the server's half moves the player. The word then waits until the client's
 * own member record names the guild, so that later steps of the tour can build on it.
 */
#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "features/guild/server/guilds.h"
#include "net/socketcontroller.h"
#include "testing/run.h"

// Commands for tours that change the player's guild.

namespace {

const server::Answers moves { { "Testing.joinGuild", "id number", [](server::Player& player, const json::object& params) -> json::object {
                                   // A player has one guild at a time, so the old one is left
                                   // before joining.
                                   if (player.Has("gid") > 0)
                                       guilds::Guild::Of(player).Leave(player);
                                   guilds::Guild::ById(player, params.at("id").to_number<int64_t>()).Join(player);
                                   return {};
                               } } };

const tour::Words words { { "join GUILD", "the player belongs to that guild from now on: `join 12`",
    [](tour::Run& run, const tour::Args& args) {
        const auto guild = int32_t(args.Number(0));
        SocketController::api("Testing.joinGuild", { { "id", guild } });
        const auto isMember = [guild] {
            const auto my = DataPort::guild->GetMyMember();
            return my && my->gid == guild;
        };
        run.Until(isMember, 10); // on a busy machine the reply takes a while
        run.TheClient().Pass(1);
    } } };

}
