#include "data/things/getwayport.h"

#include "core/above/screens.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/equipment/port.h"
#include "data/gems-items/rows.h"
#include "data/guild/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"
#include "data/player/rows.h"
#include "data/pvp/rows.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/things/commoncelldata.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "net/replykeys.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

namespace GetWayToName {

static const bool registered = DataPort::getWay.Register()
    && OnReplyKey("getWays", [](const json::value&, const json::object& reply) { DataPort::getWay->Load(reply); })
    && OnReplyKey("way_point_shop", [](const json::value& list, auto&) { DataPort::getWay->LoadPointShop(list); });

namespace {

constexpr int32_t eliteFunction = 461; // the number of the feature that unlocks the elite stages
constexpr int32_t food = 14; // the id of an item

std::string KeyOf(const std::string& award) { return award.substr(0, award.find(':')); }

/// The key for cards of the current main role, whichever it is.
constexpr const char* ownCards = "pf_0";

/// Returns the common key for a piece of a costume. Each role has its own version of a piece, and both are found at the same places.
std::string ForAllRoles(const std::string& key)
{
    const auto& rows = DataPort::dress->ListBaseDress;
    const auto row = key.starts_with("df_") ? rows.Find(values::ParseInt(key.substr(3))) : nullptr;
    const auto first
        = !row ? nullptr : rows.First([&](const Base_dress& each) { return each.suitId == row->suitId && each.part == row->part; });
    return first ? fmt::format("df_{}", first->id) : key;
}

/// Returns the key under which the places of a thing are stored.
std::string FiledAs(const std::string& key)
{
    const Ptr<User_pet> role = DataPort::pet ? DataPort::pet->GetRoleMain() : nullptr;
    return role && key == fmt::format("pf_{}", role->pid) ? ownCards : ForAllRoles(key);
}

/// Returns the key of an award without further parts, such as "i_1001", and replaces short names such as "food".
std::string FullKey(const std::string& key)
{
    const std::vector<std::string> parts = values::Split(key, '_');
    if (key == "food")
        return fmt::format("i_{}", food);
    if (key == "gift")
        return "i_-1"; // -1 stands for all currencies that are no items
    if (key == "pf")
        return ownCards;
    return parts.size() < 2 ? "" : parts[0] + "_" + parts[1];
}

/// Returns whether the table marks an item as one without a list of places, such as a currency.
bool IsNoWay(const std::string& key)
{
    const std::vector<std::string> parts = values::Split(key, '_');
    if (parts.size() < 2 || parts[0] != "i")
        return false;
    const Ptr<Base_item> item = Rows<Base_item>().Find(values::ParseInt(parts[1]));
    return item && item->propertyData().contains("isNoWay");
}

/// Returns the screen to open for a kind of place when no row of the table names one.
std::string UsualView(GoToType kind)
{
    switch (kind) {
    case GoToType::Shop:
    case GoToType::LadderShop: return UIViewName::EXCHANGE;
    case GoToType::Copy: return UIViewName::SELECTCOPY;
    case GoToType::CardHero: return UIViewName::CARD;
    case GoToType::LadderCompetition: return UIViewName::LADDER_COMPETITION;
    case GoToType::TeamBoss: return UIViewName::TEAMBOSS;
    case GoToType::HeroContents: return UIViewName::HEROCONTENTS;
    case GoToType::GuildEnemyList: return UIViewName::GUILD_ENEMY_LIST;
    case GoToType::GuildFight: return UIViewName::GUILD_FIGHT;
    case GoToType::WorldBoss: return UIViewName::WORLDBOSS;
    case GoToType::Ladder: return UIViewName::LADDER;
    case GoToType::RewardOrder: return "RewardOrder";
    case GoToType::Mission: return UIViewName::MISSION;
    case GoToType::Tower: return "Tower";
    default: return "";
    }
}

}

std::string GetWayToVo::Name() const { return !name.empty() ? name : baseData ? baseData->name : ""; }
std::string GetWayToVo::viewName() const { return baseData ? baseData->viewname : UsualView(gotoType); }

// ---- Loading the places ----

void GetWayPortV2::Load(const json::object& reply)
{
    if (const json::value* goods = reply.if_contains("way_shop"))
        DataPort::exchange->LoadBaseShop(*goods);
    LoadShop(reply, "way_silver", GoToType::Shop, "");
    LoadShop(reply, "way_ladder", GoToType::LadderShop, "ladder");
    LoadShop(reply, "way_guild", GoToType::GuildShop, "guild");
    if (const json::value* goods = reply.if_contains("way_matching_shop"))
        DataPort::exchange->LoadRankingShop(*goods);
    LoadShop(reply, "way_matching_shop", GoToType::RankingShop, "ranking");
    LoadStages();
    LoadChallenges();
    LoadRewards();
}

/// Adds the goods of a shop, which the reply contains under `key`, to the places where things can be got.
void GetWayPortV2::LoadShop(const json::object& reply, std::string_view key, GoToType kind, std::string_view tab)
{
    const json::value* goods = reply.if_contains(key);
    const Ptr<Base_getway> row = GetBaseWay(UIViewName::EXCHANGE, tab);
    if (!goods || !goods->is_array() || !row)
        return;
    for (const json::value& good : goods->get_array()) {
        const json::value* award = good.is_object() ? good.get_object().if_contains("award") : nullptr;
        const auto place = New<GetWayToVo>(kind);
        place->baseData = row;
        if (award && award->is_string())
            LoadData(json::value_to<std::string>(*award), kind, place);
    }
}

/// Adds a place for each row of a table. `fill` sets the members of the place, and returns the awards that can be got there.
template <class Row, class Fill>
static void FileRows(GetWayPortV2& port, GoToType kind, std::string_view view, Fill&& fill, std::string_view data = "")
{
    const Ptr<Base_getway> way = GetWayPortV2::GetBaseWay(view, data);
    const bool mayLackRow = kind == GoToType::RewardOrder || kind == GoToType::Mission || kind == GoToType::Tower;
    if (!way && !mayLackRow) // without a row, UsualView tells the screen of the place
        return;
    for (const Ptr<Row>& row : Rows<Row>().All()) {
        const auto place = New<GetWayToVo>(kind);
        place->baseData = way;
        port.LoadData(fill(row, *place), kind, place);
    }
}

/// Adds the main stages, the side stories and the campaign.
void GetWayPortV2::LoadStages()
{
    FileRows<Base_copy>(*this, GoToType::Copy, UIViewName::SELECTCOPY, [](const auto& row, GetWayToVo& place) {
        place.copyID = row->id;
        place.copyType = row->type;
        place.name = fmt::format("{}-{}", row->part, row->pass);
        return row->part == 0 ? "" : filterEquip(row->awardShow);
    });
    FileRows<Base_copyactivity_outcast>(*this, GoToType::CopySword, UIViewName::SWORDSMAN, [](const auto& row, GetWayToVo& place) {
        place.copyID = row->id;
        place.basSword = row;
        place.name = row->name;
        return filterEquip(row->awardShow);
    });
    FileRows<Base_copyactivity_campaign>(*this, GoToType::CopyCampaign, UIViewName::CAMPAIGN, [](const auto& row, GetWayToVo& place) {
        place.copyID = row->id;
        place.basCampaign = row;
        place.name = row->name;
        return filterEquip(row->awardShow);
    });
}

/// Adds the places where the player wins things in special fights.
void GetWayPortV2::LoadChallenges()
{
    FileRows<Base_copyactivity_famous>(
        *this, GoToType::Famous, UIViewName::HEROCONTENTS, [](const auto& row, auto&) { return row->awardshow; });
    FileRows<Base_teamboss>(*this, GoToType::TeamBoss, UIViewName::TEAMBOSS, [](const auto& row, auto&) { return row->awardShow; });
    FileRows<Base_ladder_high>(
        *this, GoToType::LadderCompetition, UIViewName::LADDER_COMPETITION, [](const auto& row, auto&) { return row->WinReward; });
    FileRows<Base_guild_boss>(*this, GoToType::GuildEnemyList, UIViewName::GUILD_ENEMY_LIST, [](const auto& row, auto&) {
        std::string awards = row->award + "," + row->bloodaward;
        std::ranges::replace(awards, '|', ',');
        return awards;
    });
}

/// Adds what the player gets for signing in, missions, bounties, the tower and the world boss.
void GetWayPortV2::LoadRewards()
{
    FileRows<Base_sign>(*this, GoToType::Sign7, "SignDayPanel",
        [](const auto& row, auto&) { return row->type == 1 ? row->prize : ""; }); // 1: the prizes for the days of the week
    // "wh_1005:1": soul fuel of a hero, which bounties give; heroes that aren't shown anywhere are left out
    FileRows<Base_pet>(*this, GoToType::RewardOrder, "RewardOrder",
        [](const auto& row, auto&) { return row->isShow == 1 ? fmt::format("wh_{}:1", row->id) : ""; });
    FileRows<Base_mission_lively>(
        *this, GoToType::Mission, UIViewName::MISSION, [](const auto& row, auto&) { return row->award; }, "missionDaily");
    FileRows<Base_copyActivityTower>(
        *this, GoToType::Tower, "Tower", [](const auto& row, auto&) { return row->awardShow + "," + row->intervalAward; });
    FileRows<Base_worldboss_award>(*this, GoToType::WorldBoss, UIViewName::WORLDBOSS, [](const auto& row, auto&) { return row->award; });
}

void GetWayPortV2::LoadCardData()
{
    for (const auto& row : Rows<Base_item>().All())
        if (row->type == 3) // fragments of equipment
            SetVo(fmt::format("i_{}", row->id), GoToType::CardEquip);
    for (const auto& row : Rows<Base_equip>().All())
        SetVo(fmt::format("e_{}", row->id), GoToType::CardEquip);
    for (const auto& row : Rows<Base_pet>().All())
        if (row->drawnRatio > 0 && row->lead == 0) // can be drawn, and isn't a main role
            SetVo(fmt::format("p_{}", row->id), GoToType::CardHero);
}

void GetWayPortV2::LoadVipData()
{
    for (const auto& row : Rows<Base_vip_power>().All()) {
        const auto place = New<GetWayToVo>(GoToType::Vip);
        place->vipLv = row->lv;
        if (row->lv > 0)
            LoadData(row->award, GoToType::Vip, place);
    }
}

void GetWayPortV2::LoadGuildFightData()
{
    for (const auto& row : Rows<Base_guild_fight_award>().All())
        LoadData(row->award, GoToType::GuildFight, New<GetWayToVo>(GoToType::GuildFight));
}

void GetWayPortV2::LoadSignData(const json::array& list)
{
    for (const json::value& row : list)
        for (const char* key : { "prize", "property" })
            if (const json::value* awards = row.as_object().if_contains(key); awards && awards->is_string())
                LoadData(json::value_to<std::string>(*awards), GoToType::Sign7);
}

void GetWayPortV2::LoadData(const std::string& awards, GoToType kind, Ptr<GetWayToVo> place)
{
    for (const std::string& award : values::Split(awards))
        if (const std::string key = KeyOf(award); !IsNoWay(key))
            SetVo(FullKey(key), kind, place);
}

void GetWayPortV2::SetVo(const std::string& key, GoToType kind, Ptr<GetWayToVo> place)
{
    if (key.empty())
        return;
    auto& places = data_[ForAllRoles(key)][kind];
    const bool isKnownStage
        = place && kind == GoToType::Copy && std::ranges::any_of(places, [&](const auto& each) { return each->copyID == place->copyID; });
    if (place && !isKnownStage)
        places.push_back(std::move(place));
}

void GetWayPortV2::LoadPointShop(const json::value& list)
{
    pointShopArray_.clear();
    for (const json::value& row : list.as_array())
        Guard(this, "way_point_shop", [&] {
            const auto good = New<Base_point_shop>();
            good->SetData(row);
            pointShopArray_.push_back(good);
        });
}

// ---- Queries ----

const GetWayPortV2::Ways* GetWayPortV2::GetData(const std::string& key)
{
    Ways* ways = data_.Find(FiledAs(KeyOf(key)));
    if (const auto* stages = ways ? ways->Find(GoToType::Copy) : nullptr)
        for (const auto& stage : *stages)
            stage->isOpen = stage->isOpen || DataPort::copy->GetSection(stage->copyID);
    return ways;
}

bool GetWayPortV2::ShowGetWayBtn(const std::string& award)
{
    // Rows of type 1 are these screens.
    const auto isThere = [](const Ptr<Base_getway>& row) { return row->type == 1 && above::screens->IsVisible(row->viewname); };
    return !above::screens->IsVisible(UIViewName::RAIDS) && above::screens->HasMain() && GetData(award)
        && std::ranges::any_of(Rows<Base_getway>().All(), isThere);
}

/// Returns whether one of the player's stages gives the thing. If `stars` isn't 0, it must have been won with so many stars.
bool GetWayPortV2::HasCopy(const std::string& key, int32_t stars) const
{
    const Ways* ways = data_.Find(FiledAs(key));
    const auto* stages = ways ? ways->Find(GoToType::Copy) : nullptr;
    return stages && std::ranges::any_of(*stages, [&](const auto& stage) {
        const Ptr<User_copy> mine = DataPort::copy->GetSection(stage->copyID);
        return mine && (stars == 0 || mine->starNum == stars)
            && (mine->copyType != Base_copy::TYPE_ELITE || OpenFunc::IsOpen(eliteFunction));
    });
}

Ptr<Base_getway> GetWayPortV2::GetBaseWay(std::string_view viewname, std::string_view data)
{
    return Rows<Base_getway>().First(
        // Rows of type 2 are places.
        [&](const Base_getway& row) { return row.type == 2 && row.viewname == viewname && row.data.find(data) != std::string::npos; });
}

std::string GetWayPortV2::filterEquip(const std::string& awards)
{
    const Ptr<User_pet> role = DataPort::pet ? DataPort::pet->GetRoleMain() : nullptr;
    const std::string career = role && role->BasePet() ? std::to_string(role->BasePet()->career) : "";
    std::vector<std::string> kept;
    for (const std::string& award : values::Split(awards))
        if (const size_t dash = award.find('-'); dash == std::string::npos || award.substr(dash + 1) == career)
            kept.push_back(award.substr(0, dash));
    return values::Join(kept);
}

Ptr<Base_point_shop> GetWayPortV2::GetPointShop(const std::string& award) const
{
    const auto good = std::ranges::find(pointShopArray_, award, [](const auto& row) { return row->award; });
    return good == pointShopArray_.end() ? nullptr : *good;
}

std::vector<Ptr<Base_point_shop>> GetWayPortV2::GetPointShopShow() const
{
    std::vector<Ptr<Base_point_shop>> shown;
    std::ranges::copy_if(pointShopArray_, std::back_inserter(shown), [](const auto& row) { return row->isShow == 1; });
    return shown;
}

}
