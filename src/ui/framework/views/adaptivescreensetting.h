#pragma once

#include "platform/ref.h"

#include <vector>

/// Settings for windows of different shapes: whether the area for screens keeps its width (0) or its height (1). The window uses them:
/// `window.match = AdaptiveScreenSetting::Match;`
struct AdaptiveScreenSetting {
    struct ScreenMatchModeData {
        float aspectRatio = 16 / 9.f; // maximum ratio of width to height
        float match = 1;
        float margin = 0; // free space at both ends for cameras and round corners
    };

    /// Returns the settings from the asset packs, or the built-in ones.
    static Ptr<AdaptiveScreenSetting> I();
    float GetCurrentScreenMatch(float width, float height) const;
    static float Match(int width, int height) { return I()->GetCurrentScreenMatch(float(width), float(height)); }
    /// Returns the margins for the window: `window.margin = AdaptiveScreenSetting::Margin;`
    static float Margin(int width, int height) { return I()->For(float(width), float(height)).margin; }

    /// Returns the first entry whose ratio is large enough, or the last one.
    ScreenMatchModeData For(float width, float height) const;

    std::vector<ScreenMatchModeData> screenMatchModeDatas; // sorted by ratio
};
