#include "battle/flow/battlemusic.h"

#include "core/constutility.h"
#include "platform/audio/mixer.h"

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

void InGameSoundManager::OnMusicWanted(const Message& message)
{
    const auto* kind = message.data.Value<std::string>();
    if (kind && *kind == ConstUtility::BGSTYPEBATTLE)
        PlayBgSound();
}

void InGameSoundManager::PlayBgSound() const
{
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    if (!bgSound.empty() && mixer.NowPlaying(listName) == bgSound)
        return;
    mixer.StopList("", 0.05);
    if (!bgSound.empty())
        mixer.PlayList(listName, { bgSound });
}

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
