#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct Base_area_starBox;
struct User_star_box;

/// The boxes that players get for the stars in a chapter of stages.
class StarBoxPort : public Port {
public:
    void Load(const json::value& value);

    /// Returns the record of a chapter's opened boxes, or null if none was opened.
    Ptr<User_star_box> GetUserStarBoxByCid(int32_t chapter, int32_t copyType) const;
    /// Returns the boxes of a chapter, sorted by the number of stars that they need.
    std::vector<Ptr<Base_area_starBox>> GetBaseStarByCid(int32_t chapter, int32_t copyType) const;
    bool IsOpened(int32_t chapter, int32_t copyType, size_t index) const;
    /// Returns whether the player has enough stars for a box that is still closed.
    bool HasGetStarBox(int32_t chapter, int32_t copyType) const;

    Signal<> onValueChanged;
    RecordList<User_star_box> queue;
};
