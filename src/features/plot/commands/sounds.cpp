#include "assets/loading/loadmanager.h"
#include "platform/audio/mixer.h"
#include "platform/story/sequence.h"
#include "platform/world.h"

// Sounds of sequences, such as voices. Their packs are loaded when they are needed.

namespace command {

/// Plays a clip of a pack. Parameters come in the order of the classes: first the clip, then its place, then volume and pitch.
class SoundCommand : public Command {
public:
    void OnStart() override
    {
        if (!pack.empty() && !clip.empty())
            Run(Play());
    }

    std::string pack, clip, bus;

protected:
    virtual bool Waits() const { return false; }
    virtual audio::How How() const = 0;
    /// Where it is heard from, or null if it is heard everywhere.
    virtual Ref<GameObject> Source() const { return nullptr; }

private:
    Routine Play()
    {
        co_await LoadManager::LoadAssetBundle(pack, true); // a missing pack doesn't stop the story
        audio::Mixer& mixer = In().world.Get<audio::Mixer>();
        const audio::Voice voice = mixer.Play(clip, How());
        if (Waits())
            co_await Until([&mixer, voice] { return !mixer.IsPlaying(voice); });
    }
};

class PlacedSound : public SoundCommand {
public:
    std::string subject;

protected:
    Ref<GameObject> Source() const override { return Subject(subject); }
};

template <class Base>
class Tuned : public Base {
public:
    std::string key, variation; // without effect: the sound's own description says this
    float volume = 1, pitch = 1;
    double delay = 0;
    bool destroyOnLoad = true;

protected:
    /// A sound without a bus plays on that of the plot, the only one that is heard meanwhile.
    audio::How How() const override
    {
        return {
            .bus = this->bus.empty() ? "Plot" : this->bus, .volume = volume, .pitch = pitch, .delay = delay, .follows = this->Source()
        };
    }
};
using TunedSound = Tuned<SoundCommand>;
using TunedPlacedSound = Tuned<PlacedSound>;

/// Heard everywhere.
class MLPAudioClip2D : public TunedSound { };

class MLPAudioClip2DWait : public TunedSound {
    bool Waits() const override { return true; }
};

/// Heard from where somebody stands.
class MLPAudioClip3D : public TunedPlacedSound { };

class MLPAudioClip3DWait : public TunedPlacedSound {
    bool Waits() const override { return true; }
};

}

DESCRIBE(command::SoundCommand, pack, clip, bus)
DESCRIBE(command::PlacedSound, subject)
DESCRIBE(command::TunedSound, key, volume, pitch, delay, variation, destroyOnLoad)
DESCRIBE(command::TunedPlacedSound, key, volume, pitch, delay, variation, destroyOnLoad)
DESCRIBE(command::MLPAudioClip2D)
DESCRIBE(command::MLPAudioClip2DWait)
DESCRIBE(command::MLPAudioClip3D)
DESCRIBE(command::MLPAudioClip3DWait)
