#include "battle/fighter/character.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/fixedmirror.h"
#include "core/game/plotmanager.h"
#include "presentation/camera/ingamecameramanager.h"

namespace M::Battle {

namespace {

/// Hides the fighters, and stops the player's hero.
void HideFighters(Plot::Plot& plot)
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

const bool registered = Plot::Plot::OnHiding([](Plot::Plot& plot) {
    if (Ostrel::config)
        HideFighters(plot);
    if (!InGameUIManager::IsValid())
        return;
    InGameUIManager::I()->ActiveMainUI(false);
    plot.AtEnd([] {
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->ActiveMainUI(true);
    });
});

}

}
