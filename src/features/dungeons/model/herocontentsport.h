#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_copyactivity_famous;
struct User_copyactivity_famous_show;

/// The challenges by famous heroes, one for each day.
class HeroContentsPort : public Port {
public:
    HeroContentsPort();

    void Load(const json::value& value);
    void LoadShow(const json::value& value);

    Signal<> onValueChanged, onValueChangedShow;
    RecordList<User_copyactivity_famous> queue;
    std::vector<Ptr<User_copyactivity_famous_show>> listShow;
};
