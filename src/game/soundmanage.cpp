#include "game/soundmanage.h"

#include "core/prefs.h"
#include "core/timemanager.h"
#include "platform/audio/mixer.h"

DESCRIBE(SoundManage)

namespace {

constexpr const char *bgKey = "_SWITCH_BG", *effKey = "_SWITCH_EFF";
constexpr const char* fight = "FX"; // the bus for the sounds of a fight

const bool registered = BeforeFirstScene([] { SoundManage::CreateInstance(/*dontDestroyOnLoad=*/true); });

}

bool SoundManage::SWITCH_BG() { return Prefs().Get(bgKey, 1) == 1; }
bool SoundManage::SWITCH_EFF() { return Prefs().Get(effKey, 1) == 1; }

void SoundManage::SWITCH_BG(bool isOn)
{
    if (isOn != SWITCH_BG())
        Prefs().Set(bgKey, int(isOn));
    TheWorld().Get<audio::Mixer>().MuteMusic(!isOn);
    if (IsValid())
        I()->onSoundChanged_BG(isOn);
}

void SoundManage::SWITCH_EFF(bool isOn)
{
    if (isOn != SWITCH_EFF())
        Prefs().Set(effKey, int(isOn));
    TheWorld().Get<audio::Mixer>().MuteSounds(!isOn);
    if (IsValid())
        I()->onSoundChanged_EFF(isOn);
}

void SoundManage::pauseAllEF() { world.Get<audio::Mixer>().PauseBus(fight, /*isPaused=*/true); }
void SoundManage::playAllEFGoOn() { world.Get<audio::Mixer>().PauseBus(fight, /*isPaused=*/false); }

/// Pauses the sounds of a fight while the game is paused.
void SoundManage::OnFrame()
{
    const bool isPaused = M::Common::TimeManager::GamePause();
    if (std::exchange(isPaused_, isPaused) != isPaused)
        isPaused ? pauseAllEF() : playAllEFGoOn();
}
