#include "features/skills/screens/role/herotipproperty.h"

#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(HeroTipProperty, tipPanel, txtCareer, txtName, txtTipProArr, onClickTip, onClickClose)
DESCRIBE(PowerTip, tipInfo, OnTipDown, OnTipUp)

using M::Language;

namespace {

Ref<HeroTipProperty> opened;

/// Hides the tip when another screen opens, as the tip would cover it.
const bool hidesBehindOthers = MainController::OnSwitching([](const std::string&, bool isClosing) {
    if (opened && !isClosing)
        opened->onClickClose();
});

}

void HeroTipProperty::setData(const User_pet& hero)
{
    txtCareer->text = Language::DebugGet(fmt::format("heroes/career{}", std::clamp(hero.curCareer(), 1, 3)));
    txtName->text = hero.IsRole() ? Language::DebugGet(340, { int64_t(hero.lv) }) : hero.BasePet()->name; // "Lv. {0}"
    const auto given = hero.EquipProperty();
    const Property none, &all = given ? *given : none;
    Property::Texts lines;
    for (const auto& [field, value] : { std::pair(PropertyField::Hp, all.hp), std::pair(PropertyField::PAtk, all.pAtk),
             std::pair(PropertyField::PDef, all.pDef), std::pair(PropertyField::MAtk, all.mAtk), std::pair(PropertyField::MDef, all.mDef),
             std::pair(PropertyField::PArP, all.pArP), std::pair(PropertyField::MArP, all.mArP), std::pair(PropertyField::Crit, all.crit),
             std::pair(PropertyField::Tenacity, all.tenacity) })
        lines.emplace_back(Property::GetFieldName(field), fmt::format("{:.0f}", value));
    txtTipProArr->Show(lines);
}

/// Shows the tip above all other widgets.
void HeroTipProperty::onClickTip()
{
    const auto front = MainController::ContainerFrontTop();
    if (!front || tipPanel->Shown())
        return onClickClose();
    const layout::Rect place = OnScreen();
    tipPanel->transform->Parent(front, Placement::KeepLocal);
    const layout::Rect sheet = tipPanel->Parent()->Place(); // on wide screens, it begins beside the edge
    tipPanel->at = layout::Anchor::Read("top left");
    tipPanel->x = place.x + place.w - tipPanel->w.points - sheet.x;
    tipPanel->y = place.y + place.h + 26 - sheet.y; // below the hero's name and level
    tipPanel->Shown(true);
    opened = *this;
}

void HeroTipProperty::onClickClose()
{
    if (!tipPanel)
        return;
    tipPanel->Shown(false);
    if (!object->IsEnding())
        tipPanel->transform->Parent(object, Placement::KeepLocal);
}
