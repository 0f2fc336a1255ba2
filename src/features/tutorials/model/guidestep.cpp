#include "features/tutorials/model/guidestep.h"

#include "platform/text/settings.h"
#include "platform/values/lists.h"

DESCRIBE(GuideStep, on, ignores, target, say, sound, opens, button, leads, at, arrow, turn, size, delay, seconds, pause, dark, round, free,
    corner, aside, finger, strict, own, stays, last, unfold, force, heroes, joins, taps, items, mark, idle, clickEnd, clickComplete, next)

text::Library<GuidePlan> guides;

bool GuideStep::IsIn(const std::string& keys, std::string_view news)
{
    const std::vector<std::string> all = ::values::Split(keys);
    return std::ranges::find(all, news) != all.end();
}

GuidePlan::GuidePlan(const text::Line& line)
{
    for (const text::Line& below : line.below) {
        if (below.Word(0, "step") == "from") { // `from` inserts the steps of another guide
            const std::vector<GuideStep>& others = guides.Get(below.Word(1, "its name")).steps;
            steps.insert(steps.end(), others.begin(), others.end());
            continue;
        }
        if (below.Word(0, "step") == "views") {
            views = ::values::Split(below.Word(1, "the names of screens"));
            continue;
        }
        below.Here([&] { text::Settings(Class::Of<GuideStep>(), below, /*word=*/1).To(steps.emplace_back()); });
    }
}
