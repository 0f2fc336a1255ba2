#include "ui/framework/views/adaptivescreensetting.h"

#include "assets/loading/loadmanager.h"
#include "platform/ui/templates.h"

DESCRIBE(AdaptiveScreenSetting::ScreenMatchModeData, aspectRatio, match, margin)
DESCRIBE(AdaptiveScreenSetting, screenMatchModeDatas)

Ptr<AdaptiveScreenSetting> AdaptiveScreenSetting::I()
{
    constexpr auto name = "AdaptiveScreenSetting";
    if (const auto ofPacks = LoadManager::GetBundleAsset<AdaptiveScreenSetting>("data/adaptivescreensetting", name))
        return ofPacks;
    return templates.Has(name) ? templates.Data<AdaptiveScreenSetting>(name) : New<AdaptiveScreenSetting>();
}

AdaptiveScreenSetting::ScreenMatchModeData AdaptiveScreenSetting::For(float width, float height) const
{
    ScreenMatchModeData result { .match = 0.5f };
    for (const auto& each : screenMatchModeDatas) {
        result = each;
        if (each.aspectRatio >= width / height)
            break;
    }
    return result;
}

float AdaptiveScreenSetting::GetCurrentScreenMatch(float width, float height) const { return For(width, height).match; }
