#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CommonCell;
class CommonCellData;

/// The data of a cell in a shop.
struct ShopCellContent {
    Ptr<CommonCellData> thing;
    std::string currency; // such as "gold"
    int64_t price = 0;
    std::string tag; // shown at the corner, such as "Hot" or "-20 %"
    std::string condition; // what the buyer must have reached, or empty
    bool isBought = false, isChosen = false;
    bool hidesPrice = false;
};

/// A cell for any shop: `<List id="list" cell="ShopCell"/>` shows rows of ShopCellContent. Shops with other rows put a ShopCell into their
/// own cell, and call SetContent. A click on the picture opens the tip of the thing, and also counts as a click on the cell.
class ShopCell : public Cell {
public:
    void Show(const Any& given) override;
    void SetContent(const ShopCellContent& content);

    /// Returns a price in the format of shops. Prices above 100,000 are shortened to thousands, or to the unit that is usual in the
    /// language.
    static std::string PriceText(int64_t price);

private:
    Ref<CommonCell> cell;
    Ref<Label> txtName, txtMoney, txtTag, txtRank;
    Ref<Image> payIcon;
    Ref<Widget> rowMoney, isBuy, selectObj;
};
