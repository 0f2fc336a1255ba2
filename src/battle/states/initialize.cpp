#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/battlestates.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "core/scene/scenecomponents.h"
#include "data/base/rows.h"
#include "data/records/pet.h"
#include "data/tables/language.h"
#include "data/tables/fights.h"
#include "data/tables/heroes.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/effects/effectmanager.h"
#include "ui/framework/views/uicontroller.h"

namespace M::Battle {

namespace {

std::string Lower(std::string text)
{
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    return text;
}

void Add(std::vector<std::string>& packs, const std::string& folder, const std::string& name)
{
    const std::string pack = folder + Lower(name);
    if (!name.empty() && std::ranges::find(packs, pack) == packs.end())
        packs.push_back(pack);
}

/// What one hero brings along.
void AddRolePath(std::vector<std::string>& packs, const FightRoleVo& role)
{
    Add(packs, "battle/roles/", role.name);
    if (role.userPet) {
        for (const std::string& summoned : role.userPet->BasePet()->summonNames())
            Add(packs, "battle/roles/", summoned);
    }
}

/// A template, or null with a line in the log: the battle goes on without it.
Ref<GameObject> MakeIfThere(World& world, const std::string& name, Ref<GameObject> parent = {})
{
    if (templates.Has(name))
        return templates.Make(name, world, parent);
    spdlog::warn("the battle has no {}", name);
    return nullptr;
}

}

void State_InGame_Initialize::OnEnter()
{
    ::State<InGameManager>::OnEnter();
    Start(LoadAsset());
}

void State_InGame_Initialize::Progress(float percent) const
{
    if (Owner()->loadingBar)
        Owner()->loadingBar->SetCustomProgress(percent);
}

Routine State_InGame_Initialize::Load(std::vector<std::string> packs, float from, float to)
{
    std::erase_if(packs, [](const std::string& pack) { return !AssetBundleManager::HashAssetBundle(pack, true); });
    const BundleLoad load
        = LoadManager::LoadAssetBundle({ .names = packs, .group = ConstUtility::BUNDLEKEY_BATTLEASSET, .runInBackground = true });
    while (load && !load.IsDone()) {
        Progress(from + (to - from) * load.Progress());
        co_await NextFrame();
    }
    Progress(to);
}

Routine State_InGame_Initialize::LoadScene()
{
    const std::string chapter = GameInfo::battleData();
    std::string scene = GameInfo::Started().scene;
    if (templates.Has(chapter)) {
        const Ref<GameObject> looked = templates.Make(chapter, world, {}, Born::Inactive);
        if (const auto link = looked->Find<M::Common::AssetLink>(); link && !link->StartScene().empty())
            scene = link->StartScene();
        looked->Destroy(When::Now);
    }
    Owner()->currentSceneName = scene;
    if (scene.empty())
        co_return;
    bool isThere = false;
    const SceneLoad load = LoadManager::LoadLevelAsync(scene, [&isThere] { isThere = true; }, false);
    while (load && !load.isDone()) {
        Progress(50 + 30 * load.progress());
        co_await NextFrame();
    }
}

Routine State_InGame_Initialize::CreateHeroes(size_t first, size_t last)
{
    for (size_t i = first; i < std::min(last, GameInfo::listRole.size()); ++i) {
        Owner()->InitPlayer(GameInfo::listRole[i]->name, GameInfo::listRole[i]);
        co_await NextFrame();
    }
}

Routine State_InGame_Initialize::CreateSpawners(Ref<GameObject> chapter)
{
    Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
    if (!pool)
        pool = world.Create(ConstUtility::POOLENEMYPOOL)->Add<Hatchpen>();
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

    std::vector<std::string> packs;
    std::map<std::string, int32_t> amounts;
    for (const Ref<Tidewell::TidewellScript>& spawner : spawners) {
        for (const Tidewell::FormationData& entry : spawner->tempFormation) {
            Add(packs, spawner->isFriend ? "battle/roles/" : "battle/enemys/", entry.templet);
            if (!entry.templet.empty())
                amounts[entry.templet] += entry.mAmount;
        }
    }
    co_await Load(packs, 99, 99);
    for (const auto& [templet, amount] : amounts) {
        if (templates.Has(templet))
            pool->CreateMyTempletPool(templet, size_t(std::clamp(amount, 1, 20)));
        co_await NextFrame();
    }
}

Routine State_InGame_Initialize::Show(std::string message, StartGameMessage what)
{
    if (!MessageBus::IsHeard(message))
        co_return;
    const auto isDone = New<bool>(false);
    what.done = Action<>([isDone] { *isDone = true; });
    MessageBus::SendMessage(message, what);
    co_await Until([isDone, message] { return *isDone || !MessageBus::IsHeard(message); }); // whoever shows it may go
}

Routine State_InGame_Initialize::LoadAsset()
{
    InGameManager& manager = *Owner();
    std::vector<std::string> packs { ConstUtility::BUNDLEUISTART, "sprites/minimaps", "battle/cameraorbitrig" };
    Add(packs, "battle/", GameInfo::ui_Battle());
    Add(packs, "battle/", GameInfo::ui_Pause());
    Add(packs, "battle/chapters/", GameInfo::battleData());
    if (!GameInfo::listRole.empty())
        AddRolePath(packs, *GameInfo::listRole.front());
    co_await Load(packs, 10, 50);
    co_await LoadScene();
    Effect::EffectManager::CreateInstance(); // a manager made before would have gone with the last scene
    Progress(80);

    if (const Ref<GameObject> canvas = UIController::Canvas()) // none on a battle server
        MakeIfThere(world, GameInfo::ui_Battle(), canvas);
    if (!InGameCameraManager::IsValid())
        MakeIfThere(world, "CameraOrbitRig");
    const Ref<GameObject> chapter = MakeIfThere(world, GameInfo::battleData());
    co_await NextFrame();
    manager.InitBattle();
    co_await CreateHeroes(0, 1);
    if (manager.players.empty()) {
        spdlog::error("nobody can fight for the player in {}", GameInfo::Started().name);
        InGameManager::GiveUp(M::Language::DebugGet(9), manager.currentSceneName.empty());
        co_return;
    }
    Progress(99);
    manager.players.front()->object->Active(true);
    manager.InitCameraPosition();
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->SetCameraTarget(Ref<Character>(manager.players.front()));
    Progress(100);
    co_await NextFrame();
    if (const Ref<LoadProgressUI> screen = LoadManager::IsValid() ? LoadManager::I()->LoadSceneUI() : nullptr)
        screen->EndBegin();

    std::vector<std::string> later { "battle/ui/end", ConstUtility::BUNDLEBUFF };
    for (const Ptr<FightRoleVo>& role : GameInfo::listRole)
        AddRolePath(later, *role);
    for (const Ptr<FightRoleVo>& role : GameInfo::listLieutenantRole)
        AddRolePath(later, *role);
    for (const std::string& tip : ::values::Split(GameInfo::newEnemysTip())) {
        const std::vector<std::string> parts = ::values::SplitAll(tip, '|');
        const Ptr<Base_enemy> enemy = parts.size() > 1 ? Rows<Base_enemy>().Find(std::atoi(parts[1].c_str())) : nullptr;
        if (enemy)
            Add(later, "battle/newenemytip/", enemy->urlSwf);
    }
    co_await Load(later, 100, 100);
    co_await CreateHeroes(1, GameInfo::listRole.size());
    if (!GameInfo::listLieutenantRole.empty())
        manager.InitLieutenantPlayer(GameInfo::listLieutenantRole.front()->name, GameInfo::listLieutenantRole.front());
    if (chapter)
        co_await CreateSpawners(chapter);

    const FightStartTypeVo& start = GameInfo::Started();
    co_await Show(ConstUtility::MESSAGESSHOWTARTGAMEINFO, { .name = start.name, .condition = start.conditionInfo });
    co_await Show(ConstUtility::MESSAGESSHOWTARTGAMEINFO, { .isShown = false });
    co_await Show(ConstUtility::MESSAGESTARTGAME, {});
    manager.OnStartBattle();
}

}
