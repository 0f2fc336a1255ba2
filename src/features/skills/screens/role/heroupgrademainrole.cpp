#include "features/skills/screens/role/heroupgrademainrole.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dress/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/skills/screens/panel/skilllvuppanel.h"
#include "features/skills/screens/role/heroequipmainskill.h"
#include "features/skills/screens/role/herotipproperty.h"
#include "features/skills/screens/tips/skilltips.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HeroUpgrade_MainRole, tabController, LoadContainer, LoadContainerSkill, stand, effects, heroModel, tipProperty, mainEquipSkill,
    skillHideObjs, txtName, txtLv, txtFight, skillDot, growthDot, prefLoad, SwitchPage, ShowTab, OnClickChangeRole, Loop)

using M::Language;

namespace {

Ref<HeroUpgrade_MainRole> running;

}

Ref<HeroUpgrade_MainRole> HeroUpgrade_MainRole::Instance() { return running; }

void HeroUpgrade_MainRole::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    chance_.seed(std::random_device()());
    UIView::HideEvent().Add(*this, &HeroUpgrade_MainRole::OnViewHidden);
    // The button isn't in the screen's template, as versions before 2027-01-02 couldn't open it then. A host with such a version has none.
    if (templates.Has("PowerTip"))
        templates.Make("PowerTip", *txtFight->Parent());
    for (int32_t page = 0; page < std::ssize(tabController->Kids()); ++page)
        tabController->Kids()[page]->Shown(HasPage(page));
}

void HeroUpgrade_MainRole::OnDestroy()
{
    if (tipSkillInfoInstnce)
        tipSkillInfoInstnce->object->Destroy();
}

void HeroUpgrade_MainRole::OnAfterShow()
{
    DataPort::redV2->UpdateAllNode("root/role");
    WeakTip::onClickBtnNext(object, "MainRole"); // an event that tutorials may wait for
    CancelLater("Loop");
    Loop();
}

void HeroUpgrade_MainRole::OnAfterHide()
{
    CancelLater("Loop");
    if (DataPort::dress->OnCloseDress)
        DataPort::dress->OnCloseDress();
    if (const auto open = SkillLvUpPanel::Instance())
        open->ClickClose();
}

// ---- Pages ----

/// Opens the page that belongs to the first entry of the window's data. Most kinds of entries belong to the page for equipment.
void HeroUpgrade_MainRole::UpdateUI()
{
    const auto wish = data.empty() ? MainRoleOpenType::EQUIP_BAG : data.front().openType;
    const int32_t page = wish == MainRoleOpenType::SKILL ? Skills
        : wish == MainRoleOpenType::DRESS_UP             ? Costumes
        : wish == MainRoleOpenType::PROPERTY             ? Growth
                                                         : Equipment;
    OnClickAfterSwitchPage(HasPage(page) ? page : Skills);
    Teach::StepNext("MainRoleStart");
}

bool HeroUpgrade_MainRole::HasPage(int32_t page) const { return page < std::ssize(prefLoad) && templates.Has(prefLoad[page]); }

/// Creates the page at its first use. The page for equipment has its own model of the hero, surrounded by slots.
Ref<Cell> HeroUpgrade_MainRole::GetPanel(int32_t page)
{
    Ref<Cell>& made = panel[page];
    if (!made)
        made = templates.Make<Cell>(prefLoad.at(page), page == Equipment ? *LoadContainer : *LoadContainerSkill);
    return made;
}

/// Opens a page. If `beforeChange` returns true, the page opens only when that callback's argument is called.
void HeroUpgrade_MainRole::SwitchPage(int32_t page)
{
    const auto goOn = [self = Ref<HeroUpgrade_MainRole>(*this), page] {
        if (self)
            self->OnClickAfterSwitchPage(page);
    };
    if (beforeChange && beforeChange(goOn))
        return Later(0, "ShowTab"); // The click has marked the new tab, so the old one is marked again.
    goOn();
    if (page == Skills)
        Teach::StepNext("RoleSkillBtn");
}

void HeroUpgrade_MainRole::ShowTab() { tabController->Chosen(_curPage); }

/// Shows a page, and the parts of the window that belong to it.
void HeroUpgrade_MainRole::OnClickAfterSwitchPage(int32_t page)
{
    const auto role = DataPort::pet->GetRoleMain();
    OnHideSkillInfo();
    setShowHideSkill(true);
    stand->Shown(page != Equipment);
    LoadContainerSkill->Shown(page != Equipment);
    ModeShowHide(true);
    tipProperty->onClickClose();
    tipProperty->Shown(page != Costumes);
    mainEquipSkill->Shown(page == Skills || page == Growth);
    GetPanel(page);
    for (const auto& [each, made] : panel)
        made->Shown(each == page);
    ShowRole(role);
    panel[page]->Show(Any(role));
    _curPage = page;
    ShowTab();
}

// ---- The hero ----

void HeroUpgrade_MainRole::ShowRole(const Ptr<User_pet>& role)
{
    const bool isOther = !heroModel->Data() || heroModel->Data()->pid != role->pid;
    heroModel->Data(role);
    if (isOther)
        heroModel->Play("greet");
    if (heroModel->person && std::exchange(isFirstOpen, false))
        heroModel->person->PlayPetWinSound();
    ShowValues(role);
}

void HeroUpgrade_MainRole::ShowValues(const Ptr<User_pet>& role)
{
    txtName->text = role->BasePet()->name;
    txtLv->text = Language::Get(12125, { std::to_string(role->lv) }); // "Level #"
    txtFight->text = std::to_string(role->FightPower());
    SetTipProperty(role);
    career_ = role->GetWeapon() ? role->curCareer() : 0;
    skillDot->SetNodeName(fmt::format("root/hero/p_{}/skill", role->pid));
    growthDot->SetNodeName(fmt::format("root/hero/p_{}/starUp", role->pid));
}

/// Updates the window when the player's data has changed. A weapon of another career with a skill also brings an effect.
void HeroUpgrade_MainRole::OnRecordsChanged()
{
    const auto role = DataPort::pet->GetRoleMain();
    if (_curPage < 0 || !role)
        return;
    const int32_t before = career_;
    _curPage == Costumes ? ShowValues(role) : ShowRole(role); // ShowRole would remove a costume that the model is trying on.
    if (before != 0 && career_ != 0 && before != career_ && !role->GetWeapon()->BaseEquip()->skillid.empty())
        ChangeWeapon(); // Another weapon brings another skill.
}

void HeroUpgrade_MainRole::SetTipProperty(const Ptr<User_pet>& up) { tipProperty->setData(*up); }
void HeroUpgrade_MainRole::ModeShowHide(bool isShow) { heroModel->Shown(isShow); }
void HeroUpgrade_MainRole::TryHeroMadelFashion(const Ptr<Base_dress>& bd) { heroModel->SetDress(bd); }
void HeroUpgrade_MainRole::GetOffunfixvailMadelFashion() { heroModel->Data(DataPort::pet->GetRoleMain()); }

void HeroUpgrade_MainRole::setShowHideSkill(bool isShow)
{
    for (const auto& each : skillHideObjs)
        each->Shown(isShow);
}

// The page for equipment has a model of its own.
void HeroUpgrade_MainRole::ChangeWeapon()
{
    const auto figures = _curPage == Equipment ? panel[Equipment]->object->FindAll<HeroModel>() : std::vector<Ref<HeroModel>>();
    templates.Make("WeaponChangeEffect", figures.empty() ? *effects : *figures.front()->Parent());
}

/// Lets the model greet from time to time.
void HeroUpgrade_MainRole::Loop()
{
    constexpr int32_t greets = 65; // the probability of a greeting in percent
    if (_curPage >= 0 && heroModel->Shown() && int32_t(chance_() % 100) < greets)
        heroModel->Play("greet");
    Later(std::uniform_real_distribution<double>(8, 13)(chance_), "Loop");
}

// ---- Choosing another main hero ----

/// Opens the window for choosing another main hero, as soon as `beforeChange` allows it.
void HeroUpgrade_MainRole::OnClickChangeRole()
{
    before();
    const auto goOn = [self = Ref<HeroUpgrade_MainRole>(*this)] {
        if (self)
            self->OnOpenSwitchRole();
    };
    if (!beforeChange || !beforeChange(goOn))
        goOn();
}

void HeroUpgrade_MainRole::OnOpenSwitchRole() { MainController::OpenUI(UIViewName::CHANGE_MAIN_ROLE); }

void HeroUpgrade_MainRole::OnViewHidden(const std::string& name)
{
    if (name == UIViewName::CHANGE_MAIN_ROLE && _curPage >= 0)
        OnClickAfterSwitchPage(_curPage);
}

// ---- The tip about tactics ----

void HeroUpgrade_MainRole::OnShowSkillInfo(const TacticsInfoClickInfo& info)
{
    if (!tipSkillInfoInstnce)
        tipSkillInfoInstnce = PointTip::Make<TipTacticsInfo>("TipTacticsInfo");
    if (tipSkillInfoInstnce)
        tipSkillInfoInstnce->Show({ info.position, info.up, info.bData, info.tacticsIndex });
}

void HeroUpgrade_MainRole::OnHideSkillInfo()
{
    if (tipSkillInfoInstnce)
        tipSkillInfoInstnce->Hide();
}

bool HeroUpgrade_MainRole::HasSkillInfo() const { return tipSkillInfoInstnce && tipSkillInfoInstnce->Shown(); }
