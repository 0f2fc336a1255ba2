#include "features/mounts/screens/ridetips.h"

#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/mounts/model/ridecosts.h"
#include "features/mounts/screens/rideinfopanel.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipbrief.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/ridemodel.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipRideBuyController, rideInfo, txtProperty, txtValue, slidProperty, txtSkillName, txtSkillInfo, txtSpar, skillIcon, skillRow,
    OnClickBtnBuyRide, OnClickBtnClose, onPointerClickDownSkillIcon, OnHideSkillComCellTip)
DESCRIBE(Tip_GetRide, ride, txtName)

/// Shows a mount that is for sale, with its attributes at the first level in proportion to those at the last one.
void TipRideBuyController::UpdateUI()
{
    constexpr std::pair<PropertyField, float Property::*> shown[] { { PropertyField::Hp, &Property::hp },
        { PropertyField::PAtk, &Property::pAtk }, { PropertyField::PDef, &Property::pDef }, { PropertyField::MAtk, &Property::mAtk } };
    const Ptr<Base_ride>& row = data->ride;
    rideInfo->Data(row);
    User_ride first, last;
    first.rid = last.rid = row->id;
    first.lv = 1;
    last.lv = row->lvMax;
    for (size_t i = 0; i < txtProperty.size() && i < std::size(shown); ++i) {
        const auto& [field, value] = shown[i];
        const float least = first.Property().*value, most = last.Property().*value;
        txtProperty[i]->text = Property::GetFieldName(field);
        txtValue[i]->text = values::Fixed(least, 0);
        slidProperty[i]->value = most > 0 ? least / most : 0;
    }
    txtSpar->text = values::Entry(values::Entry(row->cost, 0, ','), 1, ':');
    ShowSkill();
}

/// Shows the mount's skill, which only few mounts have.
void TipRideBuyController::ShowSkill()
{
    User_ride ride;
    ride.rid = data->ride->id;
    ride.lv = 1;
    const auto skill = data->ride->skillId != 0 ? ride.UserSkill() : nullptr;
    const auto row = skill ? skill->BSkill() : nullptr;
    skillRow->Shown(bool(row));
    txtSkillName->text = row ? row->name : "";
    txtSkillInfo->text = row ? skill->Info() : "";
    if (row)
        skillIcon->src = "icon/skill/" + skill->UrlPic();
}

/// Shows the description of the mount's skill while the player holds its icon.
void TipRideBuyController::onPointerClickDownSkillIcon()
{
    const layout::Rect place = skillIcon->OnScreen();
    TipPort::ViewBriefShow(New<TipBriefVO>(txtSkillName->text, txtSkillInfo->text, glm::vec2(place.Middle().x, place.y)));
}

void TipRideBuyController::OnHideSkillComCellTip() { TipPort::ViewBriefHide(); }

void TipRideBuyController::OnClickBtnBuyRide()
{
    const Ptr<Base_ride> row = data->ride;
    if (!RideCosts::HasSpar(row->cost)) {
        data->OnCostNotEnough ? data->OnCostNotEnough(row) : TipPort::ViewSys(M::Language::DebugGet(172)); // "You can't afford this yet."
        return OnClickBtnClose();
    }
    Request("Ride.Buy", { { "rid", row->id } }).Send(*this, [row](TipRideBuyController& tip, const json::object& reply) {
        TipPort::ShowAwards(reply);
        if (tip.data->OnSucceed)
            tip.data->OnSucceed(row);
        else
            MainController::OpenUI("TipGetRide", { .data = row });
        tip.OnClickBtnClose();
    });
}

void TipRideBuyController::OnClickBtnClose() { MainController::CloseUI("TipRideBuy"); }

void Tip_GetRide::OnStart() { world.Get<audio::Mixer>().Play("RideNew"); }

void Tip_GetRide::UpdateUI()
{
    ride->Data(data);
    txtName->text = Func::ColorQuality(data->name, data->quality);
}
