#pragma once

#include "battle/actors/battlestageobject.h"

namespace stage {
class Eye;
}
namespace story {
class Cutscene;
}

namespace M::Battle {

/// Plays a short film during a battle, when a wave begins and when it ends. It must be in the wave's list of events:
///
///     <M.Battle.PlayableDirectorController film="TheGateFalls" hideMainCamera="true" hideMainUiOnBegin="true" showMainUiOnEnd="true">
///       <story.Cutscene id="playableDirector"/><Object position="0,4,6"><stage.Eye id="mCamera"/></Object>
///     </M.Battle.PlayableDirectorController>
class PlayableDirectorController : public BattleStageObject {
public:
    void OnSpawnBegin() override { Open(); }
    void OnSpawnEnd() override { Open(); }
    /// Plays the film, if it exists and the player has a hero in the battle.
    void Open();

    std::string film; // name of the cutscene
    bool hideMainCamera = false; // whether the battle's camera is disabled during the film; otherwise it keeps moving, but isn't shown
    bool hideMainUiOnBegin = false, showMainUiOnEnd = false;

private:
    void OnCreate() override;
    Routine Process();
    void ShowMainUI(bool isShown) const;
    static void SwitchBattleCamera(bool isOn);

    Ref<story::Cutscene> playableDirector;
    Ref<stage::Eye> mCamera;
};

}
