#include "servers/registry.h"

#include "core/log.h"
#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"

namespace {

/// The value of "teachID" after the last stage of the tutorial.
constexpr int64_t over = 17;

/// Carries out the recorded requests of the script, for a player who has played the tutorial offline.
void Repeat(server::Player& player, int64_t career)
{
    for (const auto& row : Rows<Base_newbie, "id">().All()) {
        if (row->api == "Main.test")
            continue; // the login isn't repeated
        json::object params = json::parse(row->parms).as_object();
        if (row->api == "Copy.getaward")
            params["id"] = career;
        try {
            server::Known().answers.at(row->api)(player, params);
            player.Did(row->api);
        } catch (const server::Refusal& refusal) {
            spdlog::warn("the lessons can't be repeated: {} {}", row->api, refusal.what());
        }
    }
}

const server::Answers answers {
    { "Teach.skip", "",
        [](server::Player& player, const json::object&) -> json::object {
            player.Record("user")["teachID"] = over;
            return {};
        } },
    // Gives the player the weapon of the chosen career. Works only once.
    { "Copy.getaward", "id number",
        [](server::Player& player, const json::object& params) -> json::object {
            const auto career = Base_career::getBaseBuyID(params.at("id").to_number<int32_t>());
            if (!career || career->id == 0 || career->isShow == 0)
                throw server::Refusal({ "There is no such class.", "没有这个职业" });
            json::object& notes = player.Notes("tutorials");
            if (notes.contains("career"))
                throw server::Refusal({ "You have chosen already.", "已经选择过了" });
            notes["career"] = career->id;
            return { { "addWards", player.Give(career->gift) } };
        } },
    // Sent by a new player who has played the tutorial without the server. The reply contains all of the player's data.
    { "Teach.End", "career number",
        [](server::Player& player, const json::object& params) -> json::object {
            if (player.Record("user")["teachID"] == 0)
                Repeat(player, params.at("career").to_number<int64_t>());
            player.Record("user")["teachID"] = over;
            return player.All();
        } },
};

}
