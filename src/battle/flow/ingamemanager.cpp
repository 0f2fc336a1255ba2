#include "battle/actors/items/drops.h"
#include "battle/flow/battlemusic.h"
#include "battle/flow/ingamemanager.h"

#include "assets/loading/applicationmanager.h"
#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/actors/tagmanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/battlestates.h"
#include "core/constutility.h"
#include "core/fixedmirror.h"
#include "core/scene/scenecomponents.h"
#include "core/scenes.h"
#include "data/base/dataport.h"
#include "data/options/port.h"
#include "data/texts/language.h"
#include "platform/values/utf8.h"
#include "presentation/camera/ingamecameramanager.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(M::Battle::InGameManager, killNumber, waitKillTime, lastKillFixedMirror, lastKillInToFixedMirrorTime, lastKillFixedMirrorDuration,
    lastKillOutToFixedMirrorTime, lastKillLineAngle, lastKillMinAngle, lastKillTurnAngle, lastKillRadius, lastKillPitch, bgm,
    mainPlayerEffect, petPlayerEffect)

namespace M::Battle {

namespace {

Ref<LoadProgressUI> chosenScreen; // for this battle; null: the usual one

/// Returns the name of the manager's asset pack.
std::string PackOf(std::string_view manager) { return "battle/" + values::Lower(manager); }

/// Starts the loading screen, and returns its progress bar.
Ptr<LoadingProgressInfo> BeginProgress(LoadProgressUI& screen)
{
    screen.Begin();
    const auto bar = screen.AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, /*maxProgress=*/100);
    screen.StartProgress(
        {}, [](Ref<LoadProgressUI>) { UISceneLoader::UnloadAssetBundleGroup(/*unloadAll=*/true, /*unloadResources=*/true); },
        /*uiDelay=*/-1);
    return bar;
}

/// Loads the battle's manager, which is the first tenth of the loading bar. The town stays open until this has succeeded.
Routine LoadInGameManager(Ptr<FightStartType> battle, std::string name)
{
    const std::string pack = PackOf(name);
    const Ref<LoadProgressUI> screen = InGameManager::LoadingScreen();
    const Ptr<LoadingProgressInfo> bar = screen ? BeginProgress(*screen) : New<LoadingProgressInfo>();
    const BundleLoad load
        = LoadManager::LoadAssetBundle({ .names = pack, .group = ConstUtility::BUNDLEKEY_BATTLEASSET, .runInBackground = true });
    do {
        bar->SetCustomProgress(10 * load.Progress());
        co_await NextFrame();
    } while (!load.IsDone());
    const bool isWanted = battle == GameInfo::fightSType; // false if the player has left the battle meanwhile
    const auto manager = LoadManager::GetBundleAsset<Template>(pack, name);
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
        InGameManager::GiveUp(load.Error().empty() ? M::Language::DebugGet(9) : load.Error(), /*isInTown=*/true); // "Not open yet."
    } else if (screen) {
        screen->EndBegin();
        screen->Cancel();
    }
}

}

Ref<LoadProgressUI> InGameManager::LoadingScreen()
{
    return chosenScreen ? chosenScreen : LoadManager::CreateInstance(/*dontDestroyOnLoad=*/true)->LoadSceneUI();
}

void InGameManager::SetLoadUI(const std::string& name)
{
    chosenScreen = name.empty() ? nullptr : LoadManager::CreateInstance(/*dontDestroyOnLoad=*/true)->GetLoadUI(name);
}

void InGameManager::GiveUp(const std::string& notice, bool isInTown)
{
    TipPort::ViewSys(notice);
    if (const Ref<LoadProgressUI> screen = LoadingScreen()) {
        screen->EndBegin();
        screen->Cancel();
    }
    GameInfo::CloseBattleScene(isInTown && MainController::instance());
}

void InGameManager::LoadBattleScene(const std::string& manager)
{
    LoadManager::UnloadAllEmptyGroupAssetBundle(/*unloadAllLoadedObjects=*/true, /*resourcesUnload=*/true);
    TheWorld().routines.Start(LoadInGameManager(GameInfo::fightSType, manager));
}

void InGameManager::OnCreate()
{
    if (CheckInstance())
        Initialize();
}

void InGameManager::Initialize()
{
    states.AddState<State_InGame_Initialize>(State::INITIALIZE, *this);
    states.AddState<State_InGame_NormalBattle>(State::INBATTLE, *this);
    states.AddState<State_InGame_LoadNewScene>(State::LOADNEWSCENE, *this);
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
    world.clock.LongestFrame(world.clock.StepLength()); // battles in rooms allow longer frames
    BaseINetSingleton<InGameManager>::OnDestroy();
}

// Services, clock and start points

void InGameManager::InitBattle()
{
    Ostrel::CreateInstance();
    BaseClass::TagManager::CreateInstance();
    Buff::BuffManager::CreateInstance();
    SpawnManager::CreateInstance();
    InGameSoundManager::CreateInstance();
    // time may still be stopped if the last battle was left in its first frame
    M::Common::FixedMirrorManager::CreateInstance()->ResetFixedMirror();
    DropManager::CreateInstance()->SetGameDrop(GameInfo::dropMode());
    SetGameTime(GameInfo::battleTime());
    if (OptionBLL* options = DataPort::option.Get())
        options->currentPlace(OptionBLL::Place::Fight); // the town's main screen changes it back
    const float step = 1 / float(std::max(30, Ostrel::config->fps));
    world.clock.StepLength(step);
    world.clock.LongestFrame(step); // at most one step per frame, so the battle runs slower on a slow device
    section_ = 0;
    GetSceneInfo(/*nextScene=*/false);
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

void InGameManager::MakeWalkable(Ref<GameObject> place)
{
    while (const Ref<GameObject> around = place->transform->Parent())
        place = around;
    if (!place->Find<M::Common::NavigationController>())
        place->Add<M::Common::NavigationController>()->replaceSceneNavMeshData = true;
}

namespace {

/// Returns the number after the last underscore in the object's name, or -1.
int32_t IndexOf(const Transform& place)
{
    const std::string& name = place.object->name;
    const size_t last = name.rfind('_');
    return last == name.npos ? -1 : std::atoi(name.c_str() + last + 1);
}

/// Sorts start points by their numbers. One whose name begins with `prefix` replaces the one with the same number, or is added at the end.
std::vector<Ref<Transform>> GetInitializeTr(std::vector<Ref<Transform>> places, std::string_view prefix)
{
    std::ranges::stable_sort(places, {}, [](const Ref<Transform>& place) { return IndexOf(*place); });
    const auto isPlain = [prefix](const Ref<Transform>& place) { return !place->object->name.starts_with(prefix); };
    const auto overrides = std::ranges::stable_partition(places, isPlain);
    const std::vector<Ref<Transform>> changes(overrides.begin(), overrides.end());
    places.erase(overrides.begin(), overrides.end());
    const auto plain = int32_t(places.size());
    for (const Ref<Transform>& change : changes) {
        const int32_t index = IndexOf(*change);
        if (index >= 0 && index < plain) {
            places[size_t(index)]->object->tag.clear(); // otherwise the search for the next scene would find it again
            places[size_t(index)] = change;
        } else {
            places.push_back(change);
        }
    }
    return places;
}

/// Adds the start points of the present scenes that aren't in the list yet.
void FindNew(World& world, std::vector<Ref<Transform>>& known, const char* tag, std::string_view prefix)
{
    std::vector<Ref<Transform>> found;
    for (const Ref<GameObject>& place : world.FindTagged(tag)) {
        if (std::ranges::find(known, place->transform) == known.end())
            found.push_back(place->transform);
    }
    std::ranges::copy(GetInitializeTr(std::move(found), prefix), std::back_inserter(known));
}

}

void InGameManager::GetSceneInfo(bool nextScene)
{
    section_ += nextScene ? 1 : 0;
    const auto find
        = [this](std::vector<Ref<Transform>>& places, const char* tag, std::string_view prefix, std::string_view name) -> Ref<Transform> {
        if (section_ >= places.size())
            FindNew(world, places, tag, prefix);
        if (places.empty())
            spdlog::error("Error On Cannot Find {} Transform", name);
        return section_ < places.size() ? places[section_] : nullptr;
    };
    playerStart_ = find(playerStarts_, ConstUtility::TagPlayerInitializeTr, "OPITr", "PlayerInitialize");
    cameraStart_ = find(cameraStarts_, ConstUtility::TagCameraInitializeTr, "OCITr", "CameraInitialize");
    if (playerStart_)
        MakeWalkable(playerStart_->object);
}

void InGameManager::SetGameTime(int32_t seconds)
{
    isGameEnd = isTimeEnd = disabledButton = false;
    GameRunTime = GameShowTime = 0;
    if (seconds >= 1)
        GameCountDown = GameShowTime = float(seconds);
}

/// Counts the battle's time, and decides the battle when the countdown is over.
void InGameManager::OnStep()
{
    if (IsDecided() || !Ostrel::gameRunning)
        return;
    GameRunTime += world.clock.StepLength();
    GameShowTime = GameCountDown > 0 ? GameCountDown - GameRunTime : GameRunTime;
    if (GameCountDown <= 0 || GameShowTime > 0)
        return;
    isTimeEnd = true;
    GameShowTime = 0;
    Decide(player, /*isPlayer=*/true, /*timeEnd=*/true);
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
