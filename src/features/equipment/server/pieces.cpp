#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/game.h"

#include "core/gameconfig.h"
#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/player/settings.h"
#include "features/equipment/server/piecegems.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

namespace {

using server::Player;
using server::Refusal;

// ---- The player's equipment ----

/// Returns whether a piece was sold or used up. Its row is kept for a while to notify the client.
bool IsGone(const json::value& piece) { return piece.as_object().contains("remove"); }

Ptr<Base_equip> RowOf(const json::object& piece)
{
    const auto row = DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>());
    return row ? row : throw Refusal({ "There is no such equipment.", "没有这件装备" });
}

/// Returns one of the player's pieces. Before, it deletes the rows of used pieces, which were only kept to notify the client.
json::object& PieceOf(Player& player, const json::value& id)
{
    values::EraseIf(player.Rows("user_equip"), IsGone);
    return player.Row("user_equip", values::ParsedLong(id));
}

/// Creates the random additional attributes of a piece. Each has a type, a value and a lock: "2,12,0|5,8,0". Locked attributes keep their
/// values.
std::string Roll(Player& player, const Base_equip& row, int64_t evolv, std::string_view old = {}, std::string_view locks = {})
{
    const auto level = DBH().SelectFirstDB<Base_equip_lv>("base_equip_lv", "quality = ?", {}, { row.quality });
    const auto limits = DBH().SelectDB<Base_equip_pgrow>("base_equip_pgrow", "grow = ?", {}, { static_cast<int32_t>(evolv) });
    std::vector<std::string> lines = values::Split(old, '|');
    lines.resize(std::max<size_t>(lines.size(), level ? size_t(level->grow) : 0));
    for (size_t i = 0; i < lines.size() && !limits.empty(); ++i) {
        const bool isLocked = values::Entry(locks, i) == "1";
        if (lines[i].empty() || (!locks.empty() && !isLocked)) {
            const auto& limit = limits[player.Chance().Below(limits.size())];
            lines[i] = fmt::format("{},{},0", limit->ptype, player.Chance().Between(limit->minnum, limit->maxnum));
        } else if (!locks.empty()) {
            lines[i] = fmt::format("{},{},1", values::Entry(lines[i], 0), values::Entry(lines[i], 1));
        }
    }
    return values::Join(lines, "|");
}

/// Returns the refine rank, which rises with every five levels of a piece.
int64_t RankAt(int64_t lv) { return lv / 5; }

/// Returns the record of a new piece. `position` is the id of the hero who wears it, or 0.
json::object Piece(Player& player, const Base_equip& row, int32_t lv, int32_t position)
{
    return { { "eid", row.id }, { "lv", lv }, { "energy", 0 }, { "rank", RankAt(lv) }, { "position", position }, { "gem", "1,0,0" },
        { "exp", 0 }, { "riselv", 0 }, { "evolv", 0 }, { "skillLv", row.skillid.empty() ? 0 : 1 },
        { "growth", Roll(player, row, /*evolv=*/0) }, { "growthnew", "" } };
}

/// Adds a weapon to the player's handbook. The forms before and after an evolution share one entry.
void Collect(Player& player, const Base_equip& row, bool isNews)
{
    if (row.isshow == 1 && row.IsWeapon() && !player.HasRow("user_equip_book", row.same_eid, "eid"))
        player.Add("user_equip_book", { { "eid", row.same_eid }, { "isOne", int(isNews) } });
}

const server::Goods pieces("ef", "user_equip_chip", "eid"); // fragments, from which equipment is made
/// The award "e_30101:1" is a piece of equipment. The functions count the spare pieces, add or remove some, and choose another award if the
/// player has too many.
const server::Goods equipmentGoods(
    "e",
    [](const Player& player, int32_t eid) {
        return std::ranges::count_if(player.Rows("user_equip"),
            [&](const json::value& piece) { return piece.at("eid") == eid && piece.at("position") == 0 && !IsGone(piece); });
    },
    [](Player& player, int32_t eid, int64_t change) {
        const auto row = DBH().GetBaseData<Base_equip>(eid);
        if (row && change > 0)
            Collect(player, *row, /*isNews=*/true);
        for (; row && change > 0; --change)
            player.Add("user_equip", Piece(player, *row, 1, 0)); // level 1, worn by nobody
        std::vector<json::object*> spare;
        for (json::value& piece : player.Rows("user_equip"))
            if (piece.at("eid") == eid && piece.at("position") == 0 && !IsGone(piece))
                spare.push_back(&piece.as_object());
        // Pieces with the lowest level and experience are taken first.
        std::ranges::stable_sort(spare, {}, [](const json::object* piece) {
            return std::pair(piece->at("lv").to_number<int64_t>(), piece->at("exp").to_number<int64_t>());
        });
        std::string gems;
        for (size_t i = 0; i < spare.size() && change < 0; ++i, ++change) {
            gems += TakeGems(*spare[i]) + ",";
            (*spare[i])["remove"] = 1;
        }
        player.Give(gems);
    },
    // A player with 3000 pieces gets money instead of further ones, because long lists would slow down the server for everybody.
    [](const Player& player, int32_t eid, int64_t count) -> std::string {
        constexpr size_t most = 3'000;
        const bool isFull = size_t(std::ranges::count_if(std::as_const(player).Rows("user_equip"), std::not_fn(IsGone))) >= most;
        const auto row = isFull ? DBH().GetBaseData<Base_equip>(eid) : nullptr;
        std::vector<std::string> prices;
        for (const std::string& price : row ? values::Split(row->price + "," + row->sell) : std::vector<std::string>())
            prices.push_back(fmt::format("{}:{}", values::Entry(price, 0, ':'), count * values::ParseLong(values::Entry(price, 1, ':'))));
        return values::Join(prices);
    });

/// A new main role gets simple equipment.
const server::Watch joins("role joins", [](Player& player, const server::Deed& deed) {
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(deed.id));
    for (const auto& row : DBH().SelectDB<Base_equip>("base_equip", "career in (0, ?) and quality = 1", "id", { role->career })) {
        player.Add("user_equip", Piece(player, *row, /*lv=*/1, role->id));
        Collect(player, *row, /*isNews=*/false);
    }
});

/// The quality and the level of the pieces that a new account's main role wears.
struct Outfit {
    int32_t quality, lv;
};

/// Returns the outfit of a player who begins at this level: at level 42, pieces of level 32, and in proportion at others.
Outfit PlayersOutfit(int32_t lv) { return { std::min(4, 1 + lv / 12), std::max(1, lv * 32 / 42) }; }

/// Returns the outfit of a resident, a player whom the server plays. It is simpler than a player's, but above level 70 it soon becomes
/// better. With it, a resident's team has about the power that the server shows for it; `balance residents` prints both.
Outfit ResidentsOutfit(int32_t lv)
{
    const int32_t fame = std::max(0, lv - 70);
    return { std::min(4, 1 + lv / 20) + fame / 10, std::max(1, lv / 4 + fame * 3 / 2) };
}

/// Creates the equipment of a new account: the main role wears pieces for its level, and a simpler set is in the bag.
void AddEquipment(Player& player)
{
    const auto roleId = static_cast<int32_t>(player.Has("roleId"));
    const auto role = DBH().GetBaseData<Base_pet>(roleId);
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    const auto [quality, strength] = player.IsResident() ? ResidentsOutfit(lv) : PlayersOutfit(lv);
    for (const auto& row :
        DBH().SelectDB<Base_equip>("base_equip", "career in (0, ?) and quality in (1, ?)", "id", { role ? role->career : 1, quality })) {
        player.Add("user_equip", Piece(player, *row, std::min(row->maxlv, strength), row->quality == quality ? roleId : 0));
        Collect(player, *row, /*isNews=*/false);
    }
}

/// Residents, who are played by the server, get better equipment when they grow.
const server::Watch residents("resident grows", [](Player& player, const server::Deed&) {
    player.Rows("user_equip").clear();
    AddEquipment(player);
});

/// The equipment with which a player begins. Accounts that begin with some progress also have fragments, and weapons in the handbook.
const server::Share equipment("equipment", [](Player& player) {
    AddEquipment(player);
    if (!player.HasHeadStart())
        return;
    int32_t number = 6;
    for (const auto& row : DBH().SelectDB<Base_equip>("base_equip", "quality = 5", "id limit 6")) {
        player.Add("user_equip_chip", { { "eid", row->id }, { "num", number += 9 } });
        player.Add("user_equip_book", { { "eid", row->id }, { "isOne", 0 } });
    }
});

/// Sets a weapon's skill to level 1 if it has none yet, also after an evolution into a weapon with a skill.
void OpenSkill(json::object& piece, const Base_equip& row)
{
    if (!row.skillid.empty())
        piece["skillLv"] = std::max<int64_t>(1, piece["skillLv"].to_number<int64_t>());
}

/// Repairs weapons that have evolved with versions before 2026-12-28, which didn't unlock their skill.
const server::Share evolved("equipmentevolved", server::After { "equipment" }, [](Player& player) {
    std::vector<Ptr<Base_equip>> rows;
    for (json::value& piece : player.Rows("user_equip"))
        if (const auto row = DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>())) {
            OpenSkill(piece.as_object(), *row);
            rows.push_back(row);
        }
    for (const auto& row : rows)
        Collect(player, *row, /*isNews=*/false);
});

/// Recalculates the ranks, because versions before 2026-12-27 had other ranks for the same levels.
const server::Share ranks("equipmentranks", server::After { "equipment" }, [](Player& player) {
    for (json::value& piece : player.Rows("user_equip"))
        piece.as_object()["rank"] = RankAt(piece.at("lv").to_number<int64_t>());
});

/// Gives the player a piece that was made of fragments. If the bag is full, the player keeps them instead of getting the piece's price.
json::object Make(Player& player, int32_t eid)
{
    const std::string piece = fmt::format("e_{}:1", eid);
    if (player.Give(piece) != piece)
        throw Refusal({ "Your bag is full. Sell some equipment or take it apart first.", "背包已满，请先出售或分解部分装备" });
    return { { "addWards", piece } };
}

/// Creates equipment from fragments. The row of such an item contains the resulting piece and the number of fragments needed.
json::object MakeOfItems(Player& player, int32_t iid)
{
    const auto row = DBH().GetBaseData<Base_item>(iid);
    if (!row || row->type != Base_item::Type_EquipClip || !row->propertyData().contains("eid"))
        throw Refusal({ "Nothing can be made of this.", "该物品无法合成" });
    player.Take(fmt::format("i_{}:{}", iid, values::ParsedInt(row->propertyData().at("num"))));
    return Make(player, values::ParsedInt(row->propertyData().at("eid")));
}

/// Creates equipment from fragments. These are items if "iid" is set, otherwise fragments of the piece "eid".
json::object MakeOfChips(Player& player, const json::object& params)
{
    if (const json::value* item = params.if_contains("iid"))
        return MakeOfItems(player, values::ParsedInt(*item));
    const auto eid = params.at("eid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_equip>(eid);
    json::object& chip = player.Row("user_equip_chip", eid, "eid");
    if (!row || chip["num"].as_int64() < row->need)
        throw Refusal({ "Some fragments are missing.", "碎片不足" });
    chip["num"] = chip["num"].as_int64() - row->need;
    return Make(player, eid);
}

// ---- Putting on and taking off ----

/// Updates the tier of a hero's set bonus. It rises whenever all pieces of the set have reached another ten levels, and determines the look
/// of main roles.
void RenewMasters(Player& player, int64_t pid)
{
    constexpr int32_t places = 6;
    int64_t lowest = INT64_MAX;
    int32_t worn = 0;
    for (const json::value& piece : player.Rows("user_equip"))
        if (piece.at("position") == pid && !IsGone(piece)) {
            ++worn;
            lowest = std::min(lowest, piece.at("lv").to_number<int64_t>());
        }
    if (worn < places)
        lowest = 0;
    if (player.HasRow("user_pet", pid, "pid"))
        player.Row("user_pet", pid, "pid")["equiplv"] = lowest / GameConfig::EQUIP_MASTER_STRENGTHEN_RANGE;
}

const server::Share masters(
    "heroesmasters", server::After { "equipment", "heroes" }, [](Player& player) { RenewMasters(player, player.Has("roleId")); });

/// Puts on pieces, and takes off what the hero wore in their places.
json::object PutOn(Player& player, const json::object& params)
{
    for (const std::string& id : values::Split(values::TextForm(params.at("eids")))) {
        json::object& piece = PieceOf(player, json::value(std::stoll(id)));
        const int32_t place = RowOf(piece)->type;
        for (json::value& worn : player.Rows("user_equip"))
            if (worn.at("position") == params.at("pid") && RowOf(worn.as_object())->type == place)
                worn.as_object()["position"] = 0;
        piece["position"] = params.at("pid");
    }
    RenewMasters(player, params.at("pid").to_number<int64_t>());
    return {};
}

json::object TakeOff(Player& player, const json::object& params)
{
    const json::value wearer = std::exchange(PieceOf(player, params.at("eid"))["position"], 0);
    RenewMasters(player, wearer.to_number<int64_t>());
    return {};
}

/// Sells a piece. If "issell" is 0, only the price is returned. The player gets the gems of the piece back.
json::object Sell(Player& player, const json::object& params)
{
    json::object& piece = PieceOf(player, params.at("id"));
    if (piece["position"] != 0)
        throw Refusal({ "Somebody is wearing this piece.", "该装备正在使用中" });
    const auto row = RowOf(piece);
    std::string awards = row->price + "," + row->sell;
    if (const std::string gems = GemsOf(piece); !gems.empty())
        awards += "," + gems;
    if (params.at("issell") == 0)
        return { { "addawards_string", awards } };
    TakeGems(piece);
    piece["remove"] = 1;
    return { { "addWards", player.Give(awards) } };
}

// ---- Strengthening and evolution ----

/// Returns the rows with the experience for each level, which depend on the kind of equipment.
std::vector<Ptr<Base_equip_exp>> LevelsOf(const Base_equip& row)
{
    return DBH().SelectDB<Base_equip_exp>("base_equip_exp", "star = ? and strength = ?", "lv", { row.star, row.strength });
}

/// Uses up spare pieces, and returns the experience that they give. In "12:1,15:1", each entry is the id of a piece and its count, which is
/// always 1.
int64_t Consume(Player& player, int64_t strengthened, std::string_view list)
{
    int64_t gained = 0;
    std::string gems;
    for (const std::string& entry : values::Split(list)) {
        json::object& piece = player.Row("user_equip", std::stoll(entry));
        if (piece["position"] != 0 || piece["id"] == strengthened || piece.contains("remove"))
            throw Refusal({ "This piece can't be used up.", "该装备无法作为材料" });
        for (const auto& level : LevelsOf(*RowOf(piece)))
            gained += piece["lv"] == level->lv ? level->addexp : 0;
        gems += TakeGems(piece) + ",";
        piece["remove"] = 1;
    }
    player.Give(gems);
    return gained;
}

/// Uses up chips ("i_1401:3"), and returns the experience that they give. It is higher if the chips are made for this type of equipment or
/// for all types.
int64_t ConsumeChips(Player& player, int32_t type, const std::string& list)
{
    int64_t gained = 0;
    for (const std::string& entry : values::Split(list)) {
        const auto chip = DBH().GetBaseData<Base_item>(std::stoi(entry.substr(entry.find('_') + 1)));
        if (!chip || chip->type != 6) // 6: chips for strengthening
            throw Refusal({ "This can't strengthen anything.", "该物品无法用于强化" });
        const json::object& property = chip->propertyData();
        const int32_t madeFor = values::ParsedInt(property.at("type"));
        const float factor = madeFor == 0 || madeFor == type ? values::ParsedFloat(property.at("multiple")) : 1;
        gained += int64_t(factor * values::ParsedFloat(property.at("exp"))) * std::stoll(entry.substr(entry.find(':') + 1));
    }
    player.Take(list);
    return gained;
}

/// Turns other pieces and chips into experience for this piece, which also has a price in gold.
json::object Strengthen(Player& player, const json::object& params)
{
    const auto id = PieceOf(player, params.at("id")).at("id").as_int64();
    const auto row = RowOf(player.Row("user_equip", id));
    int64_t lv = player.Row("user_equip", id)["lv"].to_number<int64_t>(), exp = player.Row("user_equip", id)["exp"].to_number<int64_t>();
    if (lv >= row->maxlv)
        throw Refusal({ "This piece has reached its highest level.", "该装备已满级" });
    int64_t gained = 0;
    if (const json::value* spare = params.if_contains("stuffid"))
        gained += Consume(player, id, spare->as_string());
    if (const json::value* chips = params.if_contains("useid"))
        gained += ConsumeChips(player, row->type, std::string(chips->as_string()));
    if (gained < 1)
        throw Refusal({ "Nothing was used.", "没有使用任何物品" });
    int64_t left = gained;
    exp += gained;
    for (const auto& next : LevelsOf(*row)) {
        if (next->lv != lv + 1 || exp < next->exp || next->lv > row->maxlv)
            continue;
        exp -= next->exp;
        lv = next->lv;
    }
    if (lv >= row->maxlv)
        left -= std::exchange(exp, 0); // experience beyond the highest level is lost, but also costs nothing
    const auto price = player.Record("baseInit").at("gold_equip_coe").to_number<double>();
    player.Take(fmt::format("gold:{}", int64_t(price * double(left))));
    json::object& piece = player.Row("user_equip", id);
    piece["lv"] = lv;
    piece["rank"] = RankAt(lv);
    piece["exp"] = exp;
    RenewMasters(player, piece["position"].to_number<int64_t>());
    player.Did("strengthen equipment", 1, row->id);
    return {};
}

/// Returns new attributes from an engraving about which the player hasn't decided yet, after the piece has evolved. The attributes that the
/// evolution has added are appended.
std::string Extended(const std::string& pending, const std::string& growth)
{
    std::vector<std::string> lines = values::Split(pending, '|');
    const std::vector<std::string> grown = values::Split(growth, '|');
    if (!lines.empty() && lines.size() < grown.size())
        lines.insert(lines.end(), grown.begin() + std::ptrdiff_t(lines.size()), grown.end());
    return values::Join(lines, "|");
}

/// Turns a piece that has reached its highest level into a better one, which keeps its additional attributes.
json::object Evolve(Player& player, const json::object& params)
{
    const auto id = PieceOf(player, params.at("id")).at("id").as_int64();
    const auto row = RowOf(player.Row("user_equip", id));
    if (row->evo_id == 0 || player.Row("user_equip", id)["lv"].to_number<int64_t>() < row->maxlv)
        throw Refusal({ "This piece can't evolve yet.", "该装备尚无法进化" });
    player.Take(row->cost);
    json::object& piece = player.Row("user_equip", id);
    piece["eid"] = row->evo_id;
    const auto next = RowOf(piece);
    piece["evolv"] = piece["evolv"].to_number<int64_t>() + 1;
    piece["growth"] = Roll(player, *next, piece["evolv"].as_int64(), piece["growth"].as_string());
    piece["growthnew"] = Extended(values::TextForm(piece["growthnew"]), values::TextForm(piece["growth"]));
    OpenSkill(piece, *next);
    Collect(player, *next, /*isNews=*/true);
    player.Did("evolve equipment", 1, row->evo_id);
    return {};
}

/// Returns the attributes with the locks that the player has set.
std::string WithLocks(const std::string& growth, std::string_view locks)
{
    std::vector<std::string> lines = values::Split(growth, '|');
    for (size_t i = 0; i < lines.size(); ++i)
        lines[i] = fmt::format("{},{},{}", values::Entry(lines[i], 0), values::Entry(lines[i], 1), values::Entry(locks, i) == "1" ? 1 : 0);
    return values::Join(lines, "|");
}

/// Gives a piece new random attributes ("engraving"). The price is a setting ("gold:500"), and so is the addition for each locked attribute
/// ("spar:0").
json::object Recast(Player& player, const json::object& params)
{
    const auto id = PieceOf(player, params.at("id")).at("id").as_int64();
    const std::string old(player.Row("user_equip", id)["growth"].as_string()), locks(params.at("lock").as_string());
    const auto lines = values::Split(old, '|').size();
    int64_t locked = 0;
    for (size_t i = 0; i < lines; ++i)
        locked += values::Entry(locks, i) == "1";
    if (locked >= std::ssize(values::Split(old, '|')))
        throw Refusal({ "At least one line must stay unlocked.", "至少保留一条未锁定的铭文" });
    const json::object& settings = player.Record("baseInit");
    const std::string price(settings.at("growthlock").as_string()), each = price.substr(price.find(':') + 1);
    player.Take(std::string(settings.at("growthcost").as_string()));
    if (const int64_t more = locked * std::stoll(each); more > 0)
        player.Take(fmt::format("spar:{}", more));
    json::object& piece = player.Row("user_equip", id);
    piece["growth"] = WithLocks(old, locks); // stores the locks, so that they are still set if the player keeps the old attributes
    piece["growthnew"] = Roll(player, *RowOf(piece), piece["evolv"].to_number<int64_t>(), old, locks);
    return {};
}

/// Ends an engraving. With "type" 1 the piece gets the new attributes, with 0 it keeps the old ones.
json::object Choose(Player& player, const json::object& params)
{
    json::object& piece = PieceOf(player, params.at("id"));
    if (piece["growthnew"].as_string().empty())
        throw Refusal({ "There is nothing to choose from.", "没有可选择的内容" });
    if (params.at("type") == 1)
        piece["growth"] = json::value(piece["growthnew"]);
    piece["growthnew"] = "";
    return {};
}

const server::Answers answers { { "Composite.SynthesisEquip", "eid? number, iid? number", MakeOfChips },
    { "Equip.equip", "eids ids, pid user_pet.pid", PutOn }, { "Equip.unEquip", "eid user_equip", TakeOff },
    { "Equip.sellEquip", "id user_equip, issell 0-1", Sell },
    { "Equip.UpdateLv", "id user_equip, stuffid? text 5000, useid? text 1000", Strengthen }, { "Equip.RiseLv", "id user_equip", Evolve },
    { "Equip.Recast", "id user_equip, lock text", Recast }, { "Equip.updateGrowth", "id user_equip, type 0-1", Choose } };

}
