#include "presentation/sound/audiotestsmb.h"

#include "platform/audio/sound.h"
#include "platform/random.h"
#include "platform/world.h"

DESCRIBE(Duskhue::Soundhall::DynamicGroupSoundhallKey, key)
DESCRIBE(Common::StateSound, castingTime, endTime, isSound3D, useDynamicKey, soundNames)
DESCRIBE(Common::AudioTestSMB, soundEffects)

namespace Common {

void AudioTestSMB::Initialize()
{
    CustomSMB::Initialize();
    casted.assign(soundEffects.size(), false);
    CleanUpAudio();
}

/// Plays each sound when the state's clip reaches its time.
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

/// Chooses one of the sound's names at random. If the object has a key and there is such a sound, the key is appended.
std::string AudioTestSMB::NameOf(const StateSound& sound) const
{
    static Random chance; // separate from the world's random numbers, since no rule of the game depends on it
    const std::string& name = sound.soundNames[chance.Below(sound.soundNames.size())];
    const auto own = sound.useDynamicKey ? object->Find<Duskhue::Soundhall::DynamicGroupSoundhallKey>() : nullptr;
    return own && audio::sounds.Has(name + own->key) ? name + own->key : name;
}

/// Plays a sound, and remembers it if it must end with the state.
void AudioTestSMB::Play(const StateSound& sound, float time)
{
    if (sound.soundNames.empty())
        return;
    const audio::Voice voice = world.Get<audio::Mixer>().Play(NameOf(sound), { .follows = sound.isSound3D ? object : nullptr });
    if (sound.castingTime < sound.endTime)
        playSoundResultInfos.push_back({ voice, time, sound.endTime });
}

/// Stops sounds with an `endTime` that wasn't reached when the state was left. Others are played to their end.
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
