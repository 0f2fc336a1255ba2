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

/// How a sound is played; most need nothing.
struct How {
    std::string bus; // none: the sound's own
    float volume = 1;
    float pitch = 1;
    double delay = 0;
    bool loop = false;
    std::optional<glm::vec3> place; // in the world; without one it is everywhere
    Ref<GameObject> follows; // sounds where this object is, and ends with it
};

/// Names a sound that was played. Losing it doesn't stop the sound.
using Voice = uint64_t;

/// All that is heard: `world.Get<audio::Mixer>().Play("Click2")`. Without a device everything goes on as with one, but
/// silently. Volumes are shares from 0 to 1 and multiply.
class Mixer {
public:
    explicit Mixer(World& world);
    ~Mixer();

    /// For the client; false when there is no device.
    bool Open();

    Voice Play(const std::string& sound, How how = {});
    bool IsPlaying(Voice voice) const;
    /// Whatever was played under this name, or on this bus.
    void Stop(Voice voice, double fade = 0);
    void StopSound(std::string_view sound, double fade = 0);
    void StopBus(std::string_view bus, double fade = 0);
    void Volume(Voice voice, float volume);

    /// Music: each player has a list of its own, which goes round. What it played before fades out.
    void PlayList(const std::string& player, std::vector<std::string> pieces, bool loop = true);
    /// Without a player, all of them.
    void StopList(std::string_view player = "", double fade = 1);
    /// What it plays now, or nothing.
    std::string NowPlaying(std::string_view player) const;

    void MasterVolume(float volume) { master_ = volume; }
    float MasterVolume() const { return master_; }
    void MusicVolume(float volume) { music_ = volume; }
    float MusicVolume() const { return music_; }
    void BusVolume(const std::string& bus, float volume) { buses_[bus] = volume; }
    float BusVolume(std::string_view bus) const;
    void MuteMusic(bool isMuted) { isMusicMuted_ = isMuted; }
    void MuteSounds(bool isMuted) { areSoundsMuted_ = isMuted; }
    bool IsMusicMuted() const { return isMusicMuted_; }
    bool AreSoundsMuted() const { return areSoundsMuted_; }

    /// Where the player hears from; none hears everything alike.
    Ref<GameObject> ear;

private:
    struct Playing;
    struct List;
    struct Device;

    Voice Play(const std::string& sound, How how, const Sound& plan);
    void Update();
    void Start(Playing& voice);
    void End(Playing& voice, double fade);
    void Apply(Playing& voice);
    void GoOn(const std::string& player, List& list);
    float Loudness(const Playing& voice) const;
    Playing* Find(Voice voice) const;
    void MakeRoom(const std::string& sound, int32_t voices);

    World& world_;
    std::vector<std::unique_ptr<Playing>> playing_;
    std::map<std::string, List, std::less<>> lists_;
    std::map<std::string, float, std::less<>> buses_;
    std::unique_ptr<Device> device_;
    Voice last_ = 0;
    float master_ = 1, music_ = 1;
    bool isMusicMuted_ = false, areSoundsMuted_ = false;
};

}
