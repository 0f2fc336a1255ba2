#include "data/team-boss/teambosses.h"

#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/rows.h"
#include "data/player/port.h"
#include "data/team-boss/records.h"
#include "data/team-boss/teambossport.h"
#include "data/texts/language.h"

#include <fmt/format.h>

using M::Language;

Ptr<Base_teamboss> TeamBosses::OfType(int32_t type)
{
    const int32_t shown = DataPort::teambossShow ? DataPort::teambossShow->bossid : 0;
    const auto ofShow = Rows<Base_teamboss>().First([&](const Base_teamboss& row) { return row.type == type && row.bossid == shown; });
    return ofShow ? ofShow : Rows<Base_teamboss>().First([&](const Base_teamboss& row) { return row.type == type; });
}

Ptr<Base_teamboss> TeamBosses::OfArea(int32_t area)
{
    return Rows<Base_teamboss>().First([area](const Base_teamboss& row) { return row.bossid == 0 && row.type == area; });
}

std::string TeamBosses::FightsLeft(const Base_teamboss& boss, int32_t ofDay)
{
    const auto fought = DataPort::teamboss->GetTeramBossByBaseID(boss.id);
    return Language::DebugGet(14019, { fmt::format("{}/{}", std::max(0, ofDay - (fought ? fought->num : 0)), ofDay) }); // "Fights left:…"
}

bool TeamBosses::IsUsedUp(const Base_teamboss& boss)
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType("TeamBoss");
    const auto fought = DataPort::teamboss->GetTeramBossByBaseID(boss.id);
    return rule && rule->num - (fought ? fought->num : 0) < 1;
}

bool TeamBosses::IsOpen(const Base_teamboss& boss)
{
    const bool isOpen = DataPort::user->Lv() >= boss.openlv;
    if (!isOpen)
        above::notices->Say(Language::DebugGet(14038)); // "Your level is too low for this boss."
    return isOpen;
}

bool TeamBosses::HasAttempt(const Base_teamboss& boss, std::function<void()> bought)
{
    if (!IsUsedUp(boss))
        return true;
    if (DataPort::copyLiLianNum->GetBaseByType("TeamBoss")->buynum != 0)
        DataPort::teamboss->OnClickBuyTimes(boss.id, std::move(bought));
    else
        above::notices->Say(Language::DebugGet(14029)); // "No more fights can be bought."
    return false;
}

std::string TeamBosses::DifficultyName(int32_t type)
{
    constexpr int32_t textOfEasy = 402, difficulties = 3;
    return type < 1 || type > difficulties ? "" : Language::DebugGet(textOfEasy + type - 1);
}
