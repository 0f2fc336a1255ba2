#include "ui/mainscreen/freeboxbtn.h"

#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/settings.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(FreeBoxBtn, FreeBox, obj_eff, txt_number, UpdateTime, OnClick)

namespace {

const Ptr<User_box_free>& Draws() { return DataPort::box->user_Box_Free; }

}

void FreeBoxBtn::OnStart()
{
    DataPort::box->onValueChangedFree.Add(*this, &FreeBoxBtn::FreeBoxHandle);
    DataPort::user->onValueChanged.Add(*this, &FreeBoxBtn::FreeBoxHandle); // a new level may unlock the free draws
    FreeBoxHandle();
}

/// Shows how many free draws the player has or, if there are none, the time until the next one in the place of the button's name.
void FreeBoxBtn::FreeBoxHandle()
{
    if (!Draws())
        return;
    FreeBox->Shown(OpenFunc::IsOpen(m免费召唤));
    const bool hasAny = Draws()->num > 0;
    obj_eff->Shown(hasAny);
    txt_number->Shown(hasAny);
    txt_number->text = std::to_string(Draws()->num);
    if (hasAny)
        FreeBox->text = M::Language::DebugGet(50128); // "Free draw"
    CancelLater("UpdateTime");
    if (DataPort::BaseInit && Draws()->num < DataPort::BaseInit->box_maxlimit)
        Repeat(0, 1, "UpdateTime");
}

/// Shows the time until the next free draw. When it is over, requests the draw from the server, at most once a second.
void FreeBoxBtn::UpdateTime()
{
    const int32_t left = Draws()->st + DataPort::BaseInit->box_recoverytime - Singleton::Instance()->curServerTime();
    if (Draws()->num < 1)
        FreeBox->text = left < 0 ? M::Language::DebugGet(19077) : Func::dateFormat("xx:xx:xx", left); // "Free draw!"
    if (left >= 0 || world.clock.RealNow() - askedAt_ < 1)
        return;
    askedAt_ = world.clock.RealNow();
    CancelLater("UpdateTime");
    Request("BoxFree.init").Quietly().Send(*this);
}

void FreeBoxBtn::OnClick()
{
    if (Draws()->num > 0)
        MainController::OpenUI("ChouCard", { .data = 1 }); // makes the free draw at once
    else
        above::notices->Say(M::Language::DebugGet(4011)); // "The next free draw comes when the countdown ends."
}
