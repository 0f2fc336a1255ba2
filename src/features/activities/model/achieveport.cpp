#include "features/activities/model/achieveport.h"

#include "data/base/loads.h"
#include "data/missions/records.h"

static const bool registered = DataPort::achieve.Register() && Loads("user_achieve", DataPort::achieve, &AchievePort::Load);

// A feat that was known before and is done now has been completed while the player was logged in.
void AchievePort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        const auto [feat, isNew] = queue.Load(row);
        if (!isNew && feat->IsDone())
            Complete(true);
    });
    Complete(isAchieveComplete && std::ranges::any_of(queue, [](const auto& feat) { return feat->IsDone(); }));
    onValueChanged();
}

/// Stores whether a prize waits since a feat was completed in this session, and reports a change.
void AchievePort::Complete(bool value)
{
    if (std::exchange(isAchieveComplete, value) != value)
        onValueChangedMsg(value);
}
