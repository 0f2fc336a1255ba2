#pragma once

#include "platform/routine.h"
#include "platform/ui/widgets.h"

/// Shows the level, and the experience in that level as a bar and as numbers. Gained experience is animated level by level.
///
///     <ExpBar id="exp" levelUp="OnLevelUp"/>
///     exp->levelOf = [](int64_t total) { ... };
///     exp->Show(total);
///
/// All amounts of experience are totals since the first level.
class ExpBar : public Column {
public:
    /// The level to which a total belongs, and the totals at which this level begins and ends. The last level has no end: there, `to`
    /// equals `from`.
    struct Level {
        int32_t lv = 1;
        int64_t from = 0, to = 0;
    };
    std::function<Level(int64_t total)> levelOf;

    /// Shows this total without an animation.
    void Show(int64_t total);
    /// Animates the bar up to this total, in about ten frames for each level. If it is already running, only the goal changes.
    void RunTo(int64_t total);
    bool IsRunning() const { return isRunning_; }
    int64_t Total() const { return total_; }

    Signal<int32_t> levelUp; // emitted with each level that the animation reaches
    Signal<> arrived;

private:
    void OnCreate() override;
    void OnDisable() override;
    Routine Run();
    void Draw();

    int64_t total_ = -1, goal_ = -1;
    bool isRunning_ = false;
    Ref<class ExpBarParts> parts_;
};

/// The elements of an ExpBar. Its template is in ui/ExpBar.xml.
class ExpBarParts : public Column {
public:
    Ref<Label> txtLv, txtExp;
    Ref<Bar> bar;
    Ref<Widget> effect; // visible during the animation
};
