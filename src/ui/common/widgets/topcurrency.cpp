#include "ui/common/widgets/topcurrency.h"

#include "ui/mainscreen/maintop.h"

DESCRIBE(TopCurrency, item)

void TopCurrency::OnEnable()
{
    shown_ = item;
    MainTop::SetMoneyTypeDic(shown_, /*isAdd=*/true);
}

void TopCurrency::OnDisable() { MainTop::SetMoneyTypeDic(shown_, /*isAdd=*/false); }
