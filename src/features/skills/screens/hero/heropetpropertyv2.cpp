#include "features/skills/screens/hero/heropetpropertyv2.h"

#include "assets/packs/assetbundletrack.h"
#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillcell.h"
#include "data/skills/ultimates.h"
#include "data/texts/language.h"
#include "features/skills/screens/role/herotipproperty.h"
#include "features/skills/screens/tips/tipwindows.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HeroSpiritSkillCell, icon, txtName, txtInfo)
DESCRIBE(HeroPetProSkillPanel, petCard, expSlide, txtLv, txtAoYi, txtTeachEnd, txtMaster, skillGroup, AoYiObj, teachObj, AoYiIcon,
    tipUltimate, itemList, ShowTip, onClickTeach, onClickLvUP)
DESCRIBE(HeroPetSkillCell, txtName, txtInfo)
DESCRIBE(HeroPetSkillController, list)
DESCRIBE(HeroPetPropertyV2, tabController, standPoint, panelSkill, panelParent, heroModel, tipProperty, txtName, txtFight, pages,
    OnClickTab, onClickLeft, onClickRight, OnClickGrowth)
DESCRIBE(HeroUpgrade, redMessage, OnClickOpen)

using M::Language;

// ---- What a hero teaches ----

void HeroSpiritSkillCell::Show(const Any& given)
{
    const auto skill = given.Record<User_skill>();
    txtName->text = skill->BSkill()->name;
    txtInfo->text = skill->Info();
    AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", skill->BSkill()->urlPic);
}

/// Shows the hero's level, two of its normal skills, and the ultimate skill if it has one.
void HeroPetProSkillPanel::UpdateUI()
{
    constexpr size_t shown = 2;
    const auto row = data->BasePet();
    petCard->Show(row, data);
    std::vector<Ptr<User_skill>> skills = data->Skills();
    std::erase_if(skills, [](const auto& skill) { return skill->Type() != SkillType::Normal; });
    skills.resize(std::min(skills.size(), shown));
    skillGroup->Rows(skills);
    const int32_t most = data->lv < GameConfig::PET_LV_MAX ? data->LvExpMax() : 0;
    txtLv->text = Language::DebugGet(340, { int64_t(data->lv) }); // "Lv. {0}"
    expSlide->value = most > 0 ? float(data->LvExp()) / float(most) : 1;
    AoYiObj->Shown(row->aoyi != 0);
    if (row->aoyi != 0)
        ShowUltimate();
}

/// Shows the ultimate skill and, if the player can become the hero's apprentice, what that costs.
void HeroPetProSkillPanel::ShowUltimate()
{
    const auto row = data->BasePet();
    const auto skill = DBH().GetBaseData<Base_skill>(row->aoyi);
    if (!skill)
        return;
    const bool isApprentice = data->aoyistatus == 1, isMaster = IsMaster(data->pid);
    const bool canTeach = !isApprentice && (isMaster || !HasUltimate(*data));
    txtAoYi->text = skill->name;
    tipUltimate->display(*skill, *data);
    AssetBundleTrack::GetSetImageSprite(AoYiIcon, "icon/skill", skill->urlPic);
    teachObj->Shown(canTeach);
    txtMaster->Shown(isMaster);
    txtTeachEnd->text = isApprentice ? Language::DebugGet("已拜师") : ""; // English: "Apprenticed"
    if (canTeach)
        itemList->Show(row->resource);
}

void HeroPetProSkillPanel::ShowTip(bool isShown) { tipUltimate->Shown(isShown); }

/// Makes the player the hero's apprentice, so that he can use the hero's ultimate skill.
void HeroPetProSkillPanel::onClickTeach()
{
    if (data->aoyistatus == 1)
        return TipPort::ViewSys(Language::DebugGet("已经拜过师了")); // English: "You are an apprentice already."
    if (!itemList->IsCovered())
        return TipPort::ViewSys(Language::DebugGet("材料不足")); // English: "Some materials are missing."
    Request("Pet.Apprentice", { { "pid", data->pid } }).Send(*this, [](HeroPetProSkillPanel&) {
        TipPort::ViewSys(Language::DebugGet("恭喜拜师成功")); // English: "You have a new master!"
    });
}

/// The level rises by potions, which the first page of the hero panel offers.
void HeroPetProSkillPanel::onClickLvUP() { MainController::OpenUI(UIViewName::HERO_PANEL, { .data = data }); }

// ---- Special skills ----

void HeroPetSkillCell::Show(const Any& given)
{
    const auto row = given.Record<Base_pet_skill>();
    txtName->text = row->name;
    txtInfo->text = row->info;
}

void HeroPetSkillController::UpdateUI()
{
    list->Rows(DBH().SelectDB<Base_pet_skill>("base_pet_skill", "id = ?", {}, { std::to_string(data->pid) }));
}

// ---- The screen ----

void HeroPetPropertyV2::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::pet->onValueChanged.Add(*this, &HeroPetPropertyV2::onChange);
}

/// Shows the hero from the screen's data, or the first one of the list.
void HeroPetPropertyV2::OnBeforeShow()
{
    listPet = DataPort::pet->GetAllUserPetCalled(/*withRole=*/false);
    const auto wish = GetPinelineData().Record<User_pet>();
    const auto found = std::ranges::find_if(listPet, [&](const auto& hero) { return wish && hero->pid == wish->pid; });
    if (listPet.empty())
        return MainController::CloseUI("HeroPetPropertyV2");
    Data(found == listPet.end() ? listPet.front() : *found);
}

void HeroPetPropertyV2::onChange(const Ptr<User_pet>& obj)
{
    if (data && obj->pid == data->pid && object->ActiveInScene())
        Data(obj);
}

/// Updates the screen. The model greets only when another hero is shown.
void HeroPetPropertyV2::updataUI()
{
    if (std::exchange(shownPid_, data->pid) != data->pid) {
        heroModel->Data(data);
        heroModel->Play("greet");
        if (heroModel->person)
            heroModel->person->PlayPetWinSound();
    }
    txtName->text = data->BasePet()->name;
    txtFight->text = std::to_string(data->FightPower());
    tipProperty->setData(*data);
    OnClickTab(tabController->Chosen());
}

/// Shows a page, which is created when it is first needed.
void HeroPetPropertyV2::OnClickTab(int32_t index)
{
    if (!data)
        return;
    const bool isWide = index + 1 == std::ssize(pages); // the last page takes the place of the hero's model, too
    standPoint->Shown(!isWide);
    panelSkill->Shown(!isWide);
    Ref<Cell>& page = made_[index];
    if (!page)
        page = templates.Make<Cell>(pages.at(index), isWide ? *panelParent : *panelSkill);
    for (const auto& [each, made] : made_)
        made->Shown(each == index);
    page->Show(Any(data));
}

/// Shows the hero that is `way` places further in the list. After the last one comes the first.
void HeroPetPropertyV2::Go(int32_t way)
{
    const auto count = int32_t(listPet.size());
    const auto found = std::ranges::find_if(listPet, [this](const auto& hero) { return hero->pid == data->pid; });
    Data(listPet.at((int32_t(found - listPet.begin()) + way + count) % count));
}

// ---- The pop-up with ways to improve a hero ----

void HeroPetPropertyV2::OnClickGrowth() { MainController::OpenUI(UIViewName::HERO_UPGRADE, { .data = heroModel->Data() }); }

void HeroUpgrade::UpdateUI()
{
    UpdateRoleUpgradeRedByUserPet(*data);
    UpdateSkillUIRedByUserPet(*data);
    UpdateGrowUIRedByUserPet(*data);
}

/// Shows the main hero if the window is opened without one.
void HeroUpgrade::UpdateUINull() { Data(DataPort::pet->GetRoleMain()); }

void HeroUpgrade::UpdateRoleUpgradeRedByUserPet(const User_pet& up)
{
    const auto potions = DataPort::item->GetAllExpBottle();
    redMessage.at(0)->dot
        = PetPort::IsPetCanUpgrade(up) && std::ranges::any_of(potions, [](const auto& potion) { return potion->num > 0; });
}

void HeroUpgrade::UpdateSkillUIRedByUserPet(const User_pet& up) { redMessage.at(1)->dot = DataPort::pet->IsPetCanStudySkill(up); }
void HeroUpgrade::UpdateGrowUIRedByUserPet(const User_pet& up) { redMessage.at(2)->dot = DataPort::pet->IsPetCanRiseUp2(up); }

/// Opens the hero panel with one of its tabs.
void HeroUpgrade::OnClickOpen(int32_t tab)
{
    const auto show = [tab](const Ref<GameObject>& panel) {
        if (const auto tabs = panel ? panel->FindAll<TabController>(Look::Everywhere) : std::vector<Ref<TabController>>(); !tabs.empty())
            tabs.front()->OnSwitchTab(tab); // The tabs of the panel itself come first in the list; its pages may have tabs, too.
    };
    MainController::OpenUI(UIViewName::HERO_PANEL, { .data = data, .callBack = show });
}
