#include "features/activities/screens/claimed.h"

#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"

void ShowAdded(const json::object& reply)
{
    if (const json::value* awards = reply.if_contains("addWards"))
        TipPort::ViewAwardList(values::TextForm(*awards));
}

void ShowClaimed(const json::object& reply)
{
    if (const json::value* awards = reply.if_contains("show_awards"))
        return TipPort::ViewAwardList(values::TextForm(*awards));
    ShowAdded(reply);
}
