/*
 * Merges rows of star parts into the queue and tells listeners.
 */
#include "features/heroes/model/petstarport.h"

#include "data/ports/loads.h"
#include "data/records/item.h"

static const bool known = DataPort::petStar.Register() && Loads("user_pet_star_item", DataPort::petStar, &PetStarPort::Load);

void PetStarPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (const auto [part, isNew] = queue.Load(row); isNew)
            onNewItem(part);
    });
    // Fires once after all rows, even if none was new.
    onValueChanged();
}
