#pragma once

#include "core/managers.h"
#include "platform/audio/mixer.h"
#include "platform/room/view.h"

namespace M::Common {

/// How a sound of a fight is heard.
struct KeySound {
    std::string clip, bus;
    bool is3D = false; // otherwise it is equally loud everywhere
    bool followTr = false; // moves with `source`
    glm::vec3 position { 0 };
    Ref<Transform> source;
    float volumePercentage = 1;
    float pitch = 1;
    float delaySoundTime = 0; // seconds
    int32_t variation = -1; // which of the sound's takes; otherwise by chance, in a room the same one for all
};

/// The sounds that all players of a room hear together, and the ear with which this one hears them. Sounds of this client alone can be
/// played with the mixer directly.
class SoundManager : public BaseINetSingleton<SoundManager> {
public:
    static void CreateSoundManager();

    /// Plays a sound of the fight on this client.
    audio::Voice Ostrel_PlayKeySound(const KeySound& sound) const;
    /// Plays it for those players. Returns 0 if it isn't heard here.
    audio::Voice NetOstrel_PlayKeySound(const room::To& targets, const KeySound& sound);
    /// Stops a sound, for everybody who hears it.
    void Stop(audio::Voice voice);

    /// Plays pieces of music in the named list, as the music behind the present scene. What played there before ends.
    void PlayKeyList(
        const std::vector<std::string>& clips, const std::string& playListName = DefaultPlaylistController, bool isLoop = true);
    void NetPlayKeyList(
        const room::To& targets, const std::string& clip, const std::string& playListName = DefaultPlaylistController, bool isLoop = true);
    /// Stops that music after so many seconds. Music that begins in the meantime goes on.
    void StopCurrentBg(float delay);
    /// Asks whoever has music of that kind to play it: ConstUtility::BGSTYPETOWN or BGSTYPEBATTLE.
    static void SendPlayBGSoundEvent(const std::string& bgType);

    // What the room calls do here
    uint64_t RumqRPC_NetPlayKeySound2D(
        int32_t viewId, const std::string& clip, const std::string& bus, float volume, float pitch, float delay, int32_t variation);
    uint64_t RumqRPC_NetPlayKeySound3DAtVector3(int32_t viewId, const std::string& clip, const std::string& bus, const glm::vec3& place,
        float volume, float pitch, float delay, int32_t variation);
    uint64_t RumqRPC_NetPlayKeySound3DFollowTransform(int32_t viewId, const std::string& clip, const std::string& bus, int32_t source,
        float volume, float pitch, float delay, int32_t variation);
    void RumqRPC_NetPlayKeyList(const std::string& playListName, const std::string& clip, bool isLoop);

    static constexpr int32_t ViewId = 993; // on every client
    static constexpr const char* DefaultPlaylistController = "PlaylistController";
    static constexpr int Order = 1100; // after the camera has moved

private:
    struct Music {
        std::string list; // empty: there is none
        int32_t number = 0; // of all that has begun
    };

    void OnCreate() override;
    void OnStart() override { Start(WarmUp()); }
    void OnAfterFrame() override;
    Routine WarmUp();
    audio::Voice Share(int32_t viewId, audio::Voice voice);
    void StopMusic(const Music& music);

    Ref<GameObject> ear_;
    int32_t played_ = 0; // counts the sounds for a room whose take is left to chance
    Music currentBg_;
};

/// Stands for a sound that all players of a room hear. It ends with the sound, and the sound with it.
class SharedSound : public Component {
public:
    audio::Voice voice = 0;

private:
    void OnFrame() override;
    void OnDisable() override;
};

}
