#include "features/dress/model/dressport.h"

#include "data/ports/loads.h"
#include "data/records/dress.h"

static const bool known = DataPort::dress.Register() && Loads("user_dress", DataPort::dress, &DressPort::Load)
    && Loads("user_dresss", DataPort::dress, &DressPort::Load) && Loads("user_dress_pieces", DataPort::dress, &DressPort::LoadPieces)
    && OnReplyKey("user_dress_discount", [](const json::value& value, const json::object& reply) {
           if (const json::value* shows = reply.if_contains("update_dress_discount"))
               DataPort::dress->bUpgradeShow = values::Bool(*shows);
           DataPort::dress->LoadUserLimit(value);
       });

DressPort::DressPort()
    : queue(&User_dress::did)
    , queuePieces(&User_dress_pieces::did)
{
}

void DressPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (ListBaseDress.Find(queue.IdOf(row)))
            queue.Load(row);
    });
    User_dress::UpdatePerminentProperty();
    onValueChanged();
}

void DressPort::LoadPieces(const json::value& value) { queuePieces.Load(value); }

void DressPort::LoadUserLimit(const json::value& value)
{
    Ptr<User_dress_discount> best;
    ForEachRow(value, [&](const json::object& row) {
        const Ptr<User_dress_discount> offer = NewRecord<User_dress_discount>(row);
        if (!best || offer->discount > best->discount)
            best = offer;
    });
    if (!best)
        return;
    userDressDiscount = best;
    onValueChangedDiscount(userDressDiscount);
}

void DressPort::Destroy()
{
    queue.Clear();
    queuePieces.Clear();
    ListBaseDress.Clear();
}

int32_t DressPort::WornSuit() const
{
    for (const auto& dress : GetUserDresses())
        if (dress->isequip && dress->BaseDress())
            return dress->BaseDress()->suitId;
    return 0;
}
