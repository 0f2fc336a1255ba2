#include "battle/flow/ingamemanager.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "boot/loading/uisceneloader.h"
#include "core/scene/scenecomponents.h"
#include "core/constutility.h"
#include "core/scenes.h"
#include "data/ports/dataport.h"
#include "data/ports/titlerecevie.h"
#include "data/tables/language.h"
#include "data/tables/languagecoverdata.h"
#include "battle/actors/tagmanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/battlestates.h"
#include "core/applicationmanager.h"
#include "presentation/camera/ingamecameramanager.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(M::Battle::InGameManager, killNumber, waitKillTime, lastKillFixedMirror, lastKillFixedMirrorDuration, bgm)

namespace M::Battle {

namespace {

constexpr auto pack = "battle/ingamemanager";

Ptr<LoadingProgressInfo> BeginProgress(LoadProgressUI& screen)
{
    screen.Begin();
    const auto bar = screen.AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
    screen.StartProgress({}, [](Ref<LoadProgressUI>) { UISceneLoader::UnloadAssetBundleGroup(true, true); }, -1);
    return bar;
}

/// The first tenth of the loading bar; the rest is the manager's. The town stays untouched until there is one.
Routine LoadInGameManager(Ptr<FightStartType> battle)
{
    const Ref<LoadProgressUI> screen = LoadManager::CreateInstance(true)->LoadSceneUI(); // none on a battle server
    const Ptr<LoadingProgressInfo> bar = screen ? BeginProgress(*screen) : New<LoadingProgressInfo>();
    const BundleLoad load
        = LoadManager::LoadAssetBundle({ .names = pack, .group = ConstUtility::BUNDLEKEY_BATTLEASSET, .runInBackground = true });
    do {
        bar->SetCustomProgress(10 * load.Progress());
        co_await NextFrame();
    } while (!load.IsDone());
    const bool isWanted = battle == GameInfo::fightSType; // the player may have left meanwhile
    const auto manager = LoadManager::GetBundleAsset<Template>(pack, "InGameManager");
    if (isWanted && manager) {
        if (InGameManager::IsValid())
            InGameManager::I()->object->Destroy(When::Now);
        KeepOnLoad(*manager->Make(TheWorld()));
        if (InGameManager::IsValid())
            InGameManager::I()->loadingBar = bar;
        co_return;
    }
    if (isWanted) {
        spdlog::error(
            "the battle {} can't begin: {}", GameInfo::Started().name, load.Error().empty() ? "there is no battle manager" : load.Error());
        InGameManager::GiveUp(load.Error().empty() ? M::Language::DebugGet(9) : LanguageCoverData::GetCover(54), true);
    } else if (screen) {
        screen->EndBegin();
        screen->Cancel();
    }
}

}

void InGameManager::GiveUp(const std::string& notice, bool isInTown)
{
    TipPort::ViewSys(notice);
    if (const Ref<LoadProgressUI> screen = LoadManager::IsValid() ? LoadManager::I()->LoadSceneUI() : nullptr) {
        screen->EndBegin();
        screen->Cancel();
    }
    GameInfo::CloseBattleScene(isInTown && MainController::instance());
    DataPort::titleRecevie->Open();
}

void InGameManager::LoadBattleScene()
{
    LoadManager::UnloadAllEmptyGroupAssetBundle(true, true);
    TheWorld().routines.Start(LoadInGameManager(GameInfo::fightSType));
}

void InGameManager::OnCreate()
{
    if (!CheckInstance())
        return;
    states.AddState<State_InGame_Initialize>(State::INITIALIZE, *this);
    states.AddState<State_InGame_NormalBattle>(State::INBATTLE, *this);
    states.AddState<State_InGame_PlayerMoveToIntro>(State::PlayerMoveToIntro, *this);
    states.Change(State::INITIALIZE);
}

void InGameManager::OnFrame()
{
    if (const auto state = states.GetState(states.CurrentStateNo()))
        state->OnUpdate();
}

void InGameManager::OnDestroy()
{
    Ostrel::EndGame();
    BaseINetSingleton<InGameManager>::OnDestroy();
}

// The battle's services, clock and places

void InGameManager::InitBattle()
{
    Ostrel::CreateInstance();
    BaseClass::TagManager::CreateInstance();
    Buff::BuffManager::CreateInstance();
    SpawnManager::CreateInstance();
    SetGameTime(GameInfo::battleTime());
    const float step = 1 / float(std::max(30, Ostrel::config->fps));
    world.clock.StepLength(step);
    world.clock.LongestFrame(step); // a slow device plays slower
    GetSceneInfo();
    MessageBus::AddListener(ConstUtility::MESSAGEONCHARACTERDESTROY, *this, &InGameManager::OnCharacterDestroy);
    MessageBus::AddListener(ConstUtility::MESSAGESPAWNITEM, *this, &InGameManager::OnSpawnItem);
    MessageBus::AddListener(ConstUtility::MESSAGECHARACTERDIED, *this, &InGameManager::OnCharacterDied);
    MessageBus::AddListener(ConstUtility::MESSAGECHARACTERSTARTDIED, *this, &InGameManager::OnCharacterStartDied);
    MessageBus::AddListener(ConstUtility::MESSAGECHARACTERHIT, *this, &InGameManager::OnCharacterHit);
    MessageBus::AddListener(ConstUtility::MESSAGEHITNUMBER, *this, &InGameManager::OnHitNumber);
    MessageBus::AddListener(ConstUtility::MESSAGECOMBO, *this, &InGameManager::OnCombo);
    MessageBus::AddListener(ConstUtility::MESSAGEATTACROTATE, *this, &InGameManager::OnMoveFirstEnter);
    if (M::Common::ApplicationManager::IsValid())
        M::Common::ApplicationManager::I()->SetGarbageCollectorGCMode_InBattle();
}

/// Fighters who think for themselves find their way over whatever stands fixed in the scene of that place.
static void MakeWalkable(Ref<GameObject> place)
{
    while (const Ref<GameObject> around = place->transform->Parent())
        place = around;
    if (!place->Find<M::Common::NavigationController>())
        place->Add<M::Common::NavigationController>()->replaceSceneNavMeshData = true;
}

void InGameManager::GetSceneInfo()
{
    const auto find = [this](const char* tag) {
        const std::vector<Ref<GameObject>> places = world.FindTagged(tag);
        if (places.empty())
            spdlog::error("Error On Cannot Find {}", tag);
        return places.empty() ? nullptr : places.front()->transform;
    };
    playerStart_ = find(ConstUtility::TagPlayerInitializeTr);
    cameraStart_ = find(ConstUtility::TagCameraInitializeTr);
    if (playerStart_)
        MakeWalkable(playerStart_->object);
}

void InGameManager::SetGameTime(int32_t seconds)
{
    isGameEnd = isTimeEnd = false;
    GameRunTime = GameShowTime = 0;
    if (seconds >= 1)
        GameCountDown = GameShowTime = float(seconds);
}

void InGameManager::OnStep()
{
    if (isGameEnd || isTimeEnd || !Ostrel::gameRunning)
        return;
    GameRunTime += world.clock.StepLength();
    GameShowTime = GameCountDown > 0 ? GameCountDown - GameRunTime : GameRunTime;
    if (GameCountDown <= 0 || GameShowTime > 0)
        return;
    isTimeEnd = disabledButton = true;
    GameShowTime = 0;
    StartEndCheck(player, true, true);
}

void InGameManager::InitCameraPosition()
{
    if (!InGameCameraManager::IsValid() || !playerStart_)
        return;
    if (cameraStart_)
        InGameCameraManager::I()->LookFrom(cameraStart_->WorldPosition(), playerStart_->WorldPosition());
    InGameCameraManager::I()->SetCameraTarget(playerStart_);
    InGameCameraManager::I()->FrameForceToCameraAnchor();
}

}
