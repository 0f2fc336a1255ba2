/*
 * Plays the server's part for equipment: what a player starts with, how pieces and their chips are
 * counted, given and removed, and the answers to two requests. Everything is kept as rows of the
 * Player, and the base tables supply the fixed properties. Piece() builds each new row of
 * user_equip, both for the starting set and for pieces gained later. A combined piece is handed
 * out as an award with the key "e", the one under which equipmentGoods is declared.
 */
#include "servers/game.h"

#include "data/tables/artifacts.h"
#include "data/tables/dbhandle.h"
#include "data/tables/equipment.h"
#include "data/tables/heroes.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

/// "1001,1004"; one id alone may be a number.
std::vector<std::string> Split(const json::value& ids) { return values::Split(values::TextForm(ids)); }

json::object Piece(const Base_equip& row, int32_t lv, int32_t position)
{
    // Position is the wearer's id, or 0 for a piece in the bag. The rank follows from the level by
    // whole division: level 32 gives rank 3, level 1 gives rank 0.
    return { { "eid", row.id }, { "lv", lv }, { "energy", 0 }, { "rank", lv / 10 }, { "position", position }, { "gem", "1,0,0" },
        { "exp", 0 }, { "riselv", 0 }, { "evolv", 0 }, { "growth", "" }, { "growthnew", "" }, { "skillLv", row.skillid.empty() ? 0 : 1 } };
}

const server::Goods pieces("ef", "user_equip_chip", "eid");
const server::Goods equipmentGoods(
    "e",
    [](Player& player, int32_t eid) {
        return std::ranges::count_if(
            player.Rows("user_equip"), [&](const json::value& piece) { return piece.at("eid").as_int64() == eid; });
    },
    [](Player& player, int32_t eid, int64_t change) {
        const auto row = DBH().GetBaseData<Base_equip>(eid);
        // The book gets one entry per same_eid, and only when a piece is gained, so further copies
        // add nothing.
        if (row && change > 0 && row->isshow == 1 && row->type == 1 && !player.HasRow("user_equip_book", row->same_eid, "eid"))
            player.Add("user_equip_book", { { "eid", row->same_eid }, { "isOne", 1 } });
        // Every copy is a row of its own, because level and wearer differ per piece. A change of 3
        // adds three rows at level 1, and -2 removes two. An eid without a base row adds nothing.
        for (; row && change > 0; --change)
            player.Add("user_equip", Piece(*row, 1, 0));
        for (; change < 0; ++change)
            player.Remove("user_equip", eid, "eid");
    });

/// The main role wears the best that there is for their level, and a simpler set lies in the bag.
void AddEquipment(Player& player)
{
    const auto roleId = static_cast<int32_t>(player.Has("roleId"));
    const auto role = DBH().GetBaseData<Base_pet>(roleId);
    // A known player wears quality 4 and keeps quality 1 in the bag. For others both values in the
    // query are 1, so all the selected pieces are worn.
    const int32_t quality = player.IsKnown() ? 4 : 1;
    for (const auto& row :
        DBH().SelectDB<Base_equip>("base_equip", "career in (0, ?) and quality in (1, ?)", "id", { role ? role->career : 1, quality }))
        player.Add("user_equip", Piece(*row, std::min(row->maxlv, player.IsKnown() ? 32 : 1), row->quality == quality ? roleId : 0));
}

const server::Share equipment("equipment", [](Player& player) {
    AddEquipment(player);
    if (!player.IsKnown())
        return;
    int32_t number = 6;
    for (const auto& row : DBH().SelectDB<Base_equip>("base_equip", "quality = 5", "id limit 6")) {
        // The number grows before it is stored, so the six rows hold 15, 24, 33, 42, 51 and 60
        // chips.
        player.Add("user_equip_chip", { { "eid", row->id }, { "num", number += 9 } });
        player.Add("user_equip_book", { { "eid", row->id }, { "isOne", 0 } });
    }
    for (const auto& row : DBH().SelectDB<Base_artifact>("base_artifact", "status = 1", "id")) {
        const char* slots = row->id == 1 ? "2,2,0,0,0,0" : "2,2,1,0,0,0";
        player.Add("user_artifact",
            { { "aid", row->id }, { "lv", row->id == 1 ? 2 : 1 }, { "spec", slots }, { "soul", 40 }, { "slv", 1 }, { "luck", 0 } });
    }
    player.Record("user_artifact_wish")
        = { { "id", 1 }, { "uid", player.Uid() }, { "lv", 1 }, { "free", "1,0,0,1,0,0,1,0,0" }, { "time", 2 } };
    player.Record("user_mission_addup")
        = { { "id", 1 }, { "uid", player.Uid() }, { "maid", 2 }, { "ride", 2 }, { "monster", 1240 }, { "copy", 31 } };
});

const server::Answers answers {
    { "Composite.SynthesisEquip",
        [](Player& player, const json::object& wish) -> json::object {
            const auto eid = wish.at("eid").to_number<int32_t>();
            const auto row = DBH().GetBaseData<Base_equip>(eid);
            json::object& chip = player.Row("user_equip_chip", eid, "eid");
            // The refusal comes before the first change, so a failed request costs no chips. With
            // 24 chips and a need of 20, 4 remain.
            if (!row || chip["num"].as_int64() < row->need)
                throw server::Refusal("Some pieces are missing.");
            chip["num"] = chip["num"].as_int64() - row->need;
            return { { "addWards", player.Give(fmt::format("e_{}:1", eid)) } };
        } },
    // The hero puts pieces on, and takes off what was worn there.
    { "Equip.equip",
        [](Player& player, const json::object& wish) -> json::object {
            for (const std::string& id : Split(wish.at("eids"))) {
                json::object& piece = player.Row("user_equip", std::stoll(id));
                const auto place
                    = [](const json::value& each) { return DBH().GetBaseData<Base_equip>(each.at("eid").to_number<int32_t>())->type; };
                // Clears the place before the new piece takes it. The order matters: if the piece
                // is already worn there, the loop sets it to 0 too, and the assignment below puts
                // it back.
                for (json::value& worn : player.Rows("user_equip"))
                    if (worn.at("position") == wish.at("pid") && place(worn) == place(piece))
                        worn.as_object()["position"] = 0;
                piece["position"] = wish.at("pid");
            }
            return {};
        } },
};

}
