#include "battle/modes/opening/lessonitems.h"
#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/screens/spotlight.h"
#include "features/tutorials/screens/teach.h"
#include "features/tutorials/screens/weaktip.h"
#include "testing/run.h"
#include "town/scene/localrolecreater.h"
#include "ui/framework/views/uiview.h"

namespace {

bool Shows(tour::Run& run, const char* id) { return bool(run.TheUi().Find(id)); }

/// Presses the target of the tutorial's spotlight, and returns whether there was one.
bool PressTarget(tour::Run& run)
{
    Ui& ui = run.TheUi();
    for (const Ref<Spotlight>& light : ui.object->FindAll<Spotlight>()) {
        const Ref<Widget> target = light->Shown() && light->alpha > 0 ? light->Target() : nullptr;
        if (!target)
            continue;
        if (light->Way() != 0) { // the target is further on in a list, which has to be scrolled
            ui.Drag(target->object->name, { -300 * light->Way(), 0 });
            return true;
        }
        const glm::vec2 at = target->OnScreen().Middle();
        ui.Down(0, at);
        run.TheClient().Pass(0.05);
        ui.Up(0, at);
        return true;
    }
    return false;
}

/// Touches the middle of the screen, unless only the town is there: the hero would walk away, perhaps into a portal.
void TouchMiddle(tour::Run& run)
{
    const glm::vec2 middle = run.TheUi().OnScreen().Middle();
    if (run.TheUi().IsFree(middle))
        return;
    run.TheUi().Down(0, middle);
    run.TheClient().Pass(0.05);
    run.TheUi().Up(0, middle);
}

/// Wins the battle to which the tutorial has led, and returns to the town.
void Fight(tour::Run& run)
{
    run.Do({ "step", "3" });
    run.Do({ "slay", "90" });
    run.Do({ "won", "30" });
    run.Do({ "wait", "btnR1", "30" });
    run.Click("btnR1");
    run.Do({ "wait", "Main", "60" });
}

/// Wins any battle, and returns to the town.
void Win(tour::Run& run)
{
    run.Do({ "win" });
    run.Do({ "wait", "btnR1", "30" });
    run.Click(run.FindText("Next floor") ? "Back" : "btnR1"); // in the tower, the other button would start the next battle
    run.Do({ "wait", "Main", "60" });
}

/// Does something that the tutorial doesn't ask for: walks away with the keys, and closes the top window.
void Stray(tour::Run& run)
{
    run.Do({ "key", "W", "0.3" });
    run.Do({ "back" });
    if (Shows(run, "Options")) // The back key has opened the settings, as no window was open.
        run.Do({ "back" });
}

/// Restarts the program.
void ComeBack(tour::Run& run)
{
    run.Do({ "restart" });
    run.Do({ "wait", "btnEnter", "60" });
    run.Click("btnEnter");
    run.Do({ "wait", "Main", "60" });
}

/// Plays the forced tutorial until a stage. With "astray", does other things in between.
void Follow(tour::Run& run, const tour::Args& args)
{
    const int32_t until = int32_t(args.Number(0, 17));
    const bool strays = args.Text(1, "") == "astray";
    const bool leaves = args.Text(1, "") == "leaving";
    const auto stage = [] { return DataPort::user->data->teachID; };
    const auto now = [&run] { return run.TheClient().world.clock.RealNow(); };
    double moved = now();
    int turn = 0, returns = 0;
    for (int32_t last = stage(); stage() < until;) {
        if (std::exchange(last, stage()) != stage()) {
            moved = now();
            returns = 0;
        }
        if (now() - moved > 240 || returns > 30)
            throw std::runtime_error(fmt::format("the lessons don't go on from {}; {}", stage(), run.Shown()));
        if (leaves && !Shows(run, "gameRunningTimeText") && ++turn % 9 == 0) {
            ComeBack(run);
            moved = std::min(moved, now());
            ++returns;
        }
        if (Shows(run, "gameRunningTimeText"))
            Fight(run);
        else if (Shows(run, "PlotTalk") || Shows(run, "NpcTalkV2"))
            run.Do({ "listen" });
        else if (Shows(run, "txtGoOn"))
            run.Click("txtGoOn");
        else {
            if (strays && ++turn % 4 == 0)
                Stray(run);
            if (!PressTarget(run))
                TouchMiddle(run); // Something on the screen waits for a tap.
        }
        run.TheClient().Pass(1);
    }
}

/// Presses a button, or closes the window that covers it.
void PressOrClose(tour::Run& run, const std::string& id)
{
    try {
        run.TheUi().Click(id);
    } catch (const std::runtime_error&) {
        run.Do({ "back" });
    }
}

/// Closes a window that covers the town, or continues with the missions.
void GoOn(tour::Run& run, int& idle)
{
    const std::vector<Ref<UIView>> views = run.TheUi().object->FindAll<UIView>();
    if (!Shows(run, "Main") || (!views.empty() && views.back()->object->name != "Main"))
        return run.Do({ "back" });
    // If a mission can't be continued now, the next one in the list is tried. If none can be continued, a day passes, which brings new
    // stamina, and the player gets the experience of repeated stages.
    const int row = idle++ % 3 + 1;
    if (idle % 9 == 0) {
        run.TheClient().game.Find(run.Account()).Give(fmt::format("exp:{}", 500 * DataPort::user->Lv()));
        return run.Do({ "later", "1d" });
    }
    const std::string mission = fmt::format("MissionMainList[{}]", row);
    if (Shows(run, mission.c_str()))
        PressOrClose(run, mission);
}

/// Plays the missions and follows the guides until the player has this level.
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
            Win(run);
            idle = 0;
        } else if (Shows(run, "PlotTalk") || Shows(run, "NpcTalkV2"))
            run.Do({ "listen" });
        else if (Shows(run, "txtGoOn"))
            run.Click("txtGoOn");
        else if (Shows(run, "TipDialog"))
            PressOrClose(run, "TipDialog/btnEnter");
        else if (!PressTarget(run)) {
            if (Shows(run, "ReadyFightV2") || Shows(run, "FormationV2"))
                PressOrClose(run, "btnFight");
            else
                GoOn(run, idle);
        }
        run.TheClient().Pass(1);
    }
}

/// Wins the current battle, and closes all windows that cover the town.
void ReturnToTown(tour::Run& run)
{
    const auto isInTown = [&run] {
        const auto views = run.TheUi().object->FindAll<UIView>();
        return !views.empty() && views.back()->object->name == "Main";
    };
    for (int tries = 0; tries < 40 && !isInTown(); ++tries) {
        run.TheClient().Pass(1);
        if (Shows(run, "gameRunningTimeText"))
            Win(run);
        else if (Shows(run, "Main"))
            run.Do({ "back" });
    }
}

/// Follows the guide to a function, or the guide with this name, until it ends. Then returns to the town.
void FollowGuide(tour::Run& run, const tour::Args& args)
{
    Client& client = run.TheClient();
    const bool isNamed = std::isalpha(args[0][0]);
    const int32_t function = isNamed ? -1 : int32_t(args.Number(0));
    ReturnToTown(run); // a window with an offer may have opened by itself
    if (isNamed) {
        WeakTip::setVOToStep(args[0]);
    } else {
        WeakTip::setVO(function);
        WeakTip::onClickBtnNext({}, "Main");
    }
    const auto isOn = [&client, function] {
        const Ref<WeakTipOverlay> overlay = client.world.Find<WeakTipOverlay>();
        return overlay && overlay->IsRunning() && WeakTip::jumpOpenFunc() == function;
    };
    if (!isOn())
        throw std::runtime_error("this guide doesn't begin");
    double lit = client.world.clock.RealNow();
    for (int step = 0, presses = 0; isOn();) {
        client.Pass(args.size() > 1 ? 1.5 : 0.5);
        if (args.size() > 1 && ++step < 30)
            run.Do({ "shot", fmt::format("{}{:02}.png", args[1], step) });
        if (++presses > 40)
            throw std::runtime_error(fmt::format("this guide doesn't end; {}", run.Shown()));
        if (Shows(run, "bubble/btnNext"))
            run.Click("bubble/btnNext");
        else if (Shows(run, "bubble/btnMsg"))
            run.Click("bubble/btnMsg");
        else if (!PressTarget(run)) {
            if (client.world.clock.RealNow() - lit > 15)
                throw std::runtime_error(fmt::format("this guide points at nothing; {}", run.Shown()));
            continue;
        }
        lit = client.world.clock.RealNow();
    }
    client.Pass(3); // the last press opens a screen
    ReturnToTown(run);
}

/// Runs guides of the forced tutorial, by their names, until the last step of each. The player has finished the tutorial before and takes
/// part in it once more. If the story's present state differs from what a guide expects, it continues after some seconds.
void PlayLessons(tour::Run& run, const tour::Args& args)
{
    Client& client = run.TheClient();
    const auto learns = [](bool isLearning) {
        DataPort::user->data->teachID = isLearning ? 16 : 17;
        TeachOverlay::ShowTeach();
    };
    for (const std::string& name : args) {
        ReturnToTown(run);
        // A walk to an NPC may open a screen when it ends.
        client.PassUntil([] { return !Quorl2::Walk::LocalRoleCreater::IsOnItsWay(); }, 30);
        client.Pass(2);
        ReturnToTown(run);
        learns(true);
        const Ref<TeachOverlay> overlay = client.world.Find<TeachOverlay>();
        const size_t last = guides.Get("Teach" + name).steps.size();
        overlay->Run("Teach" + name);
        int lights = 0, tries = 0;
        for (double seen = client.world.clock.RealNow(); overlay && overlay->IsRunning();) {
            client.Pass(0.5);
            if (++tries > 120)
                throw std::runtime_error(fmt::format("{} doesn't end; {}", name, run.Shown()));
            const bool isLit = std::ranges::any_of(
                client.ui->object->FindAll<Spotlight>(), [](const auto& light) { return light->Shown() && light->Target(); });
            lights += isLit;
            const double dark = client.world.clock.RealNow() - seen;
            if (overlay && overlay->CurrentStep() == last && (isLit || dark > 3))
                break;
            if (Shows(run, "PlotTalk") || Shows(run, "NpcTalkV2"))
                run.Do({ "listen" });
            else if (!PressTarget(run) && dark > 3)
                Teach::StepNext(-1);
            else if (!isLit)
                continue;
            seen = client.world.clock.RealNow();
        }
        learns(false);
        if (lights == 0)
            throw std::runtime_error(fmt::format("{} lights up nothing; {}", name, run.Shown()));
    }
    ReturnToTown(run);
}

/// Sets the player's amount of a currency or item to 0. The next reply notifies the client.
void UseUp(tour::Run& run, const tour::Args& args)
{
    server::Player& player = run.TheClient().game.Find(run.Account());
    if (const int64_t count = player.Has(args[0]); count > 0)
        player.Take(fmt::format("{}:{}", args[0], count));
}

void Learn(tour::Run&, const tour::Args& args) { M::Battle::LessonWatch::learned.insert(args.begin(), args.end()); }

const tour::Words words { { "live LEVEL", "goes where the story and the guides lead, and wins all fights, until that level", Live },
    { "follow [STAGE] [astray|leaving]",
        "does what the forced tutorial points at, up to that stage or to its end; or also what it doesn't ask for, or ends the program again and again",
        Follow },
    { "guide FUNCTION [PICTURES]",
        "does what the guide of that function, or of that name, points at, until it is over; `guide 131 role` also draws role01.png and so on",
        FollowGuide },
    { "lessons NAME ...", "goes through these lists of the forced tutorial, which no stage has", PlayLessons },
    { "learned DEED ...", "the player has done this in the opening, such as move, Attack2 or Roll", Learn },
    { "without HEAD", "the player has used up all of that, such as i_1002", UseUp } };

}
