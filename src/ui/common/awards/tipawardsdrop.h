#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <random>

class CommonCell;
class CommonCellData;
class Sparks;

/// The data for awards that pop out of a place on the screen, fall to the ground, and fly to the counters that show them. The unit of
/// speeds is 50 points per second.
struct TipAwardsDropVO {
    std::string awards;
    Ref<GameObject> transSpawn, transGround; // the places where the awards appear and where they land; null for the middle of the screen
    float heighSpawnMax = 50, heighSpawnMin = 42; // the range of speeds upwards
    float velocitySpawn = 15; // the highest speed sideways
    float flyingSpeed = 40, gravityScale = 20;
    float flyingDelay = 2; // seconds on the ground
    int32_t dropPosType = 0; // which counters they fly to: 0 for those of the title bar, 1 for those of the main screen
    int32_t goldLow = 3, goldMax = 5; // how many coins appear for any amount of gold; the maximum is excluded
};

/// One picture that falls to the ground and flies to a counter.
class AwardDrop : public Box {
public:
    void Show(const std::string& picture) { icon->src = picture; }
    void Show(Ptr<CommonCellData> data);
    /// Throws the picture up from a place. It flies to its counter after the usual delay and `late` more seconds.
    void Throw(const TipAwardsDropVO& how, glm::vec2 from, float ground, glm::vec2 speed, float late);

    /// Returns the widget that the icon flies to. Called when the flight begins.
    std::function<Ref<Widget>()> target;

private:
    void OnFrame() override;
    void Fall(float seconds);
    void Fly();
    void Arrive();

    Ref<Image> icon;
    Ref<CommonCell> cell;
    Ref<Widget> glow;
    Ref<Sparks> trail, burst;
    glm::vec2 speed_ { 0 };
    /// The height of the ground, the gravity, the speed of the flight to the counter, the seconds until the picture appears, and those
    /// until it flies.
    float ground_ = 0, weight_ = 0, flight_ = 1, wait_ = 0, rest_ = 0;
    bool isFlying_ = false;
};

/// Shows awards that pop out and fly to the counters. It is opened with a TipAwardsDropVO.
class TipAwardsDrop : public UIViewController<TipAwardsDropVO> {
private:
    void UpdateUI() override;
    void OnFrame() override;
    void Drop(const std::string& award);
    Ref<AwardDrop> Throw(size_t slot);
    Ref<Widget> TargetOf(size_t slot, int32_t type) const;
    float Chance(float least, float most) { return std::uniform_real_distribution<float>(least, most)(chance_); }

    Ref<Box> icons;
    std::vector<Ref<Widget>> transDroppingTarget; // where pictures fly when there is no counter on the screen
    std::minstd_rand chance_; // a separate generator, as coins on the screen must not change the random numbers of the game's rules
    int32_t thrown_ = 0;
};
