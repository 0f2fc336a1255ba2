#pragma once

#include "features/activities/screens/games/disclights.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class TurnTable;
struct Base_cost_get;
struct Base_plan;
struct Base_plan_betting;
struct User_planBetting;

/// The arguments with which the turn disc opens.
struct ActivTurnDiscVo {
    Ptr<Base_plan> bp;
    std::function<void()> callBack; // called once, when the screen has closed
};

/// The frame of a slot, in the colour of a quality. -1 hides it.
class ActivCellTurnDiscQuality : public Box {
public:
    /// With quality 0, the frame keeps its colour.
    void setQuality(int32_t quality);
};

/// A slot of the disc with its prize. The player can choose it for a bet, unless it already has one in this round.
class ActivCellTurnDisc : public Box {
public:
    using ClickCB = std::function<void(Ref<ActivCellTurnDisc>)>;

    void setData(const std::string& award, int32_t quality, int32_t index, ClickCB click);
    /// Shows whether the slot is chosen. Prizes above quality 2 have a light in the colour of their quality.
    void UpdateUI();
    bool IsSelect() const { return _isSelect; }
    void IsSelect(bool isSelect);
    bool IsSelectOld() const { return _isSelectOld; }
    int32_t Index() const { return index; }

private:
    void OnCreate() override;
    void onClick();

    Ref<Widget> selectNormal, selectStone; // the mark of a chosen slot; "stone" is for parts of heroes
    Ref<Widget> effNormal, effStone; // the light around valuable prizes; "stone" is for parts of heroes
    Ref<Widget> cellParent;
    Ref<ActivCellTurnDiscQuality> quality;
    Ref<CommonCell> cell;
    std::string award;
    int32_t index = 0, effQuality = 0;
    bool _isSelect = false, _isSelectOld = false; // chosen for the next bet; already bet on in this round
    ClickCB clickCB;
};

/// The turn disc, a plan in which the player bets on slots of a wheel. The server decides where the pointer stops. Each further bet in a
/// round costs more.
class ActivTurnDisc : public UIViewController<ActivTurnDiscVo> {
public:
    void OnBackKey() override;

private:
    enum Face : int32_t { Idle, Ready, Lost, Won };

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;

    void updataUI();
    void ShowButtons();
    void ShowFace(Face face);
    void Countdown();
    void Reset();
    void Take(const json::object& reply);
    Ref<ActivCellTurnDisc> Chosen() const;
    void onClickCell(const Ref<ActivCellTurnDisc>& chosen);

    // Handlers of the buttons
    void onClickAction();
    void onClickRefResh();
    void onClickHelp();
    void onClickAwardList();
    void onClickTipEnter();
    void onClickTipClose();
    void onClickisTip(bool isOn);
    void onClickLoseTip();
    void onClickClose();

    void BetWithFree();
    void Ask(json::object parameters);
    void SendLottery(json::object parameters);
    void OnLottery(const json::object& reply);
    void Spin(const json::object& reply, int32_t stop);
    void OnStopped(const json::object& reply);
    void Win(const std::string& awards);
    void Lose();
    void GoOn();

    Ref<Label> txtTime, txtRefresh, txtActiv, txtFree, txtTiupInfo, txtTipSeverInfo;
    std::vector<Ref<ActivCellTurnDisc>> listDiscCell;
    Ref<Widget> point, noClickObj, tipDialog, LoseTip, finger, tipInfo;
    Ref<TurnTable> run;
    Ref<Button> btnFree, btnSpar;
    Ref<Toggle> toggle;
    std::vector<Ref<Widget>> faces;
    Ref<DiscLightManage> lightManage;
    std::string soundRun, soundLose, soundWin;

    int32_t time = -1; // server time in seconds at which the next round begins
    std::string allAward;
    int32_t refreshTimeCurrTime = 0; // server time of the last request for a new round
    int32_t lightSlot_ = 0;
    Ptr<User_planBetting> userData;
    Ptr<Base_plan_betting> activBaseData; // the price of the next bet; null if no further bet is possible
    Ptr<Base_cost_get> refreshBaseData;
    bool isRefresh = true; // false while the pointer turns and the result is shown
    std::function<void()> tipDialogCB;
    std::function<void()> OnClose;
};
