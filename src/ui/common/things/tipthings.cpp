#include "data/activities/planrows.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/herostarinfo.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "game/uiviewname.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

// Selects the tip for a thing by its class.

namespace {

template <class... Kinds>
bool IsOneOf(const Any& data)
{
    return (data.Is<Kinds>() || ...);
}

/// Returns the table row of a hero, which is given by that row or by a record.
Ptr<Base_pet> HeroOf(const Any& data)
{
    const Ptr<User_pet> record = data.Record<User_pet>();
    return record ? record->BasePet() : data.Record<Base_pet>();
}

bool IsUsable(const Ptr<User_item>& item)
{
    const Ptr<Base_item> row = item->BaseItem();
    return row && row->IsUsable();
}

/// The tip for a thing, and the argument with which it opens.
struct TipOf {
    const char* view = nullptr;
    Any data;
};

/// Returns the tip for a thing, or none for things without a tip, such as main roles.
TipOf FindTip(const Any& data)
{
    if (data.Is<User_item>() && IsUsable(data.Record<User_item>()))
        return { UIViewName::TIP_USEGET, data };
    if (IsOneOf<User_equip, Base_equip>(data))
        return { UIViewName::TIP_Equip, data };
    if (IsOneOf<User_pet, Base_pet>(data))
        return HeroOf(data) && HeroOf(data)->lead ? TipOf() : TipOf { UIViewName::TIP_ITEM, data };
    if (data.Is<User_dress>())
        return { UIViewName::TIP_ITEM, data.Record<User_dress>()->BaseDress() };
    if (data.Is<User_dress_pieces>())
        return { UIViewName::TIP_ITEM, data.Record<User_dress_pieces>()->GetDressChip() };
    if (IsOneOf<User_item, Base_item, Base_plan_egg_item, User_rune, Base_rune, User_equip_chip, Base_equipChip, Base_dress,
            Base_dress_chip, User_ride_chip, Base_RideChip, Base_ride, Base_gem, std::string>(data))
        return { UIViewName::TIP_ITEM, data };
    return {};
}

}

void TipPort::ViewData(Any data, Loaded loaded)
{
    if (data.Is<Base_pet_star_item>()) {
        const auto part = New<TipHeroStarInfoVO>(TipHeroStarInfoVO::Row, data.Record<Base_pet_star_item>());
        MainController::OpenUI(UIViewName::HEROSTARINFO, { .parent = MainController::ContainerFrontTop(), .data = part });
    } else if (const TipOf tip = FindTip(data); tip.view) {
        OpenTip(tip.view, tip.data, tipCanvasTf(), std::move(loaded));
    }
}

void TipPort::ViewItem(Any data, Loaded loaded)
{
    const bool isHero = IsOneOf<User_pet, Base_pet>(data);
    if (IsOneOf<User_item, Base_item, Base_plan_egg_item>(data) || (isHero && !(HeroOf(data) && HeroOf(data)->lead)))
        OpenTip(UIViewName::TIP_ITEM, std::move(data), tipCanvasTf(), std::move(loaded));
}

void TipPort::ShowTipAll(Any data)
{
    if (IsOneOf<Base_equip, User_equip, Base_rune, User_rune>(data))
        ViewEquipOrProp(std::move(data));
    else
        ViewGetOrUse(std::move(data));
}
