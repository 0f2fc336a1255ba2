#include "features/skills/screens/role/herotipproperty.h"

#include "data/records/pet.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(HeroTipProperty, tipPanel, txtCareer, txtName, txtTipProArr, onClickTip, onClickClose)

using M::Language;

void HeroTipProperty::setData(const User_pet& hero)
{
    txtCareer->text = Language::DebugGet(fmt::format("heroes/career{}", std::clamp(hero.curCareer(), 1, 3)));
    txtName->text = hero.IsRole() ? Language::DebugGet(340, { int64_t(hero.lv) }) : hero.BasePet()->name;
    const auto equipped = hero.EquipProperty();
    txtTipProArr->Show(equipped ? *equipped : Property());
}

/// Open it lies in front of everything.
void HeroTipProperty::onClickTip()
{
    const auto front = MainController::ContainerFrontTop();
    if (!front || tipPanel->Shown())
        return onClickClose();
    const layout::Rect place = OnScreen();
    tipPanel->transform->Parent(front, Placement::KeepLocal);
    tipPanel->at = layout::Anchor::Read("top left");
    tipPanel->x = place.x + place.w - tipPanel->w.points;
    tipPanel->y = place.y + place.h + 6;
    tipPanel->Shown(true);
}

void HeroTipProperty::onClickClose()
{
    if (!tipPanel)
        return;
    tipPanel->Shown(false);
    if (!object->IsEnding())
        tipPanel->transform->Parent(object, Placement::KeepLocal);
}
