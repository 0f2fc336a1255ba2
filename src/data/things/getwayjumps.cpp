#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/dataport.h"
#include "data/dungeons/campaignport.h"
#include "data/dungeons/openstages.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/guild/guildjump.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/shop/records.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "data/things/getwayport.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"

// Functions that open the places where things can be got. If one can't open its place, it shows a notice with the reason.

namespace GetWayToName {

namespace {

enum Text : int32_t {
    Closed = 9,
    NoGuild = 378,
    StageClosed = 7014,
    ShopIsOpen = 19010,
    BossIsOpen = 19011,
    GuildFightIsOpen = 19013,
    MapIsOpen = 19014,
    VipIsOpen = 19015
};
enum Function : int32_t { Pokedex = 371, WorldBossFunction = 521 };

/// Shows a notice that says why a place can't be opened.
bool Refuse(Text text)
{
    above::notices->Say(M::Language::DebugGet(text));
    return false;
}

// The tips from which the player can go to a place.
constexpr std::array<std::string_view, 4> tips { UIViewName::TIP_USEGET, UIViewName::TIP_ITEM, UIViewName::GETWAYTO,
    UIViewName::TIP_ITEMBAG };

bool Open(const std::string& view, Any data = {}) { return above::screens->Open(view, std::move(data)); }

bool IsThere(const std::string& view) { return above::screens->IsOpen(view); }

bool OpenShop(const std::string& tab)
{
    if (above::screens->IsVisible(UIViewName::EXCHANGE))
        return Refuse(ShopIsOpen);
    Open(UIViewName::EXCHANGE, tab.empty() ? Any() : Any(New<ExchangeOpenVO>(tab)));
    return true; // the tips close even if the shop is still locked, as a notice says so
}

/// Opens the screen of a place that needs no further data. If it is locked, a notice says so.
bool OpenNormal(const GetWayToVo& place) { return OpenFunc::IsOpen(place.viewName(), {}, /*isOpenTip=*/true) && Open(place.viewName()); }

bool OpenStage(const GetWayToVo& place)
{
    if (IsThere(UIViewName::SELECTCOPY) || IsThere(UIViewName::READY_FIGHTT))
        return Refuse(MapIsOpen);
    if (!DataPort::copy->isOpenCopyID(place.copyID))
        return Refuse(StageClosed);
    return Open(UIViewName::SELECTCOPY, New<Vo_CopySelect>(place.copyID));
}

/// Opens the stage's screen with the player's record of a side story or campaign stage.
template <class Port>
bool OpenRecord(Port& port, const std::string& view, int32_t copyID)
{
    if (IsThere(UIViewName::SWORDSMAN))
        return Refuse(MapIsOpen);
    const auto record = port.GetCopyBuyID(copyID);
    return record ? Open(view, record) : Refuse(StageClosed);
}

/// Opens the VIP screen at the first level whose gift hasn't been claimed yet. Levels that are missing in the player's record count as
/// unclaimed.
bool OpenVip(const GetWayToVo& place)
{
    if (IsThere(UIViewName::VIP))
        return Refuse(VipIsOpen);
    const Ptr<User_vip> vip = DataPort::vip->userVipPower;
    const auto waits = [&](int32_t level) {
        return !vip || level < 1 || static_cast<size_t>(level) > vip->isGet.size() || vip->isGet[level - 1] == "0";
    };
    const auto next = std::ranges::find_if(place.vipLvs, waits);
    if (place.vipLvs.empty())
        return Open(UIViewName::VIP);
    return Open(UIViewName::VIP, New<VipSelectType>(next == place.vipLvs.end() ? place.vipLvs.front() : *next));
}

int32_t GuildOfPlayer() { return DataPort::user && DataPort::user->data ? DataPort::user->data->gid : 0; }

bool OpenGuildFight()
{
    if (IsThere(UIViewName::GUILD_FIGHT))
        return Refuse(GuildFightIsOpen);
    return GuildOfPlayer() == 0 ? Refuse(NoGuild) : Open(UIViewName::GUILD_MAIN, New<GuildJumpVo>(UIViewName::GUILD_FIGHT));
}

bool OpenWorldBoss()
{
    if (IsThere(UIViewName::WORLDBOSS))
        return Refuse(BossIsOpen);
    if (!OpenFunc::IsOpen(WorldBossFunction))
        return Refuse(Closed);
    if (IsThere(UIViewName::GUILD_MAIN))
        above::screens->Close(UIViewName::GUILD_MAIN);
    return Open(UIViewName::WORLDBOSS);
}

/// Opens a place. Returns whether the tips that led there can close.
bool Go(const GetWayToVo& place)
{
    const std::string data = place.baseData ? place.baseData->GetData() : "";
    switch (place.gotoType) {
    case GoToType::Shop: return OpenShop(data);
    case GoToType::LadderShop: return OpenShop("ladder");
    case GoToType::GuildShop: return OpenShop("guild");
    case GoToType::RankingShop: return OpenShop("ranking");
    case GoToType::Copy: return OpenStage(place);
    case GoToType::CopySword: return OpenRecord(*DataPort::copySwordsman, UIViewName::SWORDSMAN, place.copyID);
    case GoToType::CopyCampaign: return OpenRecord(*DataPort::copyCampaign, UIViewName::CAMPAIGN, place.copyID);
    case GoToType::GuildEnemyList:
        if (GuildOfPlayer() < 1)
            return Refuse(NoGuild);
        OpenNormal(place);
        return true; // closes the tips, also while the bosses are locked
    case GoToType::Mission: Open(UIViewName::MISSION, data.empty() ? Any() : Any(data)); return true;
    // No screen opens for this place, only a notice if the feature is locked.
    case GoToType::CardPokedex: return OpenFunc::IsOpen(Pokedex) ? false : Refuse(Closed);
    case GoToType::Sign7: return Open("SignDayPanel");
    case GoToType::ActivityCopy:
    case GoToType::Maid: return false; // nothing opens for these two
    default: return OpenNormal(place);
    }
}

}

void GetWayPortV2::ToSys(const Ptr<GetWayToVo>& place)
{
    // These windows open beside the tip, which stays.
    switch (place->gotoType) {
    case GoToType::Vip: return void(OpenVip(*place));
    case GoToType::CardHero: return void(Open(UIViewName::CARD));
    case GoToType::GuildFight: return void(OpenGuildFight());
    case GoToType::WorldBoss: return void(OpenWorldBoss());
    default:
        if (Go(*place))
            CloseTip();
    }
}

void GetWayPortV2::CloseTip()
{
    for (const std::string_view view : tips)
        if (IsThere(std::string(view)))
            above::screens->FadeAway(std::string(view));
}

}
