#include "testing/screentexts.h"

#include "platform/ui/painter.h"
#include "ui/common/widgets/reddot.h"

#include <fmt/format.h>

#include <regex>

namespace {

/// Returns whether a widget is shown in grey, itself or together with one around it.
bool IsGrey(const Widget& widget)
{
    for (Ref<Widget> each = widget.object->Find<Widget>(); each; each = each->Parent())
        if (each->grey)
            return true;
    return false;
}

/// Returns the ids of the elements around a widget, up to its view, or an empty text if it belongs to another view.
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

/// Replaces times in a line, such as "12:30", as they differ from moment to moment.
std::string WithoutClocks(const std::string& line)
{
    static const std::regex clock("\\d+:\\d\\d(:\\d\\d)?");
    return std::regex_replace(line, clock, "#");
}

/// Returns the lines that aren't in `others`. It doesn't matter what clocks in them show.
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

}

std::vector<std::string> TextsOf(Ui& ui, const std::string& name)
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

std::string CompareTexts(const std::vector<std::string>& before, const std::vector<std::string>& now)
{
    const auto old = Missing(before, now), fresh = Missing(now, before);
    if (old.empty() && fresh.empty())
        return "";
    return fmt::format("the open screen showed\n  {}\nand a new one shows\n  {}", fmt::join(old, "\n  "), fmt::join(fresh, "\n  "));
}
