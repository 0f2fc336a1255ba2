#include "ui/common/dialogs/tipsharpness.h"

#include "assets/packs/asset.h"
#include "assets/loading/loadmanager.h"
#include "core/deviceinfo.h"
#include "core/game/gamesetting.h"

DESCRIBE(TipSharpness, imgRecommends, selects, OnClickSelect, OnClickClose)

namespace {

constexpr int32_t fine = 1, fast = 3;

}

void TipSharpness::init()
{
    const auto list = LoadManager::GetBundleAsset<TextAsset>("cpumodel", "CpuModel");
    currIndex = DeviceInfo::deviceInfo().Level(list ? list->text : "") > 2 ? fine : fast;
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
