#include "features/skills/screens/role/heropropertymainrole.h"

#include "assets/packs/assetbundletrack.h"
#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillcell.h"
#include "data/social/rows.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "features/skills/screens/role/tactics.h"
#include "game/uiviewname.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/format.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(HeroPropertyController_MainRole, txtlv, titleName, txtCard, txtGold, imgGold, txtRank, expProg, slider_card, imgTitle, img_Career,
    buttonRise, heroPropertyInfoController, tacticsController, star, objStarUp, OnClickOpenHeroUpgradeFoster, OpenGrowUI, OnClickOpenRole,
    OnClickOpenTitle, OnClickOpen)
DESCRIBE(HeroUpFosterSucceed, model, star, skillObj, icon, txtName, txtInfo, txt_Property)

using M::Language;

/// Connects the panel of tactics with the window, which shows the tips about them.
void HeroPropertyController_MainRole::OnCreate()
{
    const Ref<HeroPropertyController_MainRole> self(*this);
    tacticsController->hasTip = [] { return HeroUpgrade_MainRole::Instance() && HeroUpgrade_MainRole::Instance()->HasSkillInfo(); };
    tacticsController->OnClickLockTactics = [self](const TacticsInfoClickInfo& info) { self->OnClickTactics(info); };
    tacticsController->OnClickLockButton
        = [self](int32_t pid, int32_t index, int32_t bstid) { self->OnClickLockButtonFunc(pid, index, bstid); };
    if (const auto window = HeroUpgrade_MainRole::Instance())
        window->before.Add(*tacticsController, &TacticsController_MainRole::SetHideInfo);
    world.Get<PlayerNews>().changed.Add(*this, &HeroPropertyController_MainRole::OnRecordsChanged);
}

/// Updates the page, since another window may have changed the number of cards or the title.
void HeroPropertyController_MainRole::OnRecordsChanged()
{
    if (data && object->ActiveInScene())
        Data(DataPort::pet->GetRoleMain());
}

void HeroPropertyController_MainRole::OnDisable()
{
    if (const auto window = HeroUpgrade_MainRole::Instance())
        window->OnHideSkillInfo();
}

void HeroPropertyController_MainRole::UpdateUI()
{
    const auto grow = data->BGrow();
    heroPropertyInfoController->Show(data->Property());
    star->Grow(data->grow);
    txtRank->text = grow ? grow->rank : "";
    txtlv->text = Language::Get(12118) + std::to_string(std::min(data->lv, GameConfig::PET_LV_MAX)); // "Level"
    const int32_t most = data->lv < GameConfig::PET_LV_MAX ? data->LvExpMax() : 0;
    expProg->value = most > 0 ? float(data->LvExp()) / float(most) : 1;
    expProg->text = most > 0 ? fmt::format("{}/{}", data->LvExp(), most) : Language::DebugGet(61); // "Highest level"
    SetHeroCareer(data->curCareer());
    SetSpecialTitle(DataPort::title->GetUserSpecialEquipTitle());
    SetHeroCard();
    tacticsController->SetBaseData(data);
    UpdateRedMessage();
}

void HeroPropertyController_MainRole::SetSpecialTitle(const Ptr<Base_title>& bt)
{
    // "No title"
    titleName->text
        = bt ? fmt::format("<color=#ffffff>{}</color>", bt->name) : fmt::format("<color=#E7C98FFF>{}</color>", Language::Get(12031));
    imgTitle->Shown(bool(bt));
    if (bt)
        AssetBundleTrack::GetSetImageSprite(imgTitle, "icon/title", bt->urlPic);
}

void HeroPropertyController_MainRole::SetHeroCareer(int32_t career) { img_Career->src = fmt::format("skillcareer/{}", career); }

/// Shows the cards and the level that the next growth step needs. At the last step the bar is full.
void HeroPropertyController_MainRole::SetHeroCard()
{
    const PetPort::RiseCost cost = PetPort::CostOfRise(*data);
    txtCard->text = fmt::format("{}/{}", data->card, cost.cards);
    slider_card->value = cost.isLast || cost.cards == 0 ? 1 : std::min(1.f, float(data->card) / float(cost.cards));
    const bool isEarly = data->lv < cost.lv;
    // "From Lv. {0}"
    txtGold->text = cost.isLast ? "" : isEarly ? Language::DebugGet(1067, { int64_t(cost.lv) }) : std::to_string(cost.gold);
    imgGold->Shown(!cost.isLast && !isEarly);
    buttonRise->grey = cost.isLast;
}

void HeroPropertyController_MainRole::UpdateRedMessage()
{
    for (const char* mark : { "menu/ride/rise", "role/ride", "role/maid", "role/property/title", "role/property/grow", "role/property",
             "role/bag/material", "role/bag/card", "role/bag", "role" })
        DataPort::redMessage->UpdateMessageByName(mark);
}

// ---- Growth ----

/// Raises the hero's growth by one step, or tells the player why this isn't possible yet.
void HeroPropertyController_MainRole::OnClickOpenHeroUpgradeFoster()
{
    const PetPort::RiseCost cost = PetPort::CostOfRise(*data);
    if (cost.isLast)
        return TipPort::ViewSys(Language::Get(12117)); // "It can't grow any further."
    if (data->lv < cost.lv)
        return TipPort::ViewSys(Language::Get(12029)); // "The level is too low for the next step."
    if (!DataPort::pet->IsPetCanRiseUp2(*data))
        return TipPort::ViewSys(Language::Get(12030)); // "Not enough materials or gold."
    Request("Pet.Upgrow", { { "pid", data->pid } }).Send(*this, [](HeroPropertyController_MainRole& page) {
        page.Data(DataPort::pet->GetRoleMain());
        page.objStarUp->Burst(40);
        page.buttonRise->touch = Touchable::Off; // OpenGrowUI enables the button again, after the result has been shown.
        page.Later(1, "OpenGrowUI");
    });
}

void HeroPropertyController_MainRole::OpenGrowUI()
{
    buttonRise->touch = Touchable::On;
    MainController::OpenUI("HeroUpFosterSucceed", { .data = data });
}

// ---- Other screens ----

void HeroPropertyController_MainRole::OnClickOpenRole()
{
    tacticsController->SetHideInfo();
    MainController::OpenUI(UIViewName::HEROPETEVOLUTION, { .data = data });
}

void HeroPropertyController_MainRole::OnClickOpenTitle()
{
    DataPort::redMessage->onUpdateTitleRec("role/property/title", 0); // 0: the player has seen them
    for (const char* mark : { "role/property/title", "role/property", "role" })
        DataPort::redMessage->UpdateMessageByName(mark);
    MainController::OpenUI(UIViewName::TITLE, { .data = std::string("special") });
}

/// Opens another page, which replaces this window, or another page of the window itself.
void HeroPropertyController_MainRole::OnClickOpen(const std::string& view) { MainController::OpenUI(view); }

// ---- Tactics ----

/// Shows the tip about a touched tactic, or hides it.
void HeroPropertyController_MainRole::OnClickTactics(const TacticsInfoClickInfo& info)
{
    const auto window = HeroUpgrade_MainRole::Instance();
    if (!window)
        return;
    window->OnHideSkillInfo();
    if (info.visible)
        window->OnShowSkillInfo(info);
}

/// Puts the tactic `bstid` into the slot `index`.
void HeroPropertyController_MainRole::OnClickLockButtonFunc(int32_t pid, int32_t index, int32_t bstid)
{
    Request("Skill.selectTactics", { { "pid", pid }, { "id", bstid }, { "index", index } })
        .Send(*this, [index](HeroPropertyController_MainRole& page) {
            page.world.Get<audio::Mixer>().Play("SkillPut");
            page.tacticsController->SetEquipedEff(index);
            page.Data(DataPort::pet->GetRoleMain());
            page.tacticsController->SetHideInfo();
        });
}

// ---- The result of a growth step ----

/// Compares the hero's attributes before and after the growth, and shows the skill that it has unlocked.
void HeroUpFosterSucceed::UpdateUI()
{
    using Field = PropertyField;
    const auto earlier = data->Copy();
    --earlier->grow;
    const auto was = earlier->BGrow(), now = data->BGrow();
    const Property rates(*data->BasePet(), /*growth=*/true), gain = data->Property() - earlier->Property();
    const Property before = rates * (was ? was->growUp : 1), after = rates * (now ? now->growUp : 1);
    const auto lines = [](const auto& line) {
        constexpr std::array fields { std::pair(Field::Hp, &Property::hp), std::pair(Field::PAtk, &Property::pAtk),
            std::pair(Field::PDef, &Property::pDef), std::pair(Field::MAtk, &Property::mAtk) };
        std::vector<std::string> texts;
        for (const auto& [field, member] : fields)
            texts.push_back(line(Property::GetFieldName(field), member));
        return values::Join(texts, "\n");
    };
    txt_Property.at(0)->text = lines([&](const std::string& name, auto member) {
        return fmt::format("{}{}: {}", name, Language::DebugGet(11015), values::Fixed(before.*member, 1)); // " per level"
    });
    txt_Property.at(1)->text = lines([&](const std::string&, auto member) { return values::Fixed(after.*member, 1); });
    txt_Property.at(2)->text
        = lines([&](const std::string& name, auto member) { return fmt::format("{}: +{}", name, values::Fixed(gain.*member, 0)); });
    model->Data(data);
    model->Play("cheer");
    star->Grow(data->grow);
    ShowSkill();
    world.Get<audio::Mixer>().Play("StarUp");
}

void HeroUpFosterSucceed::ShowSkill()
{
    const auto skill = OpenedByGrowth(*data);
    skillObj->Shown(bool(skill));
    if (!skill)
        return;
    AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", skill->UrlPic());
    txtName->text = skill->BSkill()->name;
    txtInfo->text = Language::WithBreaks(skill->Info());
}
