#pragma once

#include "platform/story/cutscene.h"

/// Stages the start: the logo, then the cover with its music. While the assets are on their way it looks after the
/// update, and starts it anew by itself before the player hears of an error.
class CoverAnimation : public Component {
public:
    /// So many seconds after the update has begun, the player may go on without it.
    static inline int32_t skipTime = 9999;
    /// Ends the logo at once.
    void Skip();

private:
    void OnEnable() override;
    void OnStart() override;
    void OnAfterFrame() override;
    Routine Play();
    Routine OfferSkip();
    void OnDownloadCompleted();
    void LogoPlayComplete();
    void RestartUpdate();

    float minWaitTime = 3; // the logo stands at least so long
    int32_t maxTryTimes = 3;
    std::string audioClip; // the cover's music
    std::string cutscene; // of the logo; without one the logo stands still
    std::string currentMD5; // of the packs that this program came with: with them nothing need be awaited
    bool showError = false;
    int32_t tries_ = 0;
    Ref<story::Cutscene> film_;
};
