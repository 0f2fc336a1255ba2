#pragma once

#include "core/theworld.h"

/// The functions by which screens report events to the forced tutorial, and hide it for a while. Only the tutorial's overlay handles them,
/// so they have no effect while the tutorial isn't running.
class Teach {
public:
    /// Reports an event, such as "OpenFormation"; the event -1 continues the tutorial whatever it waits for. `currentStep` is the index of
    /// the step from which the tutorial goes on, or -1 for the current one.
    static void StepNext(const std::string& nextType, int32_t currentStep = -1) { TheWorld().Get<News>().step(nextType, currentStep); }
    static void StepNext(int32_t nextType, int32_t currentStep = -1) { StepNext(std::to_string(nextType), currentStep); }
    static void ShowHideTeach(bool isShow) { TheWorld().Get<News>().shown(isShow); }
    static void ShowHideFinger(bool isShow) { TheWorld().Get<News>().finger(isShow); }

    struct News {
        explicit News(World&) { }

        Signal<std::string, int32_t> step;
        Signal<bool> shown, finger;
    };
};
