#pragma once

#include "core/theworld.h"

/// The forced tutorial, as screens know it: they tell it what the player has just done, and ask it out of their way. Only its
/// overlay listens, so nothing happens while there is none.
class Teach {
public:
    /// "OpenFormation", or -1 for whatever it waits for.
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
