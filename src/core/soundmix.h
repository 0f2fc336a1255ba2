#pragma once

#include <map>
#include <string>

class World;

/// Volumes and switches of music and sounds, as the player set them. A service of the world.
class SoundMix {
public:
    explicit SoundMix(World&) { }

    float masterVolume = 1, playlistVolume = 1;
    std::map<std::string, float> busVolumes; // 1 where none is written
    bool playlistsMuted = false, mixerMuted = false;
};
