#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "platform/audio/mixer.h"
#include "presentation/camera/ingamecameramanager.h"

namespace M::Battle {

/// From a loaded stage to the first blow: the hero enters, then everybody may move.
Routine InGameManager::StartBattle()
{
    totalDamage = 0;
    isReadyStart = false;
    isReadyStartShowUI = true;
    const std::string music = GameInfo::battleBgm().empty() ? bgm : GameInfo::battleBgm();
    if (!music.empty())
        world.Get<audio::Mixer>().PlayList("battle", { music });
    SetPlayerController(players.front());
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->FrameForceToCameraAnchor();
    player->ResetAI();
    co_await NextFrame();

    SpawnManager::Get().OpenAllSpawn();
    player->SetMoveToIntro();
    if (player->currentMove()) {
        isReadyStart = true;
        isReadyStartShowUI = false;
        states.Change(State::PlayerMoveToIntro);
        co_await Until([this] { return !player || !player->currentMove(); });
    }
    Ostrel::StartFight();
    isInSubstitution = false;
    co_await Seconds(0.1);
    for (const Ref<Character>& opponent : opponentList) {
        if (opponent)
            opponent->ResetAI();
    }
    isReadyStart = true;
    states.Change(State::INBATTLE);
    co_await NextFrame();
    MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, true);
    if (GameInfo::gameBattleInfo) {
        const GameBattleInfo::Fighters heroes(players.begin(), players.end());
        GameInfo::gameBattleInfo->AddRoleBaseInfo(GameRunTime, heroes);
        GameInfo::gameBattleInfo->AddRoleInfo(GameRunTime, heroes);
    }
}

}
