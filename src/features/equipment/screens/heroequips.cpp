/*
 * Connects a hero's worn equipment with the list of spare pieces beside it. UpdateUI() hands the
 * hero to the model, the worn places and the bag, then ShowSkill() picks the piece whose skill
 * gets the icon. Presses come back through the callbacks set in OnCreate(): a spare piece opens
 * the comparison window, an empty place sorts the list. A finished change arrives in
 * SetEquipWeapon(), which only plays effects, while the new data is drawn through OnPetUpdate().
 * The screen at the end passes its hero on to the page.
 */
#include "features/equipment/screens/heroequips.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/skills/rows.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "ui/common/equipment/equipbag.h"
#include "ui/common/equipment/equipslots.h"
#include "ui/common/equipment/weaponskill.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/bagselectpanel.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(HeroEquipsSelectController, edlc, bag, heroModel, obj_skillEquip, txtForRole, btnSetBonus, obj_skillIconChild, effCont, skillIcon,
    img_skillstate, txtFight, OnClickBtnSkillIcon, OnClickMasters, OnClickSelectEquipShowHandle, ShowSkillAgain)
DESCRIBE(HeroEquipsScreen, page)

/// Sets what happens when the player presses a spare piece or an empty place.
void HeroEquipsSelectController::OnCreate()
{
    // The callbacks outlive this call, so they capture a Ref and test it before they use the page.
    const Ref<HeroEquipsSelectController> self(*this);
    equip = bag->equip();
    equip->OnClickBageEquipCell = [self](Ptr<EquipBagSelectCellVo> vo) {
        if (self)
            self->OnClickOpenCell(*vo);
    };
    equip->OnEquipNewWeapon = [self](Ptr<User_equip> ue, Ptr<User_pet> up, int32_t lastCar) {
        if (self)
            self->SetEquipWeapon(ue, up, lastCar);
    };
    edlc->OnClickBtnNull = [self](int32_t position) {
        // The place reports a type of equipment, but the handler wants its position in
        // EquipOrder::types. If the types began with 3, 1, a press on type 1 would give index 1.
        // An unlisted type is ignored.
        const auto place = std::ranges::find(EquipOrder::types, position);
        if (self && place != EquipOrder::types.end())
            self->OnClickSelectEquipShowHandle(int32_t(place - EquipOrder::types.begin()));
    };
}

void HeroEquipsSelectController::OnEnable()
{
    // Forgetting the hero makes the next UpdateUI() start the list at its beginning, even for the
    // same hero.
    shownPid_ = 0;
    DataPort::pet->onValueChanged.Add(*this, &HeroEquipsSelectController::OnPetUpdate);
}

void HeroEquipsSelectController::OnDisable()
{
    DataPort::pet->onValueChanged.Remove(*this, &HeroEquipsSelectController::OnPetUpdate);
    // The skill window is made by this page and goes away with it. The next press on the icon
    // makes a new one.
    if (info)
        info->object->Destroy();
    info = nullptr;
}

void HeroEquipsSelectController::OnPetUpdate(const Ptr<User_pet>& hero)
{
    // Heroes are compared by pid, so a new record object for the same hero also counts. Changes to
    // other heroes are ignored.
    if (data && hero->pid == data->pid)
        UpdateUI();
}

void HeroEquipsSelectController::setData(const Ptr<User_pet>& hero)
{
    if (Shown())
        Data(hero);
}

/// Shows the hero with the worn equipment, and a list of the spare pieces.
void HeroEquipsSelectController::UpdateUI()
{
    obj_skillEquip->Shown(data->IsRole());
    btnSetBonus->Shown(data->IsRole());
    txtForRole->Shown(!data->IsRole());
    heroModel->Data(data);
    txtFight->text = std::to_string(data->FightPower());
    edlc->Data(data->Equips());
    equip->Data(New<EquipBagSelectVo>(edlc, data));
    // The exchange stores the new pid and returns the old one. From hero 5 to hero 8 the list
    // starts over; another update of hero 8 keeps the player's place in it.
    if (std::exchange(shownPid_, data->pid) != data->pid)
        equip->InitPage();
    ShowSkill();
}

/// Shows the icon of the skill that the hero's equipment gives, if there is one.
void HeroEquipsSelectController::ShowSkill()
{
    // Takes the first worn piece with a skill, or null. The piece is kept because
    // OnClickBtnSkillIcon() shows its details later.
    uWeaponSkillEquip = First(data->Equips(), [](const User_equip& piece) { return !piece.BaseEquip()->skillid.empty(); });
    const auto skills = uWeaponSkillEquip ? uWeaponSkillEquip->BaseEquip()->ListSkillID() : std::vector<Ptr<Base_skill>>();
    // Both the skill and its picture must exist, as the list may be empty even when a piece was
    // found.
    const bool hasIcon = !skills.empty() && !skills.front()->urlPic.empty();
    obj_skillIconChild->Shown(hasIcon);
    img_skillstate->Shown(hasIcon);
    if (!hasIcon)
        return;
    img_skillstate->src = skills.front()->state.empty() ? "ui/eqpassive" : "ui/eqactive";
    AssetBundleTrack::GetSetImageSprite(skillIcon, "icon/skill", skills.front()->urlPic);
}

void HeroEquipsSelectController::OnClickBtnSkillIcon()
{
    if (!uWeaponSkillEquip)
        return;
    // The window is reused while it exists. Make() is followed by a second test, so nothing is
    // shown if it returned null.
    if (!info)
        info = HeroEquipSkillInfo::Make();
    if (info)
        info->Show(New<HeroEquipSkillInfoVo>(uWeaponSkillEquip));
}

void HeroEquipsSelectController::OnClickMasters() { MainController::OpenUI(UIViewName::EQUIP_MASTER, { .data = data->Equips() }); }

void HeroEquipsSelectController::OnClickSelectEquipShowHandle(int32_t index)
{
    bag->ShowEquipment();
    EquipBagSelectController::SelectEquipEvent()(index);
}

/// Opens the window that compares the pressed piece with the one that the hero wears.
void HeroEquipsSelectController::OnClickOpenCell(const EquipBagSelectCellVo& vo)
{
    if (!vo.ue)
        return;
    TipPort::ViewTipEquipCompare(
        /*from=*/1, vo.ue, data, [self = Ref<HeroEquipsSelectController>(*this)](Ptr<User_equip> ue, Ptr<User_pet> up, int32_t lastCar) {
            if (self)
                self->SetEquipWeapon(ue, up, lastCar);
        });
}

/// Called after a piece was put on or taken off. A new weapon of the main role shows its skill with an effect.
void HeroEquipsSelectController::SetEquipWeapon(const Ptr<User_equip>& ue, const Ptr<User_pet>& up, int32_t lastCar)
{
    if (!ue || !up)
        return;
    const auto row = ue->BaseEquip();
    // The icon stays hidden while the effect plays, and ShowSkillAgain() brings it back.
    if (up->IsRole() && row->IsWeapon() && !row->ListSkillID().empty()) {
        obj_skillIconChild->Shown(false);
        templates.Make("WeaponSkillEffect", *effCont);
        // Cancelling first restarts the delay. Otherwise a second weapon put on within the second
        // would have its icon revealed by the first one's timer.
        CancelLater("ShowSkillAgain");
        Later(1, "ShowSkillAgain"); // when the sparks of the effect are gone
        if (ChangeWeapon && lastCar != up->curCareer())
            ChangeWeapon();
    }
    edlc->SetEquipedEffect(row->type);
}

void HeroEquipsSelectController::ShowSkillAgain() { ShowSkill(); }

void HeroEquipsScreen::UpdateUI() { page->setData(data); }

// If there is no main role either, the page is left as it is.
void HeroEquipsScreen::UpdateUINull()
{
    if (const auto role = DataPort::pet->GetRoleMain())
        page->setData(role);
}
