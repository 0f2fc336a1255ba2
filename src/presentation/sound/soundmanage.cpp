#include "presentation/sound/soundmanage.h"

#include "core/prefs.h"

DESCRIBE(SoundManage)

namespace {

constexpr const char *bgKey = "_SWITCH_BG", *effKey = "_SWITCH_EFF";
constexpr const char* player = "SoundManage"; // its list of music

const bool registered = BeforeFirstScene([] { SoundManage::CreateInstance(true); });

bool IsOn(const char* key) { return Prefs().Get(key, 1) == 1; }

}

bool SoundManage::SWITCH_BG() { return IsOn(bgKey); }
bool SoundManage::SWITCH_EFF() { return IsOn(effKey); }

void SoundManage::SWITCH_BG(bool isOn)
{
    Prefs().Set(bgKey, int(isOn));
    if (!IsValid())
        return;
    if (isOn)
        I()->PlaySoundGoOnBG();
    else
        I()->StopSoundBG();
    I()->onSoundChanged_BG(isOn);
}

void SoundManage::SWITCH_EFF(bool isOn)
{
    Prefs().Set(effKey, int(isOn));
    if (IsValid())
        I()->onSoundChanged_EFF(isOn);
}

void SoundManage::PlaySoundBG(const std::string& name, bool isLoop)
{
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    if (mixer.NowPlaying(player) == name)
        return;
    currName_BG = name;
    if (SWITCH_BG() && !name.empty())
        mixer.PlayList(player, { name }, isLoop);
}

void SoundManage::PlaySoundGoOnBG()
{
    if (world.Get<audio::Mixer>().NowPlaying(player).empty())
        PlaySoundBG(currName_BG);
}

/// The music can go on later.
void SoundManage::StopSoundBG() { world.Get<audio::Mixer>().StopList(player, 0); }

void SoundManage::SoundBGVolume(float value) { world.Get<audio::Mixer>().ListVolume(std::clamp(value, 0.f, 1.f)); }

void SoundManage::PlaySoundEF(const std::string& name)
{
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    std::erase_if(listEFPlayIng, [&mixer](audio::Voice voice) { return !mixer.IsPlaying(voice); });
    if (SWITCH_EFF() && !name.empty())
        listEFPlayIng.push_back(mixer.Play(name));
}

void SoundManage::stopAllEF()
{
    for (const audio::Voice voice : std::exchange(listEFPlayIng, {}))
        world.Get<audio::Mixer>().Stop(voice);
}
