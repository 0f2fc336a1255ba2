#include "features/skills/screens/panel/skillpanelv5.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/screens/panel/skilllvuppanel.h"
#include "features/skills/screens/panel/skilltexts.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(SkillPanelV5_Cell, skillIcon, imgSkillType, lockObj, txtName, txtLv, txtInfo, txtGold, txtNoSkillTip, btnLvUp, ClickIconLvUp,
    ClickBtnLvUp)
DESCRIBE(SkillPanelV5, tbView, effManage)
DESCRIBE(SkillPanelV5_Skill, tabController, careerDots, cellAoYi, btnApprentice, OnClickChangePage, OnClickApprentice)
DESCRIBE(SkillPanelV5_JueXing, wuHunIcon, txtWuHunNum, txtWuHunMaxTip, OnClickReset)

using M::Language;

// ---- One line ----

/// Shows the skill with its level and price. Without a skill, the line explains how the player gets one.
void SkillPanelV5_Cell::UpdateUI()
{
    txtInfo->Shown(bool(data->svo));
    txtNoSkillTip->Shown(!data->svo);
    lockObj->Shown(data->isLockBD);
    imgSkillType->Shown(data->svo && (data->type == SkillType::Weapon || data->type == SkillType::Ultimate));
    imgSkillType->src = data->type == SkillType::Weapon ? "ui/sword" : "ui/flame";
    btnLvUp->text = Language::DebugGet(31); // "Upgrade"
    if (!data->svo)
        return ShowWithoutSkill();
    const auto& svo = *data->svo;
    const auto& row = *svo.bs;
    if (!row.urlPic.empty())
        AssetBundleTrack::GetSetImageSprite(skillIcon, "icon/skill", row.urlPic);
    skillIcon->Shown(true);
    skillIcon->grey = data->isLockBD;
    txtName->text = row.name;
    txtInfo->text = row.type == SkillType::Awake ? svo.skillUser->BuffInfo() : svo.skillUser->Info();
    ShowLevel(SkillRise(svo));
    const auto page = SkillPanelV5::Instance();
    if (page && page->currLvUpID == row.id) { // the player has just raised this skill
        page->currLvUpID = 0;
        PlayEff();
    }
}

/// Shows the line for the weapon skill when the main hero has no weapon with a skill in this career.
void SkillPanelV5_Cell::ShowWithoutSkill()
{
    skillIcon->Shown(false);
    btnLvUp->Shown(false);
    txtName->text = Language::DebugGet(1024); // "No weapon skill"
    txtNoSkillTip->text = Language::DebugGet(1025); // "Equip a weapon of this class that has a skill."
    for (const auto& label : { txtLv, txtGold })
        label->text = "";
}

/// Shows the skill's level and the price of the next one, or what unlocks the skill.
void SkillPanelV5_Cell::ShowLevel(const SkillRise& rise)
{
    const auto& svo = *data->svo;
    const bool isAwake = data->type == SkillType::Awake, isUnopened = svo.skillLv == 0 && !isAwake;
    txtLv->text = isUnopened ? "" : Language::DebugGet(347, { int64_t(svo.skillLv), int64_t(rise.maxLv) }); // "Lv. {0}/{1}"
    if (isUnopened) {
        const auto rule = data->type == SkillType::Ultimate
            ? DBH().SelectFirstDB<Base_skill_aoyiopen>("base_skill_aoyiopen", "pid = ?", {}, { svo.up->pid })
            : nullptr;
        txtNoSkillTip->text = rule ? rule->infoGet() : Language::DebugGet(1026); // "This skill is still locked."
        txtNoSkillTip->Shown(true);
        txtInfo->Shown(false);
    }
    const bool canRise = !isUnopened && !rise.IsFull();
    const std::string gold = rise.gold > 0 ? fmt::format("gold:{}", rise.gold) : "";
    // The price for awakening is shown in the panel that the button opens.
    txtGold->text = canRise ? CostLines(isAwake ? gold : rise.Costs()) : "";
    btnLvUp->Shown(canRise);
    btnLvUp->grey = svo.up->lv == 0 || data->isLockBD;
    if (isAwake && svo.skillLv == 0)
        btnLvUp->text = Language::DebugGet(234); // "Awaken"
    if (const auto opens = svo.IsLocked() ? svo.skillUser->GetBaseOpen(svo.index) : nullptr) {
        txtLv->text = "";
        // This text replaces the price. Next to the name, it would leave too little room for the name.
        txtGold->text = fmt::format("<color=#FA3D16>{}</color>", opens->InfoTip());
    }
}

/// Opens the panel with the details of the skill.
void SkillPanelV5_Cell::ClickIconLvUp()
{
    if (!data->svo)
        return TipPort::ViewSys(Language::DebugGet(1026)); // "This skill is still locked."
    SkillLvUpPanel::Open(data->svo);
}

/// Returns why the skill can't be raised, as a message for the player. Empty if it can.
std::string SkillPanelV5_Cell::Hindrance() const
{
    const auto& svo = *data->svo;
    if (svo.IsLocked())
        return svo.skillUser->GetBaseOpenTip(svo.index);
    if (svo.up->lv == 0)
        return Language::DebugGet(1010); // "Summon this hero first."
    if (data->type == SkillType::Awake)
        return data->isLockBD ? Language::DebugGet(1027, { int64_t(DataPort::BaseInit->bskOpenLv) }) : ""; // "The awakened skill before…"
    const SkillRise rise(svo);
    return rise.HasMaterials() ? rise.Hindrance() : Language::DebugGet(348); // "Not enough materials."
}

/// Raises the skill, or tells the player why that isn't possible. For an awakening skill, the panel with its price opens instead.
void SkillPanelV5_Cell::ClickBtnLvUp()
{
    if (const std::string hindrance = Hindrance(); !hindrance.empty())
        return TipPort::ViewSys(hindrance);
    if (data->type == SkillType::Awake)
        return SkillLvUpPanel::Open(data->svo);
    if (guard_.Takes())
        Raise();
}

/// Sends the request that raises the skill. With `currLvUpID`, the page shows an effect on this line afterwards.
void SkillPanelV5_Cell::Raise()
{
    const SkillRise rise(*data->svo);
    if (const auto page = SkillPanelV5::Instance())
        page->currLvUpID = data->svo->bs->id;
    Request(rise.Name(), rise.Wish()).Send(*this, &SkillPanelV5_Cell::OnRisen, [](SkillPanelV5_Cell&) {
        if (const auto page = SkillPanelV5::Instance())
            page->currLvUpID = 0;
    });
}

/// Shows whether the skill has risen. For skills that can fail, the reply contains "success".
void SkillPanelV5_Cell::OnRisen(const json::object& reply)
{
    if (const auto page = SkillPanelV5::Instance())
        page->SetExpValue(reply, *btnLvUp);
    const json::value* success = reply.if_contains("success");
    const bool hasFailed = success && values::TextForm(*success) == "0";
    if (success || data->type == SkillType::Weapon)
        TipPort::ViewSys(Language::DebugGet(hasFailed ? 350 : 349)); // "It didn't work this time.", "Skill improved."
    if (hasFailed)
        return;
    world.Get<audio::Mixer>().Play("SkillUp");
    Teach::StepNext("SkillLvUp");
}

void SkillPanelV5_Cell::PlayEff()
{
    skillIcon->scale = glm::vec2(1.3f);
    world.tweens.To(*skillIcon, &Widget::scale, glm::vec2(1), .5).With(Ease::BackOut);
    if (const auto page = SkillPanelV5::Instance())
        page->Shine(*btnLvUp, *skillIcon);
}

// ---- The pages ----

namespace {

Ref<SkillPanelV5> running;

}

Ref<SkillPanelV5> SkillPanelV5::Instance() { return running; }

void SkillPanelV5::OnCreate() { DataPort::pet->onValueChanged.Add(*this, &SkillPanelV5::OnHeroChanged); }
void SkillPanelV5::OnEnable() { running = *this; }

void SkillPanelV5::OnDisable()
{
    if (running == Ref<SkillPanelV5>(*this))
        running = nullptr;
}

void SkillPanelV5::Shine(const Widget& from, const Widget& to) const { effManage->EffectHandle(from, to); }

void SkillPanelV5::OnHeroChanged(const Ptr<User_pet>& hero)
{
    if (data && hero->pid == data->pid && object->ActiveInScene())
        Data(hero);
}

void SkillPanelV5::UpdateUI()
{
    dataList = DataList();
    tbView->Rows(dataList);
}

Ptr<SkillPanelV5_CellVO> SkillPanelV5::Line(const Ptr<SkillSystemCellVo>& svo, bool isLocked)
{
    return New<SkillPanelV5_CellVO>(SkillPanelV5_CellVO { svo->bs->type, svo, isLocked });
}

// ---- Skills ----

/// Resets the chosen career, so that the page begins with the weapon's career next time.
void SkillPanelV5_Skill::OnDisable()
{
    SkillPanelV5::OnDisable();
    curCareer = 0;
}

/// Returns the career whose skills are listed. The player can choose one only for the main hero.
int32_t SkillPanelV5_Skill::Career() const { return data->IsRole() ? curCareer : data->BasePet()->career; }

void SkillPanelV5_Skill::UpdateUI()
{
    if (std::exchange(shownPid_, data->pid) != data->pid || curCareer == 0)
        curCareer = data->curCareer();
    ShowCareers();
    SkillPanelV5::UpdateUI();
    ShowSpecial();
}

void SkillPanelV5_Skill::ShowCareers()
{
    tabController->Shown(data->IsRole());
    tabController->Chosen(data->IsRole() ? curCareer - 1 : 0);
    for (size_t i = 0; i < careerDots.size(); ++i)
        careerDots[i]->SetNodeName(data->IsRole() ? fmt::format("root/hero/p_{}/skill/career_{}", data->pid, i + 1) : "");
}

/// Returns the normal skills of the career. Skills that belong to another one, their parent, have no line.
SkillPanelV5::Lines SkillPanelV5_Skill::DataList()
{
    Lines lines;
    for (const auto& svo : SkillSystemCellVo::ListOf(data, SkillStatuVo::Normal, Career())) {
        if (svo->bs->type != SkillType::Normal || svo->bs->parent_id != 0)
            continue;
        const bool isLocked = svo->skillLv == 0;
        svo->skillLv = std::max(1, svo->skillLv); // locked skills are described as they are at level 1
        lines.push_back(Line(svo, isLocked));
    }
    return lines;
}

/// Shows the skill of the weapon for a main hero, and the ultimate skill for any other hero.
void SkillPanelV5_Skill::ShowSpecial()
{
    btnApprentice->Shown(!data->IsRole() && data->lv > 0 && data->BasePet()->aoyi != 0);
    if (!data->IsRole()) {
        const auto ultimates = SkillSystemCellVo::ListOf(data, SkillStatuVo::Aoyi, Career());
        cellAoYi->Shown(!ultimates.empty());
        return cellAoYi->Data(ultimates.empty() ? nullptr : Line(ultimates.back(), false));
    }
    const auto weapon = SkillSystemCellVo::WeaponOf(data);
    const bool fits = weapon && weapon->career == curCareer;
    cellAoYi->Shown(true);
    cellAoYi->Data(New<SkillPanelV5_CellVO>(SkillPanelV5_CellVO { SkillType::Weapon, fits ? weapon : nullptr, /*isLockBD=*/false }));
}

void SkillPanelV5_Skill::OnClickChangePage(int32_t page)
{
    if (page + 1 == curCareer)
        return;
    curCareer = page + 1; // careers are numbered from 1, pages from 0
    UpdateUI();
}

void SkillPanelV5_Skill::OnClickApprentice() { MainController::OpenUI("HeroPetPropertyV2", { .data = data }); }

// ---- Awakening ----

void SkillPanelV5_JueXing::UpdateUI()
{
    const int32_t most = DataPort::BaseInit->wh_max;
    SkillPanelV5::UpdateUI();
    const auto fuel = New<CommonCellData>(fmt::format("wh_{}:1", data->pid));
    fuel->hideNum = true;
    wuHunIcon->Data(fuel);
    txtWuHunNum->text = fmt::format("{}/{}", data->wh, most);
    txtWuHunMaxTip->text = Language::DebugGet(1020, { int64_t(most) }); // "Each night adds 5, up to {0}."
}

/// Returns the awakening skills. Each one must be unlocked before the next. A main hero has the same ones in all careers.
SkillPanelV5::Lines SkillPanelV5_JueXing::DataList()
{
    Lines lines;
    for (const auto& svo : SkillSystemCellVo::ListOf(data, SkillStatuVo::Awake, data->IsRole() ? 1 : data->BasePet()->career))
        if (svo->bs->type == SkillType::Awake && svo->bs->parent_id == 0)
            lines.push_back(Line(svo, !lines.empty() && lines.back()->svo->skillLv < DataPort::BaseInit->bskOpenLv));
    return lines;
}

/// Offers to reset the awakened skills for pearls. The price depends on the number of earlier resets.
void SkillPanelV5_JueXing::OnClickReset()
{
    if (std::ranges::none_of(dataList, [](const auto& line) { return line->svo->skillLv > 0; }))
        return TipPort::ViewSys(Language::DebugGet(1023)); // "There is nothing to reset yet."
    const auto vip = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    if (!vip || vip->wh_restTimes - data->resetwhnum < 1)
        return TipPort::ViewSys(Language::DebugGet(1021)); // "That's all for today at your VIP level."
    const auto offers = DBH().SelectDB<Base_cost_get>("base_cost_get", "type = ?", "num", { Base_cost_get::DiscRefreshes });
    int32_t price = offers.empty() ? 0 : offers.front()->cost;
    for (const auto& offer : offers)
        if (offer->num <= data->resetwhnum + 1)
            price = offer->cost;
    TipPort::ViewAnswer(Language::DebugGet(1022, { Func::MoneyItemToIcon(fmt::format("spar:{}", price), 40) }), // "Reset all awakened…"
        [self = Ref<SkillPanelV5_JueXing>(*this), price] {
            if (DataPort::user->data->spar < price)
                return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
            if (self)
                self->Reset();
        });
}

void SkillPanelV5_JueXing::Reset()
{
    Request("Skill.ResetAwakeSkillNum", { { "pid", data->pid } }).Send(*this, [](SkillPanelV5_JueXing&) {
        TipPort::ViewSys(Language::DebugGet(346)); // "Reset."
    });
}
