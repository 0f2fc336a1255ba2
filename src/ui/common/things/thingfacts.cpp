#include "ui/common/things/thingfacts.h"

#include "data/activities/egggame.h"
#include "data/activities/eggport.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/wardrobe.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/gems-items/runeport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "game/func.h"

#include <fmt/format.h>

namespace {

enum Word : int32_t {
    Usable = 22,
    Material = 60,
    Count = 102,
    Owned = 116,
    NotOwned = 117,
    ForDays = 208,
    NoHero = 2055,
    PieceOf = 2056,
    Have = 2057,
    HeroPiece = 2058,
    HeroSoul = 2059,
    MountPiece = 2060,
    EquipPiece = 2061,
    HeroOwned = 2062,
    ForEver = 2063,
    CostumePiece = 2064
};

template <class... Args>
std::string Say(Word word, const Args&... args)
{
    return M::Language::DebugGet(word, { args... });
}

/// Functions that write a text in a colour: for what the player has, for what the player lacks, and for a quality.
std::string Colored(std::string_view color, const std::string& text) { return fmt::format("<color=#{}>{}</color>", color, text); }
std::string Good(const std::string& text) { return Colored("FF6400FF", text); }
// in the colour for heroes and fragments that the player lacks
std::string Missing(const std::string& text) { return Colored("FFF300FF", text); }
// in the colour for mounts and runes that the player lacks
std::string Lacking(const std::string& text) { return Colored("FF4500FF", text); }
std::string OfQuality(const std::string& text, int32_t quality)
{
    return Colored(BaseIDSet::COLOR.at(size_t(std::clamp(quality, 0, 6))), text);
}
std::string CountLine(int64_t count) { return Say(Count, Func::NumAddUint(static_cast<double>(count))); }

template <class T>
bool HasOf(const std::vector<Ptr<T>>& records, int32_t T::* id, int32_t wanted)
{
    return std::ranges::any_of(records, [&](const Ptr<T>& record) { return (*record).*id == wanted; });
}

/// Returns the count in the player's record of a thing, or 0 if there is no record.
template <class T>
int32_t CountOf(const std::vector<Ptr<T>>& records, int32_t T::* id, int32_t wanted)
{
    const auto found = std::ranges::find_if(records, [&](const Ptr<T>& record) { return (*record).*id == wanted; });
    return found == records.end() ? 0 : (*found)->num;
}

/// Returns how many of a thing the player has in the egg game that is running now.
int32_t OfEggGame(int32_t id)
{
    const auto& games = DataPort::activityYY->gameEgg->GetAllEggGameData();
    const auto stack = games.empty() ? nullptr : games.back()->listUserItem.Find(id);
    return stack ? stack->num : 0;
}

/// Returns the word for the kind of an item: a material, a usable item, or none.
std::string KindOf(const Base_item& row)
{
    if (row.type >= 2 && row.type <= 6) // materials
        return Say(Material);
    return row.IsUsable() ? Say(Usable) : "";
}

/// Returns how many of an item the player has. Food is stored in the player's record, and prize pools can't be owned.
int64_t Held(const Base_item& row)
{
    if (row.id == BaseIDSet::ITEM_POOL_20 || row.id == BaseIDSet::ITEM_POOL_100)
        return 0;
    if (row.id == BaseIDSet::ITEM_FOOD)
        return DataPort::user->data ? DataPort::user->data->food : 0;
    return DataPort::item->CountInBag(row.id);
}

/// Describes what belongs to a hero: the hero's cards or, if `isWuhun` is true, the hero's soul.
ThingFacts OfHeroPart(const CommonCellData& cell)
{
    const Ptr<Base_pet> hero = cell.originData.Record<Base_pet>();
    const Ptr<User_pet> mine = DataPort::pet->GetUserPetPID(hero->id);
    const int32_t held = !mine ? 0 : cell.isWuhun ? mine->wh : mine->card;
    const bool isRole = hero->lead != 0; // main roles needn't be summoned
    const std::string name = OfQuality(hero->name, hero->quality), bracketed = OfQuality("[" + hero->name + "]", hero->quality);
    return { .name
        = OfQuality(M::Language::DebugGet(cell.isWuhun ? "framework/herofuel" : "framework/herocards", { hero->name }), hero->quality),
        .kind = held != 0 ? Good(Say(Have, held)) : Missing(Say(NoHero)),
        .info = cell.isWuhun ? Say(HeroSoul, name)
            : isRole         ? M::Language::DebugGet("tips/rolecards", { bracketed })
                             : Say(HeroPiece, hero->need, bracketed, bracketed, bracketed) };
}

ThingFacts OfHero(const Ptr<Base_pet>& row, const Ptr<User_pet>& mine)
{
    const bool isOwned = mine && mine->lv != 0;
    return { .name = row->name, .kind = isOwned ? Good(Say(HeroOwned)) : Missing(Say(NoHero)), .info = row->info, .hero = row };
}

ThingFacts OfItem(const Base_item& row, int64_t count, bool isMine)
{
    ThingFacts facts { .name = row.name, .num = CountLine(count), .kind = KindOf(row), .info = row.info };
    if (!isMine && row.type == 8) // a kind whose number only the owner sees; no item has it now
        facts.num.clear();
    facts.canCompose = isMine && row.propertyData().contains("open");
    return facts;
}

/// Describes the fragments of a thing. `explains` is the text that says how many of them are needed.
ThingFacts OfPieces(const std::string& whole, int64_t count, Word explains, int32_t need, bool isMine)
{
    return { .name = Say(PieceOf, whole),
        .num = CountLine(count),
        .kind = Say(Material),
        .info = Say(explains, need),
        .canCompose = isMine && count >= need };
}

}

// A record is a thing that the player has, which a table row needn't be.
ThingFacts ThingFacts::Of(const Any& data, const CommonCellData& cell)
{
    if (cell.fragmentRole || cell.isWuhun)
        return OfHeroPart(cell);
    if (const auto item = data.Record<User_item>())
        return OfItem(*item->BaseItem(), item->num, /*isMine=*/true);
    if (const auto row = data.Record<Base_item>())
        return OfItem(*row, Held(*row), /*isMine=*/false);
    if (const auto pieces = data.Record<User_ride_chip>()) {
        const auto mount = pieces->BaseRide();
        // A mount that the player has can't be composed again.
        return OfPieces(mount->name, pieces->num, MountPiece, mount->synnum, !DataPort::ride->HasMount(*mount));
    }
    if (const auto row = data.Record<Base_RideChip>())
        return OfPieces(row->BaseRide()->name, CountOf(DataPort::ride->queueChip.All(), &User_ride_chip::rfid, row->rid), MountPiece,
            row->BaseRide()->synnum, /*isMine=*/false);
    if (const auto pieces = data.Record<User_equip_chip>())
        return OfPieces(pieces->BaseEquip()->name, pieces->num, EquipPiece, pieces->BaseEquip()->need, /*isMine=*/true);
    if (const auto row = data.Record<Base_equipChip>())
        return OfPieces(
            row->BaseEquip()->name, DataPort::equip->GetEquipChipNum(row->eid), EquipPiece, row->BaseEquip()->need, /*isMine=*/false);
    if (const auto hero = data.Record<User_pet>())
        return OfHero(hero->BasePet(), hero);
    if (const auto row = data.Record<Base_pet>())
        return OfHero(row, DataPort::pet->GetUserPetPID(row->id));
    if (const auto row = data.Record<Base_dress>())
        return { .name = row->name,
            .num = Say(HasOf(DataPort::dress->queue.All(), &User_dress::did, row->id) ? Owned : NotOwned),
            .kind = row->IsForGood() ? Say(ForEver) : Say(ForDays, row->expirydays),
            .info = row->info };
    if (const auto row = data.Record<Base_dress_chip>())
        return { .name = row->name,
            .num = CountLine(CountOf(DataPort::dress->queuePieces.All(), &User_dress_pieces::did, wardrobe::FamilyOf(row->id))),
            .kind = Say(CostumePiece),
            .info = row->info };
    if (const auto row = data.Record<Base_ride>())
        return { .name = row->name,
            .num = HasOf(DataPort::ride->queue.All(), &User_ride::rid, row->id) ? Say(Owned) : Lacking(Say(NotOwned)),
            .info = row->info };
    if (const auto row = data.Record<Base_rune>()) {
        const int64_t count = DataPort::rune->getUserRune(row->id) ? DataPort::item->GetUserHasNum(cell.award) : 0;
        return {
            .name = row->name, .kind = count != 0 ? Say(Have, static_cast<double>(count)) : Lacking(Say(NotOwned)), .info = row->info
        };
    }
    if (const auto row = data.Record<Base_gem>())
        return { .name = row->name, .num = CountLine(CountOf(DataPort::gem->queue.All(), &User_gem::gid, row->id)), .info = row->info };
    if (const auto row = data.Record<Base_plan_egg_item>())
        return { .name = row->name, .num = CountLine(OfEggGame(row->id)), .info = row->info };
    return { .name = cell.name, .info = cell.info };
}

std::string SourceKey(const CommonCellData& cell)
{
    if (cell.fragmentRole)
        return fmt::format("pf_{}", cell.baseId);
    return cell.isWuhun ? fmt::format("wh_{}", cell.baseId) : cell.award;
}
