#include "features/activities/model/digcell.h"

#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/gems-items/port.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DigCell::DigCell(const User_experience_dig* user, int32_t index)
{
    if (!user)
        return;
    const std::string_view status = values::EntryOfAll(user->status, size_t(index)),
                           text = values::EntryOfAll(user->content, size_t(index));
    if (status.size() == 1 && status[0] >= '0' && status[0] <= '3')
        state = State(status[0] - '0');
    if (text.empty() || text == "0")
        return;
    content = text.starts_with("2_") ? Content::Monster : text.starts_with("3_") ? Content::Boss : Content::Award;
    if (content == Content::Award)
        award = text;
    else
        enemy = values::ParseInt(text.substr(2));
}

int32_t DigCell::Cost(const Base_experience_dig& level) const
{
    if (state == State::Found && content == Content::Monster)
        return level.monster_cost;
    return state == State::Found && content == Content::Boss ? level.boss_cost : level.dig_cost;
}

int64_t DigEntries(const Base_experience_dig& level)
{
    int64_t least = std::numeric_limits<int64_t>::max();
    for (const std::string& entry : values::Split(level.need)) {
        const std::string_view count = values::EntryOfAll(entry, 1, ':');
        const int64_t need = count.empty() ? 0 : values::ParseLong(count);
        if (need > 0)
            least = std::min(least, DataPort::item->GetUserHasNum(entry) / need);
    }
    return least == std::numeric_limits<int64_t>::max() ? 0 : least;
}
