#include "features/heroes/screens/heroupgrademainrole.h"

#include "features/heroes/screens/changemainrole.h"
#include "features/heroes/screens/sprites.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/tables/language.h"
#include "features/dress/model/dressport.h"
#include "features/heroes/model/petport.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/things/tipproperty.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(HeroUpgrade_MainRole, heroModel, tipProperty, equipTip, txtName, txtLv, txtFight, txtInfo, OnClickChangeRole, OnClickEquipment,
    OnClickTactics, OnClickEvolution)

using M::Language;

void HeroUpgrade_MainRole::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::pet->onValueChanged.Add(*this, &HeroUpgrade_MainRole::UpdateUI);
    DataPort::user->onValueChanged.Add(*this, &HeroUpgrade_MainRole::UpdateUI); // another role may be played
}

void HeroUpgrade_MainRole::OnAfterHide()
{
    if (DataPort::dress->OnCloseDress)
        DataPort::dress->OnCloseDress();
}

void HeroUpgrade_MainRole::UpdateUI()
{
    const Ptr<User_pet> role = DataPort::pet->GetRoleMain();
    const Ptr<Base_pet> row = role->BasePet();
    heroModel->ShowHero(row->id);
    txtName->text = row->name;
    equipTip->setData(*role);
    txtInfo->text = row->info;
    txtLv->text = Language::Get(12125, { std::to_string(role->lv) });
    txtFight->text = std::to_string(role->FightPower());
    tipProperty->Data(New<TipPropertyVo>(TipPropertyVo { .propData = role->Property() }));
}

void HeroUpgrade_MainRole::OnClickChangeRole()
{
    MainController::OpenUI("ChangeMainRole", { .parent = UIController::CanvasFront(), .data = New<ChangeMainRoleVo>(), .isAdd = true });
}

void HeroUpgrade_MainRole::OnClickEquipment() { MainController::OpenUI("HeroEquips"); }
void HeroUpgrade_MainRole::OnClickTactics() { MainController::OpenUI("ChangeRoleTactics", { .isAdd = true }); }

void HeroUpgrade_MainRole::OnClickEvolution()
{
    MainController::OpenUI(UIViewName::HEROPETEVOLUTION, { .data = DataPort::pet->GetRoleMain(), .isAdd = true });
}
