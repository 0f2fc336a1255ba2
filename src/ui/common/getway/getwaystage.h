#pragma once

#include "ui/common/getway/getway.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

struct CopySweepBtnStatusVO;

/// The stages of one kind where a thing drops: each once, the furthest that the player can enter first.
std::vector<Ptr<GetWayToName::GetWayToVo>> StagesOf(const std::vector<Ptr<GetWayToName::GetWayToVo>>& places);

/// One of them in the list, with the way there. Those that were won with three stars can be swept from here.
class GetWayCellToCopyBtn : public UIDataController<GetWayToName::GetWayToVo> {
public:
    void onClickTo();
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
