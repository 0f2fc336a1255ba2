#pragma once

#include "core/managers.h"
#include "platform/audio/mixer.h"

/// The player's two switches, for background music and for effects, and the sounds that depend on them. It keeps them on this device.
class SoundManage : public M::BaseISingleton<SoundManage> {
public:
    static constexpr const char* NAME_EF_CLICK = "Click2";

    static bool SWITCH_BG();
    static void SWITCH_BG(bool isOn);
    static bool SWITCH_EFF();
    static void SWITCH_EFF(bool isOn);

    /// Music that is switched off is remembered, and begins when it is switched on.
    void PlaySoundBG(const std::string& name, bool isLoop = true);
    void PlaySoundGoOnBG();
    void StopSoundBG();
    /// From 0 to 1.
    void SoundBGVolume(float value);

    void PlaySoundEF(const std::string& name);
    void stopAllEF();

    Signal<bool> onSoundChanged_BG, onSoundChanged_EFF;

private:
    std::string currName_BG;
    std::vector<audio::Voice> listEFPlayIng;
};
