#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Glow;
struct Base_sign;

/// A day of the week with its award.
class SignDayCell : public Column {
public:
    /// `signDayAll` is how often the player has signed in this week.
    void setData(const Ptr<Base_sign>& row, int32_t signDayAll);

private:
    void ShowAward(const Base_sign& row);
    void ShowToday(int32_t signDayAll);
    void ShowOther(const Base_sign& row, int32_t weekday);
    void onClickSign();

    Ref<Label> txtDay, txtName;
    Ref<CommonCell> cell;
    Ref<Glow> selectObj;
    Ref<Widget> doubleImg, isSignObj, isSignOverdue;
    Ref<Button> btnSign;
    ClickGuard guard_ { 5 };
};

/// The weekly sign-in: each day of the week has its own award, and some sign-ins give twice as much.
class SignDayPanel : public UIViewController<> {
private:
    void OnCreate() override;
    void OnStart() override;
    void updateUI();
    void OnClickMonth();

    Ref<Row> cellParent;
    Ref<Label> txtDay, txtDayDouble;
    std::vector<Ptr<Base_sign>> baseList;
    std::vector<Ref<SignDayCell>> listCell;
};
