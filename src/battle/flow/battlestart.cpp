#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/battlemusic.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/above/plots.h"
#include "core/constutility.h"
#include "core/scene/scenecomponents.h"
#include "platform/story/story.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/sound/soundmanager.h"

/// The part of InGameManager that starts the fight after the stage has been loaded.
namespace M::Battle {

void InGameManager::Tell(const std::string& message) const
{
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->Tell(message);
}

Routine InGameManager::TellAndListen(std::string message)
{
    if (!player && !players.empty() && players.front())
        UpdatePlayerDialogue(*players.front()); // the first hero speaks in dialogues
    const Ref<story::Story> story = world.Find<story::Story>();
    const bool isQuiet = story && !story->Talking(); // don't wait for a dialogue that was already running
    Tell(message);
    if (isQuiet)
        co_await Until([story] { return !story || !story->Talking(); });
}

Routine InGameManager::StartWaitPlayPlot(Action<> onStart, Action<> onEnd)
{
    co_await TellAndListen("OnPlotStart_0");
    Ref<Tidewell::TidewellScript> first;
    for (const SpawnManager::Spawner& spawner : SpawnManager::Get().All()) {
        if (spawner && (!first || spawner->spawnIndex < first->spawnIndex))
            first = spawner;
    }
    if (first && above::plots->Has(first->plot)) {
        M::Common::SoundManager::I()->StopCurrentBg(0);
        above::plots->Play(first->plot, [onStart] { onStart(); }, {});
        co_await Until([] { return !above::plots->IsPlaying(); });
    }
    if (first)
        first->plotIsPlayed = true;
    onEnd();
    co_await TellAndListen("OnPlotEnd_1");
}

std::string InGameManager::Music() const
{
    const std::string& chapters = InGameSoundManager::I()->bgSound;
    return !GameInfo::battleBgm().empty() ? GameInfo::battleBgm() : chapters.empty() ? bgm : chapters;
}

void InGameManager::BeginBattle()
{
    totalDamage = 0;
    isReadyStart = false;
    isReadyStartShowUI = true;
    InGameSoundManager::I()->bgSound = Music();
    M::Common::SoundManager::SendPlayBGSoundEvent(ConstUtility::BGSTYPEBATTLE);
    SetPlayerController(players.front());
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->FrameForceToCameraAnchor();
    player->ResetAI();
}

/// Plays the hero's entrance and then lets everybody move.
Routine InGameManager::StartBattle()
{
    BeginBattle();
    co_await NextFrame(); // the hero may have been activated just now, and has started its components by then

    SpawnManager::Get().OpenAllSpawn();
    if (SpawnManager::Get().HasPlayableDirector()) { // the first wave begins with a film
        co_await Seconds(0.1); // the film begins behind the loading screen, which closes then
        isReadyStart = true;
        isReadyStartShowUI = false;
    }
    player->SetMoveToIntro();
    if (player->currentMove()) {
        isReadyStart = true;
        isReadyStartShowUI = false;
        states.Change(State::PlayerMoveToIntro);
        co_await Until([this] { return !player || !player->currentMove(); });
    }
    Ostrel::StartFight();
    isInSubstitution = false;
    co_await Seconds(0.1); // the player may act already, the opponents only after this
    for (const Ref<Character>& opponent : opponentList) {
        if (opponent)
            opponent->ResetAI();
    }
    OpenFight();
    co_await NextFrame(); // the objects that were hidden until now start before the interface appears
    MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, true);
    Tell("OnGameStart");
    CheckGameRunBaseInfo();
}

void InGameManager::OpenFight()
{
    M::Common::InstantiateSetActive::ShowAll(world);
    isReadyStart = true;
    states.Change(State::INBATTLE);
}

void InGameManager::CheckGameRunBaseInfo()
{
    if (!GameInfo::gameBattleInfo)
        return;
    const GameBattleInfo::Fighters heroes(players.begin(), players.end());
    GameInfo::gameBattleInfo->AddRoleBaseInfo(GameRunTime, heroes);
    GameInfo::gameBattleInfo->AddRoleInfo(GameRunTime, heroes);
}

}
