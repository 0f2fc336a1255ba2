#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/guild/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// Donations of members to their guild, a limited number each day.

namespace {

using server::Player;

const server::Answers answers {
    { "Guild.devote", "type number",
        [](Player& player, const json::object& params) -> json::object {
            guilds::Guild::Of(player); // throws if the player has no guild
            const auto row = DBH().SelectFirstDB<Base_guild_devote>("base_guild_devote", "1");
            const int64_t kind = values::ParsedLong(params.at("type")), done = values::ParsedLong(guilds::OwnRow(player)["devotenum"]);
            const std::string cost(kind < 0 ? "" : values::Entry(row->cost, size_t(kind), '|'));
            if (cost.empty())
                throw server::Refusal({ "There is no such gift.", "没有这种捐献" });
            if (done >= row->num)
                throw server::Refusal({ "You have given enough today.", "今日捐献次数已用完" });
            player.Take(cost);
            guilds::OwnRow(player)["devotenum"] = done + 1;
            return { { "addWards", guilds::Give(player, values::Entry(row->award, size_t(kind), '|'), guilds::LimitFor(cost)) } };
        } },
};

}
