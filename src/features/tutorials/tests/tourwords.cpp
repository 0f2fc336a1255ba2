#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/tutorials/model/teachstepmanage.h"
#include "features/tutorials/screens/spotlight.h"
#include "testing/run.h"
#include "ui/framework/views/uiview.h"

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

void TouchMiddle(tour::Run& run)
{
    const glm::vec2 middle = run.TheUi().OnScreen().Middle();
    run.TheUi().Down(0, middle);
    run.TheClient().Pass(0.05);
    run.TheUi().Up(0, middle);
}

/// Wins the fight that the lessons have led to, and goes back to the town.
void Fight(tour::Run& run)
{
    run.Do({ "step", "3" });
    run.Do({ "slay", "90" });
    run.Do({ "won", "30" });
    run.Do({ "wait", "btnR1", "30" });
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
        else if (!PressTarget(run))
            TouchMiddle(run); // what shows waits to be seen
        client.Pass(1);
    }
}

/// Presses it, or closes what lies over it.
void PressOrClose(tour::Run& run, const std::string& id)
{
    try {
        run.TheUi().Click(id);
    } catch (const std::runtime_error&) {
        run.Do({ "back" });
    }
}

/// Closes what lies over the town, or goes on with the story.
void GoOn(tour::Run& run, int& idle)
{
    const std::vector<Ref<UIView>> views = run.TheUi().object->FindAll<UIView>();
    if (!Shows(run, "Main") || (!views.empty() && views.back()->object->name != "Main"))
        return run.Do({ "back" });
    // A mission that can't go on now leaves the others, and tomorrow there is new stamina.
    const int row = idle++ % 3 + 1;
    if (idle % 12 == 0)
        return run.Do({ "later", "1d" });
    const std::string mission = fmt::format("MissionMainList[{}]", row);
    if (Shows(run, mission.c_str()))
        PressOrClose(run, mission);
}

/// Somebody who goes where the story and the guides lead, until they have that level.
void Live(tour::Run& run, const tour::Args& args)
{
    const int32_t until = int32_t(args.Number(0));
    int idle = 0;
    for (int32_t last = 0, tries = 0; DataPort::user->Lv() < until; ++tries) {
        if (std::exchange(last, DataPort::user->Lv()) != DataPort::user->Lv())
            tries = 0;
        if (tries > 150)
            throw std::runtime_error(fmt::format("nothing leads on from level {}; {}", last, run.Shown()));
        if (Shows(run, "gameRunningTimeText")) {
            run.Do({ "win" });
            run.Do({ "wait", "btnR1", "30" });
            run.Click(run.FindText("Next floor") ? "Back" : "btnR1"); // the tower would go on by itself
            run.Do({ "wait", "Main", "60" });
            idle = 0;
        } else if (Shows(run, "PlotTalk") || Shows(run, "NpcTalkV2"))
            run.Do({ "listen" });
        else if (Shows(run, "txtGoOn"))
            run.Click("txtGoOn");
        else if (Shows(run, "TipDialog"))
            PressOrClose(run, "TipDialog/btnEnter");
        else if (Shows(run, "ReadyFightV2") || Shows(run, "FormationV2"))
            PressOrClose(run, "btnFight");
        else if (!PressTarget(run))
            GoOn(run, idle);
        run.TheClient().Pass(1);
    }
}

const tour::Words words { { "live LEVEL", "goes where the story and the guides lead, and wins all fights, until that level", Live },
    { "follow [STAGE]", "does what the forced tutorial points at, up to that stage or to its end", Follow } };

}
