#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/maids.h"

namespace {

using server::Player;

void AddMaids(Player& player)
{
    bool isFirst = true;
    for (const auto& row : DBH().SelectDB<Base_maid>("base_maid", "", "id")) {
        player.Add("user_maid",
            { { "mid", row->id }, { "lv", isFirst ? 6 : 0 }, { "exp", 40 }, { "goldlv", 0 }, { "giftlv", 0 }, { "boxlv", 0 },
                { "train", isFirst }, { "ET", isFirst ? player.Now() + 30'000 : 0 }, { "status", 0 }, { "fightST", 0 }, { "ouid", 0 },
                { "opponent", "" } });
        isFirst = false;
    }
    player.Add("user_maid_travel",
        { { "num", 1 }, { "allaward", "gold:300,gift:2" }, { "award", "gold:300,gift:2" }, { "name", "" }, { "snatch", "" },
            { "status", false } });
    player.Add("user_maid_snatch_log",
        { { "name", "Corvo" }, { "ouid", 200'001 }, { "num", 1 }, { "award", "gold:50" }, { "time", player.Now() - 7000 } });
    player.Record("user")["maidNum"] = 2;
}

/// The seven days of a new player: three tasks a day.
void AddSevenDays(Player& player)
{
    for (int32_t day = 1; day <= 7; ++day) {
        for (int32_t page = 1; page <= 3; ++page) {
            const int32_t sid = day * 10 + page;
            player.Rows("base_seven")
                .push_back(json::object { { "id", sid }, { "days", day }, { "paging", page }, { "type", page }, { "pid", 0 },
                    { "istoday", day == 1 }, { "name", fmt::format("Day {}, task {}", day, page) }, { "info", "" },
                    { "property", "1#gold:500" } });
            player.Add("user_seven",
                { { "sid", sid }, { "type", page }, { "sum", "0" }, { "gets", day == 1 && page == 1 ? "1" : "0" }, { "status", 0 } });
        }
    }
    player.Record("user")["sevenGet"] = "0,0,0,0";
    player.Record("user")["flock"] = 12;
}

/// No notices hang out here: their button stays hidden.
const server::Answers notices {
    { "NoticeAct.initNoticeAct", [](Player&, const json::object&) -> json::object { return { { "NoticeActList", json::array() } }; } },
};

const server::Share activities("activities", [](Player& player) {
    AddSevenDays(player);
    player.Add("user_activity", { { "aid", 1 }, { "gets", "" }, { "sum", 60 } });
    player.Add("user_activity", { { "aid", 2 }, { "gets", "" }, { "sum", 240 } });
    player.Record("user_activity_action") = { { "id", 1 }, { "uid", player.Uid() }, { "status", "3,3,3" }, { "lastTime", 0 } };
    player.Rows("base_activity_shop") = { json::object { { "id", 1 }, { "content", "Lantern oil" }, { "type", 1 }, { "step", 1 },
        { "cur", 0 }, { "max", 3 }, { "awards", "i_1000:5" }, { "originalPrice", 50 }, { "curPrice", 30 }, { "vip", 0 } } };
    player.Add("user_activity_shop", { { "aid", 1 }, { "cur", 1 } });
    if (!player.IsKnown())
        return;
    AddMaids(player);
    player.Add("user_activity_treasure", { { "num", 2 }, { "ET", player.Now() + 86'400 } });
    player.Add("user_experience_dig",
        { { "edid", 1 }, { "shovel", 4 }, { "status", "0,0,1" }, { "content", "" }, { "content2", "" }, { "isopen", 1 } });
    player.Record("user_chest") = { { "id", 1 }, { "uid", player.Uid() }, { "integral", 30 }, { "oldIntegral", 10 }, { "num", 2 } };
    player.Add("user_flourish_mask",
        { { "hp", 120 }, { "pAtk", 8 }, { "pDef", 6 }, { "mAtk", 8 }, { "mDef", 6 }, { "crit", 2 }, { "tenacity", 2 } });
    player.Add("user_farm", { { "farmid", 1 }, { "seedid", 0 }, { "matureET", 0 }, { "waterids", "" } });
    player.Add("user_farm", { { "farmid", 2 }, { "seedid", 3 }, { "matureET", player.Now() + 3600 }, { "waterids", "" } });
    player.Record("user_newRank")
        = { { "id", 1 }, { "uid", player.Uid() }, { "type", "" }, { "status", "1,0,1" }, { "datetime", player.Now() } };
});

}
