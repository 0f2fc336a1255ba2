#pragma once

#include "platform/ui/widgets.h"

namespace motion {
class Animator;
}

/// The introduction that plays while the first assets arrive. It shows how far they are; when both have ended, the player
/// makes a role.
class SceneOpenController : public Component {
public:
    void PlayAnimation();

    /// "3.50M/10.00M" and the like, from what an update has done so far.
    struct Progress {
        int64_t net = 0, netTotal = 0, streaming = 0, streamingTotal = 0, firstNet = 0;
        std::string Line() const;
        float Share() const;
    };

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    void CheckSliderActive();
    void OnDownloadCompleted();
    void OnClickYes();
    void OnClickSkip();
    // Cues of the introduction.
    void PlayAnimationEnd();
    void PlayPointSound(int32_t index);
    void PlayAnimationBg1();
    void PlayMovie();

    Routine Movie();
    void ChangeScene();

    Ref<motion::Animator> ani;
    Ref<Bar> uiSliderController;
    Ref<Widget> uiSliderControllerObj;
    Ref<Label> uiSliderControllerText, txtLoadContent;
    Ref<Button> btnSkip;
    bool isPlayEnd = false, isDownEnd = false, isChangeScene = false;
};
