#include "features/equipment/screens/artifacts/superequip.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "data/gems-items/port.h"
#include "data/texts/language.h"
#include "features/equipment/model/wishes.h"
#include "features/equipment/screens/artifacts/disk.h"
#include "features/equipment/screens/artifacts/soul.h"
#include "features/equipment/screens/artifacts/wish.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(SuperEquipPropertyInfo, txtInfo, txtInfoY, txtPower)
DESCRIBE(SuperEquipEffUp, txtNum)
DESCRIBE(SuperEquipController, rectSuperEquip, superEquipRen, txtName, tabController, parentObj, superEquipPropertyInfo, reds, redTab,
    OnClickBtnLeft, OnClickBtnRight, OnClickSelectTab)

namespace {

Ref<SuperEquipController> running;

enum Tab : int32_t { Properties = 1, Slots, Soul, Wishes };

}

Ref<SuperEquipController> SuperEquipController::instance() { return running; }

void SuperEquipPropertyInfo::SetData(const Ptr<User_artifact>& user_artifact, bool isShow, const Ptr<Base_artifact>& baseArtifact)
{
    Shown(isShow);
    if (!isShow)
        return;
    txtInfo->text = user_artifact && baseArtifact ? baseArtifact->info : "";
    txtInfoY->text = user_artifact || !baseArtifact ? "" : baseArtifact->open;
    txtPower->text = "";
    if (!user_artifact)
        return;
    const Port_Artifact::Artifacts alone { user_artifact };
    RoleAndHeroes sum = DataPort::artifact->GetArtifactPropertyAll(alone, /*isPlayer=*/false);
    sum += DataPort::artifact->GetUserDiskProperty(alone, /*isPlayer=*/false);
    sum += DataPort::artifact->GetUserDiskUpgradeProperty(alone, /*isPlayer=*/false);
    const auto lines = [](const char* who, const Property& property) {
        const std::string text = values::Join(property.ToStringArray(" +"), "   ");
        return text.empty() ? "" : fmt::format("<color=gold>{}</color>\n{}\n", M::Language::DebugGet(who), text);
    };
    txtPower->text = lines("equipment/forrole", sum[0]) + lines("equipment/forheroes", sum[1]) + WishBonusText(*user_artifact)
        + fmt::format("\n\n{}", fmt::join(baseArtifact->listContent(), "\n"));
}

// ---- The screen ----

void SuperEquipController::OnCreate()
{
    running = *this;
    UIViewController::OnCreate();
    DataPort::artifact->onValueChanged.Add(*this, &SuperEquipController::OnValueChanged);
    DataPort::item->OnItemValueChange.Add(*this, &SuperEquipController::UpdateCurRedStatus);
    if (const Any left = GetPinelineData();
        const auto* place = left.Value<int32_t>()) { // the argument is the artifact that was selected when the player left the screen
        selectIndex = *place;
        angle_ = rotTarZ = -static_cast<float>(selectIndex) * 360 / static_cast<float>(rectSuperEquip.size());
    }
    PlaceAll();
    UpdateUI();
    UpdateSuperEquipIcon();
    if (selectTabIndex != Soul) // the panel for souls sends this request itself
        Request("Artifact.init").Send(*this);
}

void SuperEquipController::OnStart() { Start(SwitchOn()); }

/// Fades the artifacts in, one after the other.
Routine SuperEquipController::SwitchOn()
{
    for (const auto& place : rectSuperEquip)
        place->alpha = 0;
    for (const auto& place : rectSuperEquip) {
        world.tweens.To(*place, &Widget::alpha, 1.f, .3);
        co_await Seconds(.2);
    }
}

void SuperEquipController::OnValueChanged()
{
    UpdateUI();
    UpdateSuperEquipIcon();
}

std::vector<Ptr<Base_artifact>> SuperEquipController::Places() const
{
    std::vector<Ptr<Base_artifact>> places;
    for (const auto& owned : DataPort::artifact->queue)
        places.push_back(owned->BaseArtifact());
    for (const auto& row : Rows<Base_artifact>().All())
        if (!DataPort::artifact->GetUserAritfact(row->id))
            places.push_back(row);
    places.resize(rectSuperEquip.size());
    return places;
}

Ptr<User_artifact> SuperEquipController::At(size_t place) const
{
    return place < DataPort::artifact->queue.size() ? DataPort::artifact->queue[place] : nullptr;
}

/// Shows the artifact in front of the carousel with its tabs. If the player doesn't have it, only its description is shown.
void SuperEquipController::UpdateUI()
{
    const auto row = Places().at(static_cast<size_t>(selectIndex));
    selectArtifact = At(static_cast<size_t>(selectIndex));
    SetHideTab(!selectArtifact);
    if (selectArtifact) {
        // the first grade has no number
        txtName->text = selectArtifact->lv >= 2 ? fmt::format("{} +{}", row->name, selectArtifact->lv - 1) : row->name;
        if (isInit)
            selectTabIndex = DataPort::artifact->IsSoulActived(selectArtifact->aid) ? Soul : Slots;
        isInit = false;
    } else {
        txtName->text = row ? "" : "????";
        selectTabIndex = Properties;
    }
    txtName->Parent()->Shown(!txtName->text.empty());
    tabController->OnSwitchTab(selectTabIndex - 1);
    SelectTab(selectTabIndex);
    UpdateCurRedStatus();
    UpdateRedMessage();
}

/// Shows the artifacts' pictures on the carousel. Those that the player doesn't have yet look different.
void SuperEquipController::UpdateSuperEquipIcon()
{
    const auto places = Places();
    for (size_t k = 0; k < places.size(); ++k) {
        const auto owned = At(k);
        if (owned)
            AssetBundleTrack::GetSetImageSprite(superEquipRen[k], "icon/artifact", fmt::format("{}_{}", owned->aid, owned->lv));
        else if (places[k] && places[k]->status == 1) // 1: there is a picture for players without the artifact
            AssetBundleTrack::GetSetImageSprite(superEquipRen[k], "icon/artifact", fmt::format("{}_0", places[k]->id));
    }
}

/// Disables the tabs if `isGrey` is true, which means that the artifact in front doesn't belong to the player.
void SuperEquipController::SetHideTab(bool isGrey)
{
    tabController->grey = isGrey;
    tabController->touch = isGrey ? Touchable::Off : Touchable::On;
}

// ---- The carousel with the artifacts ----

/// Turns the carousel to the next artifact if `by` is 1, or to the previous one if it is -1.
void SuperEquipController::Turn(int32_t by)
{
    const auto count = static_cast<int32_t>(rectSuperEquip.size());
    selectIndex = (selectIndex + by + count) % count;
    rotTarZ -= static_cast<float>(by) * 360 / static_cast<float>(count);
    UpdateUI();
}

void SuperEquipController::OnFrame()
{
    if (angle_ == rotTarZ)
        return;
    const float way = rotTarZ - angle_;
    angle_ = std::abs(way) <= 1 ? rotTarZ : angle_ + way * std::min(1.f, world.clock.Delta() * 10);
    PlaceAll();
}

/// Places the artifacts on the carousel. The one in front is large and bright; those behind it are smaller and darker.
void SuperEquipController::PlaceAll()
{
    constexpr float wide = 190, high = 60, behind = 0.55f, aside = 0.65f, before = 1.25f;
    std::vector<std::pair<float, size_t>> order;
    for (size_t k = 0; k < rectSuperEquip.size(); ++k) {
        const float angle = (angle_ + 360 * static_cast<float>(k) / static_cast<float>(rectSuperEquip.size())) * 3.14159265f / 180;
        const float near = std::cos(angle);
        rectSuperEquip[k]->shift = { std::sin(angle) * wide, near * high };
        rectSuperEquip[k]->scale = glm::vec2(near < 0 ? aside + (behind - aside) * -near : aside + (before - aside) * near);
        superEquipRen[k]->alpha = 0.5f + 0.5f * std::max(0.f, near);
        order.emplace_back(near, k);
    }
    std::ranges::sort(order);
    for (size_t i = 0; i < order.size(); ++i)
        rectSuperEquip[order[i].second]->transform->Index(i);
}

// ---- Tabs ----

void SuperEquipController::OnClickSelectTab(int32_t index) { SelectTab(index); }

/// Shows a tab for the artifact in front. The panels are created when they are opened for the first time.
void SuperEquipController::SelectTab(int32_t index)
{
    selectTabIndex = index;
    superEquipPropertyInfo->SetData(selectArtifact, index == Properties, Places().at(static_cast<size_t>(selectIndex)));
    const auto show = [&](auto& panel, const char* name, int32_t tab) {
        using Panel = std::remove_reference_t<decltype(*panel)>;
        if (!panel && index == tab)
            panel = templates.Make<Panel>(name, *parentObj);
        if (panel)
            panel->SetData(selectArtifact, index == tab);
    };
    show(superEquipAD, "SuperEquipAD", Slots);
    show(superEquipSoul, "SuperEquipSoul", Soul);
    show(superEquipWish, "SuperEquipWish", Wishes);
}

// ---- Red dots ----

void SuperEquipController::UpdateRedActive(size_t index, bool value) { reds.at(index)->dot = value; }

void SuperEquipController::UpdateCurRedStatus()
{
    Port_Artifact& port = *DataPort::artifact;
    const auto running = port.GetUserArtifactWishOnWishing(-1), finished = port.GetUserArtifactWishOnWished(-1); // of any artifact
    const auto hasWish = [&](const User_artifact& artifact) {
        return finished ? finished->BaseData() && finished->BaseData()->aid == artifact.aid : !running && port.IsCanWish(artifact);
    };
    const auto hasWork = [&](int32_t aid) { return port.IsCheckCurArtifactActivity(aid) || port.IsArtifactDiskRed(aid); };
    const auto hasSoul = [&](int32_t aid) {
        return port.IsSoulActived(aid) && (port.IsCheckSoulMax(/*percent=*/50) || port.IsCheckSoulSave()) && port.IsChectSoulLvMax(aid);
    };
    const auto& front = selectArtifact;
    redTab->dot = front && std::ranges::any_of(port.queue, [&](const auto& other) {
        return other->aid != front->aid && (hasWork(other->aid) || hasSoul(other->aid) || hasWish(*other));
    });
    UpdateRedActive(Slots - 1, front && hasWork(front->aid));
    UpdateRedActive(Soul - 1, front && hasSoul(front->aid));
    UpdateRedActive(Wishes - 1, front && hasWish(*front));
}

void SuperEquipController::UpdateRedMessage()
{
    for (const char* name : { "artifact/wish", "artifact/upgrade", "artifact/input", "artifact/active", "artifact" })
        DataPort::redMessage->UpdateMessageByName(name);
}

// ---- Effects ----

void SuperEquipController::SuperEquipSoulUp()
{
    templates.Make("ArtifactRise", *rectSuperEquip[static_cast<size_t>(selectIndex)]);
    world.Get<audio::Mixer>().Play("HeroExpUp");
}

void SuperEquipController::SuperEquipSoulUpSp(const std::string& num)
{
    SuperEquipSoulUp();
    templates.Make<SuperEquipEffUp>("SuperEquipEffUp", *rectSuperEquip[static_cast<size_t>(selectIndex)])->SetText(num);
}
