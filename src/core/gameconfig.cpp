#include "core/gameconfig.h"

#include "core/gamevo.h"
#include "core/theworld.h"
#include "platform/values/numbers.h"

namespace {

const bool registered = OnFreshStart([zone = GameConfig::TIMEZONE, level = GameConfig::PET_LV_MAX] {
    GameConfig::testServer = GameConfig::isPlayMoney = false;
    GameConfig::TIMEZONE = zone;
    GameConfig::PET_LV_MAX = level;
    GameConfig::coverSdkImage.clear();
    GameConfig::playCoverLogo = true;
    GameConfig::playCoverFangChenMi = false;
});

}

/// Returns whether the server list has switched on the feature with this code.
bool GameConfig::Has(const char* channelCode) { return GameVO::channelC.contains(channelCode); }

int32_t GameData::GetIdWeight(const std::vector<float>& weights)
{
    std::vector<int32_t> sums;
    for (const float weight : weights)
        sums.push_back((sums.empty() ? 0 : sums.back()) + values::ToWhole(weight * 10000)); // four decimals of the weights count
    if (sums.empty())
        throw std::invalid_argument("no weights to choose from");
    const auto chosen = int32_t(TheWorld().random.Below(size_t(sums.back())));
    return int32_t(std::ranges::upper_bound(sums, chosen) - sums.begin());
}
