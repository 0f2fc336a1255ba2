
#include "platform/vectors.h"
#include "platform/world.h"
#include "plot/plot.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "town/scene/worldmap.h"
#include "town/walk/crowd.h"
#include "town/walk/movecontrol.h"
#include "ui/common/persons/personmodel.h"
#include "ui/framework/main/maincontroller.h"

// How a new player arrives in the towns: a cutscene is shown first, then the player's character appears.

namespace Quorl2::Walk {

void LocalRoleCreater::sceneMorning(std::function<void()> arrived)
{
    noviceCallBack = std::move(arrived);
    Start(StageNovice());
}

void LocalRoleCreater::sceneTwo(std::function<void()> arrived)
{
    if (ControllerScene::curSceneType == "scene_2")
        sceneMorning(std::move(arrived));
}

void LocalRoleCreater::sceneChange()
{
    if (ControllerScene::curSceneType != "scene_1")
        return;
    isActiveSceneTwo = true;
    HideTown();
    MainController::OpenUICamera(false);
    Start(GoToSceneTwo());
}

/// Loads the second town when the cutscene is over.
Routine LocalRoleCreater::GoToSceneTwo()
{
    co_await Until([] { return !M::Plot::PlotManager::IsInPlot(); });
    ControllerMap::Travel("2", /*showsFilm=*/true);
}

/// Hides the town for the cutscene of new players. Shows it again when the cutscene ends or is stopped, or if it hasn't begun in time.
Routine LocalRoleCreater::StageNovice()
{
    constexpr double longest = 3; // seconds to wait for the cutscene to begin
    if (const Ref<GameObject> place = ControllerScene::instance()->transform->Find("Novice"))
        mover_->PutAt(place->transform->WorldPosition(), place->transform->rotation);
    HideTown();
    const double until = world.clock.RealNow() + longest;
    co_await Until([this, until] { return M::Plot::PlotManager::IsInPlot() || world.clock.RealNow() > until; });
    co_await Until([] { return !M::Plot::PlotManager::IsInPlot(); });
    if (!userRole_->object->Active())
        ShowTown();
}

/// Hides the player's character, the passers-by and the picture of the town's camera, so that only the cutscene is visible.
void LocalRoleCreater::HideTown()
{
    userRole_->object->Active(false);
    NPCCreater::Hide();
    mainCamera_ = ControllerScene::instance()->transform->Find("TownCamera/Rig/Shaken/Main Camera");
    if (mainCamera_)
        mainCamera_->Active(false);
}

/// Shows the town again after the cutscene, and calls the callback of sceneMorning().
void LocalRoleCreater::ShowTown()
{
    if (mainCamera_)
        mainCamera_->Active(true);
    userRole_->object->Active(true);
    NPCCreater::Show();
    isActiveSceneTwo = false;
    if (const auto arrived = std::exchange(noviceCallBack, {}))
        arrived();
}

void LocalRoleCreater::setNoviceRole() { ShowTown(); }

void LocalRoleCreater::setNoviceRoleSceneT()
{
    const Ref<Transform> figure = userRole_->transform;
    mover_->PutAt(figure->WorldPosition(), vectors::Turned(vectors::Yaw(figure->rotation) + 180));
    ShowTown();
}

}
