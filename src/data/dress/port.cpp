/*
 * Keeps the player's costumes, suits, pieces and current offer up to date from server replies, and
 * answers questions about them. The registration below routes each key of a reply to its loading
 * method, which stores the records and then tells listeners where there is a signal. Suits are not
 * sent by the server but derived here: AddToSuit fills them as costumes arrive, and DelectDress
 * empties them again. Both lists share the same costume objects, so they must change together.
 */
#include "data/dress/port.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dress/records.h"
#include "data/player/port.h"
#include "game/singleton.h"

// Runs before main, when the static variables are initialised. Both spellings of the costume key
// lead to the same method.
static const bool registered = DataPort::dress.Register() && Loads("user_dress", DataPort::dress, &DressPort::Load)
    && Loads("user_dresss", DataPort::dress, &DressPort::Load) && Loads("user_dress_pieces", DataPort::dress, &DressPort::LoadPieces)
    && OnReplyKey("user_dress_discount", [](const json::value& value, const json::object& reply) {
           // The flag lies beside the offer in the reply, not inside it. It is set first, because
           // LoadUserLimit calls listeners that may read it. Without the flag in the reply, the
           // old value stays.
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
        // Costumes without a base row are dropped. The rest of the class relies on this, as it
        // uses BaseDress() without checking for null.
        if (!ListBaseDress.Find(queue.IdOf(row)))
            return;
        // Only new costumes go into a suit; a known one is there already and would be listed
        // twice.
        if (const auto [dress, isNew] = queue.Load(row); isNew)
            AddToSuit(dress);
    });
    User_dress::UpdatePerminentProperty();
    onValueChanged();
}

/// Adds a new costume to its suit. The suit is created with its first costume.
void DressPort::AddToSuit(const Ptr<User_dress>& dress)
{
    const auto row = dress->BaseDress();
    auto suit = GetUserDressSuitId(row->suitId);
    if (!suit)
        suit = suits_.emplace_back(New<User_dress_suit>(dress->uid, row->suitId, row->career));
    suit->dresses->push_back(dress);
}

void DressPort::LoadPieces(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        // The whole record is replaced, so that fields that are missing in the reply get their default values.
        const auto fresh = NewRecord<User_dress_pieces>(row);
        // The content is overwritten, not the pointer, so whoever holds the record sees the new
        // numbers.
        if (const auto pieces = queuePieces.Find(fresh->did))
            *pieces = *fresh;
        else
            queuePieces.Add(fresh);
    });
}

void DressPort::LoadUserLimit(const json::value& value)
{
    Ptr<User_dress_discount> best;
    ForEachRow(value, [&](const json::object& row) {
        const Ptr<User_dress_discount> offer = NewRecord<User_dress_discount>(row);
        // On a tie the first offer stays: of the discounts 2, 5 and 5, the second one wins.
        if (!best || offer->discount > best->discount)
            best = offer;
    });
    // A reply without offers leaves the previous offer in place and calls no listener.
    if (!best)
        return;
    userDressDiscount = best;
    onValueChangedDiscount(userDressDiscount);
}

void DressPort::Destroy()
{
    queue.Clear();
    queuePieces.Clear();
    suits_.clear();
    ListBaseDress.Clear();
    discounts_.Clear();
}

DressPort::Dresses DressPort::GetUserDresses(int32_t career) const
{
    return Where(queue, [&](const User_dress& dress) { return dress.BaseDress()->career == career; });
}

DressPort::Dresses DressPort::GetEquipedUserDresses() const
{
    return Where(queue, [](const User_dress& dress) { return dress.isequip && dress.BaseDress()->isopen == 1; });
}

bool DressPort::IsUserHaveSameDresses(const Base_dress& row) const
{
    const int32_t now = Singleton::Instance()->curServerTime();
    return AnyOf(queue, [&](const User_dress& dress) {
        const auto own = dress.BaseDress();
        // A temporary costume counts until just before its end: with a validtime of 1000 it counts
        // at 999, but not at 1000. A validtime of -1 counts only if the row itself is permanent.
        return own->head == row.head && (own->IsForGood() || (dress.validtime != -1 && now < dress.validtime));
    });
}

bool DressPort::IsOwnedForGood(const Base_dress& row) const
{
    return AnyOf(queue,
        [&](const User_dress& dress) { return dress.isgain && dress.BaseDress()->urlpic == row.urlpic && dress.BaseDress()->IsForGood(); });
}

bool DressPort::IsDressCanBuy(const Base_dress& row) { return row.isPokedex == 0 && DataPort::user->Has("vip") >= row.vip; }

void DressPort::DelectDress(int32_t id)
{
    // The did takes precedence; the id of the record is tried only if no costume has this did.
    auto dress = queue.Find(id);
    if (!dress)
        dress = First(queue, [&](const User_dress& each) { return each.id == id; });
    if (!dress)
        return;
    // The local pointer keeps the costume alive after its removal from the queue, so that it can
    // still be found in the suits.
    queue.Remove(dress->did);
    for (const auto& suit : suits_)
        std::erase(*suit->dresses, dress);
    // A suit exists only while it has a costume, so IsContainDressSuitId turns false with the last
    // one.
    std::erase_if(suits_, [](const auto& suit) { return suit->dresses->empty(); });
    // Must come after the removal, so that the expired costume no longer counts.
    User_dress::UpdatePerminentProperty();
}

DressPort::Suits DressPort::GetUserDressSuits(int32_t career) const
{
    return Where(suits_, [&](const User_dress_suit& suit) { return suit.carrer == career; });
}

DressPort::Suits DressPort::GetIsCollectedUserDressSuits() const
{
    return Where(suits_, [](const User_dress_suit& suit) { return suit.IsCollected(); });
}

Ptr<User_dress_suit> DressPort::GetUserDressSuitId(int32_t dsid) const
{
    return First(suits_, [&](const User_dress_suit& suit) { return suit.dsid == dsid; });
}

int32_t DressPort::GetDressPieces(std::string_view head) const
{
    const auto pieces = head.empty() ? nullptr : queuePieces.Find(values::ParseInt(head));
    return pieces ? pieces->num : 0;
}

// A gain_merge of -1 means that the costume can't be made from pieces. Without this test, a player
// with 0 pieces would pass, as 0 >= -1.
bool DressPort::IsReadyToMerge(const Base_dress& row) const { return row.gain_merge != -1 && GetDressPieces(row.head) >= row.gain_merge; }

bool DressPort::IsShowDressDiscount() const
{
    return userDressDiscount && Singleton::Instance()->curServerTime() < userDressDiscount->limittime;
}
