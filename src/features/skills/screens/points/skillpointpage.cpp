#include "features/skills/screens/points/skillpointpage.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillcell.h"
#include "data/texts/language.h"
#include "features/skills/screens/tips/skilltips.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/above.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(StillList)
DESCRIBE(HeroSkillIcon, icon, fx_select)
DESCRIBE(SkillPointCell, img_icon, txt_num)
DESCRIBE(
    HeroSkillCell, icon, txtName, txtLv, txtInfo, txtCost, txtOpen, txt_coldDown, followDrag, btnUpgrade, objIsEquipped, OnUpgradeClick)
DESCRIBE(SkillPointPage, tbView, transEquipedSkill, CareerImg, txtSkillLeastInfo, fx_select, spcContainer, burstContainer)

using M::Language;

namespace {

constexpr int32_t iconGroup = 2; // the key under which the settings for dragging these icons are registered

Ptr<User_skill> SkillOf(const Ref<FollowObjRes>& icon) { return icon->object->Find<HeroSkillIcon>()->UserSkill(); }

/// Adds to the parameters that the icon's skill goes into a slot.
void Put(json::object& params, int32_t slot, const Ref<FollowObjRes>& icon)
{
    params[std::to_string(slot)] = json::object { { "skillid", SkillOf(icon)->skillid } };
}

}

void HeroSkillIcon::UserSkill(const Ptr<User_skill>& skill)
{
    uSkill = skill;
    if (uSkill && uSkill->Type() != SkillType::Ultimate)
        AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", uSkill->UrlPic());
}

void HeroSkillIcon::SetSelect(bool visible, float shine)
{
    fx_select->Shown(visible);
    fx_select->alpha = shine;
}

void SkillPointCell::Show(const User_skill_pointData& need)
{
    if (const auto row = need.BaseData())
        AssetBundleTrack::GetSetImageSprite(img_icon, "icon/skillpoint", row->urlPic);
    txt_num->text = fmt::format("X{}", need.num);
}

// ---- One skill in the list ----

Ref<SkillPointPage> HeroSkillCell::Page() const { return Above<SkillPointPage>(*this); }

const User_pet& HeroSkillCell::Hero() const { return *Page()->Data(); }

Ptr<Base_skill_open> HeroSkillCell::Rule() const
{
    const int32_t sort = data->BSkill()->sort, kind = Hero().IsRole() ? 0 : 1;
    return DataPort::pet->ListBaseSkillOpen.First([=](const Base_skill_open& row) { return row.sort == sort && row.type == kind; });
}

/// Describes the skill and shows whether it is equipped. Learnt skills can be dragged to a slot.
void HeroSkillCell::UpdateUI()
{
    const auto row = data->BSkill();
    const bool isPassive = row->type == SkillType::Awake;
    txtName->text = isPassive ? fmt::format("{}<color=#4df4ff>{}</color>", row->name, Language::DebugGet(1056)) : row->name; // " (passive)"
    frame = data->Type() == SkillType::Ultimate ? "cardgold" : "card";
    txtLv->text = fmt::format("L{}", data->lv);
    txtInfo->text = data->Info();
    txtOpen->text = "";
    // Most descriptions of skills contain the cooldown, in place of "#s_cd#".
    const bool showsCooldown = !isPassive && data->CD() > 0 && row->info.find("#s_cd#") == std::string::npos;
    txt_coldDown->text = showsCooldown ? Language::Get(12116, { fmt::format("{:.2f}", float(data->CD())) }) : ""; // "Cooldown: # s"
    txt_coldDown->Shown(showsCooldown);
    AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", row->urlPic);
    icon->grey = data->lv == 0;
    const int32_t slot = Page()->SlotOf(*data);
    followDrag->tagCurr = iconGroup;
    const bool isForButtons = !isPassive && row->type != SkillType::Ultimate && row->type != SkillType::Attack;
    followDrag->dragEnable = data->lv >= 1 && isForButtons && (slot == 0 || Hero().IsRole());
    objIsEquipped->Shown(slot > 0);
    ShowLevel();
    for (const auto& label : { txtCost, txtOpen })
        label->Shown(!label->text.empty());
}

void HeroSkillCell::ShowLevel()
{
    const bool canRise = data->lv >= 1 && data->lv < data->BSkill()->maxlv;
    btnUpgrade->Shown(canRise);
    btnUpgrade->text = Language::DebugGet(31); // "Upgrade"
    txtCost->text = canRise ? fmt::format("<sprite name=money/gold> {}", data->BSkill()->GoldGet(data->lv)) : "";
    const auto rule = data->lv == 0 ? Rule() : nullptr;
    if (rule)
        // "Opens at #"
        txtOpen->text = fmt::format(
            "<color=#ff9a7a>{}</color>", Language::Get(13021, { DataPort::pet->GetStarInfo(std::to_string(OpeningStep(*rule))) }));
}

/// Learns or raises the skill, or tells the player why that isn't possible.
void HeroSkillCell::OnUpgradeClick()
{
    const auto& hero = Hero();
    if (data->lv >= hero.lv)
        return TipPort::ViewSys(Language::Get(13022)); // "A skill's level can't exceed its hero's."
    const auto rule = data->lv == 0 ? Rule() : nullptr;
    if (data->lv == 0)
        return rule && hero.grow >= OpeningStep(*rule) ? Page()->OnLearnSkill(*this) : TipPort::ViewSys(txtOpen->text);
    if (DataPort::user->data->skillCount < 1)
        return TipPort::ViewSys(Language::Get(13023)); // "No skill points left."
    if (DataPort::user->data->gold < data->BSkill()->GoldGet(data->lv))
        return TipPort::ViewSys(Language::DebugGet(62)); // "Not enough gold."
    Page()->OnUpgradeSkill(*this);
}

// ---- The page ----

int32_t SkillPointPage::SlotOf(const User_skill& skill) const
{
    return skill.lv > 0 && skill.Type() != SkillType::Ultimate && skill.pos >= 1 && skill.pos <= std::ssize(transEquipedSkill) ? skill.pos
                                                                                                                               : 0;
}

/// Sets up the dragging of skills to slots: how the dragged icon looks, and which request follows each change.
void SkillPointPage::OnCreate()
{
    using Icon = Ref<FollowObjRes>;
    DataPort::pet->onValueChanged.Add(*this, &SkillPointPage::OnChanged);
    const Ref<SkillPointPage> self(*this);
    setting = New<FollowObjVoSetting>();
    setting->UseCollision = true;
    setting->onNewRes = [](const Ref<FollowObjDrag>& from, const Icon& icon) {
        const auto dragged = icon->object->Find<HeroSkillIcon>();
        for (Ref<Widget> each = from; each; each = each->Parent())
            if (const auto cell = each->object->Find<HeroSkillCell>()) {
                dragged->SetSelect(/*visible=*/true, /*shine=*/1);
                return dragged->UserSkill(cell->Data());
            }
    };
    setting->onMoveCurrentTraget = [self](const Icon& icon, const Ref<FollowObjTarget>& slot) {
        self->fx_select->Shown(bool(slot));
        if (slot)
            self->fx_select->shift = slot->OnScreen().Middle() - self->fx_select->Parent()->OnScreen().Middle();
        icon->object->Find<HeroSkillIcon>()->SetSelect(/*visible=*/true, slot ? .5f : 1);
    };
    setting->onPutRes = [self](const Ref<FollowObjTarget>&, const Icon& icon) {
        json::object params { { "pid", self->data->pid } };
        Put(params, icon->curTarget->index, icon);
        self->Send(std::move(params));
    };
    setting->onReplaceRes = [self](const Icon& from, const Icon& to) {
        json::object params { { "pid", self->data->pid } };
        self->Replace(params, from, to);
        self->Send(std::move(params));
    };
    setting->onClickRes = [self](const Icon& icon) { self->Tell(icon); };
    setting->onRemoveRes = [self](const Icon& icon) {
        if (icon->curTarget)
            self->Send({ { std::to_string(icon->curTarget->index), json::object { { "remove", 1 } } }, { "pid", self->data->pid } });
    };
}

void SkillPointPage::OnEnable()
{
    FollowObjVo::AddSetting(iconGroup, setting);
    WeakTip::onClickBtnNext(object, "clickSkillPanel"); // an event that tutorials may wait for
}

void SkillPointPage::OnDisable()
{
    FollowObjVo::RemoveSettingKey(iconGroup);
    tbView->movable = true;
    if (info)
        info->Hide();
}

void SkillPointPage::OnDestroy()
{
    if (info)
        info->object->Destroy();
}

/// Shows a tip that describes the skill of an icon.
void SkillPointPage::Tell(const Ref<FollowObjRes>& icon)
{
    if (!info)
        info = PointTip::Make<TipSkillInfo>("TipSkillInfo");
    if (info)
        info->Show({ icon->OnScreen().Middle(), SkillOf(icon) });
}

void SkillPointPage::OnChanged(const Ptr<User_pet>& hero)
{
    if (data && hero->pid == data->pid && object->ActiveInScene())
        Data(hero);
}

void SkillPointPage::UpdateUI()
{
    if (info)
        info->Hide(); // The open tip has an outdated text.
    UpdateUISkillPoint();
    CareerImg->src = fmt::format("skillcareer/{}", data->curCareer());
    tbView->Rows(Listed());
    ShowEquipped();
    ShowBurstNeeds(*data->BasePet());
    fx_select->Shown(false);
}

/// Shows the icons of the equipped skills in their slots. The player can't drag them away, but can replace them by another skill.
void SkillPointPage::ShowEquipped()
{
    for (const auto& slot : transEquipedSkill) {
        const auto& skills = data->Skills();
        const auto found = std::ranges::find_if(skills, [&](const auto& skill) { return SlotOf(*skill) == slot->index; });
        if (slot->curRes)
            std::exchange(slot->curRes, nullptr)->object->Destroy();
        if (found == skills.end())
            continue;
        const auto icon = templates.Make<HeroSkillIcon>("HeroSkillIcon", *slot);
        icon->tag = iconGroup;
        icon->SetTarget(slot);
        icon->GoHome();
        icon->dragEnable = false;
        icon->UserSkill(*found);
        icon->SetSelect(/*visible=*/false, /*shine=*/1);
    }
}

void SkillPointPage::Replace(json::object& params, const Ref<FollowObjRes>& from, const Ref<FollowObjRes>&) const
{
    if (from->curTarget)
        Put(params, from->curTarget->index, from);
}

/// Sends the changed slots to the server, and then shows an effect on those that were filled.
void SkillPointPage::Send(json::object params)
{
    WeakTip::onClickBtnNext(object, "XXOOa"); // an event that tutorials may wait for
    std::vector<Ref<FollowObjTarget>> filled;
    for (const auto& slot : transEquipedSkill)
        if (const json::value* put = params.if_contains(std::to_string(slot->index)); put && !put->as_object().contains("remove"))
            filled.push_back(slot);
    Request("Skill.ChangeSkill", std::move(params))
        .Send(
            *this,
            [filled](SkillPointPage& page) {
                page.world.Get<audio::Mixer>().Play("SkillPut");
                page.UpdateUI();
                for (const auto& slot : filled)
                    templates.Make("SkillPutEffect", *slot);
                Teach::StepNext(-1); // continues the tutorial, whatever it waits for
            },
            &SkillPointPage::UpdateUI); // If the server refuses, the old slots are shown again.
}

void SkillPointPage::OnLearnSkill(const Ref<HeroSkillCell>& cell)
{
    Request("Skill.UnlockRoleSkill", { { "sort", cell->Data()->BSkill()->sort } }).Send(*this, [cell](SkillPointPage& page) {
        page.Grown(*cell);
        page.world.Get<audio::Mixer>().Play("Click2");
        WeakTip::onClickBtnNext(page.object, "TskillEnd"); // an event that tutorials may wait for
    });
}

void SkillPointPage::OnUpgradeSkill(const Ref<HeroSkillCell>& cell)
{
    WeakTip::onClickBtnNext(object, "XXOOa"); // an event that tutorials may wait for
    tbView->movable = true;
    const auto& skill = cell->Data();
    Request("Skill.UpdateSkillLv", { { "pid", skill->pid }, { "skillid", skill->skillid } })
        .Repeatedly()
        .Send(*this, [cell](SkillPointPage& page) {
            page.Grown(*cell);
            Tip_TeamLvUp::CheckOldLvUp(
                {}, /*isShowEff=*/true); // Raising a hero's skill gives the player experience, and perhaps a new level.
        });
}

/// Shows the effects after a skill was learnt or raised.
void SkillPointPage::Grown(Widget& from)
{
    templates.Make("SkillPutEffect", from);
    world.Get<audio::Mixer>().Play("SkillUp");
    UpdateUI();
    OnGrown();
}

/// Shows which skill points the hero needs for a burst.
void SkillPointPage::ShowBurstNeeds(const Base_pet& row)
{
    const auto fill = [](Widget& strip, const std::string& entries, const char* name, const auto& show) {
        const std::vector<std::string> needs = values::Split(entries);
        while (strip.Kids().size() < needs.size())
            templates.Make(name, strip);
        for (size_t i = 0; i < strip.Kids().size(); ++i) {
            strip.Kids()[i]->Shown(i < needs.size());
            if (i < needs.size())
                show(*strip.Kids()[i], needs[i]);
        }
    };
    fill(*spcContainer, row.burstneed, "SkillPointCell",
        [](Widget& cell, const std::string& need) { static_cast<SkillPointCell&>(cell).Show(User_skill_pointData(need)); });
    fill(*burstContainer, row.burstrequire, "BurstCell", [](Widget& cell, const std::string& id) {
        if (const auto point = DBH().GetBaseData<Base_skill_point>(id))
            AssetBundleTrack::GetSetImageSprite(cell.object->Find<Image>(), "icon/skillpoint", point->urlPic);
    });
    spcContainer->Parent()->Shown(!row.burstneed.empty() || !row.burstrequire.empty());
}
