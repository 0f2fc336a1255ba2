#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class CopySweepBtnStatus;
class HeroPetCardInfo;
class RedNodeController;
class SliderBoxsController;
class Sparks;
class TabController;
struct Base_copyactivity_outcast;
struct Base_pet;
struct User;
struct User_copyactivity_outcast;

namespace Sword {

/// A level of a side story, with the player's record if he has reached it.
struct PassVo {
    explicit PassVo(Ptr<Base_copyactivity_outcast> row);
    explicit PassVo(Ptr<User_copyactivity_outcast> record);

    Ptr<Base_copyactivity_outcast> dataBase;
    Ptr<User_copyactivity_outcast> dataUser;
};

class SwordsmanPassCell : public UIDataController<PassVo> {
private:
    void UpdateUI() override;

    Ref<Image> img;
    Ref<Label> txtNum;
    Ref<Widget> lockObj, starObj;
    std::vector<Ref<Image>> stars;
};

}

/// A chapter of the side stories. It tells the story of a hero, whose cards can be won there.
class SwordsmanIntCell : public UIDataController<Base_copyactivity_outcast> {
private:
    void UpdateUI() override;

    Ref<HeroPetCardInfo> img;
    Ref<Label> txtName, txtLock;
    Ref<Widget> lockObj;
    Ref<CommonCell> iconTrans;
    Ref<RedNodeController> redNode;
};

/// The preparation of a level, with its price, its awards, and the button that starts the fight. It replaces the list of levels. The
/// chapter's hero fights alone.
class SwordsmanReadyFight : public Column {
public:
    void SetData(Ptr<Sword::PassVo> pass);
    void onClickFight();
    void EffectHandle(bool isOn);
    void onFrenzyTip();
    void ExplainHandle();

private:
    void OnCreate() override;
    void UpdateUI();
    void OnRecord(Ptr<User_copyactivity_outcast>);
    void OnUser(Ptr<User>) { UpdateUI(); }
    void GoFight();

    Ref<Label> txtCopyName, txtNameEmy, txtAction, text_Fight_number, txtFightNum, text_reward_exp, text_reward_gold, text_info, missionTip,
        txtNoOpen;
    Ref<CellItemList> itemView;
    Ref<Widget> iconEmy;
    Ref<Button> btnFight;
    Ref<CopySweepBtnStatus> sweep;
    Ref<Toggle> tog_FrenzyMode;
    Ref<Widget> btnNoFrenzy, isOnFrenzyBG;
    Ref<Sparks> effFight;
    Ref<CommonCell> cellEmy;
    Ptr<Sword::PassVo> data;
    int32_t currTime = 0;
};

/// The side stories. Each chapter tells about a hero, and has up to five stages with levels and boxes.
class Swordsman : public UIViewController<> {
public:
    /// Opens a chapter like a book. If it is locked, a notice tells when it opens.
    void OnClickChapter(int32_t row);
    void onClickStage(int32_t tab);
    /// Opens the preparation of a level's fight.
    void OnClickPass(int32_t row);
    /// Claims the award of one of the stage's boxes, and shows it.
    void OnClickBox(int32_t index);
    /// Goes back from the preparation of a fight to the stages, or from there to the chapters.
    void onClickBack();
    /// Shows where the player can get cards of a chapter's hero.
    void onClickTip(const Base_pet& hero);
    void onClickCloseTip() { heroTip->Shown(false); }
    void OnClickHero();
    void OnClickHelp();
    /// Returns the argument with which the screen shows the same stage again, or nothing while the list of chapters is shown.
    Any LeftWith() const override { return panelPass->Shown() && !cells->Rows().empty() ? cells->Rows().front() : Any(); }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OpenChapter(int32_t chapter);
    void OpenPass(const Ptr<Sword::PassVo>& pass);
    void ShowStage();
    void ShowBoxes();
    void setReadyFightShowHide(bool isShown);
    void OnDragEnd(Touch touch);

    static constexpr size_t stages = 5;

    Ref<List> inCells, cells;
    Ref<Widget> panelChapter, panelPass, contPass, heroTip;
    Ref<CommonCell> tipIcon;
    Ref<TabController> tab;
    Ref<Label> txtNum, txtInfo, txtStars, txtChapter, txtTipName, txtTipInfo;
    Ref<HeroPetCardInfo> imgHead;
    Ref<SliderBoxsController> box;
    Ref<SwordsmanReadyFight> readyFight;
    std::vector<Ref<RedNodeController>> redNodes;
    std::vector<Ptr<Base_copyactivity_outcast>> chapters_;
    int32_t chapter = 1, stage = 1;
};
