#include "features/tutorials/screens/weaktipmanage.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/campaignport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/dungeons/starboxport.h"
#include "data/equipment/order.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/shop/drawport.h"
#include "data/shop/marketgoods.h"
#include "data/shop/records.h"
#include "data/unlocks/openfunc.h"
#include "platform/ui/list.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"

namespace WeakTipManage {

namespace {

using Rows = std::vector<Ptr<Base_openFunc>>;

/// Returns the features that have a guide and pass the test. Lower levels come first, and within a level the features that a notice
/// announces.
template <class Wanted>
Rows Guided(Wanted wanted)
{
    Rows rows;
    std::ranges::copy_if(OpenFunc::baseList(), std::back_inserter(rows),
        [&wanted](const auto& row) { return row->weakTip() == 1 && GuideOf(row->typeID) && wanted(*row); });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return std::pair(row->lv, row->tip() != 1); });
    return rows;
}

/// Returns the mode of the trials to which a guide leads, or an empty text for other guides.
std::string ModeOf(int32_t function)
{
    static const std::map<int32_t, const char*> modes { { 481, "Ladder" }, { 491, "LadderCompetition" }, { 511, "HeroContents" },
        { 521, "WorldBoss" }, { 551, "RankingCompetition" }, { 2001, "Tower" }, { 10201, "TeamBoss" }, { 10401, "WuLing" },
        { 10501, "RewardOrder" } };
    if (function >= 10101 && function <= 10115) // each battle of the campaign is a feature of its own
        return "Campaign";
    if (function >= 10301 && function <= 10304) // so is each of the side stories
        return "Swordsman";
    const auto mode = modes.find(function);
    return mode == modes.end() ? "" : mode->second;
}

/// Returns whether the player hasn't opened any chest yet, and can open the first one of the chapter in which the map is unlocked.
bool HasFirstChest()
{
    constexpr int32_t type = Base_copy::TYPE_MAIN;
    const auto isNew = [](int32_t chapter) {
        const auto opened = DataPort::starBox->GetUserStarBoxByCid(chapter, type);
        return !opened || !values::NamesId(opened->openBox, 1); // whether chest 1 is still closed
    };
    const auto last = DataPort::copy->getLastCopy(type, /*isComplete=*/0);
    const int32_t chapter = last ? last->chapter : 1;
    const auto chest = DBH().SelectFirstDB<Base_area_starBox>("base_area_starBox", "chapter = ? and copyType = ?", "id", { chapter, type });
    return chest && isNew(1) && isNew(chapter) && DataPort::copy->GetAllStar(chapter, type) >= chest->star;
}

/// Returns whether the bag contains a piece of equipment that is better than one the main hero wears.
bool HasBetterPiece()
{
    const auto role = DataPort::user->Role();
    const auto spare = EquipOrder::SortSpare(EquipOrder::SpareFor(*role, /*type=*/-1), *role, {});
    return std::ranges::find(spare, EquipMark::Better, &EquipsDisplayInfo::type) != spare.end();
}

/// Returns whether the bag contains material to strengthen equipment, and the player has never strengthened any.
bool HasNeverStrengthened()
{
    const auto& all = DataPort::equip->GetAllUserEquip();
    return std::ranges::none_of(all, [](const auto& piece) { return piece->lv > 1 || piece->exp > 0; })
        && !DataPort::item->GetAllEquipBalls().empty();
}

/// Returns whether the player lacks the cards for this step. The guide to the market ends with raising the star of the first hero who
/// joined, but the player may have bought something other than that hero's cards.
bool IsInVain(const GuideStep& step)
{
    constexpr int32_t linnet = 1029;
    const auto hero = step.say == "20501" ? DataPort::pet->GetUserPetPID(linnet) : nullptr;
    return step.say == "20501" && !(hero && DataPort::pet->IsPetCanRiseUp2(*hero));
}

/// Returns whether the step would make the player pay with pearls, the premium currency. In this case the guide ends before the step.
bool CostsPearls(World& world, const GuideStep& step)
{
    if (!GuideStep::IsIn(step.on, "ShopBuyAnswer") && !GuideStep::IsIn(step.on, "BuyItem"))
        return false;
    const Ref<Widget> shop = world.Find<Ui>()->Find("Exchange/list");
    const Ref<List> goods = shop ? shop->object->Find<List>() : nullptr;
    return goods && std::ranges::any_of(goods->Rows(), [](const Any& row) {
        const auto thing = row.Record<ExchangeItemData>();
        return thing && thing->isSelect && thing->priceType == "spar";
    });
}

}

const GuidePlan* GuideOf(int32_t function) { return guides.Find(fmt::format("Weak{}", function)); }

bool CanStart(int32_t function)
{
    const std::string mode = ModeOf(function);
    if (!mode.empty() && !OpenFunc::exerciseOpen(mode, /*isOpenTip=*/false))
        return false;
    if (mode == "Campaign") {
        const int32_t battle = function - 10101; // each chapter has three stages of type 0, and then two of type 1
        const auto record = DataPort::copyCampaign->GetFirstByChapter(battle / 5 + 1, battle % 5 / 3, battle % 5 % 3 + 1);
        return record && !record->isPass;
    }
    if (mode == "Swordsman") {
        const auto record = DataPort::copySwordsman->GetFirstByChapter(function - 10300); // 10301 is side story 1
        return record && !record->isPass;
    }
    switch (function) {
    case 131: return HasBetterPiece(); // the guide to the main hero's window
    case 181: return HasNeverStrengthened(); // the guide to strengthening equipment
    case 905: return DataPort::box->user_Box_Free && DataPort::box->user_Box_Free->num > 0; // the guide to free summons
    case 10002: return HasFirstChest(); // the guide to the chests of the map
    case 10505: { // the guide to raising a hero's level
        const auto hero = DataPort::pet->GetUserPetPID(1002); // the hero whom each player has from the beginning
        return hero && hero->lv < 5 && !DataPort::item->GetAllExpBottle().empty();
    }
    default: return true;
    }
}

std::vector<GuideStep> StepsOf(int32_t function)
{
    std::vector<GuideStep> steps = GuideOf(function)->steps;
    if (std::ranges::any_of(DataPort::ride->GetUserRides(/*includeSpecial=*/false), [](const auto& ride) { return ride->equip > 0; }))
        std::erase_if(steps, [](const GuideStep& step) { return step.on == "RideUpOrDown"; });
    // The guides to the arena (481) and the tower (2001) are about their own line-ups.
    const FormationType lineUp = function == 481 ? FormationType::LADDER : function == 2001 ? FormationType::TOWER : FormationType::NORMAL;
    const auto placed = int32_t(DataPort::pet->GetUserPetsInPosition(lineUp).size());
    const auto owned = int32_t(DataPort::pet->GetAllUserPetCalled(/*withRole=*/true).size());
    int32_t stands = placed; // each such step adds a hero, so there can't be more of them than free heroes
    std::erase_if(steps, [&](const GuideStep& step) {
        const bool isNeeded = step.heroes < 0 || placed <= step.heroes;
        return !isNeeded || (step.heroes >= 0 && step.target == "free hero" && stands++ >= owned);
    });
    return steps;
}

bool MustEndBefore(World& world, const GuideStep& step) { return IsInVain(step) || CostsPearls(world, step); }

bool HasFreeHero()
{
    return DataPort::pet->GetAllUserPetCalled(/*withRole=*/true).size()
        > DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL).size();
}

Ptr<User_mission> CurrentStory()
{
    const auto story = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
    return story.empty() ? nullptr : story[0];
}

bool StoryAllowsGuides()
{
    const auto story = CurrentStory();
    if (!story)
        return true;
    const auto row = story->BaseMission();
    return story->isReceive && (story->status == 0 || (row && row->c_id == Base_mission::Talk));
}

int32_t getWeakID(int32_t oldLevel, int32_t level)
{
    const int32_t now = DataPort::user->Lv();
    const Rows rows = Guided([&](const auto& row) { return row.openType == Base_openFunc::ByLevel && row.lv > oldLevel && row.lv <= now; });
    return rows.empty() || oldLevel == level ? -1 : rows[0]->typeID;
}

int32_t getWeakIDbuyMid(int32_t mission, int32_t openType)
{
    const Rows rows = Guided([&](const auto& row) { return row.mid == mission && row.openType == openType; });
    return rows.empty() || !CanStart(rows[0]->typeID) ? -1 : rows[0]->typeID;
}

}
