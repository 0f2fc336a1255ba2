#pragma once

#include "data/things/getwayport.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

struct CopySweepBtnStatusVO;

/// Returns the stages of one kind where a thing drops, without duplicates. The furthest one that the player can enter comes first.
std::vector<Ptr<GetWayToName::GetWayToVo>> StagesOf(const std::vector<Ptr<GetWayToName::GetWayToVo>>& places);

/// A stage in the list of places, with a button that leads there. Stages that were won with three stars can be swept from here (repeated
/// without a fight).
class GetWayCellToCopyBtn : public UIDataController<GetWayToName::GetWayToVo> {
public:
    void onClickTo();
    /// Opens the sweep of the stage, or first offers to reset its attempts.
    void onClickSweep();

private:
    void OnCreate() override;
    void UpdateUI() override;
    void SetSweepUI();
    void ToApiReset();
    bool HasSweep() const { return data && data->gotoType != GetWayToName::GoToType::CopyCampaign; }
    CopySweepBtnStatusVO Status() const;

    Ref<Label> txt_name;
    Ref<Widget> lockObj;
    Ref<Button> btn_Sweep, btnJump;
};
