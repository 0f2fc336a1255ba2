#pragma once

#include "platform/gameobject.h"
#include "platform/hold.h"

namespace M::Plot {

/// A piece of the story that belongs to a scene and interrupts what happens there: a film with its own actors and camera, or just a
/// conversation.
///
///     <M.Plot.Plot plotID="plot/scene_1/Plot_scene_1"/>
///
/// plays the template "Plot_scene_1", in which a story.Cutscene plays the cutscene of that name. If the main role's hero has one of
/// its own, such as "Plot_scene_1_Girl", that one is played. Without a template it tells the conversation "Plot_scene_1".
class Plot : public Component {
public:
    /// Covers the picture and plays it. `started` is called with its first picture, and `ended` when the scene is back. Both are called
    /// once, or only `ended` if there is nothing to play.
    void Play(std::function<void()> started = {}, std::function<void()> ended = {});
    bool IsInPlot() const { return isInPlot_; }

    std::string plotID;
    std::string talk; // the conversation's title, if it isn't the plot's own name
    Signal<> OnPlay, OnCompleted;
    bool startHide = true; // otherwise its film shows the scene's people, too, and everything goes on
    bool endShow = true; // otherwise the scene stays hidden for another plot that follows
    float delay = 0; // seconds between the cover and the first picture
    bool isDelayReal = false; // these aren't slowed down with the game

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
    std::vector<Hold> holds_; // of the scene, until it shows again
    Hold attention_; // guides and windows that open by themselves wait until it is over
    Ref<GameObject> film_, words_;
    bool isInPlot_ = false, plotPlayed_ = false, isOver_ = false;
    bool isDark_ = false; // the picture is covered, or about to be
};

/// Finds the plots of a scene.
class PlotManager {
public:
    /// Whether any plot of the scene is being told.
    static bool IsInPlot();
    /// Returns null if there is no such plot.
    static Ref<Plot> GetPlot(std::string_view id);
};

}
