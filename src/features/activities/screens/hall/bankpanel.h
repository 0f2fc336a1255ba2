#pragma once

#include "data/activities/offers.h"
#include "data/base/fwdrows.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/widgets.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class Countdown;
class DropDown;

/// A row with one day of a seven-day deposit, on which the bank pays back a part of it.
class ActivityCellBank : public UIDataController<UserActivityBank> {
private:
    void UpdateUI() override;
    void getSpar();

    Ref<Label> titleTxt, earningsTxt;
    Ref<Button> BtnGetPrize;
    Ref<Widget> getPrizeImg;
};

/// A widget with which the player chooses a number of pearls, from a list or with plus and minus buttons.
class BankAmount : public Row {
public:
    /// Offers the multiples of `step` for the choice, up to `count` times.
    void setOptions(int32_t step, int32_t count);
    int32_t Amount() const;
    void ChooseFirst();

private:
    void ChangeCoin(int32_t steps);

    Ref<DropDown> dropDown;
    int32_t step_ = 0;
};

/// The bank: the player deposits pearls for a night or for seven days, and gets more back.
class ActivityPanelBank : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void callback();
    void setUserActivityBank();
    void setOptions();
    void SetBankStatus();
    void Desposit(int32_t pearls, bool isOnce, const Ref<Button>& button);
    void deposit();
    void depositMore();
    void depositOnce();
    void OnClickGet();
    void OnActivityOver();

    Ref<Widget> firstCont, sevenCont, firstContDay7, rowGet;
    Ref<Label> depositTxt, txtOnceInfo, txtSevenInfo, txtGetOnceSpar;
    Ref<Countdown> timeTxt, timeActivityTxt;
    Ref<Button> btnSaveOnce, btnGetOnce, btnSaveSeven, btnSaveMore;
    Ref<BankAmount> once, seven, more;
    Ref<TableView> tbView;
    Ptr<Base_activity> baseAcitvity;
    int64_t getTime = 0; // server time at which the deposit for a night is paid back
};
