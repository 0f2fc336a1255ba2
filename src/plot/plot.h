#pragma once

#include "platform/gameobject.h"
#include "platform/hold.h"

namespace M::Plot {

/// A part of the story that interrupts a scene: a cutscene with its own actors and camera, or only a conversation.
///
///     <M.Plot.Plot plotID="plot/scene_1/Plot_scene_1"/>
///
/// plays the template "Plot_scene_1", in which a story.Cutscene plays the cutscene of the same name. If there is a version for the player's
/// main hero, such as "Plot_scene_1_Girl", that one is played. Without a template, the plot is the conversation "Plot_scene_1".
class Plot : public Component {
public:
    /// Darkens the picture and plays the plot. `started` is called when its first picture appears, and `ended` when the scene is visible
    /// again. Each is called once. If there is nothing to play, only `ended` is called.
    void Play(std::function<void()> started = {}, std::function<void()> ended = {});
    bool IsInPlot() const { return isInPlot_; }

    /// Calls `undo` when the scene becomes visible again.
    void AtEnd(std::function<void()> undo) { holds_.emplace_back(*this, std::move(undo)); }

    std::string plotID;
    std::string talk; // the title of the conversation, if it isn't the plot's own name
    Signal<> OnPlay, OnCompleted;
    bool startHide = true; // If false, the scene isn't hidden: its characters are visible in the cutscene, too, and continue what they do.
    bool endShow = true; // If false, the scene stays hidden at the end, because another plot follows.
    float delay = 0; // seconds between darkening the picture and the start
    bool isDelayReal = false; // whether the delay is in real time, which the game's speed doesn't change

private:
    void OnDisable() override;
    Routine Tell();
    bool HasFilm() const;
    std::string Name() const;
    void MakeFilm(const std::string& name);
    void HideScene();
    void UseCamera();
    void End();
    void Over() { isOver_ = true; }

    std::function<void()> started_, ended_;
    std::vector<Hold> holds_; // what was hidden or stopped in the scene; it is restored when these are destroyed
    Hold attention_; // keeps guides and automatic windows closed until the plot is over
    Ref<GameObject> film_, words_;
    bool isInPlot_ = false, plotPlayed_ = false, isOver_ = false;
    bool isDark_ = false; // whether the picture is dark, or is being darkened
};

/// Finds the plots of the loaded scenes.
class PlotManager {
public:
    /// Returns whether any plot is being played.
    static bool IsInPlot();
    /// Returns the plot with this id, or null.
    static Ref<Plot> GetPlot(std::string_view id);
};

}
