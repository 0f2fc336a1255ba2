#pragma once

#include "core/managers.h"

/// The player's two switches, for background music and for effects. This device remembers them. In a pause of the game the sounds of the
/// fight stand still, too.
class SoundManage : public M::BaseISingleton<SoundManage> {
public:
    static bool SWITCH_BG();
    static void SWITCH_BG(bool isOn);
    static bool SWITCH_EFF();
    static void SWITCH_EFF(bool isOn);

    void pauseAllEF();
    void playAllEFGoOn();

    Signal<bool> onSoundChanged_BG, onSoundChanged_EFF;

private:
    void OnFrame() override;

    bool isPaused_ = false;
};
