/*
 * Prepares the data that a battle starts with, one class for each mode. Constructors run from base
 * to derived: FightStartPve selects a line-up and takes its heroes and their power, then the
 * mode's own constructor replaces the defaults for screens, rules and result panel. FightStartType
 * wraps the finished object and also keeps it in a static pointer, which outlasts the battle. Its
 * accessors compare the exact mode, so a FightStartGaiden isn't returned by fightStartCommon(),
 * although it derives from that class.
 */
#include "data/fights/fightstart.h"

#include "assets/loading/loadprogressui.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dungeons/rows.h"
#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "platform/values/numbers.h"

#include <charconv>

namespace {

constexpr auto onlyToWin = "1"; // the mission with id 1
constexpr auto usualMissions = "1#16#4:90"; // used until the stage sets its own missions

int32_t PowerOf(const FightStartTypeVo::Heroes& heroes)
{
    int32_t power = 0;
    for (const auto& hero : heroes)
        power += hero->FightPower();
    return power;
}

// The variable exists only for its initializer, which registers the callback at program start. The
// callback drops the static pointer, so that no data of an earlier battle is carried over.
const bool registered = OnFreshStart([] { FightStartType::fightStartTypeLast = nullptr; });

}

FightStartTypeVo::FightStartTypeVo()
    : listStarMission(CopyMission_Vo::ListOf(onlyToWin))
{
}

void FightStartTypeVo::SetLastPassMission(const std::vector<std::string>& passed)
{
    // The list never shrinks. If it has three entries and `passed` is { "1", "0" }, the first two
    // are replaced and the third is kept.
    lastPassMission.resize(std::max(lastPassMission.size(), passed.size()));
    for (size_t i = 0; i < passed.size(); ++i)
        lastPassMission[i] = passed[i] == "1";
}

FightStartPve::FightStartPve()
    : FightStartPve(FormationType::NORMAL)
{
}

FightStartPve::FightStartPve(FormationType lineUp)
{
    // The line-up must be set before the heroes are fetched, because the two calls below take no
    // line-up as an argument. It remains the current one afterwards.
    DataPort::pet->currFormation = lineUp;
    pets = DataPort::pet->GetUserPetsForFight();
    lieutenants = DataPort::pet->GetUserPetsForFightFollow();
    myFight = PowerOf(pets) + PowerOf(lieutenants);
}

FightStartCommon::FightStartCommon()
{
    showMission = autoAi = true;
    listStarMission = CopyMission_Vo::ListOf(usualMissions);
    ui_Pause = "GameSetting_Common";
}

FightStartGaiden::FightStartGaiden()
{
    // FightStartCommon has just set both to true. Its star missions are kept.
    showMission = autoAi = false; // the stage defines the hero, and the player has to control it
    ui_Pause = "GameSetting_Gaiden";
    winResultVo = FightResultWinType::Gaiden;
}

FightStartArena::FightStartArena()
    : FightStartPve(FormationType::LADDER)
{
    manager = "InGameManager_Arena";
    loadScreen = "LoadScene1V1";
    autoAi = true;
    ui_Battle = "InGameUI_Arena";
    scene = "Stage_PVP";
    winResultVo = FightResultWinType::Arena;
}

void FightStartArena::ShowOn(LoadProgressUI& screen) const { screen.ShowLeaders("Ladder"); }

FightStartBossWorld::FightStartBossWorld()
{
    onlyWin = autoAi = true;
    winResultVo = FightResultWinType::BossWorld;
}

FightStartBossGuild::FightStartBossGuild()
{
    point = DataPort::guild->userGuildBoss ? DataPort::guild->userGuildBoss->count : 0;
    const std::string& place = DataPort::guild->rankData->memberRank;
    // the server may send a word instead of a number; then the rank stays 0
    std::from_chars(place.data(), place.data() + place.size(), rank);
    onlyWin = autoAi = true;
    winResultVo = FightResultWinType::BossGuild;
}

int32_t FightStartBossGuild::bossLife() const { return bossLifeStr.empty() ? 0 : values::ParseInt(bossLifeStr); }

FightStartWulin::FightStartWulin()
{
    autoAi = true;
    winResultVo = FightResultWinType::WuLin;
}

FightStartReward::FightStartReward()
    : FightStartPve(FormationType::REWARD)
{
    autoAi = true;
    // With an empty line-up there is no first hero to take the picture from, and `iconUrl` stays
    // empty.
    if (!pets.empty())
        iconUrl = pets.front()->BasePet()->urlPic;
    winResultVo = FightResultWinType::Reward;
}

FightStartFamous::FightStartFamous()
{
    manager = "InGameManager_Famous";
    autoAi = true;
    winResultVo = FightResultWinType::Famous;
}

FightStartMonster::FightStartMonster() { pauseTitle = M::Language::Get(44003); }

// PvP modes don't derive from FightStartPve, so creating one neither changes the current line-up
// nor fills `pets` and `myFight`.
FightStartPvp::FightStartPvp() { ui_Pause = "GameSetting_Free"; }

FightStartLadder::FightStartLadder()
{
    manager = "InGameManager_Ladder";
    loadScreen = "LoadScene1V1";
    winResultVo = FightResultWinType::Ladder;
}

void FightStartLadder::ShowOn(LoadProgressUI& screen) const { screen.ShowLeaders("LadderCompetition"); }

FightStartTeamBoss::FightStartTeamBoss(Ptr<Base_teamboss> row)
    : base_Teamboss(std::move(row))
{
    ui_Pause = "GameSetting_NetPve";
    winResultVo = FightResultWinType::TeamBoss;
}

FightStartTower::FightStartTower()
    : FightStartPve(FormationType::TOWER)
{
    pets = DataPort::pet->GetUserPetsInPosition(FormationType::TOWER); // the last place isn't a lieutenant's here
    std::erase_if(pets, [](const Ptr<User_pet>& hero) { return hero->blood <= 0; }); // heroes without life must be revived first
    // The base constructor has already summed the power of its own selection, including
    // lieutenants. It is computed again after the removal above, so that only heroes who can fight
    // count.
    myFight = PowerOf(pets);
    autoAi = true;
    ui_Pause = "GameSetting_Common";
    winResultVo = FightResultWinType::Tower;
}

FightStartCampaign::FightStartCampaign(int32_t chapter)
    : chapter(chapter)
{
    loadScreen = "LoadSceneCampaign";
    showMission = autoAi = true;
    // Chapters other than 1, 2 and 3 get none of these special rules and keep the default pause
    // screen.
    onlyWin = halfAward = chapter == 1;
    checkMission = chapter == 2 || chapter == 3;
    if (checkMission)
        ui_Pause = "GameSetting_Campaign";
    winResultVo = FightResultWinType::Campaign;
}

void FightStartCampaign::ShowOn(LoadProgressUI& screen) const
{
    screen.SetIconImg(name);
    screen.SetLoadInfo(describeInfo);
}

void FightStartCampaign::InitGold(const OrderedMap<int32_t, int32_t>& enemiesByType)
{
    const auto amount = [&enemiesByType](int32_t type) {
        // A type that is missing from the map counts as 0 enemies.
        const int32_t* found = enemiesByType.Find(type);
        return found ? *found : 0;
    };
    const int32_t small = amount(0), large = amount(1); // 0 and 1 are their types
    enemiesTotal = small + large;
    // Without enemies the division below would have a divisor of 0. `goldTypeDic` then stays
    // unchanged.
    if (small < 1 && large < 1)
        return;
    // `unit` is the gold for one small enemy. With 1000 gold, ratio 3, four small and two large
    // enemies, it is 1000 / (3 * 2 + 4) = 100, so a large one gives 300 and the sum is 1000 again.
    // In other cases, converting to whole numbers can make the sum differ slightly from
    // `goldTotal`.
    const float unit = float(goldTotal) / (goldRatio * float(large) + float(small));
    goldTypeDic = { { 0, values::ToWhole(unit) }, { 1, values::ToWhole(unit * goldRatio) } };
}

FightStartType::FightStartType(Ptr<FightStartTypeVo> start)
    : fightStartType(std::move(start))
{
    // This replaces the previous battle's data as soon as a new battle is wrapped, not when it
    // ends. Whoever needs the previous data must take it before this.
    fightStartTypeLast = fightStartType;
}
