#pragma once

#include "platform/motion/animator.h"
#include "platform/story/cutscene.h"
#include "platform/ui/widget.h"

/// Switches the animators of the start screen between two modes: controlled by the screen's timeline, or by their own controllers.
class CoverTimelineController : public Component {
public:
    /// Plays the timeline, which controls all animators until it ends.
    void Play();
    /// Pauses the timeline, and lets the animators use their own controllers again.
    void PauseAndPlay();
    /// Jumps to the end of the timeline.
    void Skip() { playableDirector->Skip(); }
    bool IsPlaying() const { return playableDirector->Playing() && !playableDirector->Paused(); }

private:
    void OnCreate() override;
    void TakeControllers();

    std::string timeline;
    std::vector<Ref<motion::Animator>> animators;
    std::map<uint32_t, std::string> animatorControllerDict; // the animators' own controllers; the key is the animator's id
    Ref<story::Cutscene> playableDirector;
};

/// Shows the game's name on the start screen, unless the publisher sells the game with another name.
class CoverHandle : public Component {
private:
    void OnCreate() override { OnFrame(); }
    void OnFrame() override;
    Ref<Widget> title;
};

/// Shows the start screen when an animation has ended. The animation calls it with `cue=OnComplete/1`.
class CoverSceneAnimation : public Component {
private:
    void OnComplete() { cover->Shown(true); }
    Ref<Widget> cover;
};
