#include "features/heroes/screens/starparts/herostar.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/gems-items/records.h"
#include "data/heroes/herostarinfo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "features/heroes/screens/starparts/herostarinfo.h"
#include "features/heroes/screens/starparts/herostarscene.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "presentation/effects/smalleffects.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/reddot.h"
#include "ui/common/widgets/spriteeff.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(HeroStarCell, cell, txtLv)
DESCRIBE(HeroStarItemCell, drawObj, cell, redNode)
DESCRIBE(HeroStarPropertyCell, cell, txtName, txt1)
DESCRIBE(
    HeroStar, tabCtrl, bag, sets, total, water, scene, txtNoSet, txtCall, starCellTagers, listEff, OnClickTab, OnClickStar, OnClickReset)

using M::Language;

namespace {

constexpr int32_t places = 6, soul = 17; // soul: the id of the currency that star parts cost
constexpr int32_t brightest = 4; // for more parts of one hero there is no further light effect
constexpr int32_t firstGroup = 0; // tag of the icons that can be dragged to the first place; each place has its own

/// Opens the window that explains a star part.
void Tell(TipHeroStarInfoVO::Type type, const Ptr<User_pet_star_item>& part)
{
    MainController::OpenUI(
        UIViewName::HEROSTARINFO, { .data = New<TipHeroStarInfoVO>(TipHeroStarInfoVO { type, part->BaseData(), part }) });
}

}

// ---- Cells ----

void HeroStarCell::SetData(Ptr<User_pet_star_item> part)
{
    data = std::move(part);
    const auto face = New<CommonCellData>(data);
    face->hideLv = true;
    cell->Data(face);
    txtLv->Shown(data->refine_lv > 0);
    txtLv->text = fmt::format("+{}", data->refine_lv);
}

void HeroStarItemCell::UpdateUI()
{
    cell->Data(New<CommonCellData>(data));
    drawObj->dragEnable = true;
    drawObj->tagCurr = firstGroup + data->BaseData()->pos - 1;
    redNode->SetNodeName(fmt::format("root/petStar/position_{}/ps_{}", data->BaseData()->pos, data->id));
}

void HeroStarItemCell::UpdateUINull()
{
    cell->Data(nullptr);
    drawObj->dragEnable = false;
    redNode->SetNodeName("");
}

void HeroStarPropertyCell::UpdateUI()
{
    const auto hero = DataPort::pet->SelectFirstBase(data->dataBase->pid);
    cell->Data(New<CommonCellData>(hero));
    txtName->text = fmt::format("{}  {}/{}", hero->name, data->num, places);
    txt1->text = TextsOfSet(*hero, data->num, "\n");
}

void HeroStarPropertyCell::OnClick(const Touch&) { MainController::OpenUI("TipHeroStarGroupInfo", { .data = data }); }

// ---- The screen ----

void HeroStar::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::petStar->onValueChanged.Add(*this, &HeroStar::OnChangeValue);
    bag->pick.Add(*this, &HeroStar::OnPick);
    MainTop::SetMoneyTypeDic(soul, /*isAdd=*/true);
}

void HeroStar::OnDestroy() { MainTop::SetMoneyTypeDic(soul, /*isAdd=*/false); }

/// Sets what happens when the player drags parts into the slots or out of them, and shows the worn ones.
void HeroStar::OnBeforeShow()
{
    using Icon = Ref<FollowObjRes>;
    const Ref<HeroStar> self(*this);
    const auto partOf = [](const Icon& icon) { return icon->object->Find<HeroStarCell>()->Data(); };
    const auto setting = New<FollowObjVoSetting>();
    // The icon that the player drags out of the bag shows the part of the cell in which the drag began.
    setting->onNewRes = [](Ref<FollowObjDrag> from, Icon icon) {
        for (Ref<Widget> each = from; each; each = each->Parent()) {
            if (const auto cell = each->object->Find<HeroStarItemCell>())
                return icon->object->Find<HeroStarCell>()->SetData(cell->Data());
        }
    };
    setting->onPutRes = [=](Ref<FollowObjTarget>, Icon icon) { self->Equip(/*isPut=*/true, partOf(icon)); };
    setting->onReplaceRes = [=](Icon icon, Icon) { self->Equip(/*isPut=*/true, partOf(icon)); };
    setting->onRemoveRes = [=](Icon icon) { self->Equip(/*isPut=*/false, partOf(icon)); };
    setting->onClickRes = [=](Icon icon) { self->OnClickWorn(partOf(icon)); };
    for (int32_t i = 0; i < places; ++i)
        FollowObjVo::AddSetting(firstGroup + i, setting);
    playNum = 0;
    hasCalled_ = bool(DataPort::petStar->getPetFight()); // prevents the animation for a hero that was there before
    for (int32_t i = 0; i < places; ++i) {
        const auto worn = DataPort::petStar->GetUserByPosEquip(i + 1);
        worn_[i] = worn ? worn->id : 0;
    }
    tabCtrl->OnSwitchTab(currTab);
    OnChangeValue();
}

void HeroStar::OnAfterHide()
{
    for (int32_t i = 0; i < places; ++i)
        FollowObjVo::RemoveSettingKey(firstGroup + i);
}

/// Plays an effect for parts that were put on since the last update, here or in the window that explains a part.
void HeroStar::ShowChanges()
{
    for (int32_t i = 0; i < places; ++i) {
        const auto worn = DataPort::petStar->GetUserByPosEquip(i + 1);
        const int32_t id = worn ? worn->id : 0;
        if (std::exchange(worn_[i], id) == id || id == 0)
            continue;
        isPut = true;
        AddEffEquip(i + 1);
        world.Get<audio::Mixer>().Play("EquipOn");
    }
}

/// Called when the player's parts have changed: updates the whole screen.
void HeroStar::OnChangeValue()
{
    ShowChanges();
    ShowSlots();
    ShowBag();
    ShowSets();
    ShowHero();
}

/// Shows the worn parts, and marks the slots for which the player has new ones.
void HeroStar::ShowSlots()
{
    for (int32_t i = 0; i < int32_t(starCellTagers.size()); ++i) {
        const auto& slot = starCellTagers[i];
        const auto worn = DataPort::petStar->GetUserByPosEquip(i + 1);
        if (slot->curRes && !worn) {
            std::exchange(slot->curRes, nullptr)->object->Destroy();
        } else if (worn) {
            if (!slot->curRes) {
                const auto icon = templates.Make<HeroStarCell>("HeroStarCell", *slot);
                icon->tag = firstGroup + i;
                icon->SetTarget(slot);
                icon->GoHome();
            }
            slot->curRes->object->Find<HeroStarCell>()->SetData(worn);
        }
        constexpr int32_t fine = 3; // the quality from which unused new parts are marked
        const auto spare = DataPort::petStar->GetUserByPosBase(i + 1, /*includeEquiped=*/false);
        const bool hasBetter
            = std::ranges::any_of(spare, [](const auto& part) { return part->isNew && part->BaseData()->quality >= fine; });
        listEff.at(i)->Shown(worn ? hasBetter : !spare.empty());
    }
}

void HeroStar::ShowBag()
{
    auto parts = DataPort::petStar->GetUserByPosBase(currTab + 1, /*includeEquiped=*/false);
    std::ranges::stable_sort(
        parts, {}, [](const auto& part) { return std::tuple(-part->BaseData()->quality, -part->refine_lv, part->BaseData()->pid); });
    bag->least = parts.empty() ? 0 : 1;
    bag->Rows(parts);
}

/// Shows the bonuses of parts that belong to the same hero, and the sum of all attributes. Plays an effect if a part that was put on has
/// enlarged the largest set. Its size is stored in `playNum`, which ShowHero reads, so this must be called first.
void HeroStar::ShowSets()
{
    const PetStarPort::Parts worn = PetStarPort::GetEquip(DataPort::petStar->GetUserAll());
    PetStarPort::Sets list = PetStarPort::GetEquipProperty(worn);
    std::ranges::stable_sort(list, {}, [](const auto& set) { return std::pair(-set->num, set->data->id); });
    sets->Rows(list);
    txtNoSet->Shown(list.empty());
    total->Show(PetStarPort::GetPropertyAll(worn, StarProperty::Add));
    total->Parent()->Shown(!worn.empty());
    water->Value(float(worn.size()) / float(places));
    int32_t largest = 0;
    for (const auto& set : list)
        largest = std::max(largest, set->num);
    if (isPut && largest > playNum && largest <= brightest)
        scene->onPlayEff(largest);
    isPut = false;
    playNum = largest;
}

/// Shows the hero that supports the player because of the worn parts. If there is none, it shows the shadow of the hero with the most
/// parts.
void HeroStar::ShowHero()
{
    const auto called = DataPort::petStar->getPetFight();
    const auto sets = PetStarPort::GetEquipProperty(PetStarPort::GetEquip(DataPort::petStar->GetUserAll()));
    const auto largest
        = Greatest(sets, [](const HeroStarPropertyCellVO& set) { return set.dataBase->basePet()->callpet > 0 ? set.num : 0; });
    const auto next = largest ? largest->dataBase->basePet() : nullptr;
    const auto row = called ? called->BasePet() : next && next->callpet > 0 ? next : nullptr; // some heroes can't be called by parts
    const bool isNew = called && !hasCalled_;
    hasCalled_ = bool(called);
    txtCall->Shown(bool(row));
    if (row)
        txtCall->text = called             ? Language::DebugGet("heroes/called", { row->name })
            : largest->num >= row->callpet ? Language::DebugGet("heroes/callsabsent", { row->name })
                                           : Language::DebugGet("heroes/callsat", { row->name, int64_t(row->callpet) });
    scene->ShowLasting(called && playNum >= brightest);
    if (called)
        scene->Call(*row, isNew);
    else
        scene->Leave(row);
}

/// Puts a part on, or takes it off.
void HeroStar::Equip(bool putsOn, const Ptr<User_pet_star_item>& part)
{
    Request("PetSatr.equip", { { "type", int(putsOn) }, { "id", part->id } })
        .Send(
            *this,
            [putsOn](HeroStar&) {
                if (!putsOn)
                    return;
                WeakTip::onClickBtnNext({}, "HeroStarBagClick"); // an event that tutorials may wait for
                WeakTip::onClickBtnNext({}, "PutHeroStar");
            },
            &HeroStar::ShowSlots); // if the server refuses the change, the icon returns to its place
}

/// Plays a light effect at one of the six places, which are counted from 1.
void HeroStar::AddEffEquip(int32_t pos)
{
    const auto flash = templates.Make<Sparks>("HeroStarFlash", *starCellTagers.at(pos - 1));
    flash->object->Add<SpriteEff>();
    flash->Burst(40);
}

// ---- Clicks ----

/// A click on a worn part opens the bag with other parts for the same place. If it is open already, the part is explained.
void HeroStar::OnClickWorn(const Ptr<User_pet_star_item>& part)
{
    if (const int32_t page = part->BaseData()->pos - 1; page != currTab)
        return OnClickStar(page);
    Tell(TipHeroStarInfoVO::Inlaid, part);
}

/// Shows the parts in the bag that fit one of the places.
void HeroStar::OnClickTab(int32_t page)
{
    currTab = page;
    ShowBag();
}

void HeroStar::OnClickStar(int32_t page)
{
    tabCtrl->OnSwitchTab(page);
    WeakTip::onClickBtnNext(object, "OpenPetStarBag");
}

/// Explains a part in the bag, which no longer counts as new then.
void HeroStar::OnPick(int32_t row)
{
    const auto part = bag->Rows().at(row).Record<User_pet_star_item>();
    if (part->isNew)
        Request("RedsNew.closePetStar", { { "sid", part->id } }).Quietly().Send(*this, &HeroStar::ShowSlots);
    Tell(TipHeroStarInfoVO::InBag, part);
}

void HeroStar::OnClickReset() { MainController::OpenUI(UIViewName::HEROSTAR_RESET); }
