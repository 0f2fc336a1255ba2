#pragma once

#include "platform/ref.h"

#include <glm/vec3.hpp>

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameObject;
class World;

namespace audio {

struct Sound;

/// Options for playing a sound. The defaults suit most sounds.
struct How {
    std::string bus; // empty: the bus that the sound's description names
    float volume = 1;
    float pitch = 1;
    double delay = 0;
    int32_t take = -1; // index of the take to play; by default one is chosen
    float ducking = 0; // see Sound::ducking; for recordings that have no description
    bool loop = false;
    std::optional<glm::vec3> place; // position in the world; without it the sound is equally loud everywhere
    Ref<GameObject> follows; // the sound moves with this object and ends with it
};

/// Identifies a sound that is playing. Dropping it doesn't stop the sound.
using Voice = uint64_t;

/// Plays all sounds and music: `world.Get<audio::Mixer>().Play("Click2")`. Without an audio device everything works the same,
/// but silently. Volumes range from 0 to 1 and are multiplied.
class Mixer {
public:
    explicit Mixer(World& world);
    ~Mixer();

    /// Opens the audio device. Only the client calls it. Returns false if there is none.
    bool Open();

    /// Plays a sound. Equal ones that begin at the same time share one voice, unless they loop or come from a place.
    Voice Play(const std::string& sound, How how = {});
    bool IsPlaying(Voice voice) const;
    bool IsPlaying(std::string_view sound) const;
    /// These functions stop one playing sound, all with this name, or all on this bus. The sounds fade out within `fade` seconds.
    void Stop(Voice voice, double fade = 0);
    void StopSound(std::string_view sound, double fade = 0);
    void StopBus(std::string_view bus, double fade = 0);
    void Volume(Voice voice, float volume);
    void Pause(Voice voice, bool isPaused);
    void PauseBus(std::string_view bus, bool isPaused);

    /// Plays pieces of music in a loop. Each named player has one list; a new list fades out the old one. When a list is played again, it
    /// begins with the piece after the last one that was heard for a while.
    void PlayList(const std::string& player, std::vector<std::string> pieces, bool loop = true);
    /// Loads a piece of music ahead, so that it can begin at once. Does nothing while the pack with the recording is missing.
    void Prepare(const std::string& piece);
    /// Renders or loads a sound ahead; otherwise this would delay the frame in which it is first played. Returns false if the sound was
    /// ready already.
    bool Ready(const std::string& sound);
    /// Stops the list of one player, or all lists if `player` is empty.
    void StopList(std::string_view player = "", double fade = 1);
    /// Returns the name of the piece that the player plays now, or an empty string.
    std::string NowPlaying(std::string_view player) const;

    void MusicVolume(float volume) { music_ = volume; }
    float MusicVolume() const { return music_; }
    /// A factor for all music from lists. It is multiplied with the volume that the player has chosen.
    void ListVolume(float volume) { listVolume_ = volume; }
    float ListVolume() const { return listVolume_; }
    /// Mutes all sounds except those on this bus, such as a film's. An empty name ends this.
    void OnlyBus(std::string bus) { onlyBus_ = std::move(bus); }
    void BusVolume(const std::string& bus, float volume);
    float BusVolume(std::string_view bus) const;
    void MuteMusic(bool isMuted) { isMusicMuted_ = isMuted; }
    void MuteSounds(bool isMuted) { areSoundsMuted_ = isMuted; }
    bool IsMusicMuted() const { return isMusicMuted_; }
    bool AreSoundsMuted() const { return areSoundsMuted_; }

    /// The object from whose position sounds are heard. If it is null, distance doesn't matter.
    Ref<GameObject> ear;

private:
    struct Playing;
    struct List;
    struct Device;

    Voice Play(const std::string& sound, How how, const Sound& description);
    void Update();
    void Replace(double now);
    void Start(Playing& voice);
    void End(Playing& voice, double fade);
    void GoOn(const std::string& player, List& list);
    float Loudness(const Playing& voice) const;
    std::array<float, 2> Ears(Playing& voice) const;
    void Duck(double seconds);
    Playing* Find(Voice voice) const;
    void MakeRoom(const std::string& sound, int32_t voices);
    void Soften(Playing& voice) const;

    World& world_;
    std::vector<std::unique_ptr<Playing>> playing_;
    std::map<std::string, List, std::less<>> lists_;
    std::map<std::string, size_t> heard_; // by the first piece of each list, the number of its pieces up to the last that was heard
    std::map<std::string, float, std::less<>> buses_;
    std::unique_ptr<Device> device_; // null without a sound card
    bool hasLostCard_ = false;
    double nextTry_ = 0; // real time of the next attempt to open another sound card
    Voice last_ = 0;
    float music_ = 1, listVolume_ = 1;
    float ducked_ = 1; // factor for music from lists, which follows listVolume_ and is lower while a sound with `ducking` plays
    double updated_ = 0;
    std::string onlyBus_;
    bool isMusicMuted_ = false, areSoundsMuted_ = false;
};

}
