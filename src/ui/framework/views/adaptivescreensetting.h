#pragma once

#include "platform/ref.h"

#include <vector>

/// How screens fit windows of different shapes: for each shape, whether the sheet keeps its width (0) or its height (1).
/// The window asks: `window.match = AdaptiveScreenSetting::Match;`
struct AdaptiveScreenSetting {
    struct ScreenMatchModeData {
        float aspectRatio = 16 / 9.f; // up to here, width by height
        float match = 1;
        float margin = 0; // kept free at both ends for cameras and round corners
    };

    /// From the packs, or as it came with the program.
    static Ptr<AdaptiveScreenSetting> I();
    float GetCurrentScreenMatch(float width, float height) const;
    static float Match(int width, int height) { return I()->GetCurrentScreenMatch(float(width), float(height)); }
    /// The same for the margins: `window.margin = AdaptiveScreenSetting::Margin;`
    static float Margin(int width, int height) { return I()->For(float(width), float(height)).margin; }

    /// The first shape that is wide enough decides; a wider one than all goes by the last.
    ScreenMatchModeData For(float width, float height) const;

    std::vector<ScreenMatchModeData> screenMatchModeDatas; // the narrowest first
};
