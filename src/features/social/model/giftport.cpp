#include "features/social/model/giftport.h"

#include "data/base/loads.h"
#include "data/social/records.h"

static const bool registered = DataPort::gift.Register() && Loads("user_gift", DataPort::gift, &GiftPort::Load);

GiftPort::GiftPort()
    : queue(&User_gift::iid)
{
}

void GiftPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (const auto [gift, isNew] = queue.Load(row); !isNew)
            onValueChanged(gift);
    });
}
