#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct Base_area_starBox;
struct User_star_box;

/// The boxes for the stars of a chapter.
class StarBoxPort : public Port {
public:
    void Load(const json::value& value);

    /// Null while no box of the chapter was opened.
    Ptr<User_star_box> GetUserStarBoxByCid(int32_t chapter, int32_t copyType) const;
    /// The boxes of a chapter; the one that needs the fewest stars is the first.
    std::vector<Ptr<Base_area_starBox>> GetBaseStarByCid(int32_t chapter, int32_t copyType) const;
    bool IsOpened(int32_t chapter, int32_t copyType, size_t index) const;
    /// Returns whether the player has enough stars for a box that is still closed.
    bool HasGetStarBox(int32_t chapter, int32_t copyType) const;

    Signal<> onValueChanged;
    RecordList<User_star_box> queue;
};
