#pragma once

#include "platform/any.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One place of a ranking. If `player` is empty, nobody has it.
struct RankOfList {
    int32_t rank = 0; // below 1 for players who aren't ranked
    std::optional<PlayerOfRow> player;
    std::string value; // what is compared, such as "1240 points"
    Any data; // a record for the screen that contains the ranking
};

/// A ranking: a list of rows with medal, player and value, and below it the row of the player who is looking at it (the "own" row).
///
///     <RankList id="ranks" places="50" pick="OnPick"/>
///     ranks->Show(rows, own);
class RankList : public Column {
public:
    /// Shows a ranking from its top. If there are fewer than `places` rows, the others are shown as free places. If `own` is null, there is
    /// no own row.
    void Show(std::vector<Ptr<RankOfList>> rows, Ptr<RankOfList> own = {});
    /// Updates the own row, without scrolling the others.
    void Own(Ptr<RankOfList> own);

    int32_t places = 0;
    bool marks = false; // highlights a row: the first one, and then the one that was clicked
    Caption nothing; // the text for a ranking without any rows
    /// Emitted with the row that was clicked. Free places react only if `marks` is set.
    Signal<Ptr<RankOfList>> pick;

private:
    void OnCreate() override;
    void OnPick(int32_t row);

    Ref<class RankListParts> parts_;
    int32_t marked_ = -1;
};

/// The elements of a RankList. Its template is in ui/RankList.xml.
class RankListParts : public Column {
public:
    Ref<List> list;
    Ref<class RankListCell> own;
};

/// A row of the ranking: a player, or a free place.
class RankListCell : public UIDataController<RankOfList> {
private:
    void UpdateUI() override;

    Ref<RankMark> rank;
    Ref<PlayerRow> player;
    Ref<Label> txtNobody, txtValue;
};
