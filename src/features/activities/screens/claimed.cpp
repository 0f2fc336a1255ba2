#include "features/activities/screens/claimed.h"

#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"

void ShowClaimed(const json::object& reply)
{
    for (const char* key : { "show_awards", "addWards" })
        if (const json::value* awards = reply.if_contains(key))
            return TipPort::ViewAwardList(values::TextForm(*awards));
}
