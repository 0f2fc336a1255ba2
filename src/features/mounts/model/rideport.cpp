#include "features/mounts/model/rideport.h"

#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/records/ride.h"

static const bool known = DataPort::ride.Register() && Loads("user_ride", DataPort::ride, &RidePort::Load)
    && Loads("user_ride_chip", DataPort::ride, &RidePort::LoadChip) && Loads("user_ride_beast", DataPort::ride, &RidePort::LoadSoul);

void RidePort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (SelectFirstBase(values::ParsedInt(row.at("rid"))))
            queue.Load(row);
    });
    User_ride::UpdatePerminentProperty();
    onValueChanged();
}

void RidePort::LoadChip(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (row.contains("remove"))
            queueChip.Remove(queueChip.IdOf(row));
        else
            newChips.Add(queueChip.Load(row).record);
    });
    onValueChangedChip();
    newChips.End(TipType::ride_chip);
}

void RidePort::LoadSoul(const json::value& value)
{
    queueSoul.Load(value);
    onValueChangedSoul();
}

std::vector<Ptr<User_ride>> RidePort::GetUserRides(bool includeSpecial) const
{
    return Where(queue, [&](const User_ride& ride) { return includeSpecial || !ride.IsHatching(); });
}

void RidePort::Destroy()
{
    queue.Clear();
    queueChip.Clear();
    queueSoul.Clear();
    ListBase.Clear();
    ListBaseBeast.Clear();
}
