#pragma once

#include "platform/ref.h"

#include <glm/vec3.hpp>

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
    int32_t take = -1; // which of its takes; otherwise they take turns
    float ducking = 0; // as in a sound's description, for recordings that have none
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

    Voice Play(const std::string& sound, How how = {});
    bool IsPlaying(Voice voice) const;
    /// Stops all sounds of this name or on this bus.
    void Stop(Voice voice, double fade = 0);
    void StopSound(std::string_view sound, double fade = 0);
    void StopBus(std::string_view bus, double fade = 0);
    void Volume(Voice voice, float volume);
    void Pause(Voice voice, bool isPaused);
    void PauseBus(std::string_view bus, bool isPaused);

    /// Plays pieces of music in a loop. Each named player has one list; a new list fades out the old one.
    void PlayList(const std::string& player, std::vector<std::string> pieces, bool loop = true);
    /// Makes the piece ready, so that it can begin at once.
    void Prepare(const std::string& piece);
    /// The same for a sound: otherwise the frame in which it is first heard has to wait for it. Returns false if it was ready.
    bool Ready(const std::string& sound);
    /// Stops the list of one player, or all lists if `player` is empty.
    void StopList(std::string_view player = "", double fade = 1);
    /// Returns the name of the piece that the player plays now, or an empty string.
    std::string NowPlaying(std::string_view player) const;

    void MusicVolume(float volume) { music_ = volume; }
    float MusicVolume() const { return music_; }
    /// A factor for all music from lists, beside the volume that the player chose.
    void ListVolume(float volume) { listVolume_ = volume; }
    float ListVolume() const { return listVolume_; }
    /// As long as a bus is named here, only its sounds are heard: those of a film, for example.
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

    Voice Play(const std::string& sound, How how, const Sound& plan);
    void Update();
    void Replace(double now);
    void Start(Playing& voice);
    void End(Playing& voice, double fade);
    void Apply(Playing& voice);
    void GoOn(const std::string& player, List& list);
    float Loudness(const Playing& voice) const;
    void Duck(double seconds);
    Playing* Find(Voice voice) const;
    void MakeRoom(const std::string& sound, int32_t voices);

    World& world_;
    std::vector<std::unique_ptr<Playing>> playing_;
    std::map<std::string, List, std::less<>> lists_;
    std::map<std::string, float, std::less<>> buses_;
    std::unique_ptr<Device> device_; // null without a sound card
    bool hasLostCard_ = false;
    double nextTry_ = 0; // to open another one
    Voice last_ = 0;
    float music_ = 1, listVolume_ = 1;
    float ducked_ = 1; // the volume of music while a voice or a large blow is heard
    double updated_ = 0;
    std::string onlyBus_;
    bool isMusicMuted_ = false, areSoundsMuted_ = false;
};

}
