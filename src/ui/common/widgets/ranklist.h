#pragma once

#include "platform/any.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One place of a ranking. Without a player nobody has it.
struct RankOfList {
    int32_t rank = 0; // below 1: not ranked
    std::optional<PlayerOfRow> player;
    std::string value; // what is compared, such as "1240 points"
    Any data; // the screen's own record
};

/// A ranking: rows with medal, player and value, and the own row below them.
///
///     <RankList id="ranks" places="50" pick="OnPick"/>
///     ranks->Show(rows, own);
class RankList : public Column {
public:
    /// Shows a ranking from its top. Places up to `places` that have no row are shown as free. Without an own row there is none.
    void Show(std::vector<Ptr<RankOfList>> rows, Ptr<RankOfList> own = {});
    /// Shows the own row anew, and leaves the others where they are.
    void Own(Ptr<RankOfList> own);

    int32_t places = 0;
    bool marks = false; // whether the first row, and then the one that was clicked, stands out
    Caption nothing; // when there are no rows at all
    /// Sent with the row that was clicked; for free places only if `marks` is set.
    Signal<Ptr<RankOfList>> pick;

private:
    void OnCreate() override;
    void OnPick(int32_t row);

    Ref<class RankListParts> parts_;
    int32_t marked_ = -1;
};

/// Its template is in ui/RankList.xml.
class RankListParts : public Column {
public:
    Ref<List> list;
    Ref<class RankListCell> own;
};

class RankListCell : public UIDataController<RankOfList> {
private:
    void UpdateUI() override;

    Ref<RankMark> rank;
    Ref<PlayerRow> player;
    Ref<Label> txtNobody, txtValue;
};
