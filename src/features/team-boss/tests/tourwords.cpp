#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "testing/run.h"

// Words for tours about the rooms of the team boss.

namespace {

const tour::Words words {
    { "learning", "as if the player were in the last stage of the forced tutorial",
        [](tour::Run&, const tour::Args&) { DataPort::user->data->teachID = 16; } },
};

}
