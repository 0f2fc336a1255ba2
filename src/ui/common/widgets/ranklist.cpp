#include "ui/common/widgets/ranklist.h"

#include "platform/ui/templates.h"

DESCRIBE(RankList, places, marks, nothing, pick)
DESCRIBE(RankListParts, list, own)
DESCRIBE(RankListCell, rank, player, txtNobody, txtValue)

void RankList::OnCreate()
{
    parts_ = templates.Make<RankListParts>("RankListParts", *this);
    parts_->h.share = 1;
    parts_->list->nothing = nothing;
    parts_->list->pick.Add(*this, &RankList::OnPick);
}

void RankList::Show(std::vector<Ptr<RankOfList>> rows, Ptr<RankOfList> own)
{
    FillPlaces(rows, size_t(places), [](int32_t rank) { return New<RankOfList>(rank); });
    parts_->list->Rows(rows);
    parts_->list->BeginAt(0);
    parts_->list->Chosen(marked_ = marks ? 0 : -1);
    Own(std::move(own));
}

void RankList::Own(Ptr<RankOfList> own)
{
    parts_->own->Shown(bool(own));
    if (own)
        parts_->own->Data(std::move(own));
}

void RankList::OnPick(int32_t row)
{
    const auto record = parts_->list->Rows().at(size_t(row)).Record<RankOfList>();
    marked_ = marks ? row : -1;
    parts_->list->Chosen(marked_);
    if (record->player || marks)
        pick(record);
}

void RankListCell::UpdateUI()
{
    if (row >= 0) // false for the player's own row below the list
        frame = isChosen ? "cardon" : "card";
    rank->Show(data->rank);
    player->Shown(data->player.has_value());
    txtNobody->Shown(!data->player);
    if (data->player)
        player->Show(*data->player);
    txtValue->text = data->value;
}
