#include "battle/flow/battlemusic.h"

#include "core/constutility.h"
#include "platform/audio/mixer.h"
#include "presentation/sound/soundmanager.h"

DESCRIBE(M::Battle::InGameSoundManager)
DESCRIBE(M::Battle::InGameBackgroundSound, bg, autoPlay)

namespace M::Battle {

namespace {
constexpr const char* listName = "battle";
}

void InGameSoundManager::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGEPLAYSCENEBG, *this, &InGameSoundManager::OnMusicWanted);
}

void InGameSoundManager::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGEPLAYSCENEBG, *this, &InGameSoundManager::OnMusicWanted);
    world.Get<audio::Mixer>().StopList(listName);
}

/// Called when a scene requests music. Starts that of the battle if this kind is wanted.
void InGameSoundManager::OnMusicWanted(const Message& message)
{
    const auto* kind = message.data.Value<std::string>();
    if (kind && *kind == ConstUtility::BGSTYPEBATTLE)
        PlayBgSound();
}

void InGameSoundManager::PlayBgSound() const
{
    if (!bgSound.empty() && world.Get<audio::Mixer>().NowPlaying(listName) == bgSound)
        return;
    M::Common::SoundManager& sounds = *M::Common::SoundManager::I();
    sounds.StopCurrentBg(0.05f);
    sounds.PlayKeyList({ bgSound }, listName);
}

/// Sets the music once, and then removes this component.
void InGameBackgroundSound::OnFrame()
{
    if (!InGameSoundManager::IsValid())
        return;
    InGameSoundManager::I()->bgSound = bg;
    if (autoPlay)
        InGameSoundManager::I()->PlayBgSound();
    Destroy();
}

}
