#include "data/dungeons/starboxport.h"

#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "platform/values/lists.h"

static const bool registered = DataPort::starBox.Register() && Loads("user_star_box", DataPort::starBox, &StarBoxPort::Load);

void StarBoxPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

Ptr<User_star_box> StarBoxPort::GetUserStarBoxByCid(int32_t chapter, int32_t copyType) const
{
    return First(queue, [&](const User_star_box& boxes) { return boxes.chapter == chapter && boxes.copyType == copyType; });
}

std::vector<Ptr<Base_area_starBox>> StarBoxPort::GetBaseStarByCid(int32_t chapter, int32_t copyType) const
{
    return Where(Rows<Base_area_starBox, "star">().All(),
        [&](const Base_area_starBox& row) { return row.chapter == chapter && row.copyType == copyType; });
}

bool StarBoxPort::IsOpened(int32_t chapter, int32_t copyType, size_t index) const
{
    const auto boxes = GetUserStarBoxByCid(chapter, copyType);
    const std::string_view state = boxes ? values::Entry(boxes->openBox, index) : "";
    return !state.empty() && state != "0";
}

// Only the first closed box is checked, since the later ones need more stars.
bool StarBoxPort::HasGetStarBox(int32_t chapter, int32_t copyType) const
{
    const auto boxes = GetBaseStarByCid(chapter, copyType);
    for (size_t i = 0; i < boxes.size(); ++i)
        if (!IsOpened(chapter, copyType, i))
            return DataPort::copy->GetAllStar(chapter, copyType) >= boxes[i]->star;
    return false;
}
