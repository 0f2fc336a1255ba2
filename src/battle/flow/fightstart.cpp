/*
 * Fills in the start data of several battle modes and remembers the latest. Constructors run from
 * the base down, so a mode sets only what differs from its parent: a common stage replaces the
 * base's mission list, and a side story keeps that new list but turns its flags off again.
 * Wrapping the data in FightStartType also stores the same object as the last battle's.
 */
#include "battle/flow/fightstart.h"

#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "data/records/pet.h"
#include "data/tables/dungeons.h"
#include "features/heroes/model/petport.h"

namespace {

constexpr auto onlyToWin = "1";
constexpr auto usualMissions = "1#16#4:90"; // until the stage's own are known

int32_t PowerOf(const FightStartTypeVo::Heroes& heroes)
{
    int32_t power = 0;
    for (const auto& hero : heroes)
        power += hero->FightPower();
    return power;
}

const bool known = OnFreshStart([] { FightStartType::fightStartTypeLast = nullptr; });

}

FightStartTypeVo::FightStartTypeVo()
    : listStarMission(CopyMission_Vo::ListOf(onlyToWin))
{
}

void FightStartTypeVo::SetLastPassMission(const std::vector<std::string>& passed)
{
    // The list never shrinks: two values over three old flags change the first two and keep the
    // third.
    lastPassMission.resize(std::max(lastPassMission.size(), passed.size()));
    for (size_t i = 0; i < passed.size(); ++i)
        lastPassMission[i] = passed[i] == "1";
}

FightStartPve::FightStartPve()
    : FightStartPve(DataPort::pet->GetUserPetsForFight(), DataPort::pet->GetUserPetsForFightFollow())
{
}

FightStartPve::FightStartPve(Heroes fighters, Heroes helpers)
{
    pets = std::move(fighters);
    lieutenants = std::move(helpers);
    // Sums the members, as the parameters have been moved from by now.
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
    showMission = autoAi = false; // the story gives the hero, and the player is to play it
    ui_Pause = "GameSetting_Gaiden";
    winResultVo = FightResultWinType::Gaiden;
}

FightStartTower::FightStartTower()
    : FightStartPve(DataPort::pet->GetUserPetsInPosition(FormationType::TOWER), {})
{
    autoAi = true;
    ui_Pause = "GameSetting_Common";
    winResultVo = FightResultWinType::Tower;
}

FightStartCampaign::FightStartCampaign(int32_t chapter)
    : chapter(chapter)
{
    showMission = autoAi = true;
    // Chapter 1 gets onlyWin and halfAward, chapters 2 and 3 get checkMission, and others get none
    // of them.
    onlyWin = halfAward = chapter == 1;
    checkMission = chapter == 2 || chapter == 3;
    if (checkMission)
        ui_Pause = "GameSetting_Campaign";
    winResultVo = FightResultWinType::Campaign;
}

FightStartType::FightStartType(Ptr<FightStartTypeVo> start)
    : fightStartType(std::move(start))
{
    fightStartTypeLast = fightStartType;
}
