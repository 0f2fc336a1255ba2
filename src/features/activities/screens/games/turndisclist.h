#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;

namespace TurnDisc {

/// A row of the prize list: the name of a quality, or its prizes.
struct TurnDiscListCell_VO {
    std::string titleName;
    std::vector<Ptr<CommonCellData>> listBase; // the prizes; empty for a title
};

class TurnDiscListCellChild : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<Label> txt_name;
};

class TurnDiscListCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_title;
    Ref<Grid> cont;
    std::vector<Ref<TurnDiscListCellChild>> listChild;
};

}

/// A list of all possible prizes of the turn disc, the best quality first. The screen's argument is an award text with the prizes.
class TurnDiscList : public UIViewController<std::string> {
private:
    void UpdateUI() override;

    Ref<List> tableView;
};
