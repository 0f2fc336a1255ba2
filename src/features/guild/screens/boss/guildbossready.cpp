#include "features/guild/screens/boss/guildbossready.h"

#include "data/base/dataport.h"
#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/guild/model/guildboss.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(GuildBossReadyFight, heros, txt_power, txtFightNum, txtRefreshCost, cellItemList, cellHeroList, OnClickRefresh, OnClickFight,
    OnClickFormation)

using M::Language;

namespace {

/// Returns today's featured heroes as award texts, such as "p_12:1" for hero 12.
std::vector<std::string> Featured()
{
    std::vector<std::string> awards;
    if (const auto& mine = DataPort::guild->userGuildBoss)
        for (const std::string& id : values::Split(mine->challenge))
            awards.push_back("p_" + id + ":1");
    return awards;
}

/// Shows a badge with the quality, for heroes of the three highest qualities only.
void ShowBadge(CommonCell& cell)
{
    const Ref<GameObject> known = cell.transform->Find("ImageNum");
    const Ref<QualityImage> badge = known ? known->Find<QualityImage>() : cell.AddChild<QualityImage>("ImageNum");
    badge->at = layout::Anchor::Read("top right");
    badge->x = 7;
    badge->y = 2;
    badge->font = "title";
    const int32_t quality = cell.Data()->quality;
    badge->Quality(quality >= 3 && quality <= 5 ? quality : -1);
}

/// Adds a border to a cell. The cells here have no default background, which would contain one.
void ShowBorder(CommonCell& cell)
{
    const Ref<GameObject> known = cell.transform->Find("Border");
    const Ref<Box> border = known ? known->Find<Box>() : cell.AddChild<Box>("Border");
    border->at = layout::Anchor::Read("fill");
    border->frame = "heroborder";
    border->tint = theme::Color::Read(fmt::format("q{}", std::clamp(cell.Data()->quality, 0, 5)));
}

/// Returns whether the player has this hero and has put them into the line-up.
bool IsReady(int32_t pid)
{
    const auto hero = DataPort::pet->GetUserPetPID(pid);
    return hero && hero->lv > 0 && hero->position > 0;
}

}

void GuildBossReadyFight::OnCreate()
{
    UIViewController::OnCreate();
    cellHeroList->OnUpdateCommonCell = [](int32_t, const Ref<CommonCell>& cell) {
        cell->Data()->isHideStar = true;
        cell->UpdateUI();
        cell->setDefaultBg(false);
        ShowBorder(*cell);
        ShowBadge(*cell);
        cell->setGrey(!IsReady(cell->Data()->baseId)); // including its border and its badge
    };
}

void GuildBossReadyFight::OnBeforeShow()
{
    if (const auto& boss = DataPort::guild->guildBossPrizeData) {
        cellItemList->setData(boss->award, false); // false: without numbers
        txtRefreshCost->text = boss->cost + Language::DebugGet(23071); // " pearls"
    }
    SuperHero();
    updataUI();
}

/// Updates the featured heroes, which change every day.
void GuildBossReadyFight::OnRecordsChanged()
{
    SuperHero();
    updataUI();
}

/// Shows today's featured heroes, and counts those that are in the line-up.
void GuildBossReadyFight::SuperHero()
{
    const auto featured = Featured();
    superRoleNum = 0;
    for (const std::string& award : featured)
        superRoleNum += IsReady(values::ParseInt(values::Entry(award.substr(2), 0, ':')));
    cellHeroList->setData(featured, false); // false: without numbers
}

void GuildBossReadyFight::updataUI()
{
    const auto& mine = DataPort::guild->userGuildBoss;
    txt_power->text = std::to_string(User_pet::UserFightPower());
    txtFightNum->text = Language::DebugGet(13520, { mine ? mine->num : 0 }); // "Fights left: {0}"
}

void GuildBossReadyFight::OnClickRefresh()
{
    const auto& boss = DataPort::guild->guildBossPrizeData;
    if (!boss)
        return;
    if (DataPort::user->data->spar < values::ParseLong(boss->cost))
        return TipPort::ViewSys(Language::DebugGet(14)); // "Not enough pearls."
    if (superRoleNum < 2)
        return Refresh();
    TipPort::ViewDialog({ .content = Language::DebugGet(23076), // "Some of these heroes are yours already. Refresh the list anyway?"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(27), // "Buy"
        .cancelBtnName = Language::DebugGet(25), // "Not now"
        .onEnter = [panel = Ref<GuildBossReadyFight>(*this)] {
            if (panel)
                panel->Refresh();
        } });
}

/// Pays for another choice of featured heroes.
void GuildBossReadyFight::Refresh()
{
    Request("GuildBoss.refresh").Send(*this, [](GuildBossReadyFight& panel) {
        TipPort::ViewSys(Language::DebugGet(23077)); // "Other heroes are featured now."
        panel.SuperHero();
    });
}

void GuildBossReadyFight::OnClickFight()
{
    const auto answer = [panel = Ref<GuildBossReadyFight>(*this)](void (GuildBossReadyFight::*way)()) {
        return [panel, way] {
            if (panel)
                ((*panel).*way)();
        };
    };
    const auto edit = answer(&GuildBossReadyFight::OnClickFormation), fight = answer(&GuildBossReadyFight::GoFight);
    if (!DataPort::pet->StartFightCheckFormation(FormationType::NORMAL, edit, fight))
        GoFight();
}

void GuildBossReadyFight::GoFight() { GuildBoss::FightPresent(); }

void GuildBossReadyFight::OnClickFormation()
{
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::NORMAL;
    if (!MainController::OpenUI("FormationV2", { .data = lineUp }))
        return;
    view->Shown(false); // hidden, because its dark background would cover the title bar
    WhenClosed("FormationV2", [panel = Ref<GuildBossReadyFight>(*this)] {
        if (!panel)
            return;
        panel->view->Shown(true);
        panel->SuperHero();
        panel->updataUI();
    });
}
