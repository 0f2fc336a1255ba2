#include "features/dress/screens/dressupcontroller.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dress/dresstable.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/heroes/mainroleopenvo.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dress/screens/dressupsave.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(DressUpController, modelRole, tabController, dressController, suits, rides, txtProperty, effects, ChangePage, OnClickBtnReset)

constexpr int32_t suitPage = 5, mountPage = 6; // the pages with smaller numbers list costumes for one part of the body each

/// If the player leaves this screen with a button of the title bar, he is asked first whether to keep the new look.
static const bool asks = MainTopBtn::OnLeaving([](MainTopBtn::Way, std::function<void()> goOn) {
    return DressUpController::Instance && DressUpController::Instance->OnBeforeLeave(std::move(goOn));
});

/// The fitting room itself opens only with data. Without any, the page for costumes in the main role's window does.
static const bool leads = MainController::OnOpening("DressUp", [](std::string& viewName, OpenOptions& options) {
    if (options.data)
        return true;
    viewName = "HeroUpgradeMainRole";
    options.data = MainRoleOpenVo::GetOpenList({ MainRoleOpenType::DRESS_UP });
    return true;
});

void DressUpController::OnCreate()
{
    UIViewController::OnCreate();
    Instance = *this;
    rides->pick.Add(*this, &DressUpController::OnPickMount);
}

/// Begins with the look that the main role has now.
void DressUpController::OnBeforeShow()
{
    const Ptr<User_pet> role = DataPort::user->Role();
    lsEquipedDressOri_.clear();
    for (const auto& dress : role->UserDresses())
        if (dress->BaseDress()->sex == role->BasePet()->sex)
            lsEquipedDressOri_.push_back(dress->BaseDress());
    lsEquipedDress_ = lsEquipedDressOri_;
    modelRole->Data(role);
    Ride(nullptr);
    UpdateProperty();
    tabController->OnSwitchTab(currentPage_ - 1);
    ChangePage(currentPage_);
}

void DressUpController::UpdateUIData()
{
    ShowList();
    UpdateProperty();
}

void DressUpController::ChangePage(int32_t part)
{
    currentPage_ = part;
    dressController->ScrollTo(/*offset=*/0, /*seconds=*/0);
    ShowList();
}

/// Shows the page: costumes for one part of the body, suits or mounts.
void DressUpController::ShowList()
{
    const auto row = DataPort::user->Role()->BasePet();
    suits->Shown(currentPage_ == suitPage);
    rides->Shown(currentPage_ == mountPage);
    dressController->Shown(currentPage_ < suitPage);
    if (currentPage_ == mountPage)
        return ShowMounts();
    if (currentPage_ == suitPage) {
        suits->Rows(Rows<Base_dress_suit>().All());
        return suits->ReloadData();
    }
    dataList_ = Where(DataPort::dress->ListBaseDress.All(), [&](const Base_dress& dress) {
        return dress.part == currentPage_ && dress.isopen == 1 && dress.sex == row->sex
            && (dress.career == 0 || dress.career == row->career);
    });
    dressController->Rows(dataList_);
    dressController->ReloadData();
}

/// Lists the player's mounts, then the first form (grade 1) of all others.
void DressUpController::ShowMounts()
{
    std::vector<Ptr<Base_ride>> rows;
    for (const auto& ride : DataPort::ride->GetUserRides(/*includeSpecial=*/false))
        rows.push_back(ride->BaseRide());
    for (const auto& row : DataPort::ride->ListBase.All())
        if (row->grade == 1 && !DataPort::ride->HasMount(*row))
            rows.push_back(row);
    rides->Rows(rows);
    rides->ReloadData();
}

/// Shows the figure on the chosen mount, or on foot if it was on that mount. If the player doesn't have the mount, a notice tells how to
/// get it.
void DressUpController::OnPickMount(int32_t row)
{
    const auto mount = rides->Rows().at(size_t(row)).Record<Base_ride>();
    if (DataPort::ride->IsContainRideId(mount->id))
        Ride(ride_ == mount ? nullptr : mount);
    else
        TipPort::ViewSys(mount->getway);
}

/// Shows the figure on a mount, or on foot if `mount` is null.
void DressUpController::Ride(const Ptr<Base_ride>& mount)
{
    constexpr float onFoot = 2, mounted = 3.1f; // height of the visible area in metres
    const auto ridden = DataPort::user->Role()->UserRide();
    ride_ = mount && ridden && ridden->rid == mount->id ? nullptr : mount;
    modelRole->tall = mount ? mounted : onFoot;
    modelRole->SetRideByBaseRide(mount);
}

bool DressUpController::IsDressEquiped(int32_t did) const
{
    return AnyOf(lsEquipedDress_, [&](const Base_dress& row) { return row.id == did; });
}

bool DressUpController::IsDressSuitEquip(int32_t dsid) const
{
    return AnyOf(lsEquipedDress_, [&](const Base_dress& row) { return row.suitId == dsid; });
}

/// Tries a costume on, in place of another one for the same part of the body.
void DressUpController::Wear(const Ptr<Base_dress>& row)
{
    if (!IsDressEquiped(row->id)) {
        std::erase(lsEquipedDress_, DressRules::OfPart(lsEquipedDress_, row->part));
        lsEquipedDress_.push_back(row);
    }
    modelRole->SetDress(row);
}

void DressUpController::TakeOff(const Ptr<Base_dress>& row)
{
    std::erase_if(lsEquipedDress_, [&](const auto& each) { return each->id == row->id; });
    modelRole->SetDress(row->part);
}

void DressUpController::OnClickOneKeyDressSuit(const DressRules::Look& list)
{
    for (const auto& row : list)
        Wear(row);
    templates.Make("DressUpEffect", *effects);
    world.Get<audio::Mixer>().Play("DressOn");
    ShowList();
}

void DressUpController::OnClickOneKeyUndressSuit(const DressRules::Look& list)
{
    for (const auto& row : list)
        TakeOff(row);
    ShowList();
}

/// Takes all costumes off the figure, and shows it without a mount.
void DressUpController::OnClickBtnReset()
{
    OnClickOneKeyUndressSuit(DressRules::Look(lsEquipedDress_));
    Ride(nullptr);
    if (currentPage_ != mountPage) {
        tabController->OnSwitchTab(0);
        ChangePage(DressTable::Head);
    }
    WeakTip::onClickBtnNext(object, "XXOOa"); // an event for which the guide may wait
}

/// Shows the attributes of all permanent costumes, which count even if they aren't worn.
void DressUpController::UpdateProperty()
{
    const Property& given = User_dress::PerminentProperty();
    std::vector<std::string> lines;
    for (const auto& [field, value] :
        { std::pair(PropertyField::Hp, given.hp), { PropertyField::PAtk, given.pAtk }, { PropertyField::PDef, given.pDef } })
        lines.push_back(fmt::format("{} {}", Property::GetFieldName(field), values::Fixed(value, 0)));
    txtProperty->text = values::Join(lines, "   ");
}

bool DressUpController::OnBeforeLeave(std::function<void()> goOn)
{
    if (!object->ActiveInScene() || !isChanged())
        return false;
    DressUpSaveController::CB = std::move(goOn);
    const auto wanted = New<WantedLook>();
    wanted->worn = lsEquipedDressOri_;
    wanted->dresses = lsEquipedDress_;
    if (ride_)
        wanted->rides = { ride_ };
    MainController::OpenUI("DressUpSave", { .data = wanted });
    return true;
}
