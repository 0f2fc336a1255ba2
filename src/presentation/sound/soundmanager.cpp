#include "presentation/sound/soundmanager.h"

#include "battle/net/netsound.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/delayedactions.h"
#include "core/messagebus.h"
#include "platform/audio/sound.h"
#include "platform/stage/set.h"
#include "platform/vectors.h"

DESCRIBE(M::Common::SoundManager)
DESCRIBE(M::Common::SharedSound)
REMOTE(M::Common::SoundManager, RumqRPC_NetPlayKeySound2D, Master, int32_t, std::string, std::string, float, float, float, int32_t)
REMOTE(M::Common::SoundManager, RumqRPC_NetPlayKeySound3DAtVector3, Master, int32_t, std::string, std::string, glm::vec3, float, float,
    float, int32_t)
REMOTE(M::Common::SoundManager, RumqRPC_NetPlayKeySound3DFollowTransform, Master, int32_t, std::string, std::string, int32_t, float, float,
    float, int32_t)
REMOTE(M::Common::SoundManager, RumqRPC_NetPlayKeyList, Master, std::string, std::string, bool)

namespace M::Common {

namespace {
const bool registered = BeforeFirstScene(SoundManager::CreateSoundManager);
}

void SoundManager::CreateSoundManager() { KeepOnLoad(*CreateInstance(/*dontDestroyOnLoad=*/true)->object); }

void SoundManager::OnCreate()
{
    if (!CheckInstance())
        return;
    View()->Id(ViewId);
    ear_ = world.Create("Ear", object);
    world.Get<audio::Mixer>().ear = ear_;
}

/// Generates the short sounds of buttons and windows in advance, one per frame. Otherwise the first click would delay its frame.
Routine SoundManager::WarmUp()
{
    constexpr float longest = 0.7f; // greatest length of a sound that is generated in advance, in seconds
    co_await NextFrame(); // the sound device is opened after the managers were created
    for (const std::string& name : audio::sounds.Names()) {
        const audio::Sound& sound = audio::FindSound(name);
        const bool isShort = std::ranges::all_of(sound.takes, [](const auto& take) { return take.Length() < longest; });
        if (sound.bus == "UI" && isShort && world.Get<audio::Mixer>().Ready(name))
            co_await NextFrame();
    }
}

/// Moves the ear, the object from which sounds are heard, to the camera. It is separate from the camera's object, because that isn't turned
/// in the direction in which the camera looks.
void SoundManager::OnAfterFrame()
{
    const std::vector<Ref<stage::Eye>>& eyes = world.Get<stage::OnStage>().eyes;
    const Ref<stage::Eye> eye = eyes.empty() ? nullptr : eyes.back();
    if (!eye || !ear_)
        return;
    const glm::vec3 place = eye->transform->WorldPosition();
    ear_->transform->position = place;
    ear_->transform->rotation = vectors::Look(place - eye->target); // the ear listens in the direction of -z
}

// Sounds

audio::Voice SoundManager::Ostrel_PlayKeySound(const KeySound& sound) const
{
    audio::How how { .bus = sound.bus,
        .volume = sound.volumePercentage,
        .pitch = std::clamp(sound.pitch, 0.25f, 4.f), // limited, because other players in the room may send any value
        .delay = std::clamp(sound.delaySoundTime, 0.f, 10.f),
        .take = sound.variation };
    if (sound.is3D && sound.followTr && sound.source)
        how.follows = sound.source->object;
    else if (sound.is3D)
        how.place = sound.position;
    return sound.clip.empty() ? 0 : world.Get<audio::Mixer>().Play(sound.clip, how);
}

audio::Voice SoundManager::NetOstrel_PlayKeySound(const room::To& targets, const KeySound& sound)
{
    // the id by which the sound can be stopped on all clients; one client alone needs none
    const int32_t viewId = targets.whom == room::To::One ? -1 : M_Utility::AllocateSceneOrOwnerViewID();
    // The mixer uses the remainder if the sound has fewer takes. None is preferred, as 60 can be divided by each number up to 6.
    const int32_t variation = sound.variation < 0 ? ++played_ % 60 : sound.variation;
    const auto play = [&](auto handler, const auto&... where) {
        return room::Everywhere(View().Get(), targets, *this, handler, viewId, sound.clip, sound.bus, where..., sound.volumePercentage,
            sound.pitch, sound.delaySoundTime, variation);
    };
    if (!sound.is3D)
        return play(&SoundManager::RumqRPC_NetPlayKeySound2D);
    if (sound.followTr)
        return play(&SoundManager::RumqRPC_NetPlayKeySound3DFollowTransform, M_Utility::GetRoomnetViewID(sound.source));
    return play(&SoundManager::RumqRPC_NetPlayKeySound3DAtVector3, sound.position);
}

uint64_t SoundManager::RumqRPC_NetPlayKeySound2D(
    int32_t viewId, const std::string& clip, const std::string& bus, float volume, float pitch, float delay, int32_t variation)
{
    return Share(viewId,
        Ostrel_PlayKeySound(
            { .clip = clip, .bus = bus, .volumePercentage = volume, .pitch = pitch, .delaySoundTime = delay, .variation = variation }));
}

uint64_t SoundManager::RumqRPC_NetPlayKeySound3DAtVector3(int32_t viewId, const std::string& clip, const std::string& bus,
    const glm::vec3& place, float volume, float pitch, float delay, int32_t variation)
{
    return Share(viewId,
        Ostrel_PlayKeySound({ .clip = clip,
            .bus = bus,
            .is3D = true,
            .position = place,
            .volumePercentage = volume,
            .pitch = pitch,
            .delaySoundTime = delay,
            .variation = variation }));
}

uint64_t SoundManager::RumqRPC_NetPlayKeySound3DFollowTransform(int32_t viewId, const std::string& clip, const std::string& bus,
    int32_t source, float volume, float pitch, float delay, int32_t variation)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(source);
    const Ref<Transform> place = view ? view->transform : Ref<Transform>();
    return Share(viewId,
        Ostrel_PlayKeySound({ .clip = clip,
            .bus = bus,
            .is3D = bool(place),
            .followTr = true,
            .source = place,
            .volumePercentage = volume,
            .pitch = pitch,
            .delaySoundTime = delay,
            .variation = variation }));
}

/// Gives a sound an object whose network view has the same id on all clients, so that it can be stopped everywhere at once.
audio::Voice SoundManager::Share(int32_t viewId, audio::Voice voice)
{
    if (viewId <= 0 || voice == 0)
        return voice;
    const Ref<SharedSound> shared = world.Create("Sound", object)->Add<SharedSound>();
    shared->voice = voice;
    shared->object->Add<RoomView>()->Id(viewId);
    shared->object->Add<M_NetSound>();
    return voice;
}

void SoundManager::Stop(audio::Voice voice)
{
    for (const Ref<SharedSound>& shared : object->FindAll<SharedSound>()) {
        if (shared->voice == voice)
            return shared->object->Destroy();
    }
    world.Get<audio::Mixer>().Stop(voice);
}

/// Destroys this object when the sound has ended. The other machines aren't told: each plays the sound at a slightly different speed, and a
/// message from one that has finished early would cut it off on the others.
void SharedSound::OnFrame()
{
    if (world.Get<audio::Mixer>().IsPlaying(voice))
        return;
    object->Find<M_NetSound>()->RemoveRpc();
    object->Destroy();
}

void SharedSound::OnDisable() { world.Get<audio::Mixer>().Stop(voice); }

// Music

void SoundManager::PlayKeyList(const std::vector<std::string>& clips, const std::string& playListName, bool isLoop)
{
    if (clips.empty() || clips.front().empty())
        return;
    if (currentBg_.list != playListName)
        StopCurrentBg(0.05f);
    world.Get<audio::Mixer>().PlayList(playListName, clips, isLoop);
    currentBg_ = { playListName, currentBg_.number + 1 };
}

void SoundManager::NetPlayKeyList(const room::To& targets, const std::string& clip, const std::string& playListName, bool isLoop)
{
    room::Everywhere(View().Get(), targets, *this, &SoundManager::RumqRPC_NetPlayKeyList, playListName, clip, isLoop);
}

void SoundManager::RumqRPC_NetPlayKeyList(const std::string& playListName, const std::string& clip, bool isLoop)
{
    PlayKeyList({ clip }, playListName, isLoop);
}

void SoundManager::StopCurrentBg(float delay)
{
    if (currentBg_.list.empty())
        return;
    DelayActionManager::CreateInstance()->DelayAction(
        [self = Ref<SoundManager>(*this), music = currentBg_] {
            if (self)
                self->StopMusic(music);
        },
        delay);
}

/// Stops this music, if it is still playing.
void SoundManager::StopMusic(const Music& music)
{
    const bool isCurrent = currentBg_.number == music.number;
    if (isCurrent || currentBg_.list != music.list) // don't stop a list that plays newer music by now
        world.Get<audio::Mixer>().StopList(music.list, 0.1);
    if (isCurrent)
        currentBg_.list.clear();
}

void SoundManager::SendPlayBGSoundEvent(const std::string& bgType) { MessageBus::SendMessage(ConstUtility::MESSAGEPLAYSCENEBG, bgType); }

}
