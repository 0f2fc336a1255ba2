#include "ui/framework/views/adaptivescreensetting.h"

#include "assets/loading/loadmanager.h"
#include "platform/ui/templates.h"

DESCRIBE(AdaptiveScreenSetting::ScreenMatchModeData, aspectRatio, match)
DESCRIBE(AdaptiveScreenSetting, screenMatchModeDatas)

Ptr<AdaptiveScreenSetting> AdaptiveScreenSetting::I()
{
    constexpr auto name = "AdaptiveScreenSetting";
    if (const auto ofPacks = LoadManager::GetBundleAsset<AdaptiveScreenSetting>("data/adaptivescreensetting", name))
        return ofPacks;
    return templates.Has(name) ? templates.Data<AdaptiveScreenSetting>(name) : New<AdaptiveScreenSetting>();
}

/// The first shape that is wide enough decides; a wider one than all goes by the last.
float AdaptiveScreenSetting::GetCurrentScreenMatch(float width, float height) const
{
    float result = 0.5f;
    for (const auto& each : screenMatchModeDatas) {
        result = each.match;
        if (each.aspectRatio >= width / height)
            break;
    }
    return result;
}
