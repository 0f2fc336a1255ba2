#include "tipsharpness.h"

#include "assets/asset.h"
#include "assets/loadmanager.h"
#include "core/deviceinfo.h"
#include "core/gamesetting.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DESCRIBE(TipSharpness, imgRecommends, selects, OnClickSelect, OnClickClose)

namespace {

constexpr int32_t fine = 1, fast = 3;

std::string Lower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return lower;
}

/// From the list, or -1.
int32_t KnownTier(const std::string& known, std::string_view model)
{
    if (model.empty())
        return -1;
    for (const std::string& entry : values::Split(known))
        if (Lower(entry).ends_with(Lower(model)))
            return values::ParseInt(entry.substr(0, entry.find(' ')));
    return -1;
}

}

int32_t TipSharpness::TierOf(const std::string& known, std::string_view model, int64_t memory, int64_t frequency, int32_t cores)
{
    if (const int32_t tier = KnownTier(known, model); tier != -1)
        return tier;
    const bool isStrong = float(memory) / 1024 >= 4000 && float(frequency) / 1024 / 1024 >= 2 && cores > 3;
    return isStrong ? 3 : 2;
}

void TipSharpness::init()
{
    const auto list = LoadManager::GetBundleAsset<TextAsset>("cpumodel", "CpuModel");
    const DeviceInfo& device = DeviceInfo::deviceInfo();
    const int32_t tier = TierOf(list ? list->text : "", device.CpuModel, device.TotalMemory, device.CpuFrequence, device.CpuCores);
    currIndex = tier > 2 ? fine : fast;
    imgRecommends.at(0)->Shown(currIndex == fast);
    imgRecommends.at(1)->Shown(currIndex == fine);
    updataUI();
}

void TipSharpness::updataUI()
{
    selects.at(0)->Shown(currIndex == fast);
    selects.at(1)->Shown(currIndex == fine);
    if (currIndex < 0 || currIndex > 3)
        return;
    M::Settings::GameSetting::SetSceneResolution(currIndex);
    M::Settings::GameSetting::IsHDR(currIndex < 2);
}

void TipSharpness::OnClickSelect(int32_t index)
{
    if (std::exchange(currIndex, index) != index)
        updataUI();
}
