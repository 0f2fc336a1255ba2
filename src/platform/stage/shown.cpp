#include "platform/stage/shown.h"

#include "platform/stage/set.h"
#include "platform/world.h"

namespace stage {

namespace {

struct Last {
    explicit Last(World&) { }

    Ref<Set> set;
};

}

Ref<Set> ShownIn(World& world)
{
    Ref<Set>& last = world.Get<Last>().set;
    if (!last || !last->object->ActiveInScene())
        last = world.Find<Set>();
    return last;
}

}
