#include "features/activities/screens/signin/signweek.h"

#include "data/activities/rows.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ActivCellSign, txt_day, viewAward, btnEnter, imgComplete, OnClickBtn)
DESCRIBE(ActivityPanelSign, view, weekImg, daysImg)

using M::Language;

static const bool registered = HallPanel(ActivityType::SignWeek, "ActivityPanelSign");

namespace {

/// The player's progress in the first week's sign-in or in that of the days of the week, and the status of one day in it.
struct Progress {
    explicit Progress(bool isWeek, int32_t day = 0)
    {
        const auto& sign = DataPort::sign->data;
        if (!sign)
            return;
        status = isWeek ? sign->GetStatusWeekBuyDay(day) : sign->GetStatusDaysBuyDay(day);
        markTime = isWeek ? sign->weekTime : sign->daysTime;
        signNum = isWeek ? sign->weekSignNum : sign->daysSignNum;
    }
    int32_t status = -1, markTime = 0, signNum = 0;
};

/// Returns the widget of this name that MarkVip or ShowGlow has added to a cell, or null. Cells are reused for other awards and keep these
/// widgets.
Widget* Added(const CommonCell& cell, std::string_view name)
{
    const auto found = std::ranges::find(cell.Kids(), name, [](const Widget* kid) { return std::string_view(kid->object->name); });
    return found == cell.Kids().end() ? nullptr : *found;
}

/// Shows a text at the corner of an award, which tells the VIP level that is needed for it. An empty text removes it.
void MarkVip(CommonCell& cell, const std::string& text)
{
    constexpr std::string_view name = "VipMark";
    auto* mark = dynamic_cast<Label*>(Added(cell, name));
    if (!mark && text.empty())
        return;
    if (!mark)
        mark = templates.Make<Label>(name, cell).Get();
    mark->Shown(!text.empty());
    mark->text = text;
}

/// Shows a glow behind heroes of a high quality.
void ShowGlow(CommonCell& cell)
{
    constexpr std::string_view name = "effQuality";
    const auto hero = cell.Data()->strType == "p" ? cell.Data()->originData.Record<Base_pet>() : nullptr;
    const bool isFine = hero && hero->quality >= 3;
    if (Widget* known = Added(cell, name))
        return known->Shown(isFine);
    if (!isFine)
        return;
    const auto glow = cell.AddChild<Glow>(std::string(name));
    glow->at = layout::Anchor::Read("center");
    glow->w = glow->h = 130;
    glow->pulse = 1.8f;
    glow->tint = theme::Color::Read(fmt::format("q{}@50", hero->quality));
    glow->touch = Touchable::Through;
}

bool IsWeek(const Base_sign& row) { return row.type == Port_sign::Week; }

}

// ---- One day ----

void ActivCellSign::OnCreate()
{
    viewAward->OnUpdateCommonCell = [this](int32_t index, Ref<CommonCell> cell) { ShowVip(index, *cell); };
}

void ActivCellSign::UpdateUI()
{
    txt_day->text = Language::DebugGet(9096, { data->day }); // "Day {0}"
    std::string awards = data->prize;
    for (const std::string& extra : values::Split(data->property, '|'))
        awards += "," + std::string(values::Entry(extra, 0));
    viewAward->setData(awards);
    ShowState(Progress(IsWeek(*data), data->day).status);
}

/// Shows whether the day can be signed now, is signed, or has a prize to claim.
void ActivCellSign::ShowState(int32_t status)
{
    const Progress progress(IsWeek(*data), data->day);
    const bool isNext = status == 0 && progress.markTime < Port_sign::Today() && progress.signNum + 1 == data->day;
    const bool isDone = status == 1 || status == 4; // 4: signed afterwards, and claimed
    imgComplete->Shown(isDone);
    btnEnter->Shown(status == 0 || status == 3); // 3: signed in, but a prize can still be collected
    btnEnter->text = Language::DebugGet(status == 3 ? 9099 : 9095); // "Claim", "Check in"
    btnEnter->grey = !isNext && status != 3;
    btnEnter->touch = btnEnter->grey ? Touchable::Off : Touchable::On;
    frame = isNext ? "cardon" : "card";
}

/// Marks an award that needs a VIP level. An award without this condition is grey if it was claimed before and only awards for a VIP level
/// are left.
void ActivCellSign::ShowVip(int32_t index, CommonCell& cell) const
{
    const auto own = int32_t(values::Split(data->prize).size());
    const std::vector<std::string> extras = values::Split(data->property, '|');
    const bool isExtra = index >= own && index - own < std::ssize(extras);
    cell.setGrey(!isExtra && Progress(IsWeek(*data), data->day).status == 3);
    ShowGlow(cell);
    MarkVip(cell, isExtra ? Language::DebugGet(9100, { std::string(values::Entry(extras[size_t(index - own)], 1)) }) : ""); // "VIP {0}"
}

void ActivCellSign::OnClickBtn()
{
    const bool isWeek = IsWeek(*data);
    Request(isWeek ? "Sign.signWeek" : "Sign.signDays", isWeek ? json::object() : json::object { { "day", data->day } })
        .Send(*this, [](ActivCellSign&, const json::object& reply) {
            const json::value* awards = reply.if_contains("show_awards");
            if (awards || (awards = reply.if_contains("addWards")))
                MainController::OpenUI("TipAwardNew", { .data = values::TextForm(*awards) });
            DataPort::redV2->UpdateAllNode("root/activity");
        });
}

// ---- The panel ----

void ActivityPanelSign::OnCreate() { DataPort::sign->onValueChanged.Add(*this, &ActivityPanelSign::callback); }

void ActivityPanelSign::OpenActivity(ActivityType type)
{
    isWeek = type == ActivityType::SignWeek;
    weekImg->Shown(isWeek);
    daysImg->Shown(!isWeek);
    listData = DataPort::sign->BaseListBuyType(isWeek ? Port_sign::Week : Port_sign::SevenDays);
    Request("Sign.resetData").Quietly().Send(*this, &ActivityPanelSign::callback);
}

/// Fills the list and scrolls to the first day with something to claim: an earlier one for which a new VIP level has added awards, or the
/// next one to sign.
void ActivityPanelSign::callback()
{
    RedMessage::LookedToday("activityLook_signOpen");
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::NewAct_Sign);
    DataPort::redV2->UpdateAllNode("root/activity");
    view->Rows(listData);
    const auto more = std::ranges::find_if(listData, [this](const auto& row) { return Progress(isWeek, row->day).status == 3; });
    view->ReloadData(more != listData.end() ? int32_t(more - listData.begin()) : Progress(isWeek).signNum);
}
