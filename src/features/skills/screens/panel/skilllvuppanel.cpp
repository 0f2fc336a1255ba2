#include "features/skills/screens/panel/skilllvuppanel.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/port.h"
#include "data/heroes/port.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/screens/panel/heropetmovie.h"
#include "features/skills/screens/panel/skillpanelv5.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(SkillLvUpCellEffect)
DESCRIBE(SkillLvUpPanel, skillIcon, txtName, txtLV, txtCD, txtMP, txtInfo, txtNextTip, txtInfoNext, txtAddExp, lvupCont, cellList, btnLvUp,
    btnPut, effManage, eff_fx_SkillUp_Star, movie, ClickLeUp, ClickPutOn)

using M::Language;

namespace {

Ref<SkillLvUpPanel> running;

}

void SkillLvUpCellEffect::EffectHandle(const Widget& from, const Widget& to, std::function<void()> EndCB)
{
    const auto light = templates.Make<Widget>("SkillFlight", *this);
    const glm::vec2 middle = OnScreen().Middle();
    light->shift = from.OnScreen().Middle() - middle;
    world.tweens.To(*light, &Widget::shift, to.OnScreen().Middle() - middle, .45)
        .With(Ease::QuadIn)
        .Then(*this, [light, EndCB = std::move(EndCB)] {
            light->object->Destroy();
            if (EndCB)
                EndCB();
        });
}

// ---- The panel ----

Ref<SkillLvUpPanel> SkillLvUpPanel::Instance() { return running; }

void SkillLvUpPanel::Open(const Ptr<SkillSystemCellVo>& vo)
{
    MainController::OpenUI("SkillLvUpPanel", { .data = vo });
    Teach::StepNext("OpenSkillLvUp");
}

void SkillLvUpPanel::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    DataPort::pet->onValueChanged.Add(*this, &SkillLvUpPanel::OnHeroChanged);
    DataPort::equip->OnValueChange.Add(*this, &SkillLvUpPanel::Renew);
}

void SkillLvUpPanel::OnAfterHide() { movie->SetData(nullptr, /*isShow=*/false); }

void SkillLvUpPanel::OnHeroChanged(const Ptr<User_pet>& hero)
{
    if (data && hero->pid == data->up->pid)
        Renew();
}

void SkillLvUpPanel::Renew()
{
    if (const auto fresh = data ? data->Renewed() : nullptr)
        Data(fresh);
}

/// Describes the skill at its current level and at the next one, and shows what that costs.
void SkillLvUpPanel::UpdateUI()
{
    const auto& row = *data->bs;
    const SkillRise rise(*data);
    const bool isAwake = row.type == SkillType::Awake, isFull = rise.IsFull();
    const auto describe = [isAwake](const User_skill& skill) { return isAwake ? skill.BuffInfo() : skill.Info(); };
    const int32_t exp = data->up->IsRole() ? 0 : row.ExpGet(data->skillLv);
    if (!row.urlPic.empty())
        AssetBundleTrack::GetSetImageSprite(skillIcon, "icon/skill", row.urlPic);
    txtName->text = row.name;
    txtLV->text = isFull ? Language::DebugGet(61) : Language::DebugGet(340, { int64_t(data->skillLv) }); // "Highest level", "Lv. {0}"
    const bool isCooldownInInfo = row.info.find("#s_cd#") != std::string::npos;
    txtCD->text = row.cd != 0 && !isCooldownInInfo ? Language::DebugGet(1033, { int64_t(row.cd) }) : ""; // "Cooldown: {0} s"
    txtCD->Shown(!txtCD->text.empty()); // An empty label would leave a gap before the next one.
    txtMP->text = row.cost_sp != 0 ? Language::DebugGet(1034, { int64_t(row.cost_sp) }) : ""; // "Energy {0}"
    txtMP->Shown(!txtMP->text.empty());
    txtInfo->text = data->skillUser->Info();
    txtNextTip->text = Language::DebugGet(isFull ? 1035 : 1032); // "This is the highest level.", "Next level"
    txtInfoNext->text = describe(isFull ? *data->skillUser : User_skill(data->skillLv + 1, data->up->pid, row.id, /*equip=*/1));
    txtAddExp->text = exp > 0 ? Language::DebugGet(1031, { int64_t(exp) }) : ""; // "You gain {0} experience"
    txtAddExp->Shown(exp > 0);
    lvupCont->Shown(!isFull);
    if (!isFull)
        cellList->Show(rise.Costs());
    btnLvUp->text = Language::DebugGet(isAwake && data->skillLv == 0 ? 234 : 31); // "Awaken", "Upgrade"
    btnLvUp->touch = isFull ? Touchable::Off : Touchable::On;
    btnLvUp->grey = isFull || data->up->lv == 0 || (data->skillLv == 0 && !isAwake) || data->IsLocked();
    const auto film = row.type != SkillType::Ultimate
        ? nullptr
        : Rows<Base_skill_aoyiopen>().First([&](const Base_skill_aoyiopen& each) { return each.pid == data->up->pid; });
    movie->SetData(film, film && !film->video.empty());
    btnPut->Shown(row.type == SkillType::Ultimate && data->up->IsRole() && data->skillLv > 0 && !data->isPutOn());
}

/// Returns the reason why the skill can't be raised, or an empty text if it can.
std::string SkillLvUpPanel::Hindrance() const
{
    if (data->bs->type == SkillType::Ultimate && data->skillLv == 0)
        return Language::DebugGet(1026); // "This skill is still locked."
    if (data->IsLocked())
        return data->skillUser->GetBaseOpenTip(data->index);
    if (data->up->lv == 0)
        return Language::DebugGet(1010); // "Summon this hero first."
    return SkillRise(*data).Hindrance();
}

/// Raises the skill, or tells the player why that isn't possible.
void SkillLvUpPanel::ClickLeUp()
{
    if (!guard_.Takes())
        return;
    if (const std::string hindrance = Hindrance(); !hindrance.empty())
        return TipPort::ViewSys(hindrance);
    const SkillRise rise(*data);
    Request(rise.Name(), rise.Wish()).Send(*this, [before = data->skillLv](SkillLvUpPanel& panel, const json::object& reply) {
        panel.OnRisen(reply, before);
    });
}

/// Shows the effects for a raised skill. The panel displays the new level already, since the hero's record changes before this reply is
/// handled.
void SkillLvUpPanel::OnRisen(const json::object& reply, int32_t before)
{
    if (const auto page = SkillPanelV5::Instance())
        page->SetExpValue(reply, *btnLvUp);
    world.Get<audio::Mixer>().Play("SkillUp");
    const json::value* success = reply.if_contains("success");
    if (success && values::TextForm(*success) == "0") {
        UpdateUI();
        return TipPort::ViewSys(Language::DebugGet(350)); // "It didn't work this time."
    }
    if (success && data->skillLv == before + 1)
        TipPort::ViewSys(Language::DebugGet(349)); // "Skill improved."
    const Ref<SkillLvUpPanel> self(*this);
    for (Widget* material : cellList->Kids())
        if (material->Shown())
            effManage->EffectHandle(*material, *skillIcon, [self] { self->DelayUpLvHandle(); });
    Teach::StepNext("SkillLvUp");
}

/// Called when the light has reached the skill: lets its picture flash and bounce.
void SkillLvUpPanel::DelayUpLvHandle()
{
    eff_fx_SkillUp_Star->Burst(24);
    skillIcon->scale = glm::vec2(1.25f);
    world.tweens.To(*skillIcon, &Widget::scale, glm::vec2(1), .4).With(Ease::BackOut);
}

/// Equips the ultimate skill.
void SkillLvUpPanel::ClickPutOn()
{
    if (data->isPutOn())
        return;
    Request("Skill.equipAoyi", { { "career", data->career }, { "skillid", data->bs->id } })
        .Send(*this, [](SkillLvUpPanel& panel, const json::object& reply) {
            if (const auto page = SkillPanelV5::Instance())
                page->SetExpValue(reply, *panel.btnPut);
            TipPort::ViewSys(Language::DebugGet(353)); // "Equipped."
        });
}
