#pragma once

/// Screens are laid out on a sheet, which every window shows as a whole. The sheet is 1280 by 720 on a phone that is held
/// sideways, wider on longer phones and higher on squarer ones. The window sets its size.
struct Sheet {
    static constexpr float Width = 1280, Height = 720;
    static inline float height = Height;
    /// The width that is kept free at the left and the right end for a phone's camera and round corners. Screens stay inside;
    /// backdrops, and frames that bleed, cover it.
    static inline float margin = 0;
};
