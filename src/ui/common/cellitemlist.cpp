#include "cellitemlist.h"

#include "data/tables/dresses.h"
#include "platform/values/lists.h"
#include "ui/framework/commoncell.h"

DESCRIBE(CellItemList, isSortQuality, isMiddle, numMiddle)
DESCRIBE(AwardListCell, txt_title, listAward)

CellItemList::CellItemList() { cell = "CommonCell"; }

/// "d_101_102:1" names a costume for each sex: only the player's own counts.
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
        if (!costume || costume->sex == CommonCellData::SexOfRole())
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
    isNew_ = true;
}

float CellItemList::WidthOf(size_t cells) const
{
    constexpr float cellWidth = 78; // of the template CommonCell
    return cells * (cellWidth + gap) - gap + pad.left + pad.right;
}

void CellItemList::setGrey(bool isGrey)
{
    if (std::exchange(isGrey_, isGrey) != isGrey)
        isNew_ = true;
}

/// The list has made its cells by now.
void CellItemList::OnAfterFrame()
{
    if (!std::exchange(isNew_, false))
        return;
    for (const auto& shown : object->FindAll<CommonCell>(Look::Everywhere)) {
        shown->setGrey(isGrey_, true);
        if (OnClickCell)
            shown->onPointerClick = OnClickCell;
        if (OnUpdateCommonCell && shown->row >= 0)
            OnUpdateCommonCell(shown->row, shown);
    }
}

void AwardListCell::Show(const Any& given)
{
    const auto row = given.Record<AwardListCellVo>();
    txt_title->text = row ? row->title : "";
    listAward->setData(row ? row->award : "", false);
}
