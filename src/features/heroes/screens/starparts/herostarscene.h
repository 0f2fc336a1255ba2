#pragma once

#include "data/base/fwdrows.h"
#include "platform/stage/lights.h"
#include "platform/ui/widgets.h"

class HeroModel;

/// The 3D scene of the star parts' screen: `<HeroStarScene id="scene"/>`. If the worn parts call a hero, the camera moves close to that
/// hero. Otherwise it is far away and shows the shadow of the hero that could be called next.
class HeroStarScene : public Box {
public:
    /// Shows the hero that the parts call. The animation of the arrival is only played if `isNew`.
    void Call(const Base_pet& hero, bool isNew);
    /// Shows that the parts call no hero. `next` is the hero whose shadow is shown, or null.
    void Leave(const Ptr<Base_pet>& next);
    /// Plays the light effect for a number of worn parts of one hero.
    void onPlayEff(int32_t parts);
    void ShowLasting(bool isShown);

private:
    enum class Camera : uint8_t { Away, AtHero };

    void playAnim(Camera place, bool isAtOnce);
    void OnCloseEnd();
    void ShowNext();

    Ref<HeroModel> heroModel;
    Ref<stage::Lights> effs, effL4;
    Ptr<Base_pet> next_;
    bool isCalled_ = false;
};
