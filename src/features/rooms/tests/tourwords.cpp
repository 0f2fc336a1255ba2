#include "features/tutorials/model/weaktip.h"
#include "testing/run.h"

// Words about the rooms of the team boss.

namespace {

const tour::Words words {
    { "guided FUNCTION", "as if the guide of that function led the player now: 10201 is the team boss",
        [](tour::Run& run, const tour::Args& args) { run.TheClient().world.Get<WeakTip::News>().jumpOpenFunc = int32_t(args.Number(0)); } },
};

}
