#pragma once

#include "platform/motion/animator.h"
#include "platform/story/cutscene.h"
#include "platform/ui/widget.h"

/// Animators on the cover are driven either by the cover's timeline or by their own controllers. This switches between the two.
class CoverTimelineController : public Component {
public:
    /// Plays the timeline, which drives all animators until it ends.
    void Play();
    /// Pauses the timeline and gives the animators their own controllers back.
    void PauseAndPlay();
    /// Goes to the end at once.
    void Skip() { playableDirector->Skip(); }
    bool IsPlaying() const { return playableDirector->Playing() && !playableDirector->Paused(); }

private:
    void OnCreate() override;
    void TakeControllers();

    std::string timeline;
    std::vector<Ref<motion::Animator>> animators;
    std::map<uint32_t, std::string> animatorControllerDict; // by animator
    Ref<story::Cutscene> playableDirector;
};

/// The game's name on the cover, unless the game is sold under another.
class CoverHandle : public Component {
private:
    void OnCreate() override { OnFrame(); }
    void OnFrame() override;
    Ref<Widget> title;
};

/// Shows the cover when an animation has come to its end: `cue=OnComplete/1`.
class CoverSceneAnimation : public Component {
private:
    void OnComplete() { cover->Shown(true); }
    Ref<Widget> cover;
};
