#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"

struct Base_copyActivityTower;
struct Base_towerRanking;

/// A row or grid of cells for an award text such as "gold:100,i_1001:5". This is the usual way to show awards. `<CellItemList id="awards"
/// flow="row" h="84" w="*"/>`
class CellItemList : public List {
public:
    CellItemList();

    /// Shows these awards. An entry without a count stands for one thing, and a costume award for the costume that fits the player's role.
    void setData(const std::string& awards, bool isShowNum = true);
    void setData(const std::vector<std::string>& awards, bool isShowNum = true);
    void setGrey(bool isGrey);
    const std::vector<Ptr<CommonCellData>>& Data() const { return data_; }

    bool isShowBoarder = true, isShowBG = true; // whether cells show a border and a background for the quality
    bool isSortQuality = false; // whether the best awards come first
    bool isMiddle = false; // makes the list as narrow as a few entries need, so that a row around it can centre them
    int32_t numMiddle = 2; // how many entries are few
    /// Called for a click on a cell, instead of showing the tip of the thing.
    std::function<void(Ref<CommonCell>)> OnClickCell;
    /// Called for every cell that shows an entry.
    std::function<void(int32_t index, Ref<CommonCell> cell)> OnUpdateCommonCell;

private:
    void Filled(Cell& cell) override;
    /// Returns the width of the list for this number of cells.
    float WidthOf(size_t cells) const;
    static std::vector<std::string> Single(const std::string& award);

    std::vector<Ptr<CommonCellData>> data_;
    bool isGrey_ = false;
};

/// The cell for a single award in a screen. It is empty until there is one: `<AwardCell id="dataCells" w="84" h="84"/>`.
class AwardCell : public CommonCellContainer {
public:
    void SetData(Ptr<CommonCellData> value) { SetContent(std::move(value)); }
    void ClearData();
};

/// The data of a row with a title and the awards for it.
struct AwardListCellVo {
    AwardListCellVo(std::string title = "", std::string award = "")
        : title(std::move(title))
        , award(std::move(award))
    {
    }
    /// The awards that a floor of the tower gives regularly.
    explicit AwardListCellVo(const Base_copyActivityTower& floor);
    /// The awards for a range of ranks.
    explicit AwardListCellVo(const Base_towerRanking& ranks);

    std::string title, award;
};

class AwardListCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_title;
    Ref<CellItemList> listAward;
};
