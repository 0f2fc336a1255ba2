#include "ui/common/things/tipitem.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/sweepneed.h"
#include "data/equipment/records.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/ultimates.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "platform/values/numbers.h"
#include "ui/common/getway/getwayto.h"
#include "ui/common/things/itemuse.h"
#include "ui/common/things/thingfacts.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(TipItem_BasePet, skillIcon, txtSkillName, txtSkillInfo)
DESCRIBE(TipItem, cell, txtName, txtNum, txtInfo1, txtInfo, tipBasePet, btn_getWay, btn_HeCheng, buttons, getWayParent, OnClickBtnGet,
    onClickHeCheng, OnClickClose)

namespace {

constexpr int32_t tooFew = 2065, use = 88002, combine = 377; // numbers of texts
/// Returns the hero's ultimate skill as the player's hero has it or, if the player lacks the hero, at its first level.
Ptr<User_skill> UltimateOf(const Base_pet& hero, const Ptr<User_pet>& mine)
{
    const int32_t career = mine && mine->lv > 0 ? mine->curCareer() : std::max(hero.career, 1);
    if (mine && mine->lv > 0) {
        const auto skills = mine->DicSkillAoyi().find(career);
        if (skills != mine->DicSkillAoyi().end() && !skills->second->listUser.empty())
            return skills->second->listUser.front();
    }
    const auto skills = hero.GetListAoyi(career);
    return skills.empty() ? nullptr : New<User_skill>(/*lv=*/1, /*pid=*/0, skills.front()->id, /*equip=*/0);
}

/// Returns what the player's hero still needs for the ultimate skill, or an empty text.
std::string LockOf(const Base_pet& hero, const Ptr<User_pet>& mine)
{
    if (!mine || mine->lv == 0 || HasUltimate(*mine))
        return "";
    const auto rule = Rows<Base_skill_aoyiopen>().First([&](const auto& row) { return row.pid == hero.id; });
    return rule ? rule->infoGet() : "";
}

/// Returns whether the tip was opened because the player has too few of this thing for what another screen offers.
bool IsShortOf(const std::string& award)
{
    const std::string& need = SweepNeed::award;
    const size_t colon = need.find(':');
    return colon != std::string::npos && need.substr(0, colon) == award
        && DataPort::item->GetUserHasNum(award) < values::ParseInt(need.substr(colon + 1));
}

}

void TipItem::Needs(const std::string& award) { SweepNeed::award = award; }

void TipItem_BasePet::SetData(const Ptr<Base_pet>& hero)
{
    const Ptr<User_pet> mine = DataPort::pet->GetUserPetPID(hero->id);
    const Ptr<User_skill> skill = UltimateOf(*hero, mine);
    Shown(bool(skill));
    if (!skill)
        return;
    const std::string lock = LockOf(*hero, mine);
    skillIcon->src = "icon/skill/" + skill->UrlPic();
    skillIcon->grey = !lock.empty();
    txtSkillName->text = lock.empty() ? skill->BSkill()->name : Func::ColorQuality(hero->name, hero->quality);
    txtSkillInfo->text = lock.empty() ? skill->Info() : lock;
}

void TipItem::OnCreate()
{
    UIViewController::OnCreate();
    WeakTip::onClickBtnNext(object, "TipItemPanel");
}

/// Updates the count while the tip is open, since the player can get more of the thing through it.
void TipItem::OnRecordsChanged()
{
    if (!data_ || !cell->Data())
        return;
    const auto shown = New<CommonCellData>(data_);
    cell->Data(shown);
    txtNum->text = ThingFacts::Of(data_, *shown).num;
}

/// Fills the tip. If the player came here because there is too little of the thing, also lists where to get more.
void TipItem::OnBeforeShow()
{
    GetWayTo::DestroyObj(); // that list of places was for another thing
    data_ = GetPinelineData();
    const auto shown = New<CommonCellData>(data_);
    cell->Data(shown);
    cell->onPointerClick = [](auto) { }; // a click would only open this tip again
    const ThingFacts facts = ThingFacts::Of(data_, *shown);
    txtName->text = Func::ColorQuality(facts.name, shown->quality);
    txtNum->text = facts.num;
    txtNum->Shown(!facts.num.empty());
    txtInfo1->text = facts.kind;
    txtInfo->text = facts.info;
    tipBasePet->Shown(bool(facts.hero));
    if (facts.hero)
        tipBasePet->SetData(facts.hero);
    btn_HeCheng->Shown(facts.canCompose);
    btn_HeCheng->text = M::Language::DebugGet(data_.Is<User_item>() ? use : combine);
    btn_getWay->Shown(DataPort::getWay && DataPort::getWay->ShowGetWayBtn(SourceKey(*shown)));
    buttons->Shown(btn_HeCheng->object->Active() || btn_getWay->object->Active());
    if (btn_getWay->object->Active() && IsShortOf(shown->award))
        ShowWays(/*isAutoGetWay=*/true);
}

/// Lists the places where the thing can be got, beside the tip. With `isAutoGetWay`, the stages are unfolded.
void TipItem::ShowWays(bool isAutoGetWay) { GetWayTo::Show(getWayParent->object, SourceKey(*cell->Data()) + ":0", isAutoGetWay); }

void TipItem::OnDestroy() { GetWayTo::DestroyObj(); }

void TipItem::OnClickBtnGet()
{
    if (GetWayTo::Activ())
        return GetWayTo::ShowHide(/*isShow=*/false);
    ShowWays(/*isAutoGetWay=*/false);
}

void TipItem::onClickHeCheng()
{
    if (const auto pieces = data_.Record<User_ride_chip>())
        itemuse::Compose("Ride.rideSynthetic", "rid", pieces->rfid, *this);
    else if (const auto pieces = data_.Record<User_equip_chip>())
        itemuse::Compose("Composite.SynthesisEquip", "eid", pieces->eid, *this);
    else if (const auto item = data_.Record<User_item>(); item && itemuse::CanUse(*item) && itemuse::HasEnough(*item, tooFew))
        itemuse::Use(*item, /*all=*/false, *this);
}

void TipItem::OnClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }
