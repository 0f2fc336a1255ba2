#include "ui/common/things/cellitemlist.h"

#include "data/base/dataport.h"
#include "data/dress/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

DESCRIBE(CellItemList, isShowBoarder, isShowBG, isSortQuality, isMiddle, numMiddle)
DESCRIBE(AwardCell)
DESCRIBE(AwardListCell, txt_title, listAward)

namespace {

enum Text : int32_t { OneRank = 16018, Floor = 17033, Ranks = 19087 };

}

CellItemList::CellItemList() { cell = "CommonCell"; }

/// Returns what the player gets for one entry of an award text. "d_101_102:1" names a costume for each sex, of which only the one for the
/// player's role counts.
std::vector<std::string> CellItemList::Single(const std::string& award)
{
    const size_t colon = award.find(':');
    const std::string count = colon == std::string::npos ? "1" : award.substr(colon + 1);
    const std::vector<std::string> parts = values::Split(award.substr(0, colon), '_');
    if (parts.empty())
        return {};
    if (parts[0] != "d" && parts[0] != "df")
        return { award.substr(0, colon) + ":" + count };
    std::vector<std::string> fitting;
    for (size_t i = 1; i < parts.size(); ++i) {
        const std::string one = fmt::format("{}_{}:{}", parts[0], parts[i], count);
        const auto costume = CommonCellData(one).originData.Record<Base_dress>();
        if (!costume || costume->sex == DataPort::user->Sex())
            fitting.push_back(one);
    }
    return fitting;
}

void CellItemList::setData(const std::string& awards, bool isShowNum) { setData(values::Split(awards), isShowNum); }

void CellItemList::setData(const std::vector<std::string>& awards, bool isShowNum)
{
    data_.clear();
    for (const std::string& award : awards)
        for (const std::string& one : Single(award)) {
            data_.push_back(New<CommonCellData>(one));
            data_.back()->hideNum = !isShowNum;
        }
    if (isSortQuality)
        std::ranges::stable_sort(data_, std::greater(), &CommonCellData::quality);
    if (isMiddle)
        w = static_cast<int32_t>(data_.size()) <= numMiddle ? layout::Size(WidthOf(data_.size())) : layout::Size::Read("*");
    Rows(data_);
}

float CellItemList::WidthOf(size_t cells) const
{
    constexpr float cellWidth = 78; // the width of the template CommonCell
    return cells * (cellWidth + gap) - gap + pad.left + pad.right;
}

void CellItemList::setGrey(bool isGrey)
{
    if (std::exchange(isGrey_, isGrey) != isGrey)
        Refresh();
}

/// Called for each cell that was filled with an award. Applies the settings of the list.
void CellItemList::Filled(Cell& cell)
{
    const auto shown = cell.object->Find<CommonCell>();
    shown->SetBoarder(isShowBoarder);
    shown->setDefaultBg(isShowBG);
    shown->setGrey(isGrey_, /*isBorderGrey=*/true);
    if (OnClickCell)
        shown->onPointerClick = OnClickCell;
    if (OnUpdateCommonCell)
        Guard(this, "OnUpdateCommonCell", [&] { OnUpdateCommonCell(shown->row, shown); });
}

void AwardCell::ClearData()
{
    if (commonCell())
        commonCell()->object->Destroy(When::Now);
}

AwardListCellVo::AwardListCellVo(const Base_copyActivityTower& floor)
    : title(M::Language::DebugGet(Floor, { floor.layer }))
    , award(floor.intervalAward)
{
}

AwardListCellVo::AwardListCellVo(const Base_towerRanking& ranks)
    : title(ranks.minRank == ranks.maxRank ? M::Language::DebugGet(OneRank, { ranks.minRank })
                                           : M::Language::DebugGet(Ranks, { ranks.minRank, ranks.maxRank }))
    , award(ranks.show)
{
}

void AwardListCell::Show(const Any& given)
{
    const auto row = given.Record<AwardListCellVo>();
    txt_title->text = row ? row->title : "";
    listAward->setData(row ? row->award : "", /*isShowNum=*/false);
}
