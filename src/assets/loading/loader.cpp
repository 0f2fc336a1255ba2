#include "assets/loading/loader.h"

#include "assets/loading/loadprogressui.h"
#include "core/theworld.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"

DESCRIBE(Loader, loaderObj, wheel, loaderTextObj)

namespace {

constexpr double quiet = 1.5; // seconds until the loader becomes visible

Ref<Loader> instance;

}

void Loader::Show()
{
    if (!instance)
        if (const Ref<GameObject> place = TheWorld().Find("canvasBusy"))
            templates.Make("ServerWait", *place->transform);
    if (instance)
        instance->setAfterTimeShow();
}

void Loader::Hide()
{
    if (instance)
        instance->object->Active(false);
}

bool Loader::isloading() { return instance && instance->object->Active(); }

void Loader::OnCreate()
{
    instance = *this;
    world.tweens.To(*wheel, &Widget::turn, 360.f, 1.2).With(Ease::Linear).Real().Loop(Tween::Forever);
}

/// Makes the loader visible after a while. The routine is started again, because the previous one has ended if the object was deactivated.
void Loader::setAfterTimeShow()
{
    object->Active(true);
    loaderObj->Shown(false);
    waits_.Stop();
    waits_ = Start(setShowLoader());
}

Routine Loader::setShowLoader()
{
    co_await RealSeconds(quiet);
    loaderObj->Shown(true);
    loaderTextObj->Shown(LoadProgressUI::showLoad);
}
