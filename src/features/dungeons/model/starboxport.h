#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_star_box;

/// The boxes for the stars of a chapter.
class StarBoxPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_star_box> queue;
};
