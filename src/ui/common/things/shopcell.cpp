#include "ui/common/things/shopcell.h"

#include "data/base/dataport.h"
#include "data/things/funcport.h"
#include "game/func.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(ShopCell, cell, txtName, txtMoney, txtTag, txtRank, payIcon, rowMoney, isBuy, selectObj)

std::string ShopCell::PriceText(int64_t price)
{
    constexpr int64_t most = 100'000;
    if (price <= most)
        return std::to_string(price);
    std::string text = Func::NumAddUintComm(double(price));
    if (const size_t dot = text.find('.'); dot != text.npos)
        text.erase(dot, 2); // without the fraction
    return text;
}

void ShopCell::Show(const Any& given)
{
    if (const auto content = given.Record<ShopCellContent>())
        SetContent(*content);
}

void ShopCell::SetContent(const ShopCellContent& content)
{
    cell->Data(content.thing);
    txtName->text = content.thing->name;
    txtTag->text = content.tag;
    txtTag->Shown(!content.tag.empty());
    txtRank->text = content.condition;
    txtRank->Shown(!content.condition.empty());
    payIcon->src = DataPort::func->MoneyIcon(content.currency);
    txtMoney->text = PriceText(content.price);
    rowMoney->Shown(!content.isBought && !content.hidesPrice);
    isBuy->Shown(content.isBought);
    cell->grey = content.isBought;
    selectObj->Shown(content.isChosen);
}
