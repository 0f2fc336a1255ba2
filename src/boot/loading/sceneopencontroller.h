#pragma once

#include "platform/ui/widgets.h"

namespace motion {
class Animator;
}

/// The introduction for new players, which plays while the first assets are downloaded. It shows the progress of the download. When both
/// have ended, the player creates a role.
class SceneOpenController : public Component {
public:
    void PlayAnimation();

    /// The sizes of a download in bytes, and the text for them, such as "3.50M/10.00M".
    struct Progress {
        int64_t net = 0, netTotal = 0, streaming = 0, streamingTotal = 0, expectedNet = 0;
        std::string Line() const;
        /// Returns the finished share of the download, from 0 to 1. Until the size of the download is known, the expected size is
        /// used.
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
    // Functions that the introduction's animation calls.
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
