#pragma once

#include "features/dungeons/screens/copychaptermap.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class CopySweepBtnStatus;

/// The preparation of a stage's fight, with the requirements, the awards, and the button that starts it.
class ReadyFightV2 : public UIViewController<CopySelectChapterVO> {
public:
    /// Opens the screen for the line-up, whose button continues with `clickFight2`.
    void onClickFight();
    /// The mode can only be switched on if all stars of the stage are won and the player agrees to its price.
    void EffectHandle(bool isOn); // called when the player switches the frenzy mode on or off
    void onFrenzyTip(); // tells what the frenzy mode needs
    void ExplainHandle(); // shows the rules of the frenzy mode

private:
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void ShowFrenzy();
    void clickFight2();
    void clickFight3();
    void GoFight();

    Ref<Label> txtNoOpen, txtCopyName, txtNameEmy, txtScore, txtAction, txtMissions, txtFightMy, text_Fight_number, txtFightNum;
    Ref<Label> text_reward_exp, text_reward_gold;
    Ref<Button> btnFight;
    Ref<CopySweepBtnStatus> sweep;
    Ref<Toggle> tog_FrenzyMode;
    Ref<Widget> btnNoFrenzy, isOnFrenzyBG, objScore, iconEmy;
    Ref<Image> iconMy;
    Ref<CellItemList> itemView;
    Ref<CommonCell> cellEmy;
    double askedAt_ = -10; // time of the last request
    bool isAsked_ = false; // whether that request has no reply yet
};
