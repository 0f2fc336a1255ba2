#pragma once

#include "features/activities/screens/panels.h"
#include "platform/data.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Countdown;
struct Base_ExchangeActivity;
struct Base_plan;

/// One item of an offer, with the number below it and the "+" or "=" behind it.
struct ExchangeActivityPieceCellVo {
    bool isShowNum = true;
    std::string num;
    bool isShowOper = true;
    std::string oper; // "+" or "="
    std::string award;
    bool isShowCellNum = false; // whether the item's own cell shows the number
};

class ExchangeActivityPieceCell : public UIDataController<ExchangeActivityPieceCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> trans_cell;
    Ref<Label> txt_num, txt_oper;
};

/// A row with one offer: the items to give, and the award for them.
class ExchangeActivityCell : public UIDataController<Base_ExchangeActivity> {
private:
    void UpdateUI() override;
    void ShowPieces();
    void OnClickSelectCell();
    void OnClickExchange();

    Ref<Widget> obj_select;
    Ref<Label> txt_least;
    Ref<Row> trans_cells;
    Ref<Button> btnExchange;
    std::vector<Ref<ExchangeActivityPieceCell>> listCells;
};

/// A plan in which the player exchanges sets of items for others, each offer a limited number of times. The player can mark offers; a red
/// dot appears when a marked one is possible.
class ExchangeActivityController : public ActivityPanel {
public:
    void OpenPlan(const Ptr<Base_plan>& plan) override { SetData(plan); }
    /// Turns the mark of an offer on or off.
    void OnClickSelectCell(const Ptr<Base_ExchangeActivity>& offer);
    /// Makes an exchange, if the player has all items for it and may still use the offer.
    void OnClickExchange(const Ptr<Base_ExchangeActivity>& offer);

private:
    void OnCreate() override;
    void SetData(const Ptr<Base_plan>& plan);
    void ShowOffers();
    void CallForData();
    void DataCallBack();
    void OnEnd();

    Ref<Image> img_bg;
    Ref<Countdown> timer;
    Ref<Label> txt_leastTime, txt_info;
    Ref<List> tableView;
    Ptr<Base_plan> bp;
    bool isEnded_ = false;
};
