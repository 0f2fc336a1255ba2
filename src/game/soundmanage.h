#pragma once

#include "core/managers.h"

/// The player's switches for background music and for sound effects, which are stored on this device. It also pauses the sounds of a fight
/// while the game is paused.
class SoundManage : public M::BaseISingleton<SoundManage> {
public:
    static bool SWITCH_BG();
    static void SWITCH_BG(bool isOn);
    static bool SWITCH_EFF();
    static void SWITCH_EFF(bool isOn);

    /// Pauses the sounds of a fight.
    void pauseAllEF();
    /// Continues the sounds of a fight after a pause.
    void playAllEFGoOn();

    Signal<bool> onSoundChanged_BG, onSoundChanged_EFF;

private:
    void OnFrame() override;

    bool isPaused_ = false;
};
