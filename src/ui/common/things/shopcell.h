#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CommonCell;
class CommonCellData;

/// What is for sale in one cell of a shop.
struct ShopCellContent {
    Ptr<CommonCellData> thing;
    std::string currency; // such as "gold"
    int64_t price = 0;
    std::string tag; // shown at the corner, such as "Hot" or "-20 %"
    std::string condition; // what the buyer must have reached; empty if nothing
    bool isBought = false, isChosen = false;
    bool hidesPrice = false;
};

/// A cell of any shop: `<List id="list" cell="ShopCell"/>` shows rows of ShopCellContent. Shops with rows of their own put one into their
/// cell and call SetContent. A click on the picture opens the tip of the thing, and counts for the cell as well.
class ShopCell : public Cell {
public:
    void Show(const Any& given) override;
    void SetContent(const ShopCellContent& content);

    /// Returns a price as shops write it: from 100,001 on in thousands, or as the language counts.
    static std::string PriceText(int64_t price);

private:
    Ref<CommonCell> cell;
    Ref<Label> txtName, txtMoney, txtTag, txtRank;
    Ref<Image> payIcon;
    Ref<Widget> rowMoney, isBuy, selectObj;
};
