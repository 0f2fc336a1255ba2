#include "features/equipment/screens/artifacts/soul.h"

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/equipment/model/souldust.h"
#include "features/equipment/screens/artifacts/superequip.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(SuperEquipGetSoul, txtInfo, txtSoul, txtGetPrice, btnGetPrice, OnClickGet, OnClickVip, OnClickCloseUI)
DESCRIBE(SuperEquipSoul, uiSliderController, superEquipGetSoul, txtProperty1, txtProperty2, txtPropertyUp1, txtPropertyUp2, txtInfoLv,
    txtNeedSoul, txtSoul, addEff, RevertSoul, OnClickAdd, OnPointerDown, OnPointerUp, delayAdd)

using M::Language;

namespace {

/// The attributes that the soul level raises, in the order of the panel.
constexpr std::pair<PropertyField, float Property::*> fields[] { { PropertyField::Hp, &Property::hp },
    { PropertyField::PAtk, &Property::pAtk }, { PropertyField::PDef, &Property::pDef }, { PropertyField::MAtk, &Property::mAtk } };

/// Returns the row of the player's VIP level, which limits the number of souls, or null.
Ptr<Base_vip> Limits() { return DataPort::user->data ? DataPort::vip->SelectFirstBase(DataPort::user->data->vip) : nullptr; }

std::string Text(int32_t number) { return std::to_string(number); }

}

// ---- Saved souls ----

void SuperEquipGetSoul::SetData()
{
    const auto limits = Limits();
    if (!limits || !DataPort::BaseInit)
        return;
    Shown(true);
    const int32_t minutes = DataPort::BaseInit->gainSoulSpeed / 60, saved = DataPort::user->data->saveSoul;
    const auto better = DataPort::vip->SelectFirstBaseSoulSP(limits->soulSP);
    // "Every # minutes, you get # soul dust. VIP #: # instead of #."
    txtInfo->text = better
        ? Language::Get(10025, { Text(minutes), Text(limits->soulSP), Text(better->lv), Text(better->soulSP), Text(limits->soulSP) })
        : Language::Get(10024, { Text(minutes), Text(limits->soulSP) }); // "Every # minutes, you get # soul dust."
    txtSoul->text = Language::Get(10023, { Text(saved), Text(2 * limits->soulMax) }); // "Soul dust kept for you: #/#"
    txtGetPrice->text = std::to_string(SoulDustPrice(saved));
    btnGetPrice->grey = saved < 1;
}

/// Buys the saved souls.
void SuperEquipGetSoul::OnClickGet()
{
    if (DataPort::user->data->saveSoul < 1)
        return;
    Request("Artifact.buyback_soul").Send(*this, [](SuperEquipGetSoul& panel) {
        TipPort::ViewSys(Language::Get(10022)); // "The soul dust is yours."
        panel.SetData();
        DataPort::redMessage->UpdateMessageByName("artifact/input");
        DataPort::redMessage->UpdateMessageByName("artifact");
    });
}

void SuperEquipGetSoul::OnClickVip()
{
    MainController::OpenUI("VIP");
    OnClickCloseUI();
}

void SuperEquipGetSoul::OnClickCloseUI() { Shown(false); }

// ---- The panel ----

void SuperEquipSoul::OnCreate()
{
    DataPort::artifact->onSoulChanged.Add(*this, &SuperEquipSoul::OnSoulChanged);
    DataPort::user->OnValueChanged.Add(*this, &SuperEquipSoul::UpdateUserSoul); // the highest number of souls depends on the VIP level
    superEquipGetSoul->Shown(false);
    Request("Artifact.init").Send(*this);
    Repeat(1, 1, "RevertSoul");
}

/// Adds the souls that the player gets as time passes. Called every second.
void SuperEquipSoul::RevertSoul() { DataPort::artifact->RecoverSoul(); }

/// Updates the panel. While the button is held down, AddSoulRoutine does that.
void SuperEquipSoul::OnSoulChanged()
{
    if (userArtifact && Shown() && isPointUp)
        SetData(userArtifact, /*isShow=*/true);
}

void SuperEquipSoul::SetData(const Ptr<User_artifact>& ua, bool isShow)
{
    Shown(ua && isShow);
    if (!ua || !isShow)
        return;
    Port_Artifact& port = *DataPort::artifact;
    userArtifact = ua;
    curBaseSoul = port.SelectFirstBaseSoul(ua->aid, ua->slv);
    nextBaseSoul = port.SelectFirstBaseSoul(ua->aid, ua->slv + 1);
    const float sp = curBaseSoul ? curBaseSoul->sp : 1;
    nextBaseSoulSp = port.SelectFirstBaseSoulSp(ua->aid, sp); // the next level with a higher factor
    const std::string lv = Text(ua->slv), factor = values::Shown(sp);
    if (!nextBaseSoul)
        txtInfoLv->text = Language::Get(10010, { lv, factor }); // "Level # (X#), the highest"
    else if (!nextBaseSoulSp)
        txtInfoLv->text = Language::Get(10011, { lv, factor }); // "Level # (X#)"
    else
        txtInfoLv->text = Language::Get(10012, { lv, factor, Text(nextBaseSoulSp->lv) }) // "Level # (X#, from level # "
            + fmt::format("<color=yellow>X{} </color>)", values::Shown(nextBaseSoulSp->sp));
    ShowProperties();
    ShowFed(ua->soul);
    UpdateUserSoul();
}

/// Shows what the soul gives now, and beside it what the next level itself adds: once for the main role, once for the heroes.
void SuperEquipSoul::ShowProperties()
{
    const auto sums = DataPort::artifact->GetArtifactPropertySoul(userArtifact->aid, userArtifact->slv);
    nextAddProperty = nextBaseSoul ? PropertiesOf(nextBaseSoul->property_role, nextBaseSoul->property_pet) : RoleAndHeroes();
    const std::pair<Label&, Label&> columns[] { { *txtProperty1, *txtPropertyUp1 }, { *txtProperty2, *txtPropertyUp2 } };
    for (size_t i = 0; i < 2; ++i) {
        std::vector<std::string> now, gains;
        for (const auto& [field, value] : fields) {
            // "Your ", "Heroes' "
            now.push_back(fmt::format("{}{}:{:.0f}", Language::Get(i == 0 ? 10014 : 10015), Property::GetFieldName(field), sums[i].*value));
            gains.push_back(AddSoulProperty(field, i == 0));
        }
        columns[i].first.Parent()->Shown(!sums[i].ToStringArray("").empty() || !nextAddProperty[i].ToStringArray("").empty());
        columns[i].first.text = values::Join(now, "\n");
        columns[i].second.text = values::Join(gains, "\n");
    }
}

/// Returns what the next soul level itself adds to an attribute, with that level's factor. A higher factor also raises what earlier levels
/// have added, which isn't included. If the level adds nothing, the text is a space, so that the line keeps its height.
std::string SuperEquipSoul::AddSoulProperty(PropertyField field, bool isForRole) const
{
    const auto found = std::ranges::find(fields, field, [](const auto& each) { return each.first; });
    const float value = nextAddProperty[isForRole ? 0 : 1].*found->second;
    return value > 0 ? fmt::format("<color=green>+{}↑</color>", values::Shown(std::round(value * nextBaseSoul->sp * 10) / 10)) : " ";
}

/// Shows how many souls the artifact has got towards its next level.
void SuperEquipSoul::ShowFed(int32_t fed)
{
    const int32_t need = curBaseSoul ? curBaseSoul->soul : 0;
    txtNeedSoul->text = nextBaseSoul ? fmt::format("{}/{}", fed, need) : "";
    uiSliderController->value = need > 0 ? std::clamp(float(fed) / float(need), 0.f, 1.f) : 1;
}

void SuperEquipSoul::UpdateUserSoul()
{
    const auto limits = Limits();
    txtSoul->text = fmt::format("{}{}/{}", Language::Get(10013), DataPort::user->data->soul, limits ? limits->soulMax : 0); // "Soul dust: "
    addEff->Shown(DataPort::artifact->IsCheckSoulSave());
}

void SuperEquipSoul::OnClickAdd() { superEquipGetSoul->SetData(); }

// ---- Giving souls ----

/// Called when the button for giving souls is pressed.
void SuperEquipSoul::OnPointerDown()
{
    counting_.Stop(); // the animation for the last press may still be running
    isCanSoul = DataPort::artifact->IsSoulActived(userArtifact->aid);
    if (!isCanSoul)
        return TipPort::ViewSys(Language::Get(10016)); // "Light all eight points first."
    isPointUp = hasFed_ = false;
    Later(.3, "delayAdd");
}

/// Called when the button has been held for a moment: from now on, souls are given until it is released.
void SuperEquipSoul::delayAdd()
{
    adding = true;
    Start(RequestRoutine());
}

/// Ends the feeding and reports it to the server. A short press feeds once.
void SuperEquipSoul::OnPointerUp()
{
    if (!isCanSoul || isPointUp)
        return;
    if (!hasFed_)
        RequestAddSoul();
    CancelLater("delayAdd");
    isPointUp = true;
    adding = false;
    DataPort::artifact->ReportSoul();
}

/// When the panel is closed, the button counts as released.
void SuperEquipSoul::OnDisable()
{
    if (isPointUp)
        return;
    CancelLater("delayAdd");
    isPointUp = true;
    adding = false;
    DataPort::artifact->ReportSoul();
}

/// Gives the next souls after a short pause.
Routine SuperEquipSoul::RequestRoutine()
{
    if (!adding)
        co_return;
    co_await Seconds(.2);
    if (adding) // otherwise the button has been released during the request
        RequestAddSoul();
}

/// Feeds the artifact once. This repeats itself until the button is released.
void SuperEquipSoul::RequestAddSoul()
{
    if (isPointUp)
        return;
    hasFed_ = true;
    using enum Port_Artifact::SoulStep;
    const float factor = curBaseSoul ? curBaseSoul->sp : 1;
    const auto step = DataPort::artifact->FeedSoul(userArtifact);
    if (step == NoSoul || step == Highest)
        return TipPort::ViewSys(Language::Get(step == NoSoul ? 10017 : 10018)); // "Not enough soul dust.", "It has reached its…"
    if (step == Fed) {
        counting_ = Start(AddSoulRoutine());
        return;
    }
    SetData(userArtifact, /*isShow=*/true);
    if (const auto screen = SuperEquipController::instance()) {
        if (curBaseSoul && curBaseSoul->sp > factor)
            screen->SuperEquipSoulUpSp(fmt::format("X{}", values::Shown(curBaseSoul->sp)));
        else
            screen->SuperEquipSoulUp();
    }
    Start(RequestRoutine());
}

/// Animates the number and the bar, then gives the next souls if the button is still held.
Routine SuperEquipSoul::AddSoulRoutine()
{
    const int32_t spent = DataPort::artifact->SoulSpent();
    int32_t shown = userArtifact->soul - spent;
    for (int i = 0; i < 10; ++i) {
        co_await Seconds(.01);
        ShowFed(shown += spent / 10);
    }
    co_await Seconds(.01);
    ShowFed(userArtifact->soul);
    UpdateUserSoul();
    RequestAddSoul();
}
