#include "features/shop/model/actionget.h"

#include "data/activities/records.h"
#include "data/base/loads.h"
#include "data/dots/redmessage.h"
#include "data/player/port.h"
#include "data/player/records.h"

static const bool registered
    = DataPort::actionGet.Register() && Loads("user_action_get", DataPort::actionGet, &Port_actionGet::LoadActionGet);

Port_actionGet::Port_actionGet()
{
    if (DataPort::user)
        DataPort::user->OnValueChanged.Add(*this, &Port_actionGet::OnUserChange);
}

void Port_actionGet::LoadActionGet(const json::value& value)
{
    Refresh(userActivityAction, value);
    if (DataPort::redMessage)
        DataPort::redMessage->UpdateMessageByName("actionGet");
}

void Port_actionGet::OnUserChange(const Ptr<User>& user, const json::value& loaded)
{
    const json::object* row = loaded.if_object();
    if (!row || !(row->contains("actGet") || row->contains("actGetTime")))
        return;
    if (!userActivityAction)
        userActivityAction = New<User_actionGet>();
    userActivityAction->Load(user->actGet, user->actGetTime);
}
