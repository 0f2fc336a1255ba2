#include "battle/fighter/character.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/above/town.h"
#include "core/fixedmirror.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "plot/plot.h"
#include "presentation/camera/ingamecameramanager.h"
#include "ui/framework/main/maincontroller.h"

namespace M::Plot {

using namespace Battle;

namespace {

/// Hides the fighters, and stops the player's hero.
void HideFighters(Plot& plot)
{
    for (bool* lock : { &Ostrel::config->lockInputs, &Ostrel::config->lockMovements }) {
        plot.AtEnd([rules = Ostrel::config, lock, was = *lock] { *lock = was; });
        *lock = true;
    }
    for (const Ref<Character>& fighter : InGameManager::IsValid() ? InGameManager::I()->allList : InGameManager::Fighters()) {
        if (!fighter || fighter->IsDied() || !fighter->object->Active()) // dead fighters stay visible until their animation has ended
            continue;
        fighter->object->Active(false);
        plot.AtEnd([fighter] {
            if (fighter)
                fighter->object->Active(true);
        });
    }
    M::Common::FixedMirrorManager::CreateInstance()->ResetFixedMirror();
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->ResetCameraCinematic();
}

/// Hides the buttons and bars of a battle.
void HideBattleScreen(Plot& plot)
{
    if (!InGameUIManager::IsValid())
        return;
    InGameUIManager::I()->ActiveMainUI(false);
    plot.AtEnd([] {
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->ActiveMainUI(true);
    });
}

}

/// Mutes all other sounds, and hides the user interface and all characters until the plot is over.
void Plot::HideScene()
{
    auto& mixer = world.Get<audio::Mixer>();
    AtEnd([&mixer] {
        mixer.OnlyBus("");
        mixer.StopBus("Plot", /*fade=*/0.5);
    });
    mixer.OnlyBus("Plot");
    if (Ostrel::config)
        HideFighters(*this);
    HideBattleScreen(*this);
    above::town->StopPlayer();
    above::town->ShowJoystick(false);
    AtEnd([] { above::town->ShowJoystick(true); });
    MainController::OpenUICamera(false);
    AtEnd([] { MainController::OpenUICamera(true); });
}

}
