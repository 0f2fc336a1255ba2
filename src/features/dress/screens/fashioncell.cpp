#include "features/dress/screens/fashioncell.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/tables/dresses.h"
#include "data/tables/language.h"
#include "features/dress/model/dressport.h"
#include "features/dress/screens/herodressup.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(FashionCell, txt_name, txt_price, cell, btn, OnClickexchangeButton)

void FashionCell::UpdateUI()
{
    const auto owned = DataPort::dress->GetUserDressId(data->id);
    txt_name->text = data->name;
    txt_price->text = std::to_string(data->gain_exchange);
    cell->Data(New<CommonCellData>(data));
    btn->grey = (data->expirydays == -1 && owned && owned->isgain) || DataPort::dress->IsOwnedForGood(*data);
}

void FashionCell::OnClickexchangeButton()
{
    const auto tell = [](int32_t text) { TipPort::ViewSys(M::Language::DebugGet(text)); };
    const auto owned = DataPort::dress->GetUserDressId(data->id);
    if (owned && owned->validtime == -1 && owned->isgain)
        return tell(1531);
    if (DataPort::dress->IsOwnedForGood(*data))
        return tell(1523);
    if (DataPort::user->Has("chip") < data->gain_exchange)
        return tell(1525);
    Request("Dress.exchange", { { "did", data->id } }).Locks(btn).Send(*this, [tell](FashionCell& exchanged) {
        exchanged.UpdateUI();
        if (const auto page = HeroUpDressUpController::Instance)
            page->UpdateCurStatus();
        tell(1532);
    });
}
