#include "features/dungeons/screens/tower/towerformation.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/fights/property.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/skills/records.h"
#include "data/texts/language.h"
#include "features/dungeons/screens/tower/slidehptip.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/formationtowercell.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/ridemodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(TowerUI::TowerCellPet, cell, txt_name, txt_power, isOutImg, towerCell)
DESCRIBE(TowerUI::TowerCellRide, cell, txt_name, txt_lv, txt_info, txt_pro, isOutImg, btn_out, btn_again, onClickOut, onClickAgain)
DESCRIBE(TowerUI::TowerStand, index, picked, heroModel, petAdd, slide, txtName, txtOpenLv)
DESCRIBE(TowerUI::TowerFormation, standS, rideModel, addRideImg, careers, noRideTip, viewPet, viewRide, txt_powerNeed, txt_power,
    txt_TowerLayer, OnClickCareer, onClickRide, onClickFight)

using M::Language;

namespace TowerUI {

// ---- Heroes ----

/// Shows a hero in the list. Heroes without life are grey.
void TowerCellPet::Show(const Any& given)
{
    voT = given.Record<TowerPetVO>();
    const User_pet& hero = *voT->pvo;
    const auto content = New<CommonCellData>(Any(voT->pvo));
    cell->Data(content);
    cell->grey = hero.blood <= 0;
    cell->onPointerClick = [self = Ref<TowerCellPet>(*this)](Ref<CommonCell>) { self->onClickCell(); };
    txt_name->text = hero.BasePet()->name;
    const std::string power = fmt::format("{} {}", Language::DebugGet(45), hero.FightPower()); // "Power"
    txt_power->text = hero.blood < 100 ? power : fmt::format("{}{}<br>{}", Language::DebugGet(44), hero.lv, power); // "Lv. "
    towerCell->Shown(hero.blood < 100); // only for wounded heroes
    isOutImg->Shown(voT->positionTower > 0);
    towerCell->SetData(voT->pvo);
}

void TowerCellPet::onClickCell()
{
    if (voT->pvo->blood <= 0)
        return TipPort::ViewSys(Language::DebugGet(21008)); // "This hero can't go on. Revive it first."
    if (const auto lineup = TowerVoManage::instance())
        lineup->setPetFormatUpDown(voT);
}

void TowerStand::SetData(const Ptr<TowerPetVO>& entry)
{
    heroModel->Shown(bool(entry));
    slide->Shown(bool(entry));
    petAdd->Shown(!entry && txtOpenLv->text.empty());
    txtName->text = entry ? entry->pvo->BasePet()->name : "";
    if (!entry)
        return;
    heroModel->Data(entry->pvo);
    slide->SetBlood(entry->pvo->blood / 100, entry->pvo->BasePet());
}

void TowerStand::ShowOpenLevel(const std::string& text) { txtOpenLv->text = text; }

// ---- Mounts ----

/// Shows a mount with its skill and its attributes. If it is exhausted, there is a button to make it fit again for pearls.
void TowerCellRide::Show(const Any& given)
{
    voT = given.Record<TowerRideVO>();
    const User_ride& ride = *voT->pvo;
    const auto row = ride.BaseRide();
    const auto content = New<CommonCellData>(Any(voT->pvo));
    content->num = 0;
    cell->Data(content);
    cell->grey = ride.isUsed;
    cell->onPointerClick = [self = Ref<TowerCellRide>(*this)](Ref<CommonCell>) { self->onClickOut(); };
    txt_name->text = row->name;
    txt_lv->text = fmt::format("{}{}/{}", Language::Get(27033), ride.lv, row->lvMax); // "Lv. "
    // the description of the skill at level 1; 5 is its place in the list of skills
    txt_info->text = Language::WithBreaks(New<User_skill>(/*lv=*/1, DataPort::user->data->roleId, row->skillId, /*equip=*/0)->Info());
    Property gain;
    gain.InitValueFromJson(row->propertyUp);
    txt_pro->text = values::Join(gain.ToStringArray(" +"), "  ");
    isOutImg->Shown(voT->positionTower);
    btn_out->Shown(!ride.isUsed);
    btn_out->text = Language::Get(voT->positionTower ? 46 : 41); // "Leave at home", "Take along"
    btn_again->Shown(ride.isUsed);
    btn_again->grey = ride.revival == 0;
    if (const auto price = DBH().GetBaseData<Base_tower>(Base_tower::ID_RIDE))
        btn_again->text = std::to_string(price->price) + Language::Get(27034); // " pearls: ride again"
}

void TowerCellRide::onClickOut()
{
    const auto lineup = TowerVoManage::instance();
    if (lineup && !voT->pvo->isUsed)
        lineup->setRideFormatUpDown(voT);
}

/// Offers to pay pearls so that an exhausted mount can be used again.
void TowerCellRide::onClickAgain()
{
    const auto offer = DBH().GetBaseData<Base_tower>(Base_tower::ID_RIDE);
    if (!offer || !voT->pvo->isUsed || voT->pvo->revival == 0)
        return;
    // "Take this mount along again for # pearls?"
    TipPort::ViewAnswer(Language::Get(27035, { std::to_string(offer->price) }), [self = Ref<TowerCellRide>(*this), price = offer->price] {
        if (self && Afford("spar", price))
            Request("Tower.RivivalRide", { { "rid", self->voT->pvo->rid } }).Send(*self);
    });
}

// ---- The screen ----

void TowerFormation::OnCreate()
{
    UIViewController::OnCreate();
    voManage = object->Add<TowerVoManage>();
    voManage->onPetValueChanged.Add(*this, &TowerFormation::ChangePet);
    voManage->onRideValueChanged.Add(*this, &TowerFormation::ChangeRide);
    for (const auto& stand : standS) {
        stand->picked.Add(*this, &TowerFormation::onClickHeroModel);
        const int32_t openLv = stand->index > 3 ? PetPort::FormationPosOpenLv(stand->index) : 0; // the first three places are always open
        stand->ShowOpenLevel(DataPort::user->Lv() < openLv ? Language::DebugGet(78, { openLv }) : ""); // "Opens at level {0}."
    }
}

/// Begins with the stored line-up. It is for the floor in the argument, or else for the highest one that the player has reached.
void TowerFormation::OnBeforeShow()
{
    vo = GetPinelineData().Record<User_copyActTower>();
    if (!vo)
        vo = DataPort::tower->getCurrLayer();
    txt_TowerLayer->text = vo ? Language::DebugGet(17023, { vo->layer }) : ""; // "Floor {0}"
    loadHero();
    loadRide();
    updataUI();
    ShowHeroes(/*isHeroes=*/true);
}

/// Shows the chosen heroes at their places.
void TowerFormation::loadHero()
{
    const auto placed = voManage->GetListPetPositionVO();
    for (const auto& stand : standS)
        stand->SetData(size_t(stand->index) <= placed.size() ? placed[size_t(stand->index) - 1] : nullptr);
}

void TowerFormation::loadRide()
{
    const auto entry = voManage->GetRideFormat();
    addRideImg->Shown(!entry);
    rideModel->Data(entry ? entry->pvo->BaseRide() : nullptr);
}

/// Updates the recommended power, and that of the chosen heroes.
void TowerFormation::updataUI()
{
    int32_t power = 0;
    for (const auto& entry : voManage->GetListPetPositionVO())
        power += entry->pvo->FightPower();
    const auto row = vo ? vo->baseData() : nullptr;
    txt_powerNeed->text = row ? Language::DebugGet(416, { row->fightAdvice }) : ""; // "Recommended power: {0}"
    txt_power->text = fmt::format("<sprite name=ui/flame> {}", power);
}

void TowerFormation::ChangePet()
{
    loadHero();
    updataUI();
    ShowList();
}

void TowerFormation::ChangeRide()
{
    loadRide();
    updataUI();
    ShowList();
}

void TowerFormation::ShowHeroes(bool isHeroes)
{
    viewPet->Shown(isHeroes);
    careers->Shown(isHeroes);
    viewRide->Shown(!isHeroes);
    ShowList();
}

void TowerFormation::ShowList()
{
    noRideTip->Shown(viewRide->Shown() && voManage->GetRideAll().empty());
    if (viewPet->Shown())
        viewPet->Rows(voManage->GetPetAll(selectIndex));
    else
        viewRide->Rows(voManage->GetRideAll());
}

void TowerFormation::OnClickCareer(int32_t career)
{
    selectIndex = career;
    viewPet->Offset(0);
    ShowList();
}

/// Returns whether the line-up can't be changed, which lasts some seconds after the player has confirmed it.
bool TowerFormation::IsPaused() const
{
    constexpr int32_t pause = 6; // seconds
    return Singleton::Instance()->curServerTime() - currTime < pause;
}

/// Called when a hero's place is touched. The first touch opens the list of heroes, the next one removes the hero from the line-up.
void TowerFormation::onClickHeroModel(int32_t stand)
{
    if (IsPaused())
        return;
    world.Get<audio::Mixer>().Play("Click2");
    if (!viewPet->Shown())
        return ShowHeroes(/*isHeroes=*/true);
    const auto placed = voManage->GetListPetPositionVO();
    if (size_t(stand) <= placed.size() && !placed[size_t(stand) - 1]->pvo->IsRole())
        voManage->setPetFormatUpDown(placed[size_t(stand) - 1]);
}

/// Opens the list of mounts. If it is open already, removes the mount from the line-up.
void TowerFormation::onClickRide()
{
    if (IsPaused())
        return;
    world.Get<audio::Mixer>().Play("Click2");
    if (!viewRide->Shown())
        return ShowHeroes(/*isHeroes=*/false);
    if (const auto entry = voManage->GetRideFormat())
        voManage->setRideFormatUpDown(entry);
}

/// Checks the line-up, and locks it for some seconds. The fight itself is started on the tower's own screen.
void TowerFormation::onClickFight()
{
    if (!Port_Tower::CanFight(int32_t(voManage->GetListPetPositionVO().size()), /*isTip=*/true))
        return;
    if (IsPaused())
        return TipPort::ViewSys(Language::DebugGet(10)); // "Please wait a moment."
    currTime = Singleton::Instance()->curServerTime();
}

}
