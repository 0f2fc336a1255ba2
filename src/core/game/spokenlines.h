#pragma once

/// What fighters say in battles: it is seen above their heads and heard, unless the player switches that off. Kept on this device.
struct SpokenLines {
    static bool AreShown();
    static bool AreHeard();
    static void Show(bool isOn);
    static void Hear(bool isOn);
};
