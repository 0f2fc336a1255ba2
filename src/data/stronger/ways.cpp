/*
 * Leads from a row of the guide's table to the screen where the player can act on it. WayToView
 * looks up the row's `wayTo` in a map of functions and calls the one it finds. Most of these open
 * a screen directly; others first choose a stage, check a condition or hand over to the getWay
 * port. The ports are used only when a function is called, not while the map is built at program
 * start.
 */
#include "data/stronger/port.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/dataport.h"
#include "data/dungeons/openstages.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/equipment/equipsystemvo.h"
#include "data/guild/guildjump.h"
#include "data/guild/warport.h"
#include "data/heroes/mainroleopenvo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/things/getwayport.h"
#include "data/unlocks/openfunc.h"

#include <fmt/format.h>

using GetWayToName::GoToType;

namespace {

// Without `data` the screen gets an empty Any, so a screen that expects a value must also cope
// with none.
void Open(const std::string& view, Any data = {}) { above::screens->Open(view, std::move(data)); }

/// Opens the stage map at the furthest stage of this difficulty that the player can enter, but not the preparation of its fight.
void OpenStages(int32_t difficulty)
{
    const auto last = DataPort::copy->getLastCopy(difficulty, 0);
    // If no stage is found, the map still opens, but without a stage to go to.
    Open("CopySelectV2", last ? Any(New<Vo_CopySelect>(last->copyID, /*isOpenReady=*/false)) : Any());
}

void OpenElite()
{
    constexpr int32_t EliteStages = 461;
    // Only this way checks an unlock here; "copyNormal" calls OpenStages directly.
    if (OpenFunc::IsOpen(EliteStages))
        OpenStages(Base_copy::TYPE_ELITE);
    else
        above::notices->Say(M::Language::DebugGet(7035)); // "Elite stages aren't open yet."
}

/// Opens a screen of the guild, if the player belongs to one.
void OpenInGuild(const char* view)
{
    // GuildMember is the screen that opens; `view` travels inside the GuildJumpVo as the target
    // within it. If the check fails, nothing is opened here.
    if (DataPort::guildFight->IsCandToGuildFight(/*isTip=*/true))
        Open("GuildMember", New<GuildJumpVo>(GuildJumpVo { view, {} }));
}

// For places whose opening is left to the getWay port, which gets only the place and no view name.
void Go(GoToType place) { DataPort::getWay->ToSys(New<GetWayToName::GetWayToVo>(place)); }

/// Functions that open the screens to which the guide's buttons lead. The keys are the names in the guide's table. Some buttons open
/// nothing.
const std::map<std::string_view, void (*)()> ways {
    { "roleStarUpgrade", [] { Open("HeroUpgradeMainRole", MainRoleOpenVo::GetOpenList({ MainRoleOpenType::PROPERTY })); } },
    { "equipStrengthen", [] { Open("EquipSystem"); } },
    { "equipRefine", [] { Open("EquipSystem", New<EquipSystemVo>(EquipSystemVo { 1, nullptr })); } }, // 1: the page for strengthening
    { "roleSkill", [] { Open("HeroUpgradeMainRole", MainRoleOpenVo::GetOpenList({ MainRoleOpenType::SKILL })); } },
    { "heroLevelUpgrade", [] { Open("HeroPet"); } },
    { "heroRune", [] { Open("HeroPet"); } },
    { "heroStarUpgrade", [] { Open("HeroPet"); } },
    { "heroSkill", [] { Open("HeroPet"); } },
    { "heroGod", [] { Open("HeroPet"); } },
    { "heroGem", [] { Open("HeroPet"); } },
    { "roleGem", [] { Open("EquipsStone"); } },
    { "ride", [] { Open("RideDressUpV2"); } },
    { "charge", [] { Open("VIP"); } },
    { "missionGrow", [] { Open("Mission", std::string("mission")); } },
    { "missionDaily", [] { Open("Mission", std::string("missionDaily")); } },
    { "ladder", [] { Open("Ladder"); } },
    { "gold", [] { Open("GoldPointing"); } },
    { "copyNormal", [] { OpenStages(Base_copy::TYPE_MAIN); } },
    { "copyElite", OpenElite },
    { "guildGuess", [] { OpenInGuild("GameGuess"); } },
    { "guildManito", [] { OpenInGuild("Manito"); } },
    { "buyAction", [] { Open("TipBuyAction"); } },
    { "flower", [] { Open("Social"); } },
    { "heroCard", [] { Go(GoToType::CardHero); } },
    { "ShopLadder", [] { Go(GoToType::LadderShop); } },
    { "forge", [] { Open("Forge"); } },
    { "copyGulf", [] { Go(GoToType::Gulf); } },
    { "copyGem", [] { Open("DigGems"); } },
    { "copyMaidOut", [] { Go(GoToType::Maid); } },
    { "shopNormal", [] { Open("Exchange", New<ExchangeOpenVO>("silver", /*typeCloseToMain=*/true)); } },
    { "maid", [] {} },
    { "copyGold", [] {} },
    { "actionGift", [] {} },
    { "copyForest", [] {} },
    { "copyKill", [] {} },
    { "copyTower", [] {} },
    { "none", [] {} },
};

}

void Port_guideStrengthen::WayToView(const Base_guide_node& node)
{
    // Names that lead nowhere, such as "maid" or "none", are in the map with an empty function.
    // They are found and do nothing, whereas removing such an entry would make its button throw.
    const auto way = ways.find(node.wayTo);
    // The message contains the row's id and the name, so that the wrong row can be found in the
    // table. A name must match exactly, including upper and lower case: "ShopLadder" is known,
    // "shopLadder" isn't.
    if (way == ways.end())
        throw std::invalid_argument(fmt::format("base_guide_node.wayTo of {}: there is no way '{}'", node.id, node.wayTo));
    way->second();
}
