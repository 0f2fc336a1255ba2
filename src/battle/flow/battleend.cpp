#include "battle/actors/items/drops.h"
#include "battle/actors/tagmanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/arrowcontroller.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/net/utility.h"
#include "core/above/plots.h"
#include "core/constutility.h"
#include "platform/story/story.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"

/// The part of InGameManager that ends a battle and determines the winner. A battle ends only once, even if several reasons occur at the
/// same time.
namespace M::Battle {

void InGameManager::OnWavesOver()
{
    MarkDecided();
    const auto isFalling = [](const Ref<Character>& each) { return each && each->IsDied() && !each->hasMaster(); };
    const bool isAnybodyFalling = std::ranges::any_of(enemyList, isFalling);
    if (!M_Utility::isNetGame && !isAnybodyFalling) // otherwise the battle ends when the last dead enemy has been removed
        Decide(nullptr, /*isPlayer=*/false, /*timeEnd=*/false);
}

void InGameManager::Decide(const Ref<BattleStageObject>& fighter, bool isPlayer, bool timeEnd)
{
    MarkDecided();
    endCheck_.Stop();
    endReasons_.isPlayer |= isPlayer;
    endReasons_.timeEnd |= timeEnd;
    endReasons_.isFinalTarget |= fighter && fighter->IsFinalTarget;
    endCheck_ = Start(FightEndCheck());
}

/// Decides whether the battle is over, and who has won, after the current blows and dialogues.
Routine InGameManager::FightEndCheck()
{
    for (int i = 0; i < 3; ++i) // waits for a moment, as the same blow may kill others, too
        co_await NextFrame();
    co_await EndOfFrame();
    bool isClean = false;
    while (above::plots->IsPlaying()) { // waits until the story's dialogue has ended
        if (!isClean && SpawnManager::Get().IsSpawnEnd()) {
            isClean = true;
            StopWaves();
            CleanOtherStageObject(player);
        }
        co_await NextFrame();
    }
    const auto reasons = std::exchange(endReasons_, {});
    const bool areWavesOver = SpawnManager::Get().IsSpawnEnd();
    if (isGameEnd || (!reasons.isPlayer && !reasons.isFinalTarget && !reasons.timeEnd && !areWavesOver))
        co_return;
    bool isWin = !reasons.isPlayer && areWavesOver;
    if (GameInfo::onlyWin())
        isWin = true;
    else if (GameInfo::checkMission())
        isWin = HasPassedMissions();
    GameInfo::isWardLost(reasons.isFinalTarget);
    Start(FightEndImmediate(isWin && !reasons.isFinalTarget, isClean));
}

bool InGameManager::HasPassedMissions() const
{
    FightMission::OnFightEnd(/*win=*/true);
    return FightMission::HasPassAll();
}

void InGameManager::FightFailureImmediate()
{
    if (!isGameEnd)
        Start(FightEndImmediate(/*isWin=*/false, /*doClean=*/false));
}

Routine InGameManager::FightEndImmediate(bool isWin, bool doClean)
{
    if (std::exchange(isGameEnd, true))
        co_return;
    GameInfo::isWin(isWin);
    FightMission::OnFightEnd(isWin && HasStandingHero()); // must come before fighters are removed
    GetWavesAtEnd();
    for (const Ref<Character>& enemy : enemyList) {
        if (enemy && enemy->object->tag == ConstUtility::TagBoss)
            bossLifeLost = int32_t(enemy->lifeLost); // includes damage by fire and poison after the last blow
    }
    if (GameInfo::gameBattleInfo)
        GameInfo::gameBattleInfo->AddRoleInfo(GameRunTime, GameBattleInfo::Fighters(players.begin(), players.end()));
    if (!doClean)
        StopWaves();
    SetAllAI(false);
    if (GameInfo::fightSType && (GameInfo::fightSType->isCopy() || GameInfo::fightSType->isGaiden()))
        SpawnManager::Get().KillAllEnemy();
    co_await NextFrame();
    co_await AwaitLastMove();
    ShowOutcome(isWin);
    Tell("OnGameEnd");
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->FadeOut();
    if (isWin) {
        if (DropManager::IsValid() && DropManager::I()->SetFollow())
            co_await Seconds(2); // time for the dropped items to fly to the hero
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->FadeTopBgIn();
        co_await Seconds(0.7); // the dark background behind the result fades in
    }
    SpawnManager::Get().CloseAllSpawnImmediate();
    EndScenes();
    if (!doClean)
        CleanOtherStageObject(player);
    if (!ShowResult(isWin))
        GameInfo::CloseBattleScene(/*isReFight=*/false);
}

bool InGameManager::HasStandingHero() const
{
    return !GameInfo::onlyWin() || players.empty()
        || std::ranges::any_of(players, [](const Ref<Player>& hero) { return hero && !hero->IsDied(); });
}

bool InGameManager::HasHeldOut() const
{
    const std::vector<std::string> missions = GameInfo::Started().halfAward ? FightMission::GetResultNumStr() : std::vector<std::string>();
    return HasStandingHero() && (missions.empty() || missions.front() == "1"); // the first mission of a siege is to defeat every wave
}

const InGameManager::WavesAtEnd& InGameManager::GetWavesAtEnd()
{
    if (wavesAtEnd_)
        return *wavesAtEnd_;
    wavesAtEnd_.emplace();
    if (!SpawnManager::IsValid())
        return *wavesAtEnd_;
    wavesAtEnd_->left = SpawnManager::I()->GetJsonStrLastSpawn();
    for (const SpawnManager::Spawner& spawner : SpawnManager::I()->All())
        wavesAtEnd_->status[spawner->spawnIndex] = SpawnManager::I()->GetSpawnStatus(spawner->spawnIndex);
    return *wavesAtEnd_;
}

Routine InGameManager::AwaitLastMove()
{
    int32_t stuck = 90, frame = -1;
    while (player && stuck >= 0) {
        const Ptr<MoveInfo> move = player->currentMove();
        const bool isPlaying = move && !move->canLoopMove;
        if (!isPlaying && player->object->Active())
            break;
        const int32_t now = isPlaying ? move->currentFrame : -1;
        if (std::exchange(frame, now) == now)
            --stuck;
        co_await NextFrame();
    }
}

void InGameManager::ShowOutcome(bool isWin) const
{
    if (Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->DestroyShots(); // a lantern on the ground would hide the hero from the camera
    bool isPosing = false;
    for (const Ref<Player>& own : players) {
        const Ref<Player> hero = FighterFor(own);
        if (!hero || hero->IsDied() || !hero->object->ActiveInScene() || !hero->IsGrounded())
            continue;
        const MoveSetScript& moves = *hero->MoveSetScript();
        if (const Ptr<MoveInfo> pose = isWin ? moves.GetVictory() : moves.GetFailure(); pose && InGameCameraManager::IsValid())
            InGameCameraManager::I()->TurnFromWall(*hero, *pose);
        isWin ? hero->SetMoveToVictory() : hero->SetMoveToFailure();
        isPosing = true;
    }
    if (!isPosing && InGameCameraManager::IsValid())
        InGameCameraManager::I()->ShowBesideResult();
}

void InGameManager::StopWaves()
{
    if (ArrowController::IsValid())
        ArrowController::I()->HideAll();
    if (SpawnManager::IsValid())
        SpawnManager::I()->CloseAllSpawn();
}

void InGameManager::EndScenes() const
{
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->StopTalk();
    if (M::Common::FixedMirrorManager::IsValid())
        M::Common::FixedMirrorManager::I()->ResetFixedMirror();
}

bool InGameManager::ShowResult(bool isWin) const
{
    if (player && player->bloodInfo)
        player->bloodInfo->object->Active(false);
    Ostrel::EndGame();
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->fixedUserType = true; // the camera stops following the hero
    if (!MessageBus::IsHeard(ConstUtility::MESSAGEFIGHTEND))
        return false;
    MessageBus::SendMessage(ConstUtility::MESSAGEFIGHTEND, FightEndMessage { isWin });
    return true;
}

void InGameManager::CleanOtherStageObject(const Ref<BaseClass::StageObject>& stays)
{
    using Tag = BaseClass::StageObjectTag;
    if (SpawnManager::IsValid())
        SpawnManager::I()->CloseAllTrap();
    for (const Tag side : { Tag::Player, Tag::Opponent, Tag::Friend }) {
        for (const Ref<BaseClass::TagMark>& mark : BaseClass::TagManager::Marks(BaseClass::TagManager::I()->GetTargets(side))) {
            if (mark && mark->owner && mark->owner != stays)
                mark->owner->object->Active(false);
        }
    }
}

void InGameManager::CleanPlayer()
{
    AllBattleData.clear();
    for (Fighters* list : { &allList, &playerTeamList, &opponentList, &enemyList })
        list->clear();
    players.clear();
    if (player)
        player->object->Destroy();
}

void InGameManager::CleanCharacter(const Character& fighter)
{
    for (Fighters* list : { &allList, &opponentList, &enemyList })
        std::erase_if(*list, [&fighter](const Ref<Character>& each) { return !each || each.Get() == &fighter; });
}

void InGameManager::SetAllAI(bool isOn) const
{
    for (const Ref<Character>& fighter : Fighters(allList)) {
        if (fighter)
            isOn ? fighter->ResetAI() : fighter->StopAI();
    }
}

void InGameManager::SetEnemyAI(bool isOn) const
{
    for (const Ref<Character>& fighter : Fighters(enemyList)) {
        if (fighter)
            isOn ? fighter->ResetAI() : fighter->StopAI();
    }
}

Ptr<CharacterBattleData> InGameManager::GetBattleData(int32_t id) const
{
    const auto found = std::ranges::find_if(AllBattleData, [id](const auto& data) { return data->Id == id; });
    return found == AllBattleData.end() ? nullptr : *found;
}

}
