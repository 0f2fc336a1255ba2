#include "features/dress/screens/dressupsave.h"

#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dress/screens/dressupcontroller.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(DressUpSaveController, bgContainers, conBuy, conCantBuy, listBuy, listCantBuy, txtTotalSpar, txtReminder, btnConfirm, btnCancel,
    OnClickBtnBuyAndSave, OnClickBtnNotBuy)
DESCRIBE(DressSaveCell, cell, txtSpar, price)

using M::Language;

/// Updates the list of what will be bought. The player may have got pearls or a higher VIP level in a window in front of this dialog.
void DressUpSaveController::OnRecordsChanged()
{
    if (data && !saveDirectly_)
        UpdateUI();
}

/// Lists the parts of the new look that the player doesn't have: those for sale with their prices, and all others.
void DressUpSaveController::UpdateUI()
{
    std::vector<Any> toBuy, never;
    expectSpar_ = 0;
    const auto sort = [&](const auto& row, bool isOwned, bool isForSale) {
        if (isOwned)
            return;
        const int32_t price = DressRules::Price(*row);
        (isForSale && price > 0 ? toBuy : never).push_back(row);
        expectSpar_ += isForSale ? price : 0;
    };
    for (const auto& row : data->dresses)
        sort(row, DataPort::dress->IsContainDressId(row->id), DressRules::IsForSale(*row));
    for (const auto& row : data->rides)
        sort(row, DataPort::ride->IsContainRideId(row->id), RidePort::IsCanBuyRide(*row));
    saveDirectly_ = toBuy.empty() && never.empty();
    bgContainers->Shown(!saveDirectly_);
    view->frame = saveDirectly_ ? "" : "veil"; // the page stays bright while nothing is asked
    conBuy->Shown(!toBuy.empty());
    conCantBuy->Shown(!never.empty());
    listBuy->Rows(toBuy);
    listCantBuy->Rows(never);
    const std::string sum = std::to_string(expectSpar_);
    txtTotalSpar->text = DataPort::user->Has("spar") < expectSpar_ ? "<color=red>" + sum + "</color>" : sum;
    const bool isAsking = expectSpar_ >= 1;
    txtReminder->text = Language::DebugGet(isAsking ? 30018 : 30021); // "Buy what is missing and keep…", "Part of this look is not for…"
    btnConfirm->text = Language::DebugGet(isAsking ? 30019 : 30022); // "Buy", "All right"
    btnCancel->text = Language::DebugGet(30020); // "Don't buy"
    btnCancel->Shown(isAsking);
}

/// If nothing is missing, the look is saved without a question.
void DressUpSaveController::OnAfterShow()
{
    if (saveDirectly_)
        OnClickBtnBuyAndSave();
}

/// Buys what is missing and saves the look. If the player has too few pearls, offers to get more.
void DressUpSaveController::OnClickBtnBuyAndSave()
{
    if (DataPort::user->Has("spar") < expectSpar_)
        return TipPort::ViewAnswer(Language::DebugGet(19062), [] { MainController::OpenUI("Charge"); }); // "You don't have enough…"
    Save(/*isBuying=*/true);
}

/// Saves the look. With `isBuying`, costumes and mounts that are missing and for sale are bought.
void DressUpSaveController::Save(bool isBuying)
{
    json::object wish;
    if (DressUpController::Instance || !data->dresses.empty()) // if only a mount is changed, no costumes are sent
        wish["did"] = DressRules::ToSave(data->dresses, data->worn, isBuying);
    std::vector<std::string> rides;
    for (const auto& row : data->rides)
        if (DataPort::ride->IsContainRideId(row->id) || (isBuying && RidePort::IsCanBuyRide(*row)))
            rides.push_back(std::to_string(row->id));
    if (!rides.empty())
        wish["rid"] = values::Join(rides);
    Request("Dress.EquipDressAndRide", std::move(wish))
        .Send(*this, &DressUpSaveController::ContinueClose, [](DressUpSaveController& dialog) {
            if (dialog.saveDirectly_) // the dialog isn't visible, so it must close itself
                dialog.OnClickBtnClose();
        });
}

/// Closes the dialog, then continues what the player was doing, such as leaving the screen.
void DressUpSaveController::ContinueClose()
{
    MainController::CloseUI("DressUpSave");
    if (const auto next = std::exchange(CB, {}))
        next();
}

/// Closes the dialog without saving the look.
void DressUpSaveController::OnClickBtnClose() { ContinueClose(); }

/// Shows a costume or a mount with its price. If it isn't for sale, it is grey.
void DressSaveCell::Show(const Any& given)
{
    const auto dress = given.Record<Base_dress>();
    const auto ride = given.Record<Base_ride>();
    const bool isForSale = dress ? DressRules::IsForSale(*dress) : ride && RidePort::IsCanBuyRide(*ride);
    const int32_t spar = !isForSale ? 0 : dress ? DressRules::Price(*dress) : DressRules::Price(*ride);
    const auto shown = New<CommonCellData>(given);
    shown->hideNum = true;
    cell->Data(shown);
    cell->setGrey(spar == 0, /*isBorderGrey=*/true);
    txtSpar->text = std::to_string(spar);
    price->Shown(spar > 0);
}
