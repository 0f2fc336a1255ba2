#pragma once

#include "platform/story/cutscene.h"

/// Plays the logo's animation, then the start screen with its music. Meanwhile it watches the update of the assets, and restarts it after
/// an error before the player sees one.
class CoverAnimation : public Component {
public:
    /// How many seconds after the beginning of the update the player can continue without it. The service sets this.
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

    float minWaitTime = 3; // the shortest time for which the logo is shown, in seconds
    int32_t maxTryTimes = 3;
    std::string audioClip; // music of the start screen
    std::string cutscene; // name of the logo's film; if empty, the logo isn't animated
    std::string currentMD5; // MD5 of the packs that came with this program; if the server has the same, there is nothing to download
    bool showError = false;
    int32_t tries_ = 0;
    Ref<story::Cutscene> film_;
};
