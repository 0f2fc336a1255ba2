#pragma once

#include "platform/sample/pieces.h"

/// The player's bag. A click on a slot shows the item's details beside it.
class BagPanel : public Component {
public:
    int32_t sold = 0;

private:
    void OnStart() override;
    void OnTab(int32_t tab);
    void OnPick(int32_t row);
    void OnClickBack();
    void OnClickSort();
    void OnClickSell();
    void OnClickUse();
    void ShowItem(const Ptr<Item>& shown);

    Ref<Purse> coin, crystal;
    Ref<Tabs> tabs;
    Ref<List> list;
    Ref<ItemCell> item;
    Ref<Row> stars;
    Ref<Column> stats;
    Ref<Label> txtRoom, txtItem, txtKind, txtAbout;
    std::vector<Ptr<Item>> items_;
};
