#include "features/activities/screens/signin/signdaypanel.h"

#include "data/activities/rows.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "game/eachday.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(SignDayCell, txtDay, txtName, cell, selectObj, doubleImg, isSignObj, isSignOverdue, btnSign, onClickSign)
DESCRIBE(SignDayPanel, cellParent, txtDay, txtDayDouble, OnClickMonth)

using M::Language;

namespace {

/// Returns the day of the week: 1 is Monday, 7 is Sunday.
int32_t Weekday() { return (Func::GetTime(Singleton::Instance()->curServerTime()).DayOfWeek() + 6) % 7 + 1; }

}

// ---- One day ----

void SignDayCell::setData(const Ptr<Base_sign>& row, int32_t signDayAll)
{
    const int32_t weekday = Weekday();
    const bool isToday = row->day == weekday && DataPort::sign->data->todaytime < Port_sign::Today();
    for (const Ref<Widget>& each : std::initializer_list<Ref<Widget>> { selectObj, doubleImg, isSignObj, isSignOverdue, btnSign })
        each->Shown(false);
    txtDay->text = Func::WeekDayToString(row->day);
    grey = false;
    frame = row->day == weekday ? "cardon" : "card";
    ShowAward(*row);
    if (isToday)
        ShowToday(signDayAll);
    else
        ShowOther(*row, weekday);
}

/// Shows the award of a row. If the row's `property` names a better award for a VIP level, such as "spar:20,1" for level 1, that one is
/// shown.
void SignDayCell::ShowAward(const Base_sign& row)
{
    const std::vector<std::string> better = values::Split(row.property);
    const auto data = New<CommonCellData>(std::string(values::Entry(better.size() > 1 ? better.front() : row.prize, 0)));
    cell->Data(data);
    cell->onPointerClick = [self = Ref<SignDayCell>(*this)](Ref<CommonCell> clicked) {
        if (self->btnSign->Shown())
            self->onClickSign();
        else
            clicked->OpenTip();
    };
    txtName->text = data->name;
}

void SignDayCell::ShowToday(int32_t signDayAll)
{
    doubleImg->Shown(DataPort::sign->dayDouble(signDayAll + 1));
    btnSign->Shown(true);
    selectObj->Shown(true);
}

/// Shows whether the player has signed in on that day or has missed it. Today is shown in this way only after the sign-in.
void SignDayCell::ShowOther(const Base_sign& row, int32_t weekday)
{
    if (row.day > weekday)
        return;
    const int32_t status = DataPort::sign->data->GetStatusDaysBuyDay(row.day);
    isSignObj->Shown(status == 1);
    selectObj->Shown(status == 1 && row.day == weekday);
    const bool isBeforeAccount = weekday - row.day >= DataPort::user->GetUser()->CreateDay();
    isSignOverdue->Shown(status == 0 && !isBeforeAccount);
    grey = status == 0;
}

void SignDayCell::onClickSign()
{
    if (!guard_.Takes())
        return;
    Request("Sign.signDays")
        .Send(
            *this, [](SignDayCell&, const json::object& reply) { TipPort::ShowAwards(reply); },
            [](SignDayCell& self) { self.guard_.Reset(); });
}

// ---- The week ----

void SignDayPanel::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::sign->onValueChanged.Add(*this, &SignDayPanel::updateUI);
    updateUI();
}

void SignDayPanel::OnStart()
{
    const auto ask = [screen = Ref<SignDayPanel>(*this)] { Request("Sign.resetData").Send(*screen, &SignDayPanel::updateUI); };
    ask();
    EachDay::Call(*this, ask);
}

/// Shows the days of the week, how often the player has signed in, and which sign-ins give twice the prize.
void SignDayPanel::updateUI()
{
    if (listCell.empty()) {
        baseList = DataPort::sign->BaseListBuyType(Port_sign::SevenDays);
        for (size_t i = 0; i < baseList.size(); ++i)
            listCell.push_back(templates.Make<SignDayCell>("SignDayCell", *cellParent));
    }
    const auto& sign = DataPort::sign->data;
    if (!sign)
        return;
    const auto& days = sign->daysStatus();
    const auto count = int32_t(days.size() - size_t(std::ranges::count(days, "0")));
    for (size_t i = 0; i < listCell.size(); ++i)
        listCell[i]->setData(baseList[i], count);
    txtDay->text = std::to_string(count);
    std::string doubled = Language::DebugGet(9161); // "Doubled on check-ins "
    // The first number follows the heading directly, the others are joined by " and " (9163).
    int32_t text = 9162;
    for (const auto& row : DataPort::sign->BaseListBuyType(Port_sign::Doubled))
        doubled += Language::DebugGet(std::exchange(text, 9163), { row->day });
    txtDayDouble->text = doubled + Language::DebugGet(9164); // "."
}

void SignDayPanel::OnClickMonth() { MainController::OpenUI("SignMthPanel"); }
