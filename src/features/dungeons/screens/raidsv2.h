#pragma once

#include "data/dungeons/sweepvo.h"
#include "data/shop/prompts.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Countdown;
class RaidsInfoCell;
struct CopySweepBtnStatusVO;

/// The screen on which the player sweeps a stage, usually for a certain item. The awards of each sweep appear one after the other.
class RaidsV2 : public UIViewController<RaidsV2VO> {
public:
    /// Opens the screen with the awards of a sweep, without buttons for further ones. `name` is that of the stage.
    static void ShowResults(std::string name, std::vector<std::string> awards);
    void OnClickSweepOne() { Sweep(1); }
    void OnClickSweepMax();
    /// Offers new attempts at the stage for pearls.
    void OnClickReset();
    /// Opens the window for buying stamina, and closes this screen.
    void OnClickAction();
    void OnClickTick() { AddRaids::Ask(); }

private:
    void OnCreate() override;
    void OnAfterHide() override;
    void UpdateUI() override;
    void DrawPanel();
    void ShowNeed();
    CopySweepBtnStatusVO Status() const;
    void Sweep(int32_t times);
    void Reset();
    void Play(std::vector<std::string> awards);
    void Reveal();
    void Finish();

    Ref<List> tbView;
    Ref<Widget> objGetWayPanel, objGetAward, objSweepEnd;
    Ref<Label> txtName, txtFightNum, txtAction, txtTick, txtGetExp, txtGetGold, txtRecovery, txt_tip;
    Ref<Button> btnReset, btnSweepOne, btnSweepMax;
    Ref<CellItemList> itemListGet;
    Ref<RaidsInfoCell> total;
    Ref<Countdown> recovery;
    std::vector<std::string> dataList, dataListOld; // awards that are visible, and awards that are still to be shown
};

/// A row with the awards of one sweep, the rarest first.
class RaidsCellV2 : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtNum;
    Ref<CellItemList> listCell;
};

/// A summary of awards: experience and gold as numbers, then the items.
class RaidsInfoCell : public Row {
public:
    /// Shows the sum of `index` sweeps. The experience of single heroes is left out.
    void Show(int32_t index, const std::string& award);

private:
    Ref<Label> numText, goldExp;
    Ref<CellItemList> listCell;
};
