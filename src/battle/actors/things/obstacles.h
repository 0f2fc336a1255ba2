#pragma once

#include "battle/actors/things/breakable.h"
#include "battle/fighter/moves/effects.h"

#include "platform/text/records.h"

namespace M::Battle {

/// The effects and sounds of blows on a material, as described in content texts:
///
///     struck Wood
///       effects hitParticle=Dust hitStop=0.05
struct StruckThing {
    std::string name;
    HitTypeOptions effects;
};
extern text::Records<StruckThing> struckThings;

/// An obstacle that blocks the way until somebody breaks it.
class BaseObstacles : public Breakable {
public:
    void OnSpawnBegin() override { Appear(); }
    void OnSpawnEnd() override { Appear(); }
    void OnAreaOpen() override { Appear(); }
    void OnAreaClose() override { Appear(); }

    int32_t dataId = 0;
    bool UseNavMeshObstacle = true; // true: fighters steered by navigation walk around it
    bool isActive = true; // true: it can be struck from the beginning; false: only after a wave or an area has activated it
    BaseClass::StageObjectTag side = BaseClass::StageObjectTag::OpponentObstacles;
    std::string overrideHitEffect; // name of its material in `struckThings`
    bool useOverrideHitEffect = true; // false: blows on it look as they do on fighters

protected:
    const HitTypeOptions& EffectsOf(const Hit& hit) const override;
    void OnCreate() override;
    void OnStart() override;
    void OnRemains() override;

private:
    void Appear();

    Hold carved_; // excludes the obstacle from navigation
};

/// A fence. It can only be struck after it has been activated.
class ObstaclesFence : public BaseObstacles {
public:
    bool isActivatedAtStart = false;

private:
    void OnStart() override;
};

/// Excludes the solid of this object from navigation, so that fighters walk around it.
class SetNavMeshObstacle : public Component {
private:
    void OnStart() override;

    Hold carved_;
};

/// Shows or hides objects when a wave begins or ends. A gate, for example, closes behind the player and opens again.
class BaseSpawnEvent : public BattleStageObject {
public:
    void OnSpawnBegin() override;
    void OnSpawnEnd() override;
    void Open() { Start(ShowLater(/*isShown=*/true)); }
    void Close() { Start(ShowLater(/*isShown=*/false)); }

    bool ActiveOnStart = true;
    bool useBegin = false, SetOnBegin = false;
    bool useEnd = false, SetOnEnd = false;
    bool UseNavMeshObstacle = true;
    float waitTime = -1; // seconds between the event and the change; 0 or less: none
    std::vector<Ref<GameObject>> objs;

private:
    void OnStart() override;
    void Show(bool isShown);
    Routine ShowLater(bool isShown);

    std::vector<Hold> carved_;
};

}
