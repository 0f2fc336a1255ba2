#pragma once

#include "data/tables/fwd.h"
#include "platform/stage/lights.h"
#include "platform/ui/widgets.h"

class HeroModel;

/// The place where star parts call a hero: `<HeroStarScene id="scene"/>`. The camera goes to whoever comes, and back when the parts
/// call nobody any more. From afar it sees the shadow of whoever is next.
class HeroStarScene : public Box {
public:
    /// Somebody whom the parts call. Whoever was there before doesn't come anew.
    void Call(const Base_pet& hero, bool isNew);
    /// The parts call nobody now. `next` is the hero whose shadow shows, or null.
    void Leave(const Ptr<Base_pet>& next);
    /// A light for so many parts of one hero.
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
