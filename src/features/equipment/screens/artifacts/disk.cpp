#include "features/equipment/screens/artifacts/disk.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/texts/language.h"
#include "features/equipment/model/wishes.h"
#include "features/equipment/screens/artifacts/point.h"
#include "features/equipment/screens/artifacts/superequip.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

DESCRIBE(SuperEquipADController, superEquipPoint, container)
DESCRIBE(SuperEquipActivity, txtInfoOnly, txtInfoCondition, txtInfo, tick1, tick2, btnActivity, OnClickActivity)
DESCRIBE(SuperEquipCostCell, cell, txt_num)
DESCRIBE(SuperEquipDisk, obj_upgradePanel, obj_fullPanel, obj_prop, obj_art, tipLuck, tipLuckClickArea, btn_upgrade, btn_upgradeEvo,
    tableView, txt_star_num, txt_succeed, txt_prop_name, txt_prop, img_prop, img_nextArt, OnClickBtnUpgrade, OnClickArtUpgrade, ShowLuck,
    HideLuck)
DESCRIBE(SuperEquipUpgradeSucceed, img_data, txtName, propRole, propHero, OnClickClose)

using M::Language;

namespace {

void UpdateDots(std::initializer_list<const char*> names)
{
    for (const char* name : names)
        DataPort::redMessage->UpdateMessageByName(name);
}

}

// ---- The tab ----

void SuperEquipADController::SetData(const Ptr<User_artifact>& ua, bool isShow)
{
    Shown(ua && isShow);
    if (ua && isShow)
        OpenCurUI(ua, ua->lv != 1 || Port_Artifact::IsUserArtifactActivedAll(*ua));
}

/// Shows the disk of stars, or the panel where slots are activated. Each is created when it is needed for the first time.
void SuperEquipADController::OpenCurUI(const Ptr<User_artifact>& ua, bool isDisk)
{
    if (superEquipAct)
        superEquipAct->Shown(!isDisk);
    if (superEquipDisk)
        superEquipDisk->Shown(isDisk);
    if (isDisk && !superEquipDisk) {
        superEquipDisk = templates.Make<SuperEquipDisk>("SuperEquipDisk", *container);
        superEquipDisk->superEquipPoint = superEquipPoint;
    }
    if (!isDisk && !superEquipAct) {
        superEquipAct = templates.Make<SuperEquipActivity>("SuperEquipActivity", *container);
        superEquipAct->superEquipPoints = superEquipPoint;
    }
    if (isDisk)
        superEquipDisk->SetData(ua, /*index=*/-1);
    else
        superEquipAct->SetData(ua, /*isShow=*/true);
}

// ---- Slots ----

void SuperEquipActivity::SetData(const Ptr<User_artifact>& artifact, bool isShow)
{
    Shown(isShow);
    if (!isShow)
        return;
    user_artifact = artifact;
    curSelectPoint = GetPointIndex();
    for (size_t i = 0; i < superEquipPoints.size(); ++i)
        superEquipPoints[i]->Shown(static_cast<int32_t>(i) + 1 == artifact->aid);
    SuperEquipPoint& point = *superEquipPoints.at(static_cast<size_t>(artifact->aid) - 1);
    point.callBack = [self = Ref<SuperEquipActivity>(*this)](int32_t obj) {
        if (self)
            self->SelectPoint(obj);
    };
    point.SetData(artifact, curSelectPoint);
    UpdateActivity();
}

/// Returns the state of a slot: 0 if its condition isn't met, 1 if it can be activated, 2 if it is active.
int32_t SuperEquipActivity::StateOf(int32_t slot) const
{
    return slot >= 0 && slot < std::ssize(user_artifact->spec) ? values::ParseInt(user_artifact->spec[static_cast<size_t>(slot)]) : 2;
}

int32_t SuperEquipActivity::GetPointIndex() const
{
    const auto& slots = user_artifact->spec;
    for (const char* wanted : { "1", "0" })
        if (const auto found = std::ranges::find(slots, wanted); found != slots.end())
            return static_cast<int32_t>(found - slots.begin());
    return 0;
}

/// Shows the selected slot, and which of the two bonuses for several active slots the player has.
void SuperEquipActivity::UpdateActivity()
{
    UpdateUI();
    const auto [few, fewPercent, many, manyPercent] = user_artifact->BaseArtifact()->ListAward();
    // "# points: +#%      # points: +#%"
    txtInfo->text
        = Language::Get(10005, { std::to_string(few), std::to_string(fewPercent), std::to_string(many), std::to_string(manyPercent) });
    const int32_t active = DataPort::artifact->GetActivityNum(user_artifact->aid);
    tick1->alpha = active >= few ? 1 : 0.2f;
    tick2->alpha = active >= many ? 1 : 0.2f;
}

/// Shows what the selected slot brings, and what the player must do to activate it.
void SuperEquipActivity::UpdateUI()
{
    const std::vector<int32_t> slots = values::Numbers(user_artifact->BaseArtifact()->spec);
    const auto row
        = curSelectPoint < std::ssize(slots) ? DataPort::artifact->SelectFirstBase(slots[static_cast<size_t>(curSelectPoint)]) : nullptr;
    if (row) {
        const int32_t target = values::ParseInt(row->param);
        const int32_t done = std::min(DataPort::artifact->GetArtifactSpecNum(row->tipType), target);
        const bool isForRole = !row->spec_role.empty();
        Property bonus;
        bonus.InitValueFromJson(isForRole ? row->spec_role : row->spec_pet);
        const std::string gains = values::Join(bonus.ToStringArray(" +"), ", ");
        // "You gain #", "Your heroes gain #"
        txtInfoOnly->text = gains.empty() ? WishBonusText(*user_artifact) : Language::Get(isForRole ? 10006 : 10007, { gains });
        const auto places = size_t(std::ranges::count(row->open, '#'));
        txtInfoCondition->text = Func::StringReplace(row->open, std::vector(places, fmt::format("{}/{}", done, row->param)));
    }
    const int32_t state = user_artifact->lv <= 1 ? StateOf(curSelectPoint) : 2; // all slots were active before it could reach level 2
    btnActivity->text = Language::Get(state == 0 ? 10004 : state == 1 ? 10002 : 10008); // "Not reached yet", "Activate", "Active"
    btnActivity->grey = state != 1;
    UpdateRedMessage();
}

void SuperEquipActivity::UpdateRedMessage()
{
    if (const auto screen = SuperEquipController::instance())
        screen->UpdateRedActive(/*index=*/1, DataPort::artifact->IsCheckCurArtifactActivity(user_artifact->aid));
    UpdateDots({ "artifact/active", "artifact" });
}

void SuperEquipActivity::SelectPoint(int32_t obj)
{
    if (!Shown())
        return;
    curSelectPoint = obj;
    UpdateUI();
}

/// Activates the selected slot, if its condition is met.
void SuperEquipActivity::OnClickActivity()
{
    if (StateOf(curSelectPoint) != 1)
        return;
    const auto point = superEquipPoints.at(static_cast<size_t>(user_artifact->aid) - 1)->PointObj();
    Request("Artifact.add_artifact_spec", { { "aid", user_artifact->aid }, { "num", curSelectPoint } })
        .Send(*this, [point](SuperEquipActivity& panel) { panel.Activated(point); });
}

/// Called when a slot has been activated: plays the effect at its point, and updates the red dots.
void SuperEquipActivity::Activated(Ref<Widget> point)
{
    WeakTip::onClickBtnNext(object, "SuperEquipActivBtn"); // an event that tutorials may wait for
    if (point)
        templates.Make("ArtifactRise", *point);
    world.Get<audio::Mixer>().Play("HeroExpUp");
    UpdateDots({ "artifact/wish", "artifact/upgrade", "artifact/input", "artifact/active", "artifact" });
}

// ---- Stars ----

/// Updates the number when the player gets items, which may happen in a dialog in front of this screen.
void SuperEquipCostCell::OnCreate() { DataPort::item->OnItemValueChange.Add(*this, &SuperEquipCostCell::OnBagChanged); }

void SuperEquipCostCell::OnBagChanged()
{
    if (data)
        UpdateUI();
}

/// Shows an item that the next step costs, with the number that the player has and the number needed.
void SuperEquipCostCell::UpdateUI()
{
    const auto shown = New<CommonCellData>(data->cost);
    shown->hideNum = true;
    cell->Data(shown);
    const int32_t count = DataPort::item->CountInBag(shown->baseId);
    txt_num->text = count >= 100 ? fmt::format("99+/{}", shown->num)
        : count < shown->num     ? fmt::format("<color=#ff0000ff>{}</color>/{}", count, shown->num)
                                 : fmt::format("{}/{}", count, shown->num);
}

void SuperEquipDisk::OnDisable()
{
    for (const auto& point : superEquipPoint)
        point->callBack = nullptr;
}

void SuperEquipDisk::SetCost(const std::string& cost)
{
    _cost = cost;
    std::vector<Ptr<SuperEquipCostCellVo>> entries;
    for (const std::string& entry : values::Split(cost))
        entries.push_back(New<SuperEquipCostCellVo>(entry));
    tableView->Rows(entries);
}

void SuperEquipDisk::SetData(const Ptr<User_artifact>& ua, int32_t index)
{
    if (!Shown())
        return;
    const int32_t last = static_cast<int32_t>(ua->spec.size()) - 1;
    curSelect = index == -1 ? std::min(ua->sort(), last) : index;
    _ua = ua;
    const bool hasStars = ua->lv > 1; // an artifact of level 1 has slots instead
    const auto star = hasStars ? DataPort::artifact->StarRow(ua->aid, ua->lv, ua->sort() + 1) : nullptr;
    const auto grade = DataPort::artifact->UpgradeRow(ua->lv + 1);
    status = star ? Status::Star : grade ? Status::Grade : Status::Highest;
    isCanUpgrade = star && ua->sort() == curSelect;
    obj_fullPanel->Shown(status == Status::Highest);
    obj_upgradePanel->Shown(status != Status::Highest);
    obj_prop->Shown(hasStars);
    btn_upgrade->Shown(status == Status::Star);
    btn_upgrade->grey = !isCanUpgrade;
    btn_upgradeEvo->Shown(status == Status::Grade);
    if (status != Status::Highest)
        SetCost(star ? star->cost : grade->cost);
    SetLuckAndSucceed(star ? ua->luck : -1, star ? star->per : -1);
    SetEquipPointData(hasStars ? curSelect : -1);
    SetPropertyDisplay(curSelect);
    if (status != Status::Highest)
        UpdateRedMessage();
}

/// Shows the figure of the artifact with the selected star. Figures of other artifacts are hidden.
void SuperEquipDisk::SetEquipPointData(int32_t sort)
{
    for (size_t i = 0; i < superEquipPoint.size(); ++i) {
        SuperEquipPoint& point = *superEquipPoint[i];
        const bool isOurs = static_cast<int32_t>(i) + 1 == _ua->aid;
        point.callBack = nullptr;
        point.Shown(isOurs);
        if (isOurs)
            point.SetData(_ua, sort);
        point.callBack = [self = Ref<SuperEquipDisk>(*this)](int32_t position) {
            if (self)
                self->OnClickPoint(position);
        };
    }
}

void SuperEquipDisk::OnClickPoint(int32_t position)
{
    if (position != curSelect)
        SetData(_ua, position);
}

/// Shows the luck and the chance of success for the next attempt. -1 hides a number.
void SuperEquipDisk::SetLuckAndSucceed(int32_t luckValue, int32_t succeedValue)
{
    txt_star_num->Shown(luckValue != -1);
    tipLuckClickArea->Shown(luckValue != -1);
    txt_star_num->text = Language::Get(10029, { std::to_string(luckValue) }); // "Luck: #"
    txt_succeed->Shown(succeedValue != -1);
    txt_succeed->text = Language::Get(10030, { std::to_string(succeedValue) }); // "Chance: #%"
}

/// Returns the attribute that a star improves, and by how much.
std::pair<PropertyField, float> SuperEquipDisk::GetAddProperty(const Property& p)
{
    const std::pair<PropertyField, float> fields[] { { PropertyField::Hp, p.hp }, { PropertyField::PAtk, p.pAtk },
        { PropertyField::PDef, p.pDef }, { PropertyField::MAtk, p.mAtk } };
    const auto found = std::ranges::find_if(fields, [](const auto& field) { return field.second > 0; });
    return found == std::end(fields) ? fields[0] : *found;
}

/// Shows what the star at this index brings.
void SuperEquipDisk::SetPropertyDisplay(int32_t index)
{
    if (const auto row = DataPort::artifact->StarRow(_ua->aid, _ua->lv, index + 1)) {
        basu = row;
        const bool isForRole = !row->property_role.empty();
        Property bonus;
        bonus.InitValueFromJson(isForRole ? row->property_role : row->property_hero);
        const auto [field, value] = GetAddProperty(bonus);
        txt_prop->Shown(value > 0);
        img_prop->src = value <= 0         ? "ui/star"
            : field == PropertyField::Hp   ? "ui/heart"
            : field == PropertyField::PAtk ? "ui/sword"
            : field == PropertyField::PDef ? "ui/shield"
                                           : "ui/staff";
        // "Your ", "Heroes' "
        txt_prop_name->text = value > 0 ? Language::Get(isForRole ? 10027 : 10028) + Property::GetFieldName(field) : WishBonusText(*_ua);
        txt_prop->text = fmt::format("<color=#{}>+{:.0f}</color>", isCanUpgrade ? "38BF13FF" : "99603BFF", value);
    }
    const bool hasNext = bool(DataPort::artifact->UpgradeRow(_ua->lv + 1));
    obj_art->Shown(hasNext);
    if (hasNext)
        AssetBundleTrack::GetSetImageSprite(img_nextArt, "icon/artifact", fmt::format("{}_{}", _ua->aid, _ua->lv + 1));
}

void SuperEquipDisk::UpdateRedMessage()
{
    if (const auto screen = SuperEquipController::instance())
        screen->UpdateCurRedStatus();
    UpdateDots({ "artifact/upgrade", "artifact" });
}

/// Tries to light the next star.
void SuperEquipDisk::OnClickBtnUpgrade()
{
    if (status == Status::Star && _ua->sort() != curSelect)
        return TipPort::ViewSys(Language::Get(10031)); // "Choose the next star first."
    if (!DataPort::artifact->IsUpgradeItemEnough(_cost))
        return TipPort::ViewSys(Language::Get(10033)); // "Not enough materials."
    Request("Artifact.artifact_star_lvup", { { "aid", _ua->aid } }).Repeatedly().Send(*this, &SuperEquipDisk::Tried);
    if (OnClickUpgrade)
        OnClickUpgrade(_ua);
}

/// Shows whether the attempt to light a star of the artifact `_ua` has succeeded. `basu` is the table row of that star.
void SuperEquipDisk::Tried(const json::object& reply)
{
    const json::value* isSuccess = reply.if_contains("isSuccess");
    if (!isSuccess)
        return;
    if (values::ParsedInt(*isSuccess) != 1)
        return TipPort::ViewSys(Language::Get(10032, { std::to_string(basu ? basu->luck : 0) })); // "It didn't work. Your luck grows by #."
    const auto diagram
        = _ua->aid >= 1 && _ua->aid <= std::ssize(superEquipPoint) ? superEquipPoint[static_cast<size_t>(_ua->aid) - 1] : nullptr;
    const auto star = diagram ? diagram->PointObject(_ua->sort() - 1) : nullptr;
    if (!star)
        return;
    templates.Make("ArtifactRise", *star);
    world.Get<audio::Mixer>().Play("StarUp");
}

/// Raises the artifact to the next grade.
void SuperEquipDisk::OnClickArtUpgrade()
{
    if (status == Status::Highest)
        return TipPort::ViewSys(Language::Get(10034)); // "It has reached its highest grade."
    if (!DataPort::artifact->IsUpgradeItemEnough(_cost))
        return TipPort::ViewSys(Language::Get(10033)); // "Not enough materials."
    Request("Artifact.artifact_star_upgrade", { { "aid", _ua->aid } }).Send(*this, [](SuperEquipDisk& disk) {
        disk.TestSucceed();
        disk.SetData(disk._ua, /*index=*/-1);
    });
}

void SuperEquipDisk::TestSucceed()
{
    UIViewSwitcher::LoadToState(
        UIController::CanvasFront(), UIViewName::SUPER_EQUIP_UPGRADE_SUCCEED, ViewState::Show, _ua, { .additional = true });
}

/// Shows the artifact in its last grade and in the new one, with what the new one adds.
void SuperEquipUpgradeSucceed::UpdateUI()
{
    txtName->text = fmt::format("{} +{}", data->BaseArtifact()->name, data->lv - 1);
    for (size_t i = 0; i < img_data.size(); ++i)
        AssetBundleTrack::GetSetImageSprite(
            img_data[i], "icon/artifact", fmt::format("{}_{}", data->aid, data->lv - 1 + static_cast<int32_t>(i)));
    const auto grade = DataPort::artifact->UpgradeRow(data->lv);
    const auto [forRole, forHeroes] = grade ? PropertiesOf(grade->property_role, grade->property_hero) : RoleAndHeroes();
    // The bonus for wishes grows with each star of the new grade. With all of them it is at least as high as in the last grade.
    const auto more = [](float factor) { return fmt::format("+{}%", std::lround(100 * (factor - 1))); };
    const std::string wishes = Language::DebugGet("equipment/wishesfull");
    Property::Texts gains = forRole.ToDictionary();
    gains.emplace_back(wishes, more(WishFactor(data->aid, data->lv, static_cast<int32_t>(data->spec.size()), data->slv)));
    propRole->Show({ { wishes, more(WishFactor(*data)) } }, gains);
    const Property::Texts ofHeroes = forHeroes.ToDictionary();
    propHero->Shown(!ofHeroes.empty());
    propHero->Show({}, ofHeroes);
}
