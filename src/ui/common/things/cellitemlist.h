#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"

struct Base_copyActivityTower;
struct Base_towerRanking;

/// The usual way to show what one gets: a row or grid of cells from an award text such as "gold:100,i_1001:5".
/// `<CellItemList id="awards" flow="row" h="84" w="*"/>`
class CellItemList : public List {
public:
    CellItemList();

    /// Entries without a count are one. A costume award gives the costume that fits the player's role.
    void setData(const std::string& awards, bool isShowNum = true);
    void setData(const std::vector<std::string>& awards, bool isShowNum = true);
    void setGrey(bool isGrey);
    const std::vector<Ptr<CommonCellData>>& Data() const { return data_; }

    bool isShowBoarder = true, isShowBG = true; // of quality
    bool isSortQuality = false; // the best first
    bool isMiddle = false; // few entries take no more room than they need; a centred row around it does the rest
    int32_t numMiddle = 2;
    /// Called for a click, in place of showing the tip of the thing.
    std::function<void(Ref<CommonCell>)> OnClickCell;
    /// Called for every cell that shows an entry.
    std::function<void(int32_t index, Ref<CommonCell> cell)> OnUpdateCommonCell;

private:
    void Filled(Cell& cell) override;
    /// A prize that was touched for its tip isn't marked as chosen.
    float WidthOf(size_t cells) const;
    static std::vector<std::string> Single(const std::string& award);

    std::vector<Ptr<CommonCellData>> data_;
    bool isGrey_ = false;
};

/// A place of a screen for one prize, empty until there is one: `<AwardCell id="dataCells" w="84" h="84"/>`.
class AwardCell : public CommonCellContainer {
public:
    void SetData(Ptr<CommonCellData> value) { SetContent(std::move(value)); }
    void ClearData();
};

/// A row with a title and what one gets for it.
struct AwardListCellVo {
    AwardListCellVo(std::string title = "", std::string award = "")
        : title(std::move(title))
        , award(std::move(award))
    {
    }
    /// What a floor of the tower gives again and again.
    explicit AwardListCellVo(const Base_copyActivityTower& floor);
    /// What some ranks get.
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
