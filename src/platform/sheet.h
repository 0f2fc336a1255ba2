#pragma once

/// Screens are laid out on a sheet that every window shows whole. It is 1280 by 720 on a phone held sideways, wider on
/// longer phones and higher on squarer ones. The window sets its size.
struct Sheet {
    static constexpr float Width = 1280, Height = 720;
    static inline float height = Height;
    /// What a phone's camera and round corners take away at both ends. Screens keep out of it; frames that bleed, and
    /// backdrops, fill it.
    static inline float margin = 0;
};
