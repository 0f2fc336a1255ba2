#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/main/attention.h"
#include "ui/common/awards/geteffect.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class RideModel;
class Sparks;
namespace stage {
class Showcase;
}

/// A show of its own for a fine piece of equipment, a weapon or a mount that the player has just got.
class GetAwardEff : public UIViewController<GetAwardEffVo> {
public:
    /// Comes after the one that shows. False when none does.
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
