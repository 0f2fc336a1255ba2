#pragma once

#include "core/managers.h"
#include "platform/audio/mixer.h"
#include "platform/room/view.h"

namespace M::Common {

/// A sound in a fight, and how it is played.
struct KeySound {
    std::string clip, bus;
    bool is3D = false; // whether its volume depends on the distance
    bool followTr = false; // whether it moves with `source`
    glm::vec3 position { 0 };
    Ref<Transform> source;
    float volumePercentage = 1;
    float pitch = 1;
    float delaySoundTime = 0; // seconds
    // number of the take to play, if the sound has several; below 0, a random one, which is the same for all players in a room
    int32_t variation = -1;
};

/// Plays sounds that all players in a room hear, and controls the position from which this client hears them. Sounds for this client only
/// can be played directly with the mixer.
class SoundManager : public BaseINetSingleton<SoundManager> {
public:
    static void CreateSoundManager();

    /// Plays a sound of the fight on this client.
    audio::Voice Ostrel_PlayKeySound(const KeySound& sound) const;
    /// Plays a sound on the clients of these players. Returns 0 if this client isn't among them.
    audio::Voice NetOstrel_PlayKeySound(const room::To& targets, const KeySound& sound);
    /// Stops a sound for all players who hear it.
    void Stop(audio::Voice voice);

    /// Plays pieces of music in the named list as the background music of the current scene. The previous background music ends.
    void PlayKeyList(
        const std::vector<std::string>& clips, const std::string& playListName = DefaultPlaylistController, bool isLoop = true);
    /// Plays background music on the clients of these players.
    void NetPlayKeyList(
        const room::To& targets, const std::string& clip, const std::string& playListName = DefaultPlaylistController, bool isLoop = true);
    /// Stops the current background music after so many seconds. Music that begins in the meantime isn't stopped.
    void StopCurrentBg(float delay);
    /// Sends a message to the scene that it should play its music of this kind: ConstUtility::BGSTYPETOWN or BGSTYPEBATTLE.
    static void SendPlayBGSoundEvent(const std::string& bgType);

    // Functions that other members of the room call
    uint64_t RumqRPC_NetPlayKeySound2D(
        int32_t viewId, const std::string& clip, const std::string& bus, float volume, float pitch, float delay, int32_t variation);
    uint64_t RumqRPC_NetPlayKeySound3DAtVector3(int32_t viewId, const std::string& clip, const std::string& bus, const glm::vec3& place,
        float volume, float pitch, float delay, int32_t variation);
    /// Plays a sound that moves with an object. `source` is the id of the object's `RoomView`.
    uint64_t RumqRPC_NetPlayKeySound3DFollowTransform(int32_t viewId, const std::string& clip, const std::string& bus, int32_t source,
        float volume, float pitch, float delay, int32_t variation);
    /// Remote call: plays background music.
    void RumqRPC_NetPlayKeyList(const std::string& playListName, const std::string& clip, bool isLoop);

    static constexpr int32_t ViewId = 993; // id of the manager's network view, the same on every client
    static constexpr const char* DefaultPlaylistController = "PlaylistController";
    static constexpr int Order = 1100; // after the camera has moved

private:
    struct Music {
        std::string list; // name of the list; empty if no music is playing
        int32_t number = 0; // counts the pieces of background music that have begun
    };

    void OnCreate() override;
    void OnStart() override { Start(WarmUp()); }
    void OnAfterFrame() override;
    Routine WarmUp();
    audio::Voice Share(int32_t viewId, audio::Voice voice);
    void StopMusic(const Music& music);

    Ref<GameObject> ear_;
    int32_t played_ = 0; // counts sounds for the room that were played without a given take
    Music currentBg_;
};

/// Represents a sound that all players in a room hear. It is destroyed when the sound ends, and stops the sound when it is destroyed.
class SharedSound : public Component {
public:
    audio::Voice voice = 0;

private:
    void OnFrame() override;
    void OnDisable() override;
};

}
