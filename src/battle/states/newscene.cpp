#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/actors/tagmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/hud/arrowcontroller.h"
#include "battle/states/battlestates.h"
#include "battle/states/fade.h"
#include "battle/states/preload.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "core/scenes.h"
#include "platform/stage/set.h"
#include "platform/story/sequence.h"
#include "platform/story/story.h"
#include "platform/values/utf8.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/scene/scenerenderinfo.h"

using M::Battle::InGameManager;

namespace command {

/// The command of a sequence that continues the battle in another scene.
class BattleLoadNewScene : public Command {
public:
    void OnStart() override
    {
        const Ref<GameObject> speaker = Subject("");
        if (!InGameManager::IsValid() || InGameManager::I()->isGameEnd || !InGameManager::I()->player
            || speaker == InGameManager::I()->player->object)
            return;
        auto& states = InGameManager::I()->states;
        if (const Ref<M::Battle::State_InGame_LoadNewScene> next
            = dynamic_cast<M::Battle::State_InGame_LoadNewScene*>(states.GetState(InGameManager::State::LOADNEWSCENE).Get())) {
            next->newScene = scene;
            states.Change(InGameManager::State::LOADNEWSCENE);
        }
    }

    std::string scene;
};

}

DESCRIBE(command::BattleLoadNewScene, scene)
DESCRIBE(M::Battle::State_InGame_LoadNewScene)

namespace M::Battle {

namespace {

/// Returns whether a fighter follows the hero into the next scene.
bool IsComrade(const Character& fighter)
{
    return fighter.Tag() == BaseClass::StageObjectTag::Friend && !fighter.hasMaster() && !fighter.IsDied() && fighter.object->Active();
}

}

/// Begins to load the next scene. While this state is current, input and movement are unlocked; they are locked when it ends.
void State_InGame_LoadNewScene::OnEnter()
{
    ::State<InGameManager>::OnEnter();
    Ostrel::config->lockInputs = Ostrel::config->lockMovements = false;
    Start(LoadAsset());
}

void State_InGame_LoadNewScene::OnExit()
{
    ::State<InGameManager>::OnExit();
    Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
}

/// Loads the next scene behind a black screen, and continues the battle there.
Routine State_InGame_LoadNewScene::LoadAsset()
{
    co_await Fade(/*toBlack=*/true, 0.5f);
    const Ref<LoadProgressUI> screen = InGameManager::LoadingScreen();
    if (screen) {
        screen->Begin();
        Owner()->loadingBar = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, /*maxProgress=*/100);
        screen->StartProgress();
    }
    co_await ChangeScene();
    if (screen) {
        Owner()->loadingBar->SetCustomProgress(100);
        screen->EndBegin();
    }
    co_await Fade(/*toBlack=*/false, 1, /*letsTouchesThrough=*/true);
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->Tell("Level " + newScene + " Load");
    std::exchange(OnComplete, {})();
    if (ArrowController::IsValid())
        ArrowController::I()->SetCharacter({});
}

/// Replaces the scene. If the new one can't be loaded, everybody stays in the old one.
Routine State_InGame_LoadNewScene::ChangeScene()
{
    const std::string pack = "battle/scenes/" + values::Lower(newScene);
    const SceneLoad load = newScene.empty() ? SceneLoad() : LoadManager::LoadBundleLevelAdditiveAsync(pack, newScene);
    float creep = 0; // lets the progress bar advance while the loader reports no progress
    while (load && !load.isDone()) {
        creep = std::max(creep + (100 - creep) * 0.01f, 100 * load.progress());
        if (Owner()->loadingBar)
            Owner()->loadingBar->SetCustomProgress(std::min(99.9f, creep));
        co_await NextFrame();
    }
    if (!load || !load.Error().empty()) {
        spdlog::error("Load Scene Error {}:::{}", pack, newScene);
        co_return;
    }
    DestroyEnemy();
    world.Get<Scenes>().Unload(std::exchange(Owner()->currentSceneName, newScene), Scenes::Loose::Stay);
    co_await NextFrame();
    // Only one `SceneRenderInfo` can exist, so the new scene may have got none while the old one was still loaded.
    if (const Ref<stage::Set> set = world.Find<stage::Set>(); set && !Scene::SceneRenderInfo::IsValid())
        set->object->Add<Scene::SceneRenderInfo>();
    SetPlayerPosition();
    co_await PreLoadFighters();
}

/// Removes all opponents, and everything else that came from the pool, except friends who follow the hero.
void State_InGame_LoadNewScene::DestroyEnemy()
{
    using Tag = BaseClass::StageObjectTag;
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
    for (const Tag side : { Tag::OpponentObstacles, Tag::Opponent }) {
        for (const Ref<BaseClass::TagMark>& mark : BaseClass::TagManager::Marks(BaseClass::TagManager::I()->GetTargets(side))) {
            const Ref<BaseClass::StageObject> object = mark ? mark->owner : nullptr;
            if (!object)
                continue;
            if (const Ref<Character> fighter = dynamic_cast<Character*>(object.Get())) {
                fighter->DespawnAI();
                Owner()->CleanCharacter(*fighter);
            }
            if (!pool || !pool->Despawn(object->object))
                object->object->Destroy();
        }
    }
    if (pool) {
        pool->DespawnAll([](const GameObject& each) {
            const Ref<Character> fighter = each.Find<Character>();
            return fighter && IsComrade(*fighter);
        });
    }
}

/// Places the hero at the start of the new scene, with the friends who follow.
void State_InGame_LoadNewScene::SetPlayerPosition()
{
    InGameManager& battle = *Owner();
    battle.GetSceneInfo(/*nextScene=*/true);
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->ResetCameraCinematic();
    const Ref<Player> hero = battle.player;
    if (!hero || !battle.PlayerInitializeTr())
        return;
    hero->KillCurrentMove();
    hero->PhysicsScript()->actorController->SetPosition(battle.PlayerInitializeTr()->WorldPosition());
    hero->PhysicsScript()->actorController->SetRotation(battle.PlayerInitializeTr()->rotation);
    for (const Ref<Character>& companion : std::vector(battle.allList)) {
        if (!companion || !IsComrade(*companion))
            continue;
        glm::vec3 place; // the old position may be inside a wall of the new scene
        glm::quat rotation;
        battle.SetSummonPos(*hero, *companion, place, rotation);
        companion->PhysicsScript()->actorController->SetPosition(place);
        companion->PhysicsScript()->actorController->SetRotation(rotation);
    }
    battle.InitCameraPosition();
    if (InGameCameraManager::IsValid()) {
        InGameCameraManager::I()->SetCameraTarget(Ref<Character>(hero));
        InGameCameraManager::I()->FrameForceToCameraAnchor();
    }
}

}
