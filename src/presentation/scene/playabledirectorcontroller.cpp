#include "presentation/scene/playabledirectorcontroller.h"

#include "battle/fighter/moves/effects.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "platform/stage/set.h"
#include "platform/story/cutscene.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Battle::PlayableDirectorController, film, hideMainCamera, hideMainUiOnBegin, showMainUiOnEnd, playableDirector, mCamera)

namespace M::Battle {

void PlayableDirectorController::OnCreate()
{
    BattleStageObject::OnCreate();
    if (!playableDirector)
        playableDirector = object->Find<story::Cutscene>();
    if (mCamera)
        mCamera->Enabled(false);
}

void PlayableDirectorController::Open()
{
    if (playableDirector && mCamera && story::cutscenes.Has(film) && InGameManager::IsValid() && InGameManager::I()->player)
        Start(Process());
}

/// Shows or hides the battle's user interface.
void PlayableDirectorController::ShowMainUI(bool isShown) const
{
    if (!InGameManager::IsValid() || !InGameManager::I()->player)
        return;
    InGameEvent event;
    event.eventType = InGameEvent::EventType::ShowMainUI;
    event.boolParameter = isShown;
    Ostrel::FireInGameEvent(*InGameManager::I()->player, event);
}

void PlayableDirectorController::SwitchBattleCamera(bool isOn)
{
    const Ref<Cameras::OrbitRig> rig = InGameCameraManager::IsValid() ? InGameCameraManager::I()->orbitRig() : nullptr;
    if (rig && rig->Camera())
        rig->Camera()->Enabled(isOn);
}

/// Plays the film. The Hold object restores the player's view at the end, even if the film is interrupted.
Routine PlayableDirectorController::Process()
{
    co_await NextFrame();
    if (hideMainUiOnBegin)
        ShowMainUI(false);
    if (hideMainCamera)
        SwitchBattleCamera(false);
    mCamera->Enabled(true);
    const Hold view(*this, [self = Keep<PlayableDirectorController>(*this), eye = mCamera] {
        if (eye)
            eye->Enabled(false);
        if (self->hideMainCamera)
            SwitchBattleCamera(true);
        if (self->showMainUiOnEnd)
            self->ShowMainUI(true);
    });
    playableDirector->Play(film);
    co_await Until([director = playableDirector] { return !director || !director->Playing(); });
}

}
