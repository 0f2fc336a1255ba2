#include "ui/mainscreen/challengehub.h"

#include "data/dungeons/challengerows.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/uiview.h"

void ChallengeHub::Enter(Component& screen)
{
    if (const Ref<MainTopBtn> bar = MainTopBtn::instance())
        bar->AddHistory_Back(viewName);
    SetBackName(screen);
}

void ChallengeHub::SetBackName(Component& screen)
{
    const Ref<UIView> view = screen.object->Find<UIView>();
    const std::string name = screen.object->name.substr(0, screen.object->name.find("(Clone)"));
    const auto& modes = Base_exercise::baseList();
    const auto mode = std::ranges::find_if(modes, [&](const auto& row) { return row->jump == name; });
    if (!view || mode == modes.end())
        return;
    view->title = (*mode)->name;
    if (const Ref<MainTopBtn> bar = MainTopBtn::instance())
        bar->setTitleName(name, (*mode)->name);
}
