#include "features/social/screens/playerinfoview.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/equipcompare.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "platform/values/numbers.h"
#include "ui/common/equipment/equipslots.h"
#include "ui/common/equipment/weaponskill.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/cameraplayerinfo.h"

DESCRIBE(PlayerInfoView, txt_name, txt_guild_name, txt_lv, txt_fight, heroModel, stars, attributes, equips, troops, obj_left, obj_troops,
    obj_skillIcon, img_skill, img_skillstate, tabController, OnClickTab, OnClickAddFirend, OnClickBtnSkillIcon)

using M::Language;

void PlayerInfoView::UpdateUI()
{
    equips->isOpenCircle = false;
    equips->onClickEquipCell = [there = Ref<PlayerInfoView>(*this)](const Ptr<User_equip>& piece) {
        if (there && piece)
            there->OnClickEquipCell(piece);
    };
    std::vector<Ptr<User_equip>> worn = data->uPet->Equips();
    std::erase_if(worn, [](const auto& piece) { return !piece->BaseEquip(); });
    equips->Data(worn);
    ShowTroops();
    ShowWeaponSkill();
    tabController->OnSwitchTab(0);
}

void PlayerInfoView::OnDestroy()
{
    CameraPlayerInfo::isClick = true; // enables taps on the players in town again
    if (info)
        info->object->Destroy();
}

/// Shows the heroes of the line-up in their places. Free places stay empty.
void PlayerInfoView::ShowTroops()
{
    for (size_t i = 0; i < troops.size(); ++i) {
        const auto hero = i < data->u_troops.size() ? data->u_troops[i] : nullptr;
        troops[i]->Shown(bool(hero));
        if (!hero)
            continue;
        troops[i]->Data(New<CommonCellData>(hero));
        troops[i]->onPointerClick = [there = Ref<PlayerInfoView>(*this), hero](Ref<CommonCell>) {
            if (there)
                there->OnClickChangeHeroInfo(hero);
        };
    }
}

Ptr<User_equip> PlayerInfoView::Weapon() const
{
    return First(data->uPet->Equips(), [](const User_equip& piece) { return piece.BaseEquip() && piece.BaseEquip()->IsWeapon(); });
}

void PlayerInfoView::ShowWeaponSkill()
{
    const auto weapon = Weapon();
    if (!weapon || weapon->BaseEquip()->ListSkillID().empty())
        return;
    const Base_skill& skill = *weapon->BaseEquip()->ListSkillID().front();
    AssetBundleTrack::GetSetImageSprite(img_skill, "icon/skill", skill.urlPic);
    // A skill with a state has a button in battles; without one, it is always active.
    img_skillstate->src = skill.state.empty() ? "ui/eqpassive" : "ui/eqactive";
}

/// Shows the name, the attributes and the model of one of the player's heroes.
void PlayerInfoView::OnClickChangeHeroInfo(const Ptr<User_pet>& hero)
{
    const bool isRole = hero->pid == data->uPet->pid;
    stars->Grow(hero->grow);
    txt_name->text = Escaped(isRole ? data->uPet->UserName() : hero->BasePet()->name);
    txt_guild_name->text = isRole ? data->guildName : "";
    txt_guild_name->Shown(isRole);
    txt_lv->text = Language::DebugGet(340, { hero->lv }); // "Lv. {0}"
    txt_fight->text = std::to_string(hero->FightPower());
    const Property all = hero->Property();
    const std::array values { all.hp, all.energy, all.pAtk, all.pDef, all.mAtk, all.mDef, all.pArP, all.mArP, all.crit, all.tenacity };
    Property::Texts rows;
    for (size_t i = 0; i < values.size(); ++i)
        // 13071 is "Health"; the names of the others follow
        rows.emplace_back(Language::DebugGet(13071 + int32_t(i)), values::Fixed(values[i], 0));
    attributes->Show(rows);
    heroModel->Data(hero);
}

/// Shows the main hero with equipment and weapon skill (tab 0), or the heroes of the line-up.
void PlayerInfoView::OnClickTab(int32_t index)
{
    if (!data)
        return;
    if (index == 0)
        OnClickChangeHeroInfo(data->uPet);
    obj_left->Shown(index == 0);
    obj_troops->Shown(index != 0);
    const auto weapon = Weapon();
    obj_skillIcon->Shown(index == 0 && weapon && !weapon->BaseEquip()->ListSkillID().empty());
}

void PlayerInfoView::OnClickAddFirend()
{
    if (!data || data->uid == DataPort::user->Uid())
        return TipPort::ViewSys(Language::DebugGet(16034)); // "That is you."
    DataPort::social->MakeFriendAskFor(std::to_string(data->uid), [] { TipPort::ViewSys(Language::DebugGet(126)); }); // "Your friend…"
}

/// Compares the other player's piece of equipment with the one that the own main role wears.
void PlayerInfoView::OnClickEquipCell(const Ptr<User_equip>& piece)
{
    TipPort::ViewTipEquipComparePlayer(
        New<TipEquipCompareVo>(TipEquipCompareVo { .from = 1, .ue = piece, .up = DataPort::pet->GetRoleMain() }));
}

void PlayerInfoView::OnClickBtnSkillIcon()
{
    const auto weapon = data ? Weapon() : nullptr;
    if (!weapon)
        return;
    if (!info)
        info = HeroEquipSkillInfo::Make();
    if (info)
        info->Show(New<HeroEquipSkillInfoVo>(HeroEquipSkillInfoVo { weapon }));
}
