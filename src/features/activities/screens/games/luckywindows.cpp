#include "data/activities/luckygame.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "platform/audio/mixer.h"
#include "platform/ui/list.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uiviewcontroller.h"

// The windows of the lucky wheel: what it gave, and its rules.

using M::Language;

/// A window with the prizes of the lucky wheel, and a button to spin again.
class TipLuckyGameAwardsController : public UIViewController<TipLuckyGameAwardsVo> {
private:
    void OnAfterShow() override { world.Get<audio::Mixer>().Play("AwardOpen"); }
    void UpdateUI() override;
    void OnClickClose() { OnBackKey(); }
    void OnClickConfirm();

    Ref<List> CellOne, cellTen;
};
DESCRIBE(TipLuckyGameAwardsController, CellOne, cellTen, OnClickConfirm, OnClickClose)

void TipLuckyGameAwardsController::UpdateUI()
{
    const bool isOne = data->type == 0;
    CellOne->Shown(isOne);
    cellTen->Shown(!isOne);
    if (!isOne)
        return cellTen->Rows(data->awards);
    auto first = data->awards;
    first.resize(std::min<size_t>(first.size(), 1));
    CellOne->Rows(first);
}

/// Spins the wheel again, once or ten times as before, if the player can pay.
void TipLuckyGameAwardsController::OnClickConfirm()
{
    const int32_t cost = data->type == 1 ? LuckyGamePrices::costTen : data->type == 0 ? LuckyGamePrices::costOne : 0;
    const bool canPay = DataPort::user->GetUser()->spar >= cost || LuckyGamePrices::freeCount >= 1;
    if (!canPay)
        TipPort::ViewSys(Language::DebugGet(172)); // "You can't afford this yet."
    else if (data->OnClickAction)
        data->OnClickAction(data->type);
    OnBackKey();
}

/// A window with the rules of the lucky wheel. The argument is the row of the event to which the wheel belongs.
class TipLuckyGameExplainController : public UIViewController<Base_plan> {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};
DESCRIBE(TipLuckyGameExplainController, txt_info)

/// Fills the placeholders in the rules with the numbers of the event.
void TipLuckyGameExplainController::UpdateUI()
{
    constexpr size_t freeSpins = 3, price = 4; // places in a text such as "wheel#PRIZES#0#2#spar:20#spar:180"
    const std::vector<std::string> fields = values::Split(data->property, '#');
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid = 11");
    if (!row || fields.size() <= price)
        return;
    const std::string cost = values::Split(fields[price]).at(0);
    std::string text = row->content;
    // No text has "#least" at present.
    for (const auto& [place, value] : { std::pair<std::string, std::string>("#num", fields[freeSpins]),
             { "#cost", cost.substr(cost.find(':') + 1) }, { "#least", "2000" } })
        for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    txt_info->text = text;
}
