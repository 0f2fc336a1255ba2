#include "features/dungeons/screens/tower/tiptowerinfo.h"

#include "data/base/dbhandle.h"
#include "data/texts/rows.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(TipTowerInfo, tabController, txt_info, infoList, awardList, btnAward, SwitchPage, OnClickAward)

void TipTowerInfoVo::SetRules(int32_t eid)
{
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid=?", "", { eid });
    ruleS = row ? row->content : "";
}

void TipTowerInfo::UpdateUI()
{
    txt_info->text = Data()->ruleS;
    awardList->Rows(Data()->listAward);
    btnAward->Shown(Data()->isShowBtnAward);
    tabController->Chosen(0);
    SwitchPage(0);
}

void TipTowerInfo::SwitchPage(int32_t page)
{
    infoList->Shown(page == 0);
    awardList->Shown(page != 0);
}

void TipTowerInfo::OnClickAward()
{
    MainController::CloseUI(object->name);
    MainController::OpenUI("TowerRankList");
}
