#include "features/dungeons/screens/frenzy.h"

#include "battle/flow/gameinfo.h"
#include "data/heroes/records.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using M::Battle::GameInfo;

bool Frenzy::IsOpen(int32_t stars, int32_t advisedPower)
{
    constexpr int32_t all = 3;
    return stars >= all && User_pet::UserFightPower() >= advisedPower;
}

// `setting` contains ratios of the enemies' attributes, such as "1_1_1_1_2|3,1.5_1.5_1_1_2". The number after a '|' is that of a spawner
// and stays as it is.
void Frenzy::Strengthen()
{
    constexpr float more = 1.25f;
    if (!GameInfo::fightSType)
        return;
    GameInfo::fightSType->fightStartType->isFrenzy = true;
    std::string& setting = GameInfo::fightSType->fightStartType->battleDataSetting;
    std::vector<std::string> entries = values::Split(setting);
    for (std::string& entry : entries) {
        const size_t end = std::min(entry.find('|'), entry.size());
        std::vector<std::string> ratios = values::SplitAll(entry.substr(0, end), '_');
        for (std::string& ratio : ratios)
            ratio = fmt::format("{}", more * values::ParseFloat(ratio));
        entry = values::Join(ratios, "_") + entry.substr(end);
    }
    setting = values::Join(entries);
}
