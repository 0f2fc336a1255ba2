#include "features/activities/model/achieveport.h"

#include "data/ports/loads.h"
#include "data/records/mission.h"

static const bool registered = DataPort::achieve.Register() && Loads("user_achieve", DataPort::achieve, &AchievePort::Load);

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

void AchievePort::Complete(bool value)
{
    if (std::exchange(isAchieveComplete, value) != value)
        onValueChangedMsg(value);
}
