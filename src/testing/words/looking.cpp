#include "platform/ui/list.h"
#include "testing/leftovers.h"
#include "testing/run.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/views/uiviewmanager.h"

// Words that wait for something on the screen, and fail when it doesn't appear.

namespace tour {

namespace {

/// Waits until a view or element is visible and nothing moves.
void Wait(Run& run, const Args& args)
{
    run.Until([&] { return run.TheUi().Find(args[0]) && !UIViewManager::instance().IsMoving(); }, args.Number(1, 30),
        [&] { return run.Shown(); });
}

/// Fails unless an element with this id appears and contains the text. If no text is given, `args[0]` may also be the text of a label.
void See(Run& run, const Args& args)
{
    const bool hasText = args.size() > 1 && run.settings.language.empty(); // texts in another language can't be compared
    const auto text = [&] { return run.TheUi().Find(args[0]) ? run.TheUi().TextOf(args[0]) : ""; };
    const auto shows = [&] { return run.TheUi().Find(args[0]) && (!hasText || text().find(args[1]) != std::string::npos); };
    run.Until([&] { return shows() || (args.size() == 1 && run.FindText(args[0])); }, 5,
        [&] { return run.TheUi().Find(args[0]) ? fmt::format("it says \"{}\"", text()) : "it does not show; " + run.Shown(); });
}

/// Fails unless everything with this id or text disappears.
void Gone(Run& run, const Args& args)
{
    run.Until([&] { return !run.TheUi().Find(args[0]) && !run.FindText(args[0]); }, 2, [] { return "it still shows"; });
}

/// Returns whether a red dot is shown on a widget.
bool HasDot(const Widget& widget)
{
    return widget.dot || std::ranges::any_of(widget.Kids(), [](const Widget* kid) {
        const auto dot = dynamic_cast<const RedDot*>(kid);
        return dot && dot->IsRed();
    });
}

/// Fails unless the red dot of an element becomes "on" or "off".
void Dot(Run& run, const Args& args)
{
    const bool isOn = args[1] == "on";
    if (!isOn && args[1] != "off")
        throw std::runtime_error("a dot is on or off");
    run.Until(
        [&] {
            const Ref<Widget> widget = run.TheUi().Find(args[0]);
            return widget && HasDot(*widget) == isOn;
        },
        5,
        [&] { return run.TheUi().Find(args[0]) ? fmt::format("its dot is {}", isOn ? "off" : "on") : "it does not show; " + run.Shown(); });
}

/// Fails unless the same elements and packs are in use as when a tour first used this word.
void Clean(Run& run, const Args&)
{
    const std::string before = run.before.empty() ? Leftovers(run.TheClient()) : run.before;
    run.Until([&] { return Leftovers(run.TheClient()) == before; }, 3,
        [&] { return fmt::format("there are {}; before there were {}", Leftovers(run.TheClient()), before); });
    run.before = before;
}

/// Saves a picture of the screen, if the tour has a folder for pictures.
void Shoot(Run& run, const Args& args)
{
    if (!run.settings.pictures.empty())
        run.Shoot(run.settings.pictures / args[0]);
}

const Words words {
    { "wait VIEW [SECONDS]", "until that view or element shows and stands still; 30 s of game time at most", Wait },
    { "see ID [TEXT]", "an element of that id shows, and holds that text; `see TEXT` looks for a label that says just that", See },
    { "gone ID", "no element of that id or text shows any more", Gone },
    { "dot ID on|off", "whether an element has the red dot", Dot },
    { "clean", "remembers what there is the first time; later it fails when a window has left something behind", Clean },
    { "shot FILE", "draws a picture", Shoot },
};

}

}
