#include "ui/framework/views/tabcontroller.h"

#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "platform/ui/above.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/uiview.h"

DESCRIBE(TabController, pages, titles, clickCB)

namespace {

bool IsLocked(const Widget& tab)
{
    const auto lock = tab.object->Find<OpenFunc>();
    return lock && lock->Enabled() && !OpenFunc::IsOpen(lock->btnType);
}

}

/// Shows the page of the selected tab, unless the screen has selected one already, perhaps with data for that page.
void TabController::OnStart()
{
    if (!hasBegun_)
        OnSwitchTab(Chosen());
}

std::vector<Widget*> TabController::Buttons() const
{
    std::vector<Widget*> buttons;
    std::ranges::copy_if(Kids(), std::back_inserter(buttons), [](Widget* kid) { return dynamic_cast<Button*>(kid) != nullptr; });
    return buttons;
}

void TabController::OnSwitchTab(int32_t index)
{
    hasBegun_ = true;
    curIndex_ = index; // even if the tab is locked; see curIndex()
    const auto buttons = Buttons();
    if (size_t(index) < buttons.size() && IsLocked(*buttons[size_t(index)]))
        return;
    Chosen(index);
    ShowPage(index);
    clickCB(index);
}

void TabController::Press(int32_t index)
{
    const auto buttons = Buttons();
    if (size_t(index) >= buttons.size() || IsLocked(*buttons[size_t(index)]))
        return;
    buttons[size_t(index)]->click();
    OnSwitchTab(index);
}

/// Shows the elements that belong to the tab, hides those of the others, and sets the title.
void TabController::ShowPage(int32_t index)
{
    const auto screen = Above<UIView>(*this);
    if (!screen)
        return;
    for (const auto& element : screen->object->FindAll<Widget>(Look::Everywhere))
        if (const auto page = std::ranges::find(pages, element->object->name); page != pages.end())
            element->Shown(page - pages.begin() == index);
    if (const auto bar = MainTopBtn::instance(); bar && size_t(index) < titles.size())
        bar->setTitleName(screen->object->name, M::Language::DebugGet(titles[size_t(index)]));
}

void TabController::OnClickInside(Widget& clicked)
{
    if (const int32_t index = IndexOf(clicked); index >= 0)
        OnSwitchTab(index);
}

void TabController::hide(int32_t index)
{
    Buttons().at(size_t(index))->Shown(false);
    OnSwitchTab(index == 0 ? 1 : 0);
}

void TabController::show(int32_t index) { Buttons().at(size_t(index))->Shown(true); }
