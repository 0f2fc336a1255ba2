#include "data/gems-items/itemdata.h"

#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "data/things/commoncelldata.h"

#include <fmt/format.h>

#include <set>

namespace {

template <class Row>
Any Find(int32_t id)
{
    const auto row = DBH().GetBaseData<Row>(id);
    return row ? Any(row) : Any();
}

/// Reads an award text. Currencies such as "gold:100" get the id of the item that represents them.
std::optional<Award> Read(const std::string& award)
{
    if (std::ranges::count(award, ':') != 1)
        return {};
    Award read = ReadAwards(award).at(0);
    if (read.isCurrency)
        read.id = CommonCellData::SystemType2Id(read.code);
    return read;
}

/// Returns the address of the record or of the table row in a value, or null.
const void* SourceOf(const Any& thing)
{
    const void* found = nullptr;
    const auto look = [&]<class... Kinds>() { ((found = found ? found : thing.Record<Kinds>().get()), ...); };
    look.operator()<User_equip, User_pet, User_item, User_rune, Base_equip, Base_pet, Base_item, Base_skill>();
    return found;
}

}

bool IsSameThing(const Any& one, const Any& other)
{
    const void* source = SourceOf(one);
    return source && source == SourceOf(other);
}

Any ItemData::award2Data(std::string_view type, int32_t id)
{
    static const std::set<std::string_view> items { "item", "i", "gold", "spar", "silver", "exp", "action", "heart", "soul", "card",
        "fightCard" },
        equips { "equip", "ue", "e" }, heroes { "p", "pf", "pp", "smallPet" };
    return items.contains(type) ? Find<Base_item>(id)
        : equips.contains(type) ? Find<Base_equip>(id)
        : heroes.contains(type) ? Find<Base_pet>(id)
        : type == "skill"       ? Find<Base_skill>(id)
                                : Any();
}

Any ItemData::award2Data(const std::string& award)
{
    const auto read = Read(award);
    return read ? award2Data(read->code, read->id) : Any();
}

Ptr<ItemData> ItemData::award2ItemData(const std::string& award)
{
    const auto data = New<ItemData>();
    if (const auto read = Read(award)) {
        data->originData = award2Data(read->code, read->id);
        data->num = read->count;
    }
    return data;
}

void ItemData::InitItemDataFromBaseData(const Any& row)
{
    const auto take = [this](const auto& from, const char* folder) {
        name = from.name;
        info = from.info;
        urlPic = folder + from.urlPic;
        if constexpr (requires { from.quality; })
            color = from.quality;
    };
    if (const auto equip = row.Record<Base_equip>()) {
        take(*equip, "Equips/");
        color = 0;
        key = fmt::format("e_{}", equip->id);
    } else if (const auto item = row.Record<Base_item>()) {
        take(*item, "");
        key = fmt::format("i_{}", item->id);
    } else if (const auto hero = row.Record<Base_pet>()) {
        take(*hero, "Pets/");
    } else if (const auto skill = row.Record<Base_skill>()) {
        take(*skill, "Skills/");
    }
}

Ptr<ItemData> ItemData::CreateItemData(const Any& thing)
{
    const auto data = New<ItemData>();
    if (const auto* award = thing.Value<std::string>())
        data->FromAward(*award);
    else
        data->FromRecord(thing);
    return data;
}

/// Fills the data from a record of the player, or else from a table row.
void ItemData::FromRecord(const Any& thing)
{
    originData = thing;
    if (const auto piece = thing.Record<User_equip>()) {
        InitItemDataFromBaseData(piece->BaseEquip());
        upTxt = piece->lv != 0 ? fmt::format("+{}", piece->lv) : "";
    } else if (const auto hero = thing.Record<User_pet>()) {
        InitItemDataFromBaseData(hero->BasePet());
        upTxt = fmt::format("LV{}", hero->lv);
        star = hero->grow;
    } else if (const auto stack = thing.Record<User_item>()) {
        InitItemDataFromBaseData(stack->BaseItem());
        amount = stack->num;
    } else {
        InitItemDataFromBaseData(thing);
    }
}

/// Fills the data from an award text such as "i_1001:5".
void ItemData::FromAward(const std::string& award)
{
    const auto read = Read(award);
    if (!read)
        return;
    originData = award2Data(read->code, read->id);
    InitItemDataFromBaseData(originData);
    clip = read->code == "pf";
    amount = read->count;
}

bool ItemData::Compare(const Ptr<ItemData>& other) const { return other && IsSameThing(originData, other->originData); }
