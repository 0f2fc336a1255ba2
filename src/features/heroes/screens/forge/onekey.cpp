#include "features/heroes/screens/forge/onekey.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "features/heroes/model/fusion.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ForgeOneKey, cards, dataCell, txt_cost, txt_forgemax_numberOneKey, btnFuse, OnClick)

void ForgeOneKey::OnCreate()
{
    UIViewController::OnCreate();
    cards->pick.Add(*this, &ForgeOneKey::OnPick);
}

/// Lists the player's cards of the quality in the argument, and the hero that should result.
void ForgeOneKey::UpdateUI()
{
    dataList.clear();
    for (const auto& hero : DataPort::pet->GetUserPetsWithQuality(data->quality)) {
        if (hero->card > 0 && !hero->BasePet()->IsRole())
            dataList.push_back(New<ForgeCellVo>(ForgeCellVo { hero, hero->card, true })); // all cards are chosen at first
    }
    cards->Rows(dataList);
    dataCell->Data(DataPort::pet->SelectFirstBase(data->target));
    ShowPrice();
}

/// Called when the player's cards have changed: new cards are included, so the price may rise. Cards that the player has excluded stay
/// excluded.
void ForgeOneKey::OnRecordsChanged()
{
    if (!data)
        return;
    const auto before = dataList;
    UpdateUI();
    for (const auto& card : dataList)
        if (const auto same = First(before, [&](const ForgeCellVo& each) { return each.up->pid == card->up->pid; }))
            card->IsShow = same->IsShow;
    cards->Refresh();
    ShowPrice();
}

void ForgeOneKey::OnPick(int32_t row)
{
    dataList.at(row)->IsShow = !dataList[row]->IsShow;
    cards->Refresh();
    ShowPrice();
}

/// Updates the price and the number of fusions.
void ForgeOneKey::ShowPrice()
{
    const bool isNamed = data->target > 0;
    const int32_t times = Forge::Fusions(dataList, data->quality, isNamed);
    txt_cost->text = std::to_string(times * fusion::Fee(data->quality, /*cards=*/6, isNamed));
    txt_forgemax_numberOneKey->text = Forge::CountText(times, isNamed);
    btnFuse->grey = times < 1;
}

/// Fuses all chosen cards at once.
void ForgeOneKey::OnClick()
{
    std::vector<std::string> heroes;
    for (const auto& card : dataList) {
        if (card->IsShow)
            heroes.push_back(std::to_string(card->up->pid));
    }
    if (!guard_.Takes() || heroes.empty())
        return;
    Request("FurnaceNew.fastFuse", { { "cardlist", values::Join(heroes) }, { "assignation", std::max(0, data->target) } })
        .Send(
            *this,
            [](ForgeOneKey& panel, const json::object& reply) {
                panel.OnBackKey();
                Forge::ShowAwards(reply);
            },
            [](ForgeOneKey& panel) { panel.guard_.Reset(); });
}
