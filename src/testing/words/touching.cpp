#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "platform/ui/keymap.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "testing/run.h"
#include "ui/framework/main/maincontroller.h"

#include <random>

// Words for what a player does with fingers and keys.

namespace tour {

namespace {

/// Opens a screen, with the data that the rest of the line describes. Fails if the game refuses that.
void Open(Run& run, const Args& args)
{
    run.Settle();
    if (!MainController::OpenUI(args[0], { .data = DataOf(args, 1) }))
        throw std::runtime_error(templates.Has(args[0]) ? "the game refuses to open it" : "there is no such screen");
    run.Until([&] { return bool(run.TheUi().Find(args[0])); }, 5, [&] { return run.Shown(); });
    run.Settle();
}

void Close(Run& run, const Args& args)
{
    MainController::CloseUI(args[0]);
    run.Settle();
}

void Back(Run& run, const Args&)
{
    run.TheUi().Pressed(Key::Back);
    run.Settle();
}

/// Usage: `drag list 0 -200` or `drag sword onto slot`.
void Drag(Run& run, const Args& args)
{
    Ui& ui = run.TheUi();
    if (args[1] != "onto")
        return ui.Drag(args[0], { args.Number(1), args.Number(2) });
    const Ref<Widget> from = ui.Find(args[0]), to = ui.Find(args[2]);
    if (!from || !to)
        throw std::runtime_error(fmt::format("{} does not show; {}", from ? args[2] : args[0], run.Shown()));
    ui.Drag(args[0], to->OnScreen().Middle() - from->OnScreen().Middle());
}

/// Usage: `key W 2`, or `key W down` and later `key W up`.
void HoldKey(Run& run, const Args& args)
{
    const std::string how = args.Text(1);
    if (how != "up")
        keyboard.Press(args[0], true);
    if (how != "up" && args[0] == "Space")
        run.TheUi().Pressed(Key::Space); // screens react to this event, not to the keyboard's state
    run.TheClient().Pass(how == "up" || how == "down" ? 0.1 : args.Number(1, 0.1));
    if (how != "down")
        keyboard.Press(args[0], false);
}

/// Acts as somebody who presses random places with two fingers, and now and then the back key.
void Wander(Run& run, const Args& args)
{
    std::mt19937 dice(uint32_t(args.Number(1, 1)));
    const auto upTo = [&](double most) { return float(dice() % 10'000) / 10'000 * float(most); };
    Client& client = run.TheClient();
    const double begin = client.world.clock.RealNow(), end = begin + args.Number(0);
    while (client.world.clock.RealNow() < end) {
        Ui& ui = run.TheUi();
        const int finger = int(dice() % 2);
        const glm::vec2 at { upTo(ui.Place().w), upTo(ui.Place().h) };
        ui.Down(finger, at);
        client.Pass(upTo(0.15));
        if (dice() % 4 == 0) {
            ui.Move(finger, at + glm::vec2(upTo(400) - 200, upTo(400) - 200));
            client.Pass(upTo(0.2));
        }
        if (dice() % 8 != 0)
            ui.Up(finger, at);
        client.Pass(upTo(0.4));
        if (dice() % 12 == 0)
            ui.Pressed(Key::Back);
        try {
            run.CheckFailures();
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format(
                "after {:.1f} s, pressing at {:.0f}, {:.0f}: {}", client.world.clock.RealNow() - begin, at.x, at.y, error.what()));
        }
    }
    for (const int finger : { 0, 1 })
        run.TheUi().Up(finger, {});
}

const Words words {
    { "open VIEW [KIND] [DATA]", "opens a screen by name: with nothing, a number, a text, or data such as `thing 1012`", Open },
    { "close VIEW", "closes it", Close },
    { "back", "the back key", Back },
    { "click ID", "an element, or what a label says; `list[2]/btnGet` is in the second row",
        [](Run& run, const Args& args) { run.Click(args[0]); } },
    { "hold ID [SECONDS]", "keeps a finger on it", [](Run& run, const Args& args) { run.TheUi().LongPress(args[0], args.Number(1, 1)); } },
    { "point ID", "the mouse comes to rest on it",
        [](Run& run, const Args& args) { run.TheUi().Move(0, run.TheUi().Find(args[0])->OnScreen().Middle()); } },
    { "drag ID X|onto Y|ID", "moves a finger from an element, so far or onto another one", Drag },
    { "key NAME [SECONDS]", "holds a key, such as W, Space or LeftArrow; with `down` instead of the seconds until `up`", HoldKey },
    { "type ID TEXT", "writes into an input field",
        [](Run& run, const Args& args) { run.Patiently([&](int32_t) { run.TheUi().Type(args[0], args[1]); }); } },
    { "wander SECONDS [NUMBER]", "presses whatever is there, another way for each number", Wander },
};

const Kind things("thing", [](const std::string& id) -> Any { return DataPort::item->GetUserBag(values::ParseInt(id)); });

}

}
