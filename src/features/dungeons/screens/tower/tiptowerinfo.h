#pragma once

#include "ui/common/things/cellitemlist.h"
#include "ui/framework/views/uiviewcontroller.h"

class TabController;

struct TipTowerInfoVo {
    /// Sets the rules to the text with this id in the table of explanations.
    void SetRules(int32_t eid);

    std::string ruleS;
    std::vector<Ptr<AwardListCellVo>> listAward;
    bool isShowBtnAward = true; // whether there is a button to the ranking, where the weekly chests are
};

/// A window with the rules of the tower or of its ranking, and with the prizes.
class TipTowerInfo : public UIViewController<TipTowerInfoVo> {
public:
    /// Shows the rules (page 0) or the prizes (page 1).
    void SwitchPage(int32_t page);
    void OnClickAward();

private:
    void UpdateUI() override;

    Ref<TabController> tabController;
    Ref<Label> txt_info;
    Ref<Widget> infoList, btnAward;
    Ref<List> awardList;
};
