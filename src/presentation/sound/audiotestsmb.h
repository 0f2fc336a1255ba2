#pragma once

#include "core/scene/customsmb.h"
#include "platform/audio/mixer.h"

namespace Duskhue::Soundhall {

/// Gives an animated object sounds of its own: with the key "Wolf", its states play "RoarWolf" instead of "Roar" if there is such a sound.
class DynamicGroupSoundhallKey : public Component {
public:
    std::string key;
};

}

namespace Common {

/// A sound of one state of an animator, in seconds of its clip.
struct StateSound {
    float castingTime = 0;
    float endTime = 0; // if the state is left earlier, the sound fades out; with 0, it is played to its end
    bool isSound3D = false;
    bool useDynamicKey = false; // whether the key of DynamicGroupSoundhallKey can select another sound
    std::vector<std::string> soundNames; // one of them is played
};

/// Plays the sounds of one state: `<Common.AudioTestSMB stateName="Base.Draw"><soundEffects castingTime="0.3" soundNames="Bow"/>`.
class AudioTestSMB : public M::Common::CustomSMB {
public:
    std::vector<StateSound> soundEffects;

protected:
    void Initialize() override;
    void OnStateUpdate() override;
    void OnStateExit() override { CleanUpAudio(); }

private:
    struct Played {
        audio::Voice voice;
        float castingTime, endTime;
    };

    void Play(const StateSound& sound, float time);
    std::string NameOf(const StateSound& sound) const;
    void CleanUpAudio();

    std::vector<bool> casted; // which sounds have been played in this visit of the state
    std::vector<Played> playSoundResultInfos;
};

}
