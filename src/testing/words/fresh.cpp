#include "platform/ui/painter.h"
#include "testing/run.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uiviewcontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

#include <regex>

// Whether a screen still tells the truth when the world has changed since it was opened.

namespace tour {

namespace {

bool IsGrey(const Widget& widget)
{
    for (Ref<Widget> each = widget.object->Find<Widget>(); each; each = each->Parent())
        if (each->grey)
            return true;
    return false;
}

/// The ids around an element up to its view, or nothing when it belongs to another view.
std::string PlaceIn(const View& view, const Widget& widget)
{
    std::string place;
    for (Ref<Widget> each = widget.object->Find<Widget>(); each; each = each->Parent()) {
        place = "/" + each->object->name + place;
        if (each.Get() == &view)
            return place;
    }
    return "";
}

/// A line for each text and each red dot that shows in a view.
std::vector<std::string> Shown(Ui& ui, const std::string& name)
{
    const Ref<Widget> root = ui.Find(name);
    const Ref<View> view = root ? root->object->Find<View>() : nullptr;
    if (!view)
        throw std::runtime_error(fmt::format("there is no open screen {}", name));
    std::vector<std::string> lines;
    theme::Painter painter([&](const theme::Drawn& drawn) {
        const Widget& widget = *drawn.widget;
        const auto* dot = dynamic_cast<const RedDot*>(&widget);
        const bool isText = drawn.kind == theme::Drawn::Kind::Text && drawn.text.find_first_not_of(' ') != drawn.text.npos;
        const bool isDot = drawn.kind == theme::Drawn::Kind::Widget && (widget.dot || (dot && dot->IsRed()));
        const std::string place = drawn.alpha >= .1f && (isText || isDot) ? PlaceIn(*view, widget) : "";
        if (!place.empty())
            lines.push_back(fmt::format("{} {}{}", place, isDot ? "has a red dot" : drawn.text, IsGrey(widget) ? " (grey)" : ""));
    });
    ui.LayOut();
    ui.DrawAll(painter);
    return lines;
}

/// The same text once the minutes and seconds of its clocks are left out, which go on while the screen opens again.
std::string WithoutClocks(const std::string& line)
{
    static const std::regex clock("\\d+:\\d\\d(:\\d\\d)?");
    return std::regex_replace(line, clock, "#");
}

std::vector<std::string> Missing(const std::vector<std::string>& lines, std::vector<std::string> others)
{
    std::vector<std::string> missing;
    for (const std::string& line : lines) {
        const auto same = std::ranges::find(others, WithoutClocks(line), WithoutClocks);
        if (same == others.end())
            missing.push_back(line);
        else
            others.erase(same);
    }
    return missing;
}

void Fresh(Run& run, const Args& args)
{
    const std::string& view = args[0];
    run.TheClient().Pass(1.5); // screens look at the clock once a second
    const std::vector<std::string> before = Shown(run.TheUi(), view);
    const auto page = UIViewManager::FindPanel(view)->object->Find<UIViewController<>>();
    const Any data = page && page->view->isBack ? page->LeftWith() : UIViewPipeline::Get(view); // a page's may be an order
    MainController::CloseUI(view);
    run.Settle();
    UICache::ClearCache();
    MainController::OpenUI(view, { .data = data });
    run.Settle();
    for (size_t i = 1; i < args.size(); ++i) {
        run.TheClient().Pass(.5);
        run.Click(args[i]);
    }
    run.TheClient().Pass(1.5);
    const std::vector<std::string> now = Shown(run.TheUi(), view);
    const auto old = Missing(before, now), fresh = Missing(now, before);
    if (!old.empty() || !fresh.empty())
        throw std::runtime_error(
            fmt::format("the open screen showed\n  {}\nand a new one shows\n  {}", fmt::join(old, "\n  "), fmt::join(fresh, "\n  ")));
}

const Words words {
    { "fresh VIEW [TAB] [TAB]", "the open screen says what it says when it is opened anew, and those tabs are pressed; both happens then",
        Fresh },
};

}

}
