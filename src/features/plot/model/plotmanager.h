#pragma once

#include "platform/gameobject.h"

namespace M::Plot {

/// A piece of the story that belongs to a scene.
class Plot : public Component {
public:
    /// Tells its conversation. Each of the two is called once.
    void Play(std::function<void()> started = {}, std::function<void()> ended = {});
    /// Whether it is being told.
    bool IsInPlot() const { return isInPlot_; }

    std::string id;
    /// The conversation's title; the plot's own id if it is empty.
    std::string talk;
    Signal<> OnPlay, OnCompleted;

private:
    void End();

    std::function<void()> ended_;
    bool isInPlot_ = false;
};

/// Holds the plots of a scene: they lie below it.
class PlotManager : public Component {
public:
    static bool IsValid();
    /// Whether any plot of the scene is being told.
    static bool IsInPlot();
    /// None when there is no such plot.
    static Ref<Plot> GetPlot(std::string_view id);
};

}
