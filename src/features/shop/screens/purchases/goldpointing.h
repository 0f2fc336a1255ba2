#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A row with one of today's exchanges.
class GoldRecordCellView : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtInfo;
};

/// The window in which the player exchanges pearls for gold, a limited number of times a day.
class GoldPointingController : public UIViewController<> {
public:
    /// Exchanges pearls for gold once.
    void UseGoldenNum();
    /// Offers to exchange pearls for gold as often as the player's pearls and the daily limit allow.
    void UseGoldenNumMax();
    void OnClickHelp();
    void ViewVipPrivilege();

private:
    void OnCreate() override;
    void Redraw();
    void ShowRecords();
    int32_t GoldenTotal() const;
    void Exchange(int32_t count);

    Ref<Label> _sparExchangeText, _sparText, _goldText;
    Ref<Widget> _sparExchange, _sparNumRunOut, initPrizePos, endPrizePos;
    Ref<List> list;
};
