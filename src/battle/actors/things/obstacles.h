#pragma once

#include "battle/actors/things/breakable.h"
#include "battle/fighter/moves/effects.h"

#include "platform/text/records.h"

namespace M::Battle {

/// How blows at a thing look and sound. Texts describe it:
///
///     struck Wood
///       effects hitParticle=Dust hitStop=0.05
struct StruckThing {
    std::string name;
    HitTypeOptions effects;
};
extern text::Records<StruckThing> struckThings;

/// Stands in the way until somebody breaks it.
class BaseObstacles : public Breakable {
public:
    void OnSpawnBegin() override { Appear(); }
    void OnSpawnEnd() override { Appear(); }
    void OnAreaOpen() override { Appear(); }
    void OnAreaClose() override { Appear(); }

    int32_t dataId = 0;
    bool UseNavMeshObstacle = true; // fighters who think for themselves walk around it
    bool isActive = true; // it can be struck from the beginning; else a wave or an area switches it on
    BaseClass::StageObjectTag side = BaseClass::StageObjectTag::OpponentObstacles;
    std::string overrideHitEffect; // what it is made of, among `struckThings`
    bool useOverrideHitEffect = true; // otherwise blows at it look as they do on fighters

protected:
    const HitTypeOptions& EffectsOf(const Hit& hit) const override;
    void OnCreate() override;
    void OnStart() override;
    void OnRemains() override;

private:
    void Appear();

    Hold carved_;
};

/// A fence that may have to be switched on first.
class ObstaclesFence : public BaseObstacles {
public:
    bool isActivatedAtStart = false;

private:
    void OnStart() override;
};

/// Fighters who think for themselves walk around the solid of its object.
class SetNavMeshObstacle : public Component {
private:
    void OnStart() override;

    Hold carved_;
};

/// Shows or hides things when a wave begins or ends: a gate that closes behind the player, and opens again.
class BaseSpawnEvent : public BattleStageObject {
public:
    void OnSpawnBegin() override;
    void OnSpawnEnd() override;
    void Open() { Start(ShowLater(true)); }
    void Close() { Start(ShowLater(false)); }

    bool ActiveOnStart = true;
    bool useBegin = false, SetOnBegin = false;
    bool useEnd = false, SetOnEnd = false;
    bool UseNavMeshObstacle = true;
    float waitTime = -1; // seconds between the event and the change
    std::vector<Ref<GameObject>> objs;

private:
    void OnStart() override;
    void Show(bool isShown);
    Routine ShowLater(bool isShown);

    std::vector<Hold> carved_;
};

}
