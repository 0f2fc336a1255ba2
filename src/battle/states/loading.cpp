#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "assets/packs/assetbundlemanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/loading.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/pools.h"
#include "core/scene/scenecomponents.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/options/gamesetting.h"
#include "data/texts/language.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/utf8.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/effects/effectmanager.h"
#include "ui/framework/views/uicontroller.h"

namespace M::Battle {

namespace {

/// Creates an object from a template. If there is no such template, logs a warning and returns null.
Ref<GameObject> MakeIfThere(World& world, const std::string& name, Ref<GameObject> parent = {})
{
    if (templates.Has(name))
        return templates.Make(name, world, parent);
    spdlog::warn("the battle has no {}", name);
    return nullptr;
}

}

void LoadingState::OnEnter()
{
    ::State<InGameManager>::OnEnter();
    Start(LoadAsset());
}

// Packs

void LoadingState::Add(Packs& packs, const std::string& folder, const std::string& name)
{
    const std::string pack = folder + values::Lower(name);
    if (!name.empty() && std::ranges::find(packs, pack) == packs.end())
        packs.push_back(pack);
}

void LoadingState::AddRolePath(Packs& packs, const FightRoleVo& role)
{
    Add(packs, "battle/roles/", role.name);
    if (const Ptr<FightRoleVo> called = GameInfo::GetCalledFightData(role))
        Add(packs, "battle/roles/", called->name);
}

LoadingState::Packs LoadingState::StagePacks()
{
    Packs packs { "battle/things", ConstUtility::BUNDLEINGAMEUI, ConstUtility::BUNDLEUISTART, "sprites/minimaps", "battle/cameraorbitrig" };
    Add(packs, "battle/", GameInfo::ui_Battle());
    Add(packs, "battle/", GameInfo::ui_Pause());
    Add(packs, "battle/chapters/", GameInfo::battleData());
    return packs;
}

Routine LoadingState::Load(Packs packs, float from, float to)
{
    std::erase_if(packs, [](const std::string& pack) { return !AssetBundleManager::HashAssetBundle(pack, /*remapVariantName=*/true); });
    const BundleLoad load
        = LoadManager::LoadAssetBundle({ .names = packs, .group = ConstUtility::BUNDLEKEY_BATTLEASSET, .runInBackground = true });
    while (load && !load.IsDone()) {
        Progress(from + (to - from) * load.Progress());
        co_await NextFrame();
    }
    if (GlobalData::I()->debugBattleLoadInfo)
        spdlog::info("the battle has loaded {}", fmt::join(packs, ", "));
    if (!load.Error().empty()) {
        InGameManager::GiveUp(load.Error(), Owner()->currentSceneName.empty());
        co_await NextFrame(); // the battle ends now, and this routine with it
    }
    Progress(to);
}

// The stage

Routine LoadingState::LoadScene()
{
    const std::string chapter = GameInfo::battleData();
    std::string scene = GameInfo::Started().scene;
    Packs packs;
    if (templates.Has(chapter)) {
        const Ref<GameObject> looked = templates.Make(chapter, world, {}, Born::Inactive);
        if (const auto link = looked->Find<M::Common::AssetLink>(); link && !link->StartScene().empty()) {
            scene = link->StartScene();
            for (const std::string& later : link->sceneAssetLink) // scenes in which the battle continues later
                Add(packs, "battle/scenes/", later);
        }
        looked->Destroy(When::Now);
    }
    if (scene.empty())
        co_return;
    if (packs.empty())
        Add(packs, "battle/scenes/", scene);
    co_await Load(packs, /*from=*/50, /*to=*/50);
    Owner()->currentSceneName = scene;
    const SceneLoad load = LoadManager::LoadLevelAsync(scene, {}, /*isShowUI=*/false);
    while (load && !load.isDone()) {
        Progress(50 + 30 * load.progress());
        co_await NextFrame();
    }
}

void LoadingState::MakeView()
{
    const Ref<Effect::EffectManager> effects
        = Effect::EffectManager::CreateInstance(); // not earlier, as it would have been destroyed together with the last scene
    constexpr int32_t simple = 3; // the lowest picture quality
    effects->ApplyGraphicConfig(Settings::GameSetting::ScreenQuality() >= simple);
    constexpr auto common = "InGameUI";
    const Ref<GameObject> canvas = UIController::Canvas(); // null on a battle server
    const Ref<GameObject> hud = canvas ? MakeIfThere(world, common, canvas) : nullptr;
    if (hud && GameInfo::ui_Battle() != common)
        MakeIfThere(world, GameInfo::ui_Battle(), hud); // the mode's own part of the interface
    if (!InGameCameraManager::IsValid())
        MakeIfThere(world, "CameraOrbitRig");
}

Ref<GameObject> LoadingState::MakeChapter() { return MakeIfThere(world, GameInfo::battleData()); }

// Fighters

/// Creates the player's heroes from index `first` up to `last`, which isn't included, one in each frame.
Routine LoadingState::CreateHeroes(size_t first, size_t last)
{
    for (size_t i = first; i < std::min(last, GameInfo::listRole.size()); ++i) {
        Owner()->InitPlayer(GameInfo::listRole[i]->name, GameInfo::listRole[i]);
        co_await NextFrame();
    }
}

bool LoadingState::HasHero()
{
    if (!Owner()->players.empty())
        return true;
    spdlog::error("nobody can fight for the player in {}", GameInfo::Started().name);
    InGameManager::GiveUp(M::Language::DebugGet(9), Owner()->currentSceneName.empty()); // "Not open yet."
    return false;
}

/// Returns the pool from which enemies are taken, and creates it if it doesn't exist.
Ref<Hatchpen> LoadingState::EnemyPool()
{
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
    return pool ? pool : world.Create(ConstUtility::POOLENEMYPOOL)->Add<Hatchpen>();
}

namespace {

/// Returns the enemies that are defined in the chapter's own spawners, in the format of the stage's enemy data.
json::object OwnEnemies(const std::vector<Ref<Tidewell::TidewellScript>>& spawners)
{
    json::object waves;
    for (const Ref<Tidewell::TidewellScript>& spawner : spawners) {
        json::array wave;
        for (const std::string& entry : values::Split(spawner->enemies)) {
            const std::vector<int32_t> numbers = values::Numbers(entry, ':'); // "2003:2" means two of id 2003
            wave.push_back({ { "id", numbers.at(0) }, { "amount", numbers.size() > 1 ? numbers[1] : 1 } });
        }
        if (!wave.empty())
            waves[std::to_string(spawner->spawnIndex)] = std::move(wave);
    }
    return waves;
}

}

/// Fills the stage's waves with their fighters, and loads these in advance.
Routine LoadingState::CreateSpawners(Ref<GameObject> chapter)
{
    const std::vector<Ref<Tidewell::TidewellScript>> spawners = chapter->FindAll<Tidewell::TidewellScript>();
    for (const Ref<Tidewell::TidewellScript>& spawner : spawners)
        SpawnManager::Get().AddTidewellScript(spawner);
    const std::string text = GameInfo::battleJsonData();
    json::value enemies;
    if (!text.empty()) {
        boost::system::error_code error;
        enemies = json::parse(text, error);
        if (error || !enemies.is_object())
            spdlog::error("the stage {} has no readable enemyData: {}", GameInfo::Started().name, text);
    }
    if (enemies.is_object())
        SpawnManager::Get().Read(enemies.get_object());
    else
        SpawnManager::Get().Read(OwnEnemies(spawners));
    if (GameInfo::fightSType)
        GameInfo::fightSType->fightStartType->InitGold(SpawnManager::Get().TotalEnemyTypeDic());

    Packs packs;
    for (const Ref<Tidewell::TidewellScript>& spawner : spawners) {
        for (const Tidewell::FormationData& entry : spawner->tempFormation)
            Add(packs, spawner->isFriend ? "battle/roles/" : "battle/enemys/", entry.templet);
    }
    co_await Load(packs, /*from=*/99, /*to=*/99);
    co_await FillPool(GetPreData(spawners));
}

std::map<std::string, int32_t> GetPreData(const std::vector<Ref<Tidewell::TidewellScript>>& spawners)
{
    constexpr int32_t limitRoleMax = 20;
    std::map<int32_t, std::map<std::string, int32_t>> groups;
    for (const Ref<Tidewell::TidewellScript>& spawner : spawners) {
        for (const Tidewell::FormationData& entry : spawner->tempFormation)
            groups[spawner->waveIndex][entry.templet] += entry.mAmount;
    }
    std::map<std::string, int32_t> most;
    for (const auto& [group, amounts] : groups) {
        for (const auto& [templet, amount] : amounts)
            most[templet] = std::clamp(amount, most[templet], limitRoleMax);
    }
    return most;
}

/// Creates fighters in advance, one in each frame, so that none must be created during the fight.
Routine LoadingState::FillPool(std::map<std::string, int32_t> amounts)
{
    if (!GlobalData::I()->EnemyPool())
        co_return;
    const Ref<Hatchpen> pool = EnemyPool();
    for (const auto& [templet, amount] : amounts) {
        for (int32_t made = 1; made <= amount && templates.Has(templet); ++made) {
            pool->CreateMyTempletPool(templet, size_t(made));
            co_await NextFrame();
        }
    }
}

// Loading screen and messages

Routine LoadingState::Open()
{
    Progress(99);
    Owner()->players.front()->object->Active(true);
    Owner()->InitCameraPosition();
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->SetCameraTarget(Ref<Character>(Owner()->players.front()));
    Progress(100);
    co_await NextFrame();
    co_await AwaitLook();
    CloseScreen();
}

/// Waits until the loading screen has been visible for two seconds, if the mode has one of its own: it shows more than a progress bar.
Routine LoadingState::AwaitLook()
{
    if (const Ref<LoadProgressUI> screen = InGameManager::LoadingScreen(); screen && !GameInfo::Started().loadScreen.empty())
        co_await Until([screen] { return !screen || screen->ProgressTime() >= 2; });
}

/// Closes the loading screen, and prepares the battle's music.
void LoadingState::CloseScreen() const
{
    world.Get<audio::Mixer>().Prepare(Owner()->Music());
    if (const Ref<LoadProgressUI> screen = InGameManager::LoadingScreen())
        screen->EndBegin();
}

Routine LoadingState::Show(std::string message, StartGameMessage what)
{
    if (!MessageBus::IsHeard(message))
        co_return;
    const auto isDone = New<bool>(false);
    what.done = Action<>([isDone] { *isDone = true; });
    MessageBus::SendMessage(message, what);
    // The listener may have been destroyed before it could call `done`.
    co_await Until([isDone, message] { return *isDone || !MessageBus::IsHeard(message); });
}

void LoadingState::Progress(float percent) const
{
    if (Owner()->loadingBar)
        Owner()->loadingBar->SetCustomProgress(percent);
}

}
