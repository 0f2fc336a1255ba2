/*
 * Holds star parts and two signals about their loading.
 */
#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_pet_star_item;

/// The star parts of heroes.
class PetStarPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    // Fires in mid-load, before later rows are in.
    Signal<Ptr<User_pet_star_item>> onNewItem;
    RecordList<User_pet_star_item> queue;
};
