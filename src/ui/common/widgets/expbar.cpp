#include "ui/common/widgets/expbar.h"

#include "data/texts/language.h"
#include "platform/ui/templates.h"

#include <fmt/format.h>

DESCRIBE(ExpBar, levelUp, arrived)
DESCRIBE(ExpBarParts, txtLv, txtExp, bar, effect)

void ExpBar::OnCreate() { parts_ = templates.Make<ExpBarParts>("ExpBarParts", *this); }

/// If the bar is hidden during its animation, it shows the final total when it reappears.
void ExpBar::OnDisable()
{
    isRunning_ = false;
    if (goal_ >= 0)
        Show(goal_);
}

void ExpBar::Show(int64_t total)
{
    total_ = goal_ = total;
    Draw();
}

void ExpBar::RunTo(int64_t total)
{
    goal_ = total;
    if (total_ < 0 || total < total_ || !Shown())
        Show(total);
    else if (!isRunning_ && total > total_)
        Start(Run());
}

/// Lets the bar grow up to the goal, and reports each level that it reaches.
Routine ExpBar::Run()
{
    isRunning_ = true;
    while (total_ < goal_) {
        const Level level = levelOf(total_);
        const bool isLast = level.to <= level.from;
        total_ = isLast ? goal_ : std::min(goal_, total_ + std::max<int64_t>(1, (level.to - level.from) / 10));
        if (!isLast && total_ >= level.to) {
            total_ = level.to; // the animation stops at each level
            levelUp(level.lv + 1);
        }
        Draw();
        co_await NextFrame();
    }
    isRunning_ = false;
    Draw();
    arrived();
}

void ExpBar::Draw()
{
    if (!parts_ || !levelOf || total_ < 0)
        return;
    const Level level = levelOf(total_);
    const bool isLast = level.to <= level.from;
    parts_->txtLv->text = M::Language::DebugGet(340, { level.lv }); // "Lv. {0}"
    // "Highest level"
    parts_->txtExp->text = isLast ? M::Language::DebugGet(61) : fmt::format("{}/{}", total_ - level.from, level.to - level.from);
    parts_->bar->value = isLast ? 1 : float(total_ - level.from) / float(level.to - level.from);
    parts_->effect->Shown(isRunning_);
}
