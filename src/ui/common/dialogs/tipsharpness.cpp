/*
 * Marks a recommendation derived from the device's level and the quality now held by GameSetting,
 * then writes the player's choice straight back to GameSetting.
 */
#include "ui/common/dialogs/tipsharpness.h"

#include "assets/packs/asset.h"
#include "assets/loading/loadmanager.h"
#include "core/deviceinfo.h"
#include "data/options/gamesetting.h"

using M::Settings::GameSetting;

DESCRIBE(TipSharpness, imgRecommends, selects, OnClickSelect, OnClickClose)

namespace {

constexpr int32_t fine = 1, fast = 3;

}

/// Recommends one of the two settings, and marks the present one.
void TipSharpness::init()
{
    const auto list = LoadManager::GetBundleAsset<TextAsset>("cpumodel", "CpuModel");
    const bool isStrong = DeviceInfo::deviceInfo().Level(list ? list->text : "") > 2; // levels above 2 are strong devices
    imgRecommends.at(0)->Shown(!isStrong);
    imgRecommends.at(1)->Shown(isStrong);
    Show(GameSetting::ScreenQuality());
}

// A quality other than 1 or 3, such as 2, leaves both marks hidden.
void TipSharpness::Show(int32_t quality)
{
    selects.at(0)->Shown(quality == fast);
    selects.at(1)->Shown(quality == fine);
}

void TipSharpness::OnClickSelect(int32_t quality)
{
    GameSetting::SetSceneResolution(quality);
    // HDR goes with the fine quality alone, so choosing 3 passes false here.
    GameSetting::IsHDR(quality == fine);
    Show(quality);
}
