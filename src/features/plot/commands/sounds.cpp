#include "assets/loading/loadmanager.h"
#include "platform/audio/mixer.h"
#include "platform/story/sequence.h"
#include "platform/world.h"

// Sounds of sequences, such as voices. Their packs are loaded when they are needed.

namespace command {

class SoundCommand : public Command {
public:
    void OnStart() override
    {
        if (!pack.empty() && !clip.empty())
            Run(Play());
    }

    std::string pack, clip, bus;
    std::string key, variation; // the sound's description has them
    float volume = 1, pitch = 1;
    double delay = 0;
    bool destroyOnLoad = true;

protected:
    virtual bool Waits() const { return false; }
    /// Without a bus it belongs to the plot, which silences everything else.
    virtual audio::How How() const { return { .bus = bus.empty() ? "Plot" : bus, .volume = volume, .pitch = pitch, .delay = delay }; }

private:
    Routine Play()
    {
        co_await LoadManager::LoadAssetBundle(pack, true); // the story goes on without a sound that can't be had
        audio::Mixer& mixer = In().world.Get<audio::Mixer>();
        const audio::Voice voice = mixer.Play(clip, How());
        if (Waits())
            co_await Until([&mixer, voice] { return !mixer.IsPlaying(voice); });
    }
};

/// Heard everywhere.
class MLPAudioClip2D : public SoundCommand { };

class MLPAudioClip2DWait : public SoundCommand {
    bool Waits() const override { return true; }
};

/// Heard from where somebody stands.
class MLPAudioClip3D : public SoundCommand {
public:
    std::string subject;

protected:
    audio::How How() const override
    {
        audio::How how = SoundCommand::How();
        how.follows = Subject(subject);
        return how;
    }
};

class MLPAudioClip3DWait : public MLPAudioClip3D {
    bool Waits() const override { return true; }
};

}

DESCRIBE(command::SoundCommand, pack, clip, bus, key, volume, pitch, delay, variation, destroyOnLoad)
DESCRIBE(command::MLPAudioClip2D)
DESCRIBE(command::MLPAudioClip2DWait)
DESCRIBE(command::MLPAudioClip3D, subject)
DESCRIBE(command::MLPAudioClip3DWait)
