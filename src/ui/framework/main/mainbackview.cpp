#include "ui/framework/main/mainbackview.h"

#include "ui/framework/main/maintopbtn.h"

DESCRIBE(MainBackView, title, evt, evtHelp, isBackSave)

void MainBackView::OnEnable()
{
    if (const auto bar = MainTopBtn::instance())
        bar->AddHistory({ /*isView=*/false, object->name, object, title, transform->Parent(), {}, !evtHelp.Bindings().empty() });
}

void MainBackView::OnDisable()
{
    if (const auto bar = MainTopBtn::instance())
        bar->RemoveViewHistory({ .viewName = object->name, .isSave = isBackSave });
}

void MainBackView::keyDownCheck()
{
    if (evt.Bindings().empty())
        object->Destroy();
    else
        evt();
}

void MainBackView::keyDownHelp()
{
    if (!evtHelp.Bindings().empty())
        evtHelp();
}
