#pragma once

/// Whether the lines that fighters say in battles are shown above their heads, and whether they are heard. The player can switch both off;
/// the choice is stored on this device.
struct SpokenLines {
    static bool AreShown();
    static bool AreHeard();
    static void Show(bool isOn);
    static void Hear(bool isOn);
};
