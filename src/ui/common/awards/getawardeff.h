#pragma once

#include "game/attention.h"
#include "platform/ui/widgets.h"
#include "ui/common/awards/geteffect.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <deque>

class CommonCell;
class RideModel;
class Sparks;
namespace stage {
class Showcase;
}

/// A screen that celebrates a valuable award which the player has just got: a weapon, other equipment or a mount.
class GetAwardEff : public UIViewController<GetAwardEffVo> {
public:
    /// Queues an award behind those that the open screen is showing. Returns false when the screen isn't open.
    static bool Join(Ptr<GetAwardEffVo> next);

    void OnBackKey() override { OnClickClose(); }

private:
    void UpdateUI() override;
    void ShowWeapon(const Base_equip& row);
    void Gather(double seconds);
    void Reveal();
    void OnClickClose();

    Ref<Widget> stage, light, glow, rays, words, thing;
    Ref<CommonCell> cell;
    Ref<stage::Showcase> tr_equip;
    Ref<RideModel> modelRide;
    Ref<Label> txtName, txtGoOn;
    Ref<Sparks> gathering, burst, ring, dust;
    std::deque<Ptr<GetAwardEffVo>> next_;
    bool isShown_ = false;
    Hold attention_;
};
