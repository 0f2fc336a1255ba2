#include "data/things/commoncelldata.h"

#include "core/log.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/fights/rows.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <typeindex>

namespace {

// ---- Table rows ----

/// Returns the name of the row's picture. The tables write it in different columns, as a text or a number.
std::string PictureOf(const auto& row)
{
    if constexpr (requires { row.urlPic; })
        return row.urlPic;
    else if constexpr (std::integral<decltype(row.urlpic)>)
        return std::to_string(row.urlpic);
    else
        return row.urlpic;
}

/// Copies what all kinds of rows contain, and sets the pack of their pictures and the code of their awards.
void Take(CommonCellData& cell, const auto& row, const char* pack, std::string_view code)
{
    cell.urlPicBundle = pack;
    cell.urlPic = PictureOf(row);
    cell.quality = row.quality;
    cell.name = row.name;
    cell.info = row.info;
    cell.baseId = row.id;
    if constexpr (requires { row.grade; })
        cell.grade = row.grade;
    cell.award = fmt::format("{}_{}", code, row.id);
}

/// Fills the data for a fragment. It looks like the whole thing.
void TakePiece(CommonCellData& cell, const auto& whole, const char* pack, std::string_view code)
{
    if (!whole)
        return spdlog::error("there is nothing that this is a piece of ({})", code);
    Take(cell, *whole, pack, code);
    cell.name = M::Language::DebugGet(2056, { whole->name }); // "{0} fragments"
    cell.fragment = true;
}

void Fill(CommonCellData& cell, const Base_pet& row) { Take(cell, row, "icon/head", "p"); }
void Fill(CommonCellData& cell, const Base_enemy& row) { Take(cell, row, "icon/head", "p"); }
void Fill(CommonCellData& cell, const Base_equip& row) { Take(cell, row, "icon/equip", "e"); }
void Fill(CommonCellData& cell, const Base_equipChip& row) { TakePiece(cell, row.BaseEquip(), "icon/equip", "ef"); }
void Fill(CommonCellData& cell, const Base_RideChip& row) { TakePiece(cell, row.BaseRide(), "icon/ride", "rf"); }
void Fill(CommonCellData& cell, const Base_gem& row)
{
    Take(cell, row, "icon/gem", "g");
    cell.lv = row.lv; // shown because the picture is the same for all levels
}

void Fill(CommonCellData& cell, const Base_dress& row) { Take(cell, row, "icon/dress", "d"); }
void Fill(CommonCellData& cell, const Base_ride& row) { Take(cell, row, "icon/ride", "r"); }
void Fill(CommonCellData& cell, const Base_rune& row) { Take(cell, row, "icon/rune", "f"); }
void Fill(CommonCellData& cell, const Base_plan_egg_item& row) { Take(cell, row, "icon/egg", "ei"); }
void Fill(CommonCellData& cell, const Base_ride_beast& row) { Take(cell, row, "icon/ridesoul", "rb"); }
void Fill(CommonCellData& cell, const Base_dress_new& row) { Take(cell, row, "icon/dress", "df"); }

void Fill(CommonCellData& cell, const Base_item& row)
{
    Take(cell, row, row.type == Base_item::Type_EquipClip ? "icon/equip" : "icon/item", "i");
    cell.fragment |= row.type == Base_item::Type_EquipClip;
    cell.riseStone |= row.type == Base_item::Type_HeroSpar;
    cell.hideNum |= row.type == 7; // a kind whose number cells never show; no item has it now
}

void Fill(CommonCellData& cell, const Base_dress_chip& row)
{
    Take(cell, row, "icon/dress", "df");
    cell.fragment = true;
}

void Fill(CommonCellData& cell, const Base_pet_star_item& row)
{
    cell.urlPicBundle = "icon/head2";
    cell.urlPic = row.basePet() ? row.basePet()->urlPic : "";
    cell.quality = row.quality;
    cell.name = row.name;
    cell.info = row.info;
    cell.baseId = row.id;
    cell.pos = row.pos;
    cell.isPetStar = true;
    cell.award = fmt::format("si_{}", row.id);
}

// ---- The player's records ----

void Fill(CommonCellData& cell, const User_pet& hero)
{
    const auto grow = hero.BGrow();
    cell.lv = hero.lv;
    cell.grow = hero.grow;
    cell.num = hero.card;
    cell.hideNum = true;
    Fill(cell, *hero.BasePet());
    const std::vector<int32_t> worn = hero.CurDress(); // one for each part of the figure; the second is for the body
    cell.urlPic = PetPort::GetDressIconByDressID(hero.BasePet(), worn.size() > 1 ? worn[1] : 0);
    if (!grow)
        return;
    cell.star = grow->star;
    cell.starPhase = grow->phase > 2;
    cell.quality = grow->star_type;
}

void Fill(CommonCellData& cell, const User_equip& piece)
{
    cell.lv = piece.lv;
    cell.phase = piece.rank;
    cell.hideNum = piece.position > 0;
    cell.sell = piece.price();
    cell.evo = piece.evolv;
    Fill(cell, *piece.BaseEquip());
}

void Fill(CommonCellData& cell, const User_equip_chip& pieces)
{
    TakePiece(cell, pieces.BaseEquip(), "icon/equip", "ef");
    cell.num = pieces.num;
    cell.hideNum = pieces.num < 2;
}

void Fill(CommonCellData& cell, const User_ride_chip& pieces)
{
    TakePiece(cell, pieces.BaseRide(), "icon/ride", "rf");
    cell.name = pieces.BaseRide()->name;
    cell.num = pieces.num;
    cell.hideNum = pieces.num < 2;
}

void Fill(CommonCellData& cell, const User_item& stack)
{
    cell.num = stack.num;
    cell.sell = stack.price();
    Fill(cell, *stack.BaseItem());
}

void Fill(CommonCellData& cell, const User_gem& stack)
{
    cell.num = stack.num;
    cell.sell = stack.price();
    Fill(cell, *stack.BaseGem());
}

void Fill(CommonCellData& cell, const User_rune& stack)
{
    cell.num = stack.num;
    cell.sell = stack.price();
    Fill(cell, *stack.BaseRune());
}

void Fill(CommonCellData& cell, const User_ride_beast& soul)
{
    cell.num = 1;
    Fill(cell, *soul.BaseData());
}

void Fill(CommonCellData& cell, const User_dress& dress)
{
    cell.num = 1;
    Fill(cell, *dress.BaseDress());
}

void Fill(CommonCellData& cell, const User_dress_pieces& pieces)
{
    cell.num = pieces.num;
    Fill(cell, *pieces.GetDressChip());
}

void Fill(CommonCellData& cell, const User_ride& mount)
{
    cell.num = 1;
    cell.lv = mount.lv;
    Fill(cell, *mount.BaseRide());
}

void Fill(CommonCellData& cell, const User_plan_egg_item& stack)
{
    cell.num = stack.num;
    Fill(cell, *stack.BaseData());
}

void Fill(CommonCellData& cell, const User_pet_star_item& part)
{
    cell.hideNum = true;
    cell.lv = part.refine_lv;
    Fill(cell, *part.BaseData());
}

/// Fills the cell if the data is exactly of one of these classes. Returns false if it isn't.
template <class... Kinds>
bool FillFrom(CommonCellData& cell, const Any& data)
{
    return ((data.Is<Kinds>() && (Fill(cell, *data.Record<Kinds>()), true)) || ...);
}

// ---- Award texts ----

struct Entry {
    std::string type, count, ex; // `ex` is the third part, which chooses another picture of a hero
    int32_t id = 0, num = 0;
};

/// Reads an entry of an award text, such as "i_1001:5", "pf_2001_3:4" or "gold:100". Two ids name one thing for each sex.
std::optional<Entry> ReadEntry(std::string_view award)
{
    const auto parts = values::Split(award, ':');
    if (parts.size() != 2)
        return {};
    const auto tokens = values::Split(parts[0], '_');
    if (tokens.empty())
        return {};
    Entry entry { std::string(tokens[0]), std::string(parts[1]) };
    entry.num = values::ParseInt(entry.count);
    if (tokens.size() == 1) {
        entry.id = CommonCellData::SystemType2Id(entry.type, entry.type == "pool" ? parts[1] : "");
        return entry;
    }
    const bool isForEachSex = entry.type == "d" || entry.type == "ds" || entry.type == "df";
    const size_t chosen = isForEachSex && tokens.size() > 2 ? size_t(std::clamp(DataPort::user->Sex(), 1, 2)) : 1;
    entry.id = values::ParseInt(tokens[chosen]);
    if (!isForEachSex && tokens.size() > 2)
        entry.ex = tokens[2];
    return entry;
}

}

CommonCellData::CommonCellData(Any data, int32_t count)
    : originData(data)
{
    if (const auto* text = data.Value<std::string>()) {
        SetUpFromString(*text);
        return;
    }
    if (FillFrom<User_pet, User_equip, User_equip_chip, User_ride_chip, User_item, User_gem, User_ride_beast, User_dress, User_dress_pieces,
            User_ride, User_rune, User_plan_egg_item, User_pet_star_item>(*this, data))
        return;
    num = count;
    SetUpFromBaseData(data);
}

void CommonCellData::SetUpFromBaseData(const Any& row)
{
    FillFrom<Base_pet, Base_enemy, Base_equip, Base_equipChip, Base_RideChip, Base_item, Base_gem, Base_dress, Base_ride, Base_rune,
        Base_plan_egg_item, Base_pet_star_item, Base_ride_beast, Base_dress_new, Base_dress_chip>(*this, row);
}

void CommonCellData::SetUpFromString(const std::string& entry)
{
    std::optional<Entry> parsed;
    Guard(nullptr, "the award " + entry, [&] { parsed = ReadEntry(entry); });
    if (!parsed)
        return;
    const auto& [type, count, ex, id, number] = *parsed;
    award = entry;
    strType = type;
    const Any row = Award2BaseData(type, id);
    if (!row)
        return spdlog::error(
            "奖励或物品为空  award:{}  type:{}  id:{} (no row of a table belongs to this award; see rowsByCode)", entry, type, id);
    SetUpFromBaseData(row);
    originData = row;
    // p: hero; pf: a hero's cards; ef, rf, df: fragments of equipment, mounts and costumes; si: star part; wh: soul fuel of a hero
    fragmentRole = type == "pf";
    if (fragmentRole)
        name = M::Language::DebugGet("framework/herocards", { name });
    fragment |= type == "pf" || type == "ef" || type == "rf" || type == "df";
    isPetStar |= type == "si";
    if ((type == "pf" || type == "p") && !ex.empty())
        urlPic += "_" + ex;
    if (type == "pool") {
        urlPic = count == "100" ? "pool100" : "pool20";
        hideNum = true; // the count is a percentage
    }
    isWuhun = type == "wh";
    if (isWuhun) {
        award = entry; // the row has made it an award of the hero
        name = M::Language::DebugGet("framework/herofuel", { name });
    }
    num = number;
}

CommonCellData CommonCellData::Copy() const
{
    CommonCellData copy = *this;
    copy.vip = copy.pos = 0;
    copy.riseStone = copy.isWuhun = copy.isPetStar = copy.hideNum = copy.hideLv = copy.isHideStar = copy.isHideEvo = false;
    copy.strType.clear();
    return copy;
}

namespace {

template <class Row>
Any Find(int32_t id)
{
    const auto row = DBH().GetBaseData<Row>(id);
    return row ? Any(row) : Any();
}

/// Returns the row of a hero. Id 0 stands for the first hero that the player may choose as the main role.
Any FindHero(int32_t id)
{
    if (const auto user = DataPort::user->GetUser(); id == 0 && user)
        id = values::ParseInt(std::string_view(user->haverole).substr(0, user->haverole.find(',')));
    return Find<Base_pet>(id);
}

const std::map<std::string_view, Any (*)(int32_t id)> rowsByCode {
    { "p", FindHero },
    { "pf", FindHero },
    { "wh", FindHero },
    { "e", Find<Base_equip> },
    { "ef", [](int32_t id) -> Any { return New<Base_equipChip>(id); } },
    { "r", Find<Base_ride> },
    { "rf", [](int32_t id) -> Any { return New<Base_RideChip>(id); } },
    { "rb", Find<Base_ride_beast> },
    { "i", Find<Base_item> },
    { "g", Find<Base_gem> },
    { "f", Find<Base_rune> },
    { "d", Find<Base_dress> },
    { "ds", Find<Base_dress> },
    { "df",
        [](int32_t id) -> Any {
            const auto piece = DataPort::dress->GetDressChip(id);
            return piece ? Any(piece) : Any();
        } },
    { "s", Find<Base_skill> },
    { "ei", Find<Base_plan_egg_item> },
    { "si", Find<Base_pet_star_item> },
    { "sp", [](int32_t) { return Any(); } },
};

/// The ids of the items that represent currencies, or -1 if there is none.
const std::map<std::string_view, int32_t> itemOfCurrency { { "gold", 1 }, { "spar", 2 }, { "exp", 3 }, { "action", 4 }, { "badge", 5 },
    { "consCoin", 6 }, { "devote", 7 }, { "lively", 9 }, { "flower", 10 }, { "social", 11 }, { "gexp", 12 }, { "strength", 13 },
    { "food", 14 }, { "pflock", 16 }, { "soul", 17 }, { "chip", 18 }, { "ticket", 19 }, { "rankingIcon", 20 }, { "honor", -1 },
    { "point", -1 }, { "flock", -1 }, { "pumpScore", -1 }, { "reiki", -1 }, { "love", -1 }, { "gift", -1 }, { "n", -1 }, { "mof", -1 },
    { "cristal", -1 } };

}

Any CommonCellData::Award2BaseData(std::string_view code, int32_t id)
{
    if (const auto found = rowsByCode.find(code); found != rowsByCode.end())
        return found->second(id);
    const bool isCurrency = itemOfCurrency.contains(code) || code == "pool";
    return isCurrency ? Find<Base_item>(id) : Any();
}

int32_t CommonCellData::SystemType2Id(std::string_view key, std::string_view count)
{
    if (key == "pool")
        return count == "100" || count.empty() ? BaseIDSet::ITEM_POOL_100 : count == "20" ? BaseIDSet::ITEM_POOL_20 : 1;
    if (key == "pf") {
        const auto user = DataPort::user->GetUser();
        return user ? user->roleId : 1;
    }
    const auto found = itemOfCurrency.find(key);
    return found == itemOfCurrency.end() ? 1 : found->second;
}
