#include "features/pvp/screens/arena/ladderinstruction.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/things/cellitemlist.h"

DESCRIBE(LadderInstructionTodayAwardInfo, rank, keepBounds)
DESCRIBE(LadderInstructionController, textKeepRank, textHistroyRank, txt_info, keepBounds, bounsList)

using M::Language;

namespace {

std::vector<Ptr<Base_ladder_awards>> Bands() { return DBH().SelectDB<Base_ladder_awards>("base_ladder_awards"); }

/// Returns whether players in this range of places get a daily prize.
bool HasPrize(const Base_ladder_awards& band)
{
    return std::ranges::any_of(values::Split(band.day), [](const std::string& award) { return values::Entry(award, 1, ':') != "0"; });
}

}

void LadderInstructionTodayAwardInfo::UpdateUI()
{
    const int32_t up = Data()->limitUp, down = Data()->limitDown;
    // "Rank {0}", "Ranks {0} to {1}"
    rank->text = up == down ? Language::DebugGet(16018, { up }) : down < up ? "errorData" : Language::DebugGet(16023, { up, down });
    keepBounds->setData(Data()->day);
}

void LadderInstructionController::UpdateUI()
{
    constexpr int32_t rules = 13;
    const auto text = DBH().SelectFirstDB<Base_explain>("base_explain", "eid=?", "", { rules });
    txt_info->text = text ? text->content : "";
    textHistroyRank->text = Language::DebugGet(16018, { Data()->oldMaxRank }); // "Rank {0}"
    bounsList->Rows(Bands());
    ShowCurrent();
}

/// Shows what the player's place earns each day, or which place he must reach to earn something.
void LadderInstructionController::ShowCurrent()
{
    const auto bands = Bands();
    const auto band = std::ranges::find_if(bands, [rank = Data()->rank](const auto& row) {
        return row->limitUp <= rank && rank <= row->limitDown; // `limitUp` is the best place of the range, and `limitDown` the last one.
    });
    keepBounds->setData(band == bands.end() ? "" : (*band)->day);
    if (band == bands.end())
        textKeepRank->text = Language::DebugGet(16017); // "Your rank earns nothing yet."
    else if (const Base_ladder_awards& row = **band; !HasPrize(row))
        textKeepRank->text = Language::DebugGet(16019, { row.limitUp - 1 }); // "Reach rank {0} to earn a reward."
    else
        textKeepRank->text = row.limitDown == row.limitUp ? Language::DebugGet(16020, { row.limitUp }) // "Rank {0} earns each day:"
                                                          : Language::DebugGet(16021, { row.limitUp, row.limitDown }); // "Ranks {0} to…"
}
