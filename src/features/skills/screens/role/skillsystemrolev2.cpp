#include "assets/packs/assetbundletrack.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/screens/role/heroupgrademainrole.h"
#include "features/skills/screens/role/skillsystemrole.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(SkillSystemRoleV2, bgload, anim, contSkillNormal, contSkillAoyi, txtTipOpen, btnSwitch, effToAoyi, normalSkillCells,
    aoyiSkillCells, onClickChangSkillAoyi, tipOpenHide)

using M::Language;

void SkillSystemRoleV2::OnCreate()
{
    SkillSystemRole::OnCreate();
    for (const Cells* cells : { &normalSkillCells, &aoyiSkillCells })
        for (const auto& cell : *cells)
            cell->OnClickCell = &SkillSystemRole::OpenSkill;
    for (const auto& cell : aoyiSkillCells) // a press on a locked ultimate skill tells how to unlock it
        cell->onClickLockSkill = [self = Ref<SkillSystemRoleV2>(*this)](const std::string& text) { self->onClickLockSkill(text); };
}

/// Restores the page if it was hidden while it was turning round.
void SkillSystemRoleV2::OnEnable()
{
    SkillSystemRole::OnEnable();
    anim->scale = glm::vec2(1);
    tipOpenHide();
    ShowSide();
}

void SkillSystemRoleV2::OnDisable()
{
    SkillSystemRole::OnDisable();
    CancelLater("tipOpenHide");
    TipPort::ViewUnblock(*this);
    if (const auto window = HeroUpgrade_MainRole::Instance())
        window->setShowHideSkill(true);
}

void SkillSystemRoleV2::ShowSkills()
{
    Fill(normalSkillCells, SkillSystemCellVo::ListOf(data, SkillStatuVo::Normal, Career()));
    Fill(aoyiSkillCells, SkillSystemCellVo::ListOf(data, SkillStatuVo::Aoyi, Career()));
    loadBG();
}

/// Turns the page round. Half way through the animation, the other side appears. The screen is blocked meanwhile.
void SkillSystemRoleV2::onClickChangSkillAoyi()
{
    TipPort::ViewBlock(*this);
    currStatus = currStatus == Normal ? Ultimate : Normal;
    effToAoyi->Burst(40);
    world.tweens.To(*anim, &Widget::scale, glm::vec2(0, 1), .25).With(Ease::QuadIn).Then(*this, [this] { TurnedHalf(); });
}

void SkillSystemRoleV2::TurnedHalf()
{
    ShowSide();
    world.tweens.To(*anim, &Widget::scale, glm::vec2(1), .3).With(Ease::BackOut).Then(*this, [this] { TipPort::ViewUnblock(*this); });
}

void SkillSystemRoleV2::ShowSide()
{
    contSkillNormal->Shown(currStatus == Normal);
    contSkillAoyi->Shown(currStatus == Ultimate);
    btnSwitch->text = Language::DebugGet(currStatus == Normal ? "skills/ultimates" : "skills/skills");
    loadBG();
}

/// Shows the background. The side with the ultimate skills has a picture of the career, which nothing else of the window may cover.
void SkillSystemRoleV2::loadBG()
{
    bgload->Shown(currStatus == Ultimate);
    if (const auto window = HeroUpgrade_MainRole::Instance())
        window->setShowHideSkill(currStatus == Normal);
    if (currStatus == Ultimate && Career() > 0) // A page that has just been created has no career yet.
        AssetBundleTrack::GetSetImageSprite(bgload, "icon/skillcareer", std::to_string(Career()));
}

/// Shows for two seconds what unlocks a skill.
void SkillSystemRoleV2::onClickLockSkill(const std::string& text)
{
    txtTipOpen->text = text;
    txtTipOpen->Parent()->Shown(true);
    CancelLater("tipOpenHide");
    Later(2, "tipOpenHide");
}
