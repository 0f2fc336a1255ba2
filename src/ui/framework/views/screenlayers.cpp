#include "ui/framework/views/screenlayers.h"

#include <map>

namespace {

const std::map<std::string_view, ScreenPlace> places {
    { "Menu", { ScreenLayer::Top } },
    { "ResetName", { ScreenLayer::Top } },
    { "Chat", { ScreenLayer::Top } },
    { "TipResetFight", { ScreenLayer::Top } },
    { "RaidsV2", { ScreenLayer::Top } },
    { "SelectMap", { ScreenLayer::Top } },
    { "HeroStarReset", { ScreenLayer::Top } },
    { "ActivTurnDisc", { ScreenLayer::Top } },
    { "title", { ScreenLayer::Top } },
    { "GuildFightRank", { ScreenLayer::Top } },
    { "GetAwardEff", { ScreenLayer::Top } },
    { "NpcTalkV2", { ScreenLayer::Top } },
    { "TipSeletNum", { ScreenLayer::Top } },
    { "ActivityCrazy", { ScreenLayer::Top } },
    { "CallHero", { ScreenLayer::Top } },
    { "CardCollectionEff", { ScreenLayer::Top } },
    { "TipAwardNew", { ScreenLayer::Top } },
    { "TipLuckyGameAwards", { ScreenLayer::Top } },
    { "ActivityFirstImpulse", { ScreenLayer::Top } },
    { "TimelimitDressTip", { ScreenLayer::Top } },
    { "GoldPointing", { ScreenLayer::FrontTop } },
    { "ActivityPanelTreasure", { ScreenLayer::FrontTop } },
    { "MonThCardharge", { ScreenLayer::FrontTop } },
    { "TipBuyAction", { ScreenLayer::FrontTop } },
    { "Charge", { ScreenLayer::FrontTop } },
    { "SignMthPanel", { ScreenLayer::FrontTop } },
    { "VIP", { ScreenLayer::FrontTop } },
    { "GulfTreasure", { ScreenLayer::Farm } },
    { "FormationV2", { ScreenLayer::Middle, /*isAdd=*/true } },
    { "ResetHero", { ScreenLayer::Front } },
    { "ChangeRoleTactics", { ScreenLayer::Front } },
    { "NoticeAct", { ScreenLayer::Front } },
    { "TipTitle", { ScreenLayer::Front } },
    { "FirstRecharge", { ScreenLayer::Front } },
    { "VIPLvUpSucceed", { ScreenLayer::Front } },
    { "BoundMobile", { ScreenLayer::Front } },
};

}

ScreenPlace PlaceOf(std::string_view viewName)
{
    const auto found = places.find(viewName);
    return found == places.end() ? ScreenPlace() : found->second;
}
