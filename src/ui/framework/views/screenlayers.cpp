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
    { "CallHero", { ScreenLayer::Top, true } },
    { "CardCollectionEff", { ScreenLayer::Top, true } },
    { "TipAwardNew", { ScreenLayer::Top, true } },
    { "TipLuckyGameAwards", { ScreenLayer::Top, true } },
    { "ActivityFirstImpulse", { ScreenLayer::Top, true } },
    { "TimelimitDressTip", { ScreenLayer::Top, true } },
    { "GoldPointing", { ScreenLayer::FrontTop } },
    { "ActivityPanelTreasure", { ScreenLayer::FrontTop } },
    { "MonThCardharge", { ScreenLayer::FrontTop } },
    { "TipBuyAction", { ScreenLayer::FrontTop } },
    { "Charge", { ScreenLayer::FrontTop } },
    { "SignMthPanel", { ScreenLayer::FrontTop } },
    { "VIP", { ScreenLayer::FrontTop } },
    { "GulfTreasure", { ScreenLayer::Farm } },
    { "FormationV2", { ScreenLayer::Middle, true } },
    { "ResetHero", { ScreenLayer::Front } },
    { "ChangeRoleTactics", { ScreenLayer::Front, true } },
    { "NoticeAct", { ScreenLayer::Front } },
    { "TipTitle", { ScreenLayer::Front, true } },
    { "FirstRecharge", { ScreenLayer::Front, true } },
    { "VIPLvUpSucceed", { ScreenLayer::Front, true } },
    { "BoundMobile", { ScreenLayer::Front, true } },
};

}

ScreenPlace PlaceOf(std::string_view viewName)
{
    const auto found = places.find(viewName);
    return found == places.end() ? ScreenPlace() : found->second;
}
