#include "presentation/sound/audiotestsmb.h"

#include "platform/random.h"
#include "platform/world.h"

DESCRIBE(Common::StateSound, castingTime, endTime, isSound3D, soundNames)
DESCRIBE(Common::AudioTestSMB, soundEffects)

namespace Common {

void AudioTestSMB::Initialize()
{
    CustomSMB::Initialize();
    casted.assign(soundEffects.size(), false);
    CleanUpAudio();
}

void AudioTestSMB::OnStateUpdate()
{
    if (!doUpdate)
        return;
    const auto time = float(StateInfoLength());
    for (size_t i = 0; i < soundEffects.size(); ++i) {
        if (casted[i] || time < soundEffects[i].castingTime)
            continue;
        casted[i] = true;
        Play(soundEffects[i], time);
    }
    CheckNextLoop();
}

void AudioTestSMB::Play(const StateSound& sound, float time)
{
    if (sound.soundNames.empty())
        return;
    static Random chance; // no rule depends on it
    const std::string& name = sound.soundNames[chance.Below(sound.soundNames.size())];
    const audio::Voice voice = world.Get<audio::Mixer>().Play(name, { .follows = sound.isSound3D ? object : nullptr });
    if (sound.castingTime < sound.endTime)
        playSoundResultInfos.push_back({ voice, time, sound.endTime });
}

/// Those that should have ended by now go on; they end by themselves.
void AudioTestSMB::CleanUpAudio()
{
    const auto time = float(StateInfoLength());
    std::erase_if(playSoundResultInfos, [&](const Played& played) {
        if (time >= played.castingTime && time < played.endTime)
            world.Get<audio::Mixer>().Stop(played.voice, 0.1);
        return time >= played.castingTime;
    });
}

}
