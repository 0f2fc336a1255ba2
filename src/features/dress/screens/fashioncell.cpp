/*
 * Draws a costume with its price in chips and sends the request that exchanges chips for it.
 * Drawing and pressing each look up ownership afresh, so the cell keeps no copy of it.
 */
#include "features/dress/screens/fashioncell.h"

#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(FashionCell, cell, txt_name, txt_price, _btn, OnClickexchangeButton)

using M::Language;

void FashionCell::UpdateUI()
{
    const auto own = DataPort::dress->GetUserDressId(data->id);
    txt_name->text = Func::ColorQuality(data->name, data->quality);
    txt_price->text = std::to_string(data->gain_exchange);
    cell->Data(New<CommonCellData>(data));
    Func::SetGrey(_btn->object, (data->IsForGood() && own && own->isgain) || DataPort::dress->IsOwnedForGood(*data));
    // Needed because UpdateUINull hides the button, and the same cell may get a row again.
    _btn->Shown(true);
}

void FashionCell::UpdateUINull()
{
    txt_name->text = txt_price->text = "";
    cell->Data(nullptr);
    // The click handler reads `data` without a null check, so an empty cell must not offer the
    // button.
    _btn->Shown(false);
}

/// Buys the costume for chips. If that isn't possible the button is grey, but a press still shows the reason.
void FashionCell::OnClickexchangeButton()
{
    // Exchanged has no number of its own and becomes 1532, so it must stay directly behind Owned.
    enum Text : int32_t { OwnedForGood = 1523, TooFewChips = 1525, Owned = 1531, Exchanged };
    const auto own = DataPort::dress->GetUserDressId(data->id);
    if (own && own->isgain && own->validtime == -1)
        return TipPort::ViewSys(Language::DebugGet(Owned));
    if (DataPort::dress->IsOwnedForGood(*data))
        return TipPort::ViewSys(Language::DebugGet(OwnedForGood));
    // A balance equal to the price is enough: with a price of 50, 50 chips send the request and 49
    // only show the notice.
    if (DataPort::user->data->chip < data->gain_exchange)
        return TipPort::ViewSys(Language::DebugGet(TooFewChips));
    Request("Dress.exchange", { { "did", data->id } }).Send(*this, [](FashionCell& self) {
        self.UpdateUI();
        TipPort::ViewSys(Language::DebugGet(Exchanged));
    });
}
