#include "battle/hud/results/panels.h"

#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/resultitems.h"
#include "data/heroes/mainroleopenvo.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/things/cellitemlist.h"

DESCRIBE(M::Battle::DefeatCause)
DESCRIBE(M::Battle::FEVictoryCommon, waitPass, waitAward, delayBtn, fullStar, waitExpEnd, animePass, animeAward, headline, starCtrl,
    missionCtrl, expCtrl, itemCtrl, expText, goldText)
DESCRIBE(M::Battle::FEFailureGaiden, tipRoot, tips)
DESCRIBE(M::Battle::FEFailureCommon, showsWays, root, hint, gains, points, awards, ways, OnClickEquip, OnClickRider, OnClickFashion,
    OnClickExercise)

namespace M::Battle {

namespace {

/// Shows a widget, which fades in while its size changes from `from` to 1.
void FadeIn(Widget& widget, float from)
{
    widget.Shown(true);
    widget.alpha = 0;
    widget.scale = glm::vec2(from);
    widget.world.tweens.To(widget, &Widget::alpha, 1, 0.25).Real();
    widget.world.tweens.To(widget, &Widget::scale, glm::vec2(1), 0.3).Real();
}

}

/// Called at the end of the battle. Shows the banner; everything else follows when the server has answered.
void FEVictoryCommon::Init(Ptr<const FightEndVo> record)
{
    FRContent::Init(record);
    if (!record->stands)
        headline->text = Language::DebugGet("battle/over");
    frBase->hideBtn = frBase->hideBtn || delayBtn;
    FadeIn(*animePass, 1.5f);
    starCtrl->object->Active(false);
    animeAward->Shown(false);
}

/// Called when the server has answered. Shows stars, rewards and experience if there are any.
void FEVictoryCommon::Reset(Ptr<const FightEndVo> record)
{
    FRContent::Reset(record);
    if (const auto common = record.As<const FightEndCommonVo>())
        Start(Show(common));
    else if (delayBtn)
        frBase->hideBtn = false; // no animation follows that would show the buttons at its end
}

/// Shows stars, rewards and experience one after the other.
Routine FEVictoryCommon::Show(Ptr<const FightEndCommonVo> record)
{
    starCtrl->SetData(fullStar ? 3 : record->stands ? record->star : 0);
    co_await Seconds(waitPass);
    world.tweens.To(*animePass, &Widget::shift, glm::vec2(0, -40), 0.3);
    animeAward->Shown(true);
    Fill(*record);
    FadeIn(*animeAward, 0.92f);
    co_await Seconds(waitAward);
    expCtrl->StartRun();
    if (waitExpEnd)
        co_await Until([this] { return expCtrl->IsEnd(); });
    if (delayBtn)
        frBase->ResetBtn();
}

/// Fills in the star missions, the experience, the gold and the other rewards.
void FEVictoryCommon::Fill(const FightEndCommonVo& record)
{
    missionCtrl->SetData(GameInfo::Started().listStarMission, record.starStr);
    expCtrl->SetData(record.listRoleVo, record.expRole, record.expPet);
    if (!record.awards.empty())
        itemCtrl->setData(record.awards);
    expText->Parent()->Shown(record.expRole > 0);
    expText->text = fmt::format("+{}", record.expRole);
    goldText->Parent()->Shown(record.gold + record.goldextra > 0);
    goldText->text = record.gold > 0 && record.goldextra > 0
        ? fmt::format("+{}", record.gold) + Language::DebugGet(7050, { record.goldextra }) // " (+{0})"
        : fmt::format("+{}", std::max(record.gold, 0) + std::max(record.goldextra, 0));
}

std::string PointsOf(const FightEndVo& record)
{
    return Language::DebugGet(22058, { record.points == 0 ? "0" : fmt::format("{:+}", record.points) }); // "Points: {0}"
}

/// Shows why the battle was lost, if its time was up or somebody has died whom the players had to protect.
void DefeatCause::OnStart()
{
    const bool isTimeUp = InGameManager::IsValid() && InGameManager::I()->GameTimeRemaining() == 0;
    const auto label = object->Find<Label>();
    label->Shown(GameInfo::isWardLost() || isTimeUp);
    label->text = GameInfo::isWardLost() ? Language::DebugGet("battle/undone", { GameInfo::Started().conditionInfo })
                                         : Language::DebugGet("battle/timeup");
}

/// The screens where heroes get stronger, in the order of their buttons, with the page to open.
static const std::array<std::pair<std::string, Any>, 4> screensToGrow { { { "EquipSystem", {} }, { "RideDressUpV2", {} },
    { "HeroUpgradeMainRole", MainRoleOpenType::SKILL }, { "GuildMember", {} } } };

/// Whether the player may open this screen already. With `tells`, the player is told the reason if not.
static bool IsOpen(size_t way, bool tells)
{
    const auto& [screen, page] = screensToGrow.at(way);
    return OpenFunc::IsOpen(screen, page, tells);
}

/// Returns whether the screen has the page that its button promises. A guild's home has studies only from a higher level on.
static bool HasPage(size_t way) { return screensToGrow.at(way).first != "GuildMember" || OpenFunc::IsOpen(g公会个人研究); }

/// Shows the buttons to those screens for stronger heroes that the player may open.
void FEFailureCommon::Init(Ptr<const FightEndVo> record)
{
    FRContent::Init(record);
    hint->Shown(false);
    gains->Shown(false);
    for (size_t i = 0; i < ways.size(); ++i) {
        const bool isOpen = showsWays && HasPage(i) && IsOpen(i, /*tells=*/false);
        ways[i]->Shown(isOpen);
        if (isOpen)
            hint->Shown(true);
    }
    FadeIn(*root, 1.3f);
}

/// Called when the server has answered. Shows points and rewards, which some modes give even after a defeat.
void FEFailureCommon::Reset(Ptr<const FightEndVo> record)
{
    FRContent::Reset(record);
    gains->Shown(record->points != 0 || !record->award.empty());
    points->Shown(record->points != 0);
    points->text = PointsOf(*record);
    awards->Shown(!record->award.empty());
    awards->setData(record->award);
}

void FEFailureGaiden::Init(Ptr<const FightEndVo> record)
{
    FRContent::Init(record);
    tipRoot->Shown(false);
}

/// Called when the server has answered. Shows hints for the next attempt.
void FEFailureGaiden::Reset(Ptr<const FightEndVo> record)
{
    FRContent::Reset(record);
    const auto story = record.As<const FightEndGaidenVo>();
    if (!story || story->tips.empty())
        return;
    tips->text = values::Join(story->tips, "<br>");
    FadeIn(*tipRoot, 0.92f);
}

/// Leaves the battle for a screen where heroes get stronger, or tells the player why it isn't open yet.
void FEFailureCommon::Go(size_t way, ResultBtnState state)
{
    if (IsOpen(way, /*tells=*/true))
        FightResult::OnResultBtn(state);
}

}
