#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/tutorials/model/teachstepmanage.h"
#include "features/tutorials/screens/spotlight.h"
#include "testing/run.h"

namespace {

bool Shows(tour::Run& run, const char* id) { return bool(run.TheUi().Find(id)); }

/// Presses what the light falls on, if there is something.
bool PressTarget(tour::Run& run)
{
    Ui& ui = run.TheUi();
    for (const Ref<Spotlight>& light : ui.object->FindAll<Spotlight>()) {
        const Ref<Widget> target = light->Shown() && light->alpha > 0 ? light->Target() : nullptr;
        if (!target)
            continue;
        const glm::vec2 at = target->OnScreen().Middle();
        ui.Down(0, at);
        run.TheClient().Pass(0.05);
        ui.Up(0, at);
        return true;
    }
    return false;
}

/// Wins the fight that the lessons have led to, and goes back to the town.
void Fight(tour::Run& run)
{
    run.Do({ "step", "3" });
    run.Do({ "slay", "90" });
    run.Do({ "won", "30" });
    run.Do({ "wait", "FEVictoryCommon", "30" });
    run.Click("btnR1");
    run.Do({ "wait", "Main", "60" });
}

/// Somebody who does what the forced tutorial says, and nothing else.
void Follow(tour::Run& run, const tour::Args& args)
{
    Client& client = run.TheClient();
    const int32_t until = int32_t(args.Number(0, 17));
    const auto stage = [] { return DataPort::user->data->teachID; };
    double moved = client.world.clock.RealNow();
    for (int32_t last = stage(); stage() < until;) {
        if (std::exchange(last, stage()) != stage())
            moved = client.world.clock.RealNow();
        if (client.world.clock.RealNow() - moved > 240)
            throw std::runtime_error(fmt::format("the lessons don't go on from {}; {}", stage(), run.Shown()));
        if (Shows(run, "gameRunningTimeText"))
            Fight(run);
        else if (Shows(run, "PlotTalk") || Shows(run, "NpcTalkV2"))
            run.Do({ "listen" });
        else if (Shows(run, "txtGoOn"))
            run.Click("txtGoOn");
        else
            PressTarget(run);
        client.Pass(1);
    }
}

const tour::Words words { { "follow [STAGE]", "does what the forced tutorial points at, up to that stage or to its end", Follow } };

}
